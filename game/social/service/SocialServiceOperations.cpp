// Loading and searching alliances, joining and leaving them, and managing members.

#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/members/Ranks.h"
#include "framework/social/players/SocialManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/UserData.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendQuery.h"
#include "game/services/backend/HttpRequestFactory.h"
#include "game/services/backend/ILoginService.h"
#include "game/social/AllianceUtils.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/model/MemberProfile.h"
#include "game/social/service/SocialService.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Services {
namespace {

using Quarrow::Attributes::MakeDic;
using Quarrow::Social::AllianceBasicData;
using Quarrow::Social::AlliancePlayerBasic;
using Quarrow::Social::JoinExtraData;
using Quarrow::Social::SocialPlayer;

/// That of a member who is to go.
constexpr int kNoRank = -1;

/// Keeps a request that has just been made. One that failed inside the call has none, and may have led to
/// another one.
template <class Slot, class Request>
void Keep(Slot& slot, Request request) {
  if (request) slot = std::move(request);
}

std::string Choose(const std::vector<std::string>& texts) {
  if (texts.empty()) return {};
  return Engine::At(texts, Quarrow::Utils::RandomUtils::Range(0, static_cast<int>(texts.size())));
}

}  // namespace

// ---- loads

void SocialService::Load(const std::string& id, bool cachingAlliance, bool reloadChest) {
  if (id.empty()) return;
  if (TutorialAllianceBasicData && id == TutorialAllianceBasicData->Id)
    return CompleteLoad(cachingAlliance, {}, GetTutorialAlliance());
  if (_wampRequest) return;
  if (!WebsocketIsConnected()) return CompleteLoad(true, {}, nullptr);
  const auto onReply = [=, this](const Error& error,
                                 const std::shared_ptr<Quarrow::Social::Alliance>& alliance) {
    _wampRequest = nullptr;
    OnAllianceInfo(error, std::dynamic_pointer_cast<KTAlliance>(alliance), cachingAlliance, reloadChest);
  };
  Keep(_wampRequest, _alliancesManager.LoadAllianceInfo(id, {this, onReply}));
}

void SocialService::OnAllianceInfo(const Error& error, const AlliancePtr& alliance, bool cachingAlliance,
                                   bool reloadChest) {
  if (error.HasError() || !WebsocketIsConnected()) return CompleteLoad(cachingAlliance, error, alliance);
  // The player may have left it while the request was on its way.
  const bool isOwn = cachingAlliance && alliance && alliance->HasMember(AllianceUtils::GetUserId());
  if (cachingAlliance) RegisterAlliance({}, isOwn ? alliance : nullptr);
  if (isOwn) {
    _userData.AllianceTierShop = alliance->Level;
    auto& donations = _donationsController->GetDonationsModel();
    donations.InitDonationCards(alliance->GetDonations(TypeDonation::CARD));
    donations.InitDonationMana(alliance->GetDonations(TypeDonation::MANA));
  }
  if (!reloadChest || !HaveAlliance()) return CompleteLoad(cachingAlliance, error, alliance);
  _afterChest.push_back(
      {this, [=, this](const Error& chestError) { CompleteLoad(cachingAlliance, chestError, alliance); }});
  GetAllianceChestInfo();
}

void SocialService::CompleteLoad(bool isOwn, const Error& error, const AlliancePtr& alliance) {
  if (!isOwn) {
    EventAllianceSearchedLoaded(error, alliance);
    // It may have taken the place of the own alliance's load.
    return CheckReloadAllianceInfo();
  }
  _userData.UpdateChestModel();
  _userData.GetShopDataModel().GetShopCardsModel().RefreshCards({}, false);
  // What these start may wait for a load in its turn.
  const LoadHandler afterCheck = std::exchange(_afterCheck, {});
  // While the chest was awaited, more may have happened, and another load be on its way for that.
  const std::vector<LoadHandler> afterLoad =
      _wampRequest ? std::vector<LoadHandler>() : std::exchange(_afterLoad, {});
  EventAllianceLoaded(error, alliance);
  afterCheck(error, alliance);
  for (const LoadHandler& handler : afterLoad) handler(error, alliance);
}

