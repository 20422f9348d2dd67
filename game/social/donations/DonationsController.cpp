#include "game/social/donations/DonationsController.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/leagues/LeagueModel.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/service/SocialService.h"
#include "game/utils/texts/Localize.h"

namespace KT::Social::Alliances {
namespace {

using Model::Game::AllianceData::AllianceGameData;
using Quarrow::Attributes::MakeDic;
using Args = Quarrow::WAMP::Args;
using Kwargs = Quarrow::WAMP::Kwargs;

/// The number where the configuration has no such card.
std::string GetCardName(const Model::User::UserData& player, int cardId) {
  const auto* card = player.GetGameDataRef().FindUnitById(cardId);
  return card ? Localize(card->FriendlyName) : std::to_string(cardId);
}

/// 0 is what the backend says where no time is running.
std::int64_t ReadEnd(const Quarrow::Attributes::AttrDic& dic, const char* key) {
  const auto end = dic.Get<std::int64_t>(key);
  return end == 0 ? Model::User::DonationsModel::kInvalidTimeStamp : end;
}

/// The backend refuses a request while the wait after an earlier one runs, whose answer may have been lost.
constexpr int kTooEarly = 409;
constexpr char kCategory[] = "Donation";

}  // namespace

DonationsController::DonationsController(const SocialService& socialService, Model::User::UserData& userData,
                                         Quarrow::Social::ChatRoom<KTAllianceChatMessage>& chatRoom,
                                         Quarrow::Connection::ConnectionManager& connection)
    : _socialService(socialService), _userData(userData), _chatRoom(chatRoom), _connection(connection) {
  _chatRoom.GetMessages().OnMessageAdded.Add({this, &DonationsController::OnMessageAdded});
}

void DonationsController::Call(const std::string& procedure, const Kwargs& arguments,
                               Quarrow::WAMP::HandlerCall onReply) {
  arguments->SetValue("user_id", AllianceUtils::GetUserId());
  _connection.Call(procedure, nullptr, arguments, std::move(onReply));
}

// ---- requests and donations

void DonationsController::RequestCard(int cardId) {
  Call("donation.card.request", MakeDic({{"card_id", cardId}}),
       {this, [this, cardId](const Error& error, const Args&, const Kwargs&) {
          if (!error.HasError()) return;
          if (error.Code != kTooEarly) _donationsModel.ResetTimeStampByRequestCard();
          Notify(Localize("CHAT_DONATION_ERROR_REQUESTING_CARD_KEY", GetCardName(_userData, cardId)));
        }});
}

void DonationsController::RequestDonation(TypeDonation typeDonation) {
  if (typeDonation != TypeDonation::MANA) return;
  Call("donation.mana.request", MakeDic(), {this, [this](const Error& error, const Args&, const Kwargs&) {
                                              if (!error.HasError()) return;
                                              if (error.Code != kTooEarly)
                                                _donationsModel.ResetTimeStampByRequestMana();
                                              Notify(Localize("CHAT_DONATION_ERROR_REQUESTING_MANA_KEY"));
                                            }});
}

void DonationsController::Donate(const std::string& userIdRequester, int cardId, TypeDonation typeDonation,
                                 int goldCost, ResponseDonateDelegate callbackDonateCard) {
  const bool isMana = typeDonation == TypeDonation::MANA;
  const auto onReply = [=, this](const Error& error, const Args&, const Kwargs& reply) {
    if (error.HasError()) {
      if (!isMana && error.Code == Quarrow::WAMP::ErrorCodes::ConnectionClosed)
        _unansweredCards.push_back({userIdRequester, cardId});
      return callbackDonateCard(cardId, {}, userIdRequester, typeDonation, error, {});
    }
    const auto result = reply ? reply->Get("result")->AsDic() : MakeDic();
    const auto requestId = result->Get<std::string>("request_id");
    isMana ? _donationsModel.DonateMana(userIdRequester) : CountCard(userIdRequester, cardId);
    const Reward reward = Book({result->Get<std::string>("bill"), requestId, isMana ? 0 : cardId, goldCost});
    callbackDonateCard(cardId, requestId, userIdRequester, typeDonation, error, reward);
  };
  Call(isMana ? "donation.mana.donate" : "donation.card.donate",
       MakeDic({{"requester_user_id", userIdRequester}}), {this, onReply});
}

void DonationsController::CountCard(const std::string& userIdRequester, int cardId) {
  const auto* card = _userData.GetGameDataRef().FindUnitById(cardId);
  if (!card) return;
  const auto& settings = _userData.GetGameDataRef().GetAllianceGameData().GlobalsChat;
  _donationsModel.DonateCard(
      userIdRequester,
      settings.GetInt(AllianceGameData::kMaxTimeDonationsCards, Quarrow::Utils::TimeUtils::kSecondsPerDay),
      card->Rarity);
}

void DonationsController::PayBill(const AttrDic& bill) {
  const int cardId = bill.Get<int>("card_id");
  // The login has counted those that were given before it.
  const auto unanswered = std::ranges::find(_unansweredCards, cardId, &UnansweredCard::CardId);
  if (unanswered != _unansweredCards.end()) {
    CountCard(unanswered->UserIdRequester, cardId);
    _unansweredCards.erase(unanswered);
  }
  Book({bill.Get<std::string>("id"), bill.Get<std::string>("request_id"), cardId, bill.Get<int>("gold")});
}

auto DonationsController::Book(const Given& given) -> Reward {
  const auto* league = _userData.GetCurrentLeague();
  const auto* rules =
      league ? _userData.GetGameDataRef().GetAllianceGameData().FindByLeagueId(league->LeagueID) : nullptr;
  Reward reward;
  _userData.ChangeAtOnce([&] {
    _userData.PaidBills.push_back(given.BillId);
    if (given.CardId == 0) {
      reward = {.Gold = rules ? rules->ManaReward : 0, .Experience = rules ? rules->ManaXP : 0};
      reward.HasLevelledUp = _userData.AddExp(reward.Experience, {kCategory, given.RequestId}, true);
      if (given.GoldCost > 0) _userData.PayByDonateMana(given.GoldCost, given.RequestId);
    } else if (const auto* card = _userData.GetGameDataRef().FindUnitById(given.CardId)) {
      reward = {.Gold = rules ? rules->GetRewardByRarity(card->Rarity) : 0,
                .Experience = rules ? rules->GetXPByRarity(card->Rarity) : 0};
      reward.HasLevelledUp = _userData.DonateCard(*card, reward.Experience, reward.Gold, given.RequestId);
    }
    _userData.SaveState();
  });
  return reward;
}

void DonationsController::AutoDonate(TypeDonation typeDonation, AutoDonateDelegate callbackDonateCard) {
  const auto& settings = _userData.GetGameDataRef().GetAllianceGameData().Globals;
  Call(typeDonation == TypeDonation::MANA ? "donation.mana.auto_donate" : "donation.card.auto_donate",
       MakeDic({{"user_name", LocalizeIfKey(settings.GetString("autoDonationsName", kAutoDonateName))}}),
       {this,
        [=](const Error& error, const Args&, const Kwargs&) { callbackDonateCard(typeDonation, error); }});
}

// ---- the inbox

void DonationsController::ParseDonationsInfo(const AttrDic& donations) {
  const auto cards = donations.Get("cards")->AsDic();
  const auto mana = donations.Get("mana")->AsDic();
  _donationsModel.InitInfo(cards->Get<int>("current_donation_weight"),
                           ReadEnd(*cards, "max_donation_reset_ts"), ReadEnd(*cards, "request_reset_ts"),
                           ReadEnd(*mana, "request_reset_ts"));
  _unconfirmedCards.Load(*donations.Get("credited")->AsList());
  ParseDonationsInBox(donations);
}

void DonationsController::ParseDonationsInBox(const AttrDic& donations) {
  _inbox.clear();
  const auto parse = [&](const char* part, TypeDonation typeDonation) {
    for (const auto& element : donations.Get(part)->AsDic()->Get("inbox")->AsList()->GetElements()) {
      const auto donation = element->AsDic();
      _inbox.push_back({.Type = typeDonation,
                        .UserId = donation->Get<std::string>("user_id"),
                        .UserName = donation->Get<std::string>("user_name"),
                        .RequestId = donation->Get<std::string>("request_id"),
                        .CardId = typeDonation == TypeDonation::CARD ? donation->Get<int>("card_id") : 0,
                        .TimeStamp = donation->Get<std::int64_t>("time"),
                        .Number = donation->Get<int>("number")});
    }
  };
  parse("cards", TypeDonation::CARD);
  parse("mana", TypeDonation::MANA);
}

void DonationsController::InitDonationsInBox() {
  if (std::exchange(_isLoadingInbox, true)) return;
  Call("donation.inbox", MakeDic(),
       {this, [this](const Error& error, const Args&, const Kwargs& reply) { OnInbox(error, reply); }});
}

void DonationsController::OnInbox(const Error& error, const Kwargs& reply) {
  _isLoadingInbox = false;
  Credited cards = _unconfirmedCards.Cards;
  Credited mana = _unconfirmedMana;
  const bool isLoaded = !error.HasError() && reply;
  if (isLoaded) {
    ParseDonationsInBox(*reply->Get("result")->AsDic()->Get("donations")->AsDic());
    // What the inbox no longer holds is settled.
    _unconfirmedCards.Cards.clear();
    _unconfirmedMana.clear();
  }

  const std::vector<DonationInBox> inbox = std::exchange(_inbox, {});
  for (const DonationInBox& donation : inbox) {
    Credited& credited = donation.Type == TypeDonation::MANA ? mana : cards;
    const auto before = std::ranges::find_if(credited, [&](const auto& credit) {
      return credit.Donor == donation.UserId && credit.RequestId == donation.RequestId &&
             (donation.Number == 0 || credit.Number == donation.Number);
    });
    if (before == credited.end()) {
      Credit(donation);
    } else {
      if (isLoaded)
        GetUnconfirmed(donation.Type).push_back({donation.UserId, donation.RequestId, donation.Number});
      credited.erase(before);
    }
  }
  if (!inbox.empty()) {
    ConfirmCredit(TypeDonation::CARD);
    ConfirmCredit(TypeDonation::MANA);
  }
  EventProcessAfterBackground();
}

void DonationsController::Credit(const DonationInBox& donation) {
  // A new card saves the game by itself.
  GetUnconfirmed(donation.Type).push_back({donation.UserId, donation.RequestId, donation.Number});
  const bool isMana = donation.Type == TypeDonation::MANA;
  if (isMana) {
    _donationsModel.AddMana();
  } else if (const auto* card = _userData.GetGameDataRef().FindUnitById(donation.CardId)) {
    _userData.AddUnitCards(card->Type, 1, {"Donation", donation.RequestId});
  }

  DonationAmount& received = (isMana ? _manaReceived : _cardsReceived)[donation.UserId];
  if (received.Amount++ == 0) {
    received.UserName = donation.UserName;
    received.CardId = donation.CardId;
  }
}

DonationsController::Credited& DonationsController::GetUnconfirmed(TypeDonation typeDonation) {
  return typeDonation == TypeDonation::MANA ? _unconfirmedMana : _unconfirmedCards.Cards;
}

void DonationsController::ConfirmCredit(TypeDonation typeDonation) {
  const bool isMana = typeDonation == TypeDonation::MANA;
  const auto list = Engine::Make<Quarrow::Attributes::AttrList>();
  for (const auto& credit : GetUnconfirmed(typeDonation)) {
    list->Add(
        MakeDic({{"user_id", credit.Donor}, {"request_id", credit.RequestId}, {"number", credit.Number}}));
  }
  const auto onReply = [this, typeDonation, credited = GetUnconfirmed(typeDonation)](
                           const Error& error, const Args&, const Kwargs&) {
    if (error.HasError()) return;
    Credited& unconfirmed = GetUnconfirmed(typeDonation);
    for (const auto& credit : credited) {
      const auto settled = std::ranges::find(unconfirmed, credit);
      if (settled != unconfirmed.end()) unconfirmed.erase(settled);
    }
  };
  const Callback<void()> confirm(this, [this, isMana, list, onReply] {
    Call(isMana ? "donation.mana.inbox.reset" : "donation.card.inbox.reset", MakeDic({{"credited", list}}),
         {this, onReply});
  });
  isMana ? confirm() : _userData.SaveState(confirm);
}

void DonationsController::OnMessageAdded(int index) {
  const auto message = _chatRoom.GetCustomMessages().GetCustomMessage(index);
  const bool isMana = message->Type == AllianceNetworkKeys::NotificationTypePerformedMana;
  if (!isMana && message->Type != AllianceNetworkKeys::NotificationTypePerformedCard) return;
  const AlliancePtr alliance = _socialService.GetAllianceData();
  if (!alliance || !message->CustomNotificationDonation || !message->MessageData) return;

  const TypeDonation typeDonation = isMana ? TypeDonation::MANA : TypeDonation::CARD;
  const std::string& requester = message->CustomNotificationDonation->RequesterUserId;
  const std::string& donor = message->MessageData->PlayerId;
  const auto request = alliance->GetRequestDonation(requester, typeDonation);
  if (!request) return;
  const int cardId = isMana ? 0 : static_cast<const RequestCardDonation&>(*request).CardId;
  request->AddDonationReceived(donor, 1);
  if (requester == AllianceUtils::GetUserId()) {
    Credit({.Type = typeDonation,
            .UserId = donor,
            .UserName = message->MessageData->PlayerName,
            .RequestId = message->CustomNotificationDonation->RequestId,
            .CardId = cardId,
            .Number = message->CustomNotificationDonation->Number});
    ConfirmCredit(typeDonation);
  }
  EventProcessDonation(requester, donor, cardId, typeDonation);
}

void DonationsController::AddDebugMana(int mana) {
  for (; mana > 0; mana--) _donationsModel.AddMana();
}

// ---- notices

void DonationsController::ShowNotifications() {
  ShowTally(_cardsReceived, TypeDonation::CARD);
  ShowTally(_manaReceived, TypeDonation::MANA);
  for (const std::string& notice : std::exchange(_pendingNotices, {})) Notify(notice);
}

void DonationsController::ShowTally(Tally& tally, TypeDonation typeDonation) const {
  for (const auto& [donor, received] : std::exchange(tally, {})) {
    const std::string name =
        received.UserName == kAutoDonateName ? AllianceUtils::GetLocalizedMemberRank(0) : received.UserName;
    Notify(typeDonation == TypeDonation::MANA
               ? Localize("CHAT_NOTIFICATION_FLOATING_DONATION_MANA_KEY", name, received.Amount)
               : Localize("CHAT_NOTIFICATION_FLOATING_DONATION_CARD_KEY", name, received.Amount,
                          GetCardName(_userData, received.CardId)));
  }
}

}  // namespace KT::Social::Alliances
