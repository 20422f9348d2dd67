// What the backend tells of the player's alliance, and what the chat makes of it.

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/Log.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AllianceGiftsEvents.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/utils/EnumParser.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {
namespace {

using namespace AllianceNetworkKeys;
using Model::Game::AllianceGifts::EInboxAllianceGiftElementType;
using Quarrow::Attributes::MakeDic;
using Quarrow::Social::AlliancePlayerBasic;
namespace Amounts = Model::User::Amounts;

std::string GetName(const Quarrow::Attributes::AttrDic& dic, const char* key) {
  const auto name = dic.Get<std::string>(key);
  return name.empty() ? AllianceUtils::GetUnknownName() : name;
}

}  // namespace

// ---- the alliances manager's events

void SocialService::NotifyAllianceEvent(AllianceAction action, const AttrDic& dic) {
  switch (action) {
    case AllianceAction::CreateAlliance:
      PayForAlliance(dic.Get("result")->AsDic()->Get<std::string>("bill"));
      LoadAllianceWithChest(AllianceUtils::ParseAllianceId(dic));
      break;
    case AllianceAction::JoinPrivateAlliance:
      if (!HaveAlliance()) break;
      FollowPlayerIntoAlliance();
      LoadAllianceWithChest(GetAllianceId());
      break;
    case AllianceAction::AllianceDataEdited:
      OnEdited(dic);
      break;
    case AllianceAction::MateJoinedPlayerAlliance:
    case AllianceAction::MateLeftPlayerAlliance:
    case AllianceAction::MateKickedFromPlayerAlliance:
      if (dic.Get<std::string>("user_id") != AllianceUtils::GetUserId()) ReloadMembers();
      break;
    case AllianceAction::MateChangedRank:
      OnRankChanged(dic);
      break;
    case AllianceAction::KickedFromAlliance:
      OnMemberKicked(AllianceUtils::ParseKickMember(dic));
      break;
    default:
      break;
  }
  EventAllianceNotify(action, dic);
}

void SocialService::Reload(bool reloadChest, const Action& onReloaded) {
  const auto onLoaded = [this, onReloaded](const Error& error, const AlliancePtr& alliance) {
    // Without a connection there is neither. And the player may have lost the alliance meanwhile.
    if (!error.HasError() && alliance && _allianceData) onReloaded();
  };
  _afterLoad.push_back({this, onLoaded});
  Load(GetAllianceId(), true, reloadChest);
}

void SocialService::ReloadMembers() {
  Reload(true, {this, [this] {
                  EventChangeAllianceMember(_allianceData);
                  EventChangeAllianceInfo(_allianceData);
                }});
}

void SocialService::OnMemberKicked(const std::string& userId) {
  if (AllianceUtils::HasBeenKicked(userId)) RegisterAlliance({}, nullptr);
  if (!_allianceData) return EventKickMember(nullptr, userId);
  Reload(false, {this, [this, userId] { EventKickMember(_allianceData, userId); }});
}

void SocialService::OnRankChanged(const AttrDic& dic) {
  if (!_allianceData) return;
  const auto [userId, newRank] = AllianceUtils::ParseChangeMember(dic);
  const bool isNewLeader = _gameData.GetAllianceGameData().HaveAdminPermission(newRank);
  const auto setRank = [this](const Quarrow::Social::SocialPlayer& member, int rank) {
    if (auto* membership = member.GetComponent<AlliancePlayerBasic>()) membership->Rank = rank;
    if (member.GetUid() == AllianceUtils::GetUserId()) GetPlayerBasicAlliance().Rank = rank;
  };
  for (const auto& member : _allianceData->GetMembers()) {
    const auto* membership = member->GetComponent<AlliancePlayerBasic>();
    if (member->GetUid() == userId) {
      setRank(*member, newRank);
    } else if (isNewLeader && membership && membership->Rank == newRank) {
      setRank(*member, newRank + 1);
    }
  }
  EventChangedRank(_allianceData, isNewLeader);
}

void SocialService::OnEdited(const AttrDic& dic) {
  if (!_allianceData) return;
  const AllianceUtils::AllianceEdit edit = AllianceUtils::ParseEditAlliance(dic);
  const auto setText = [](std::string& text, const std::string& value) {
    if (!value.empty()) text = value;
  };
  const auto setNumber = [](int& number, int value) {
    if (value != KTAlliance::kInvalidParameter) number = value;
  };
  setText(_allianceData->Description, edit.Description);
  setText(_allianceData->Message, edit.Message);
  setText(_allianceData->Location, edit.Location);
  setText(_allianceData->CountryCode, edit.CountryCode);
  setNumber(_allianceData->AccessType, edit.TypeAlliance);
  setNumber(_allianceData->Requirement, edit.RequiredTrophies);
  setNumber(_allianceData->Avatar, edit.Avatar);
  EventEditAllianceInfo(_allianceData);
}

// ---- the backend's notifications

void SocialService::OnNotificationReceived(int type, const std::string& topic,
                                           const std::shared_ptr<AttrDic>& dic) {
  const bool isPersonal = topic == Quarrow::Connection::ConnectionManager::NotificationTopicType;
  if (type == NotificationTypeGift) {
    _allianceMessageCenter->AddMessage(*dic);
  } else if (type == NotificationTypeFlagsWon) {
    OnFlagsWon(*dic);
  } else if (type == NotificationTypeSeasonEnd && isPersonal) {
    OnSeasonEnded(*dic->Get("resources")->AsDic());
  } else {
    return;
  }
  EventRefreshAlliance();
}

void SocialService::OnFlagsWon(const AttrDic& dic) {
  const int contributions = dic.Get<int>("alliance_contributions");
  LOG_D("alliance contributions broadcast: " + std::to_string(contributions));
  _userData.CurrentAllianceChestContributions =
      std::min(_userData.CurrentAllianceChestContributions, contributions);
  if (!_allianceData || _allianceData->Id != dic.Get<std::string>("alliance_id")) return;

  if (const auto member = _allianceData->GetMember(dic.Get<std::string>("user_id"))) {
    if (auto* data = member->GetComponent<KTAllianceMemberBasicData>()) {
      const int flags = dic.Get<int>("flags");
      data->DailyChestContributions = Amounts::Add(data->DailyChestContributions, flags);
      data->WeeklyChestContributions = Amounts::Add(data->WeeklyChestContributions, flags);
      data->LeagueID = dic.Get<std::string>("league");
    }
    auto& basicData = *member->GetComponent<Quarrow::Social::SocialPlayer::BasicData>();
    basicData.Level = dic.Get<int>("level");
    basicData.Score = dic.Get<int>("score");
  }
  _allianceData->ScorePonderated = dic.Get<int>("alliance_score");
  _allianceData->Level = _userData.AllianceTierShop = dic.Get<int>("alliance_level");
  _allianceData->TotalDailyContributions = contributions;
}

void SocialService::OnSeasonEnded(const AttrDic& resources) {
  const int trophies = resources.Get<int>("score");
  const auto name = resources.Get<std::string>("league");
  _userData.SetTrophies(trophies);
  const auto& leagues = _gameData.GetLeagues();
  const auto* league =
      name.empty() ? leagues.GetLeagueForTrophies(trophies, false) : leagues.GetLeagueForName(name, trophies);
  if (league) _userData.SetCurrentLeagueId(league->LeagueIndex);
  Raise(Events::LeagueInfoChangedEvent());
}

void SocialService::OnDonationReceived(const std::string&, const std::string& donor, int,
                                       TypeDonation typeDonation) {
  if (typeDonation != TypeDonation::CARD || !_allianceData) return;
  const auto member = _allianceData->GetMember(donor);
  if (auto* data = member ? member->GetComponent<KTAllianceMemberBasicData>() : nullptr)
    data->WeeklyCardDonations++;
  EventRefreshAlliance();
}

void SocialService::OnWasOnBackground() {
  if (!HaveAlliance()) return;
  _afterLoad.push_back({this, [this](const Error& error, const AlliancePtr& alliance) {
                          _allianceMessageCenter->UpdateMessages();
                          if (!error.HasError() && alliance) EventWasOnBackground();
                        }});
  LoadAllianceWithChest(GetAllianceId());
}

// ---- the chat

void SocialService::ParseAllianceChatExtraInfo(KTAllianceChatMessage& message, const AttrDic& dic) const {
  if (const auto sentAt = dic.Get<std::int64_t>("ts"); sentAt > 0) message.Timestamp = sentAt;
  message.RequestedAtTimeStamp = dic.Get<std::int64_t>("requested_at");
  if (!message.RequestJoinData) return;
  message.MessageData = {.PlayerName = dic.Get<std::string>("user_name")};
  message.Text = dic.Get<std::string>("message");
}

std::vector<std::shared_ptr<KTAllianceChatMessage>> SocialService::ParseAllianceUnknownChatMessage(
    const AttrDic& dic) {
  const auto message = std::make_shared<KTAllianceChatMessage>();
  message->Type = dic.Get<int>("type");
  message->MessageData = {.PlayerId = dic.Get<std::string>("user_id"),
                          .PlayerName = dic.Get<std::string>("user_name")};
  switch (message->Type) {
    case NotificationTypeRejectUser:
      ParseRejection(*message, dic);
      break;
    case NotificationTypeChest:
      ReloadMembers();
      ParseGift(*message, dic);
      break;
    case NotificationTypeGift:
      ParseGift(*message, dic);
      break;
    case NotificationTypeRequestedCard:
      if (!_gameData.FindUnitById(dic.Get<int>("card_id"))) return {};
      [[fallthrough]];
    case NotificationTypeRequestedMana: {
      const bool isMana = message->Type == NotificationTypeRequestedMana;
      ParseDonateNotificationFromAlliance(*message, isMana ? TypeDonation::MANA : TypeDonation::CARD,
                                          message->MessageData->PlayerId, message->MessageData->PlayerName,
                                          isMana ? 0 : dic.Get<int>("card_id"),
                                          dic.Get<std::int64_t>("time"));
      break;
    }
    case NotificationTypePerformedCard:
    case NotificationTypePerformedMana:
      message->CustomNotificationDonation = {.RequesterUserId = dic.Get<std::string>("requester_user_id"),
                                             .RequestId = dic.Get<std::string>("request_id"),
                                             .Number = dic.Get<int>("number")};
      break;
    case NotificationTypeWelcomeMessage:
      message->Timestamp = dic.Get<std::int64_t>("join_ts");
      break;
    default:
      return {};
  }
  return {message};
}

void SocialService::ParseRejection(KTAllianceChatMessage& message, const AttrDic& dic) {
  const auto candidate = dic.Get<std::string>("denied_user_id");
  message.IsWarning = true;
  message.RequestJoinData = {candidate};
  message.Text =
      Localize("REQUEST_ALLIANCE_REJECTED_KEY", GetName(dic, "user_name"), GetName(dic, "denied_user_name"));
  MarkRejected(candidate);
}

void SocialService::ParseGift(KTAllianceChatMessage& message, const AttrDic& dic) const {
  const auto params = dic.Get("gift_params")->AsDic();
  const auto sender = params->Get<std::string>(AllianceMessage::kFrom);
  const auto type = params->Get<std::string>("gift_type");
  const bool isChest = message.Type == NotificationTypeChest;
  const auto* gift = _gameData.GetAllianceGameData().FindByGiftType(
      Utils::EnumUtils::ToEnum<EInboxAllianceGiftElementType>(type));

  message.MessageData = {.PlayerId = dic.Get<std::string>("trigger_user_id"), .PlayerName = sender};
  message.CustomNotificationGiftMessage = {.IsChestNotification = isChest,
                                           .IdNotificationMessage = dic.Get<std::string>("gift_id"),
                                           .GiftType = type,
                                           .IconName = params->Get("icons")->AsList()->Get<std::string>(0)};
  message.Text =
      gift && !isChest ? Localize(gift->ChatSubjectKey, sender) : Localize("CHAT_GIFT_NOTIF_CHEST_KEY");
}

void SocialService::ParseDonateNotificationFromAlliance(KTAllianceChatMessage& message,
                                                        TypeDonation typeDonation, const std::string& userId,
                                                        const std::string& userName, int cardId,
                                                        std::int64_t timeStamp) const {
  const bool isMana = typeDonation == TypeDonation::MANA;
  message.Timestamp = timeStamp;
  message.Type = isMana ? NotificationTypeRequestedMana : NotificationTypeRequestedCard;
  message.MessageData = {.PlayerId = userId, .PlayerName = userName};
  message.IsWarning = true;
  message.Text = Localize(
      isMana ? "CHAT_NOTIFICATION_REQUEST_DONATION_MANA_KEY" : "CHAT_NOTIFICATION_REQUEST_KEY", userName);
  message.CustomNotificationDonation = {.CardId = cardId};
}

// ---- for those who try the game

void SocialService::SendFakeGiftNotification(EInboxAllianceGiftElementType type) {
  const bool isChest = type == EInboxAllianceGiftElementType::alliance_chest;
  _allianceGiftEvents->SendFakeGiftCommand(isChest ? EInboxAllianceGiftElementType::habitat_upgrade : type);
  _allianceMessageCenter->UpdateMessages();
  const auto& gifts = _allianceMessageCenter->GetGifts();
  const auto newest =
      std::ranges::max_element(gifts, {}, [](const GiftPtr& gift) { return gift->CreationTime; });

  const auto arguments = MakeDic({{"alliance_id", GetAllianceId()}});
  const auto notification = MakeDic({{"type", isChest ? NotificationTypeChest : NotificationTypeGift},
                                     {"gift_id", newest == gifts.end() ? std::string() : (*newest)->GetId()},
                                     {"arguments", arguments}});
  if (!isChest) {
    notification->SetValue("append", true);
    SetAll(*arguments,
           {{"gift_params", MakeDic({{"gift_type", Engine::GetEnumName(type)}, {"from", "Tester"}})},
            {"user_id", std::atoll(AllianceUtils::GetUserId().c_str())}});
  }
  _connection.Call("alliance.fake_notification", nullptr, notification, {});
}

}  // namespace KT::Common::Services