AlliancePtr SocialService::GetTutorialAlliance() {
  if (_tutorialAlliance) return _tutorialAlliance;
  const auto& listed = *TutorialAllianceBasicData;
  const auto& leagues = _gameData.GetLeagues();
  const auto& training = *Engine::Require(leagues.GetTrainingLeagueModel());

  _tutorialAlliance = std::make_shared<KTAlliance>();
  static_cast<Quarrow::Social::AllianceData&>(*_tutorialAlliance) = listed;
  static_cast<::KT::Social::Alliances::KTAllianceProperties&>(*_tutorialAlliance) = listed;
  _tutorialAlliance->Description = LocalizeIfKey(Choose(training.AllianceDescriptions));

  const auto leader = std::make_shared<SocialPlayer>();
  const auto basicData = std::make_shared<SocialPlayer::BasicData>();
  basicData->Name = LocalizeIfKey(Choose(training.AllianceLeaders));
  basicData->Uid = "0";
  basicData->Score = 1;
  const auto member = std::make_shared<KTAllianceMemberBasicData>();
  if (const auto* first = leagues.GetFirstLeague()) member->LeagueID = first->LeagueID;
  member->DailyChestContributions = member->WeeklyChestContributions = member->WeeklyCardDonations = 1;
  member->Country = listed.CountryCode;
  leader->AddComponent(basicData);
  leader->AddComponent(std::make_shared<AlliancePlayerBasic>());
  leader->AddComponent(member);
  _tutorialAlliance->AddMember(leader);
  return _tutorialAlliance;
}

void SocialService::CheckReloadAllianceInfo() {
  if (NeedReloadAllianceInfo()) LoadAllianceWithChest(GetAllianceId());
}

void SocialService::GetAllianceChestInfo() {
  if (_wampChestRequest) return;
  Keep(
      _wampChestRequest,
      _connection.Call("alliance_chest.info", nullptr, nullptr,
                       {this, [this](const Error& error, const auto&, const std::shared_ptr<AttrDic>& reply) {
                          _wampChestRequest = nullptr;
                          OnAllianceChestInfo(error, reply);
                        }}));
}

void SocialService::OnAllianceChestInfo(const Error& error, const std::shared_ptr<AttrDic>& reply) {
  if (!error.HasError() && reply) {
    const auto& settings = _gameData.GetAllianceGameData().Globals;
    _allianceChestData = std::make_unique<AllianceChestData>(
        *reply, settings.GetInt("alliance_chest_time", 0),
        settings.GetInt(Model::Game::AllianceData::AllianceChestInfo::kMinContributions, 0));
  }
  if (_allianceChestData && _allianceData && _userData.CurrentAllianceChestId != _allianceChestData->Id) {
    _userData.CurrentAllianceChestContributions = _allianceData->TotalDailyContributions;
    _userData.CurrentAllianceChestId = _allianceChestData->Id;
  }
  EventAllianceChestReloadEvent(error);
  for (const ErrorDelegate& handler : std::exchange(_afterChest, {})) handler(error);
}

void SocialService::RefreshChestLobby(const Action& onRefused) {
  if (AllianceUtils::GetFinalChestTime() > 0 || !HaveAlliance()) return;
  const std::string id = GetAllianceId();
  _connection.Call("alliance.chest.process", nullptr, MakeDic({{"alliance_id", id}}),
                   {this, [this, id, onRefused](const Error& error, const auto&, const auto&) {
                      if (error.HasError()) return onRefused();
                      // A load that is under way may bring no chest, and one that fails asks for none.
                      _afterLoad.push_back({this, [this](const Error&, const AlliancePtr&) {
                                              if (AllianceUtils::GetFinalChestTime() <= 0)
                                                GetAllianceChestInfo();
                                            }});
                      LoadAllianceWithChest(id);
                    }});
}

void SocialService::FollowChest() {
  constexpr std::int64_t kRetrySeconds = 60;
  const std::int64_t now = Quarrow::Utils::TimeUtils::GetTimestamp();
  if (!_allianceChestData || AllianceUtils::GetFinalChestTime() > 0) {
    _nextChestAt = now;
  } else if (now >= _nextChestAt) {
    _nextChestAt = now + kRetrySeconds;
    RefreshChestLobby();
  }
}

void SocialService::RemoveCallbackSearchAlliances() {
  if (const Request request = std::exchange(_wampRequest, nullptr)) request->Dispose();
}

void SocialService::SearchAlliances(const KTAlliancesSearch& search, SearchCallback callback) {
  RemoveCallbackSearchAlliances();
  Keep(_wampRequest,
       _alliancesManager.LoadSearch(search, {this, [this, callback](const Error& error, const auto& found) {
                                               _wampRequest = nullptr;
                                               callback(error, found);
                                               CheckReloadAllianceInfo();
                                             }}));
}

void SocialService::ShowMemberStats(const std::string& userId, MemberStatsCallback callbackGetMemberStats) {
  auto request = HttpRequestFactory::CreateHttpRequest();
  ServiceLocator::GetLoginService()->BasicSetupHttpRequest(request, MemberProfile::kMemberStatQuery);
  request.SetMethod(Quarrow::Network::HttpRequest::MethodType::GET);
  request.AddParam(MemberProfile::kMemberStateKey, userId);
  const auto onResponse = [=](const Quarrow::Network::HttpResponse& response) {
    const auto reply = BackendQuery::ReadOrNotify(response);
    if (!reply) return callbackGetMemberStats(nullptr);
    callbackGetMemberStats(
        ::KT::Social::Alliances::MemberProfileUtils::CreateMemberProfile(*reply->AsDic(), userId));
  };
  _statsRequest = std::make_unique<Watched>();
  ServiceLocator::GetHttpClient()->Send(std::move(request), {_statsRequest.get(), onResponse});
}

// ---- founding, joining and leaving

auto SocialService::AwaitEntry(ErrorDelegate callback) -> ErrorDelegate {
  _isEntering = true;
  return {this, [this, callback = std::move(callback)](const Error& error) {
            _isEntering = false;
            // A load of the alliance that the player has left for this one would refuse the new one's.
            if (!error.HasError()) RemoveCallbackSearchAlliances();
            callback(error);
          }};
}

void SocialService::CreateAlliance(std::shared_ptr<const KTAlliance> alliance, ErrorDelegate callback) {
  _alliancesManager.CreateAlliance(std::move(alliance), AwaitEntry(std::move(callback)));
}

void SocialService::EditAlliance(std::shared_ptr<const KTAlliance> alliance, ErrorDelegate callback) {
  if (!_allianceData) return callback(Error("There is no alliance to edit"));
  _alliancesManager.EditAlliance(_allianceData, std::move(alliance), std::move(callback));
}

const char* SocialService::FindRefusal(const KTAlliance& alliance, int accessType) const {
  if (alliance.AccessType != accessType) return "ALLIANCE_REFUSAL_TYPE_KEY";
  if (alliance.Requirement > _userData.GetTrophies()) return "ALLIANCE_REFUSAL_TROPHIES_KEY";
  return AllianceUtils::IsFull(alliance) ? "HUD_ALLIANCE_NOTIFICATION_ALLIANCE_FULL_KEY" : nullptr;
}

void SocialService::JoinAlliance(const KTAlliance& allianceData, const std::string& message,
                                 const ErrorText& cbkError, const Action& callbackSuccess) {
  const int accessType = allianceData.AccessType;
  const auto join = [=, this, id = allianceData.Id] {
    SendJoinRequest(id, accessType, message, cbkError, callbackSuccess);
  };
  if (!HaveAlliance()) return join();
  // The player may have looked at the alliance for long, and an own one can end with this step.
  const auto onLoaded = [=, this](const Error& error,
                                  const std::shared_ptr<Quarrow::Social::Alliance>& loaded) {
    _isEntering = false;
    if (error.HasError()) return cbkError(error.Msg);
    const auto& alliance = dynamic_cast<const KTAlliance&>(*loaded);
    if (const char* refusal = FindRefusal(alliance, accessType)) return cbkError(refusal);
    if (HaveAlliance()) LeaveAlliance(true, cbkError);
    join();
  };
  _isEntering = true;
  _alliancesManager.LoadAllianceInfo(allianceData.Id, {this, onLoaded});
}

void SocialService::SendJoinRequest(const std::string& allianceId, int accessType, const std::string& message,
                                    const ErrorText& clbkError, const Action& callbackSuccess) {
  const auto alliance = std::make_shared<AllianceBasicData>();
  alliance->Id = allianceId;
  alliance->AccessType = accessType;
  JoinExtraData data;
  data.Message = message;
  const bool isPublic = _alliancesManager.GetAccessTypes()->IsPublic(accessType);
  const ErrorDelegate onReply{this, [=, this](const Error& error) {
                                if (error.HasError()) return clbkError(error.Msg);
                                callbackSuccess();
                                if (isPublic) LoadAllianceWithChest(GetAllianceId());
                              }};
  _alliancesManager.JoinAlliance(alliance, isPublic ? AwaitEntry(onReply) : onReply, data);
}

void SocialService::LeaveAlliance(bool notifyEvent, const ErrorText& clbkError) {
  EventLeaveAlliance();
  const auto onReply = [this, clbkError](const Error& error) {
    if (!error.HasError()) return RegisterAlliance({}, nullptr);
    clbkError(error.Msg);
    // The chat has forgotten the alliance already.
    CheckReloadAllianceInfo();
  };
  _alliancesManager.LeaveAlliance({this, onReply}, notifyEvent);
}

void SocialService::AddPendingRequest(KTAlliance& alliance) {
  const auto& player = _socialManager.GetLocalPlayer();
  if (!player->HasComponent<KTAllianceMemberBasicData>())
    player->AddComponent(std::make_shared<KTAllianceMemberBasicData>());
  auto& candidate = *player->GetComponent<KTAllianceMemberBasicData>();
  candidate.TimeStampCandidate = Quarrow::Utils::TimeUtils::GetTimestamp();
  candidate.IsRejected = false;
  alliance.RemoveCandidate(player->GetUid());
  alliance.AddCandidate(player);
}

// ---- managing members

void SocialService::AcceptRequest(const std::string& memberId, const ErrorDelegate& callbackError,
                                  const Action& callbackSuccess) {
  const auto onReply = [=, this](const Error& error) {
    if (error.HasError()) return callbackError(error);
    callbackSuccess();
    if (_allianceData) _allianceData->AcceptCandidate(memberId);
    LoadAllianceWithChest(GetAllianceId());
  };
  _alliancesManager.AcceptCandidate(memberId, {this, onReply});
}

void SocialService::RejectRequest(const std::string& memberId, const ErrorDelegate& callbackError,
                                  const Action& callbackSuccess) {
  const auto onReply = [=, this](const Error& error) {
    if (error.HasError()) return callbackError(error);
    callbackSuccess();
    MarkRejected(memberId);
  };
  _alliancesManager.DeclineCandidate(memberId, {this, onReply});
}

void SocialService::MarkRejected(const std::string& candidateId) {
  const auto candidate = _allianceData ? _allianceData->GetCandidate(candidateId) : nullptr;
  auto* data = candidate ? candidate->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  if (data) data->IsRejected = true;
}

void SocialService::PromoteMemberAlliance(const std::string& memberId, int typeRole,
                                          ErrorDelegate clbkError) {
  if (const ErrorDelegate onReply = ShareAnswer({memberId, typeRole}, std::move(clbkError)))
    _alliancesManager.PromoteMember(memberId, typeRole, onReply);
}

void SocialService::KickMemberAlliance(const std::string& memberId, ErrorDelegate clbkError) {
  if (const ErrorDelegate onReply = ShareAnswer({memberId, kNoRank}, std::move(clbkError)))
    _alliancesManager.KickMember(memberId, onReply);
}

auto SocialService::ShareAnswer(const MemberChange& change, ErrorDelegate callback) -> ErrorDelegate {
  // A rank counts from the one that the member had when the menu opened. Whoever is to go, goes from any.
  const auto isOther = [&change](const auto& awaited) {
    return awaited.first.first == change.first && awaited.first != change;
  };
  if (change.second != kNoRank && std::ranges::any_of(_awaitedChanges, isOther)) return {};
  std::vector<ErrorDelegate>& awaiting = _awaitedChanges[change];
  awaiting.push_back(std::move(callback));
  if (awaiting.size() > 1) return {};
  return {this, [this, change](const Error& error) {
            const auto answered = _awaitedChanges.extract(change);
            for (const ErrorDelegate& handler : answered.mapped()) handler(error);
          }};
}

void SocialService::InviteMemberToOurAlliance(const std::string& candidateUid, ErrorDelegate clbkError) {
  if (_allianceData && !_allianceData->Id.empty())
    _alliancesManager.InviteMemberToAlliance(candidateUid, _allianceData->Id, std::move(clbkError));
}

void SocialService::AcceptInvite(const std::string& messageID, const std::string& candidateUid,
                                 std::shared_ptr<const AllianceBasicData> data, const JoinExtraData& extra,
                                 ErrorDelegate callback) {
  _alliancesManager.AcceptInvite(messageID, candidateUid, std::move(data), extra,
                                 AwaitEntry(std::move(callback)));
}

void SocialService::RejectInvite(const std::string& messageID, const std::string& candidateUid,
                                 ErrorDelegate callback) {
  _alliancesManager.RejectInvite(messageID, candidateUid, std::move(callback));
}

void SocialService::RefreshCandidates(KTAlliance& alliance, const KTAllianceChatMessage& chatMessage) {
  if (!chatMessage.RequestJoinData || !chatMessage.MessageData) return;
  const auto basicData = std::make_shared<SocialPlayer::BasicData>();
  basicData->Uid = chatMessage.RequestJoinData->PlayerId;
  basicData->Name = chatMessage.MessageData->PlayerName;
  const auto membership = std::make_shared<AlliancePlayerBasic>();
  membership->Id = alliance.Id;
  const auto request = std::make_shared<KTAllianceMemberBasicData>();
  request->TimeStampCandidate = chatMessage.RequestedAtTimeStamp;
  request->MessageRequest = chatMessage.Text;

  const auto candidate = std::make_shared<SocialPlayer>();
  candidate->AddComponent(request);
  candidate->AddComponent(basicData);
  candidate->AddComponent(membership);
  alliance.RemoveCandidate(basicData->Uid);
  alliance.AddCandidate(candidate);
}

}  // namespace KT::Common::Services
