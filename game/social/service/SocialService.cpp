#include "game/social/service/SocialService.h"

#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/services/backend/SeasonWatcher.h"
#include "game/social/AllianceUtils.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AllianceGiftsEvents.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"

namespace KT::Common::Services {
namespace {

using Quarrow::Attributes::MakeDic;
using Quarrow::Social::AlliancePlayerBasic;

constexpr int kMaxRetriesOnError = 5;

}  // namespace

SocialService::SocialService(const Model::Game::GameData& gameData, Model::User::UserData& userData,
                             Quarrow::AppEvents::IAppEvents& appEvents,
                             Quarrow::Social::SocialManager& socialManager,
                             Quarrow::Social::AlliancesManager& alliancesManager, ChatRoomAlliance& chatRoom,
                             Quarrow::Connection::ConnectionManager& connection)
    : _gameData(gameData),
      _userData(userData),
      _appEvents(appEvents),
      _socialManager(socialManager),
      _alliancesManager(alliancesManager),
      _chatRoom(chatRoom),
      _connection(connection),
      _donationsController(Make<DonationsController>(*this, userData, chatRoom, connection)),
      _allianceMessageCenter(Make<AlliancesMessageCenter>(connection)),
      _allianceGiftEvents(Make<Model::Game::AllianceGiftsEvents::AllianceGiftsEvents>(*this, gameData)) {
  AddListeners();
}

void SocialService::Init(int extraMana) {
  _donationsController->GetDonationsModel().SetManaBonus(extraMana);
  _allianceMessageCenter->UpdateMessages();
}

void SocialService::AddListeners() {
  _donationsController->EventProcessDonation.Add({this, &SocialService::OnDonationReceived});
  _alliancesManager.AllianceEvent.Add({this, &SocialService::NotifyAllianceEvent});
  _connection.OnConnected.Add({this, &SocialService::OnConnected});
  _connection.OnClosed.Add({this, &SocialService::OnClosed});
  _connection.OnNotificationReceived.Add({this, &SocialService::OnNotificationReceived});
  _appEvents.GetWillGoBackground().Add(0, {this, &SocialService::OnWillOnBackground});
  _appEvents.GetWasOnBackground().Add(0, {this, &SocialService::OnWasOnBackground});
}

void SocialService::RemoveListeners() {
  _donationsController->EventProcessDonation.Remove({this, &SocialService::OnDonationReceived});
  _alliancesManager.AllianceEvent.Remove({this, &SocialService::NotifyAllianceEvent});
  _connection.OnConnected.Remove({this, &SocialService::OnConnected});
  _connection.OnClosed.Remove({this, &SocialService::OnClosed});
  _connection.OnNotificationReceived.Remove({this, &SocialService::OnNotificationReceived});
  _appEvents.GetWillGoBackground().Remove(Action(this, &SocialService::OnWillOnBackground));
  _appEvents.GetWasOnBackground().Remove(Action(this, &SocialService::OnWasOnBackground));
}

void SocialService::Uninitialize() {
  _wasAlone = _wasAlone || !HaveAlliance();
  RemoveListeners();
}

void SocialService::Initialize() {
  RemoveListeners();
  AddListeners();
  // The player may have been dismissed during the battle.
  _wasDismissed = !HaveAlliance() && HaveAllianceLoaded();
  if (_wasDismissed) RegisterAlliance({}, nullptr);
  // Or accepted.
  if (std::exchange(_wasAlone, false) && HaveAlliance()) _hasJoined = true;
  if (WebsocketIsConnected()) CheckConnection();
}

// ---- what is known

bool SocialService::WebsocketIsConnected() const {
  return _connection.IsConnected();
}

bool SocialService::CanOpenAlliance() const {
  return WebsocketIsConnected() && !_isEntering && (!HaveAlliance() || HaveAllianceLoaded());
}

bool SocialService::NeedReloadAllianceInfo() const {
  // A search may have taken the place of a load that somebody waits for.
  const bool isAwaited = _afterCheck || !_afterLoad.empty();
  return HaveAlliance() && (isAwaited || !HaveAllianceLoaded()) && !IsPendingAllianceInfo() &&
         WebsocketIsConnected();
}

AlliancePlayerBasic& SocialService::GetPlayerBasicAlliance() const {
  return _alliancesManager.GetLocalBasicData();
}

const std::string& SocialService::GetAllianceId() const {
  return GetPlayerBasicAlliance().Id;
}

int SocialService::GetPlayerRank() const {
  return GetPlayerBasicAlliance().Rank;
}

bool SocialService::IsMemberInAlliance(const std::string& userId) const {
  return _allianceData && _allianceData->HasMember(userId);
}

bool SocialService::CanBeInvited(const std::string& userId, const std::string& allianceID) const {
  const std::string own = AllianceUtils::GetUserId();
  if (!HaveAlliance() || userId == own || allianceID == GetAllianceId() || IsMemberInAlliance(userId))
    return false;
  const auto member = _allianceData ? _allianceData->GetMember(own) : nullptr;
  return member &&
         _gameData.GetAllianceGameData().CanInvite(member->GetComponent<AlliancePlayerBasic>()->Rank);
}

void SocialService::RegisterAlliance(const Error& e, AlliancePtr alliance) {
  if (e.HasError()) return;
  _allianceData = std::move(alliance);
  const auto own = _allianceData ? _allianceData->GetMember(AllianceUtils::GetUserId()) : nullptr;
  if (!own) return;
  // Who has just joined knows the alliance's id alone.
  GetPlayerBasicAlliance() = *own->GetComponent<AlliancePlayerBasic>();
  _alliancesManager.GetLocalPrivateData().TotalMembers = static_cast<int>(_allianceData->GetMembers().size());
}

/// A search would refuse the load that comes now, and an open screen goes along.
void SocialService::FollowPlayerIntoAlliance() {
  RemoveCallbackSearchAlliances();
  _cbkSuccessJoinAllianceByRequest();
}

void SocialService::ForgetAlliance() {
  _alliancesManager.GetLocalPrivateData().ClearInfo();
  GetPlayerBasicAlliance().ClearInfo();
  RegisterAlliance({}, nullptr);
}

// ---- the connection

void SocialService::OnConnected() {
  CheckConnection();
  EventOnConnected();
}

void SocialService::OnClosed() {
  _afterCheck = {};
  EventOnClosed();
}

void SocialService::CheckConnection() {
  if (!_userData.IsMainTutorialCompleted()) return;
  // One that ended meanwhile has told nobody which trophies it took.
  if (const auto season = ServiceLocator::GetSeasonWatcher()) season->CheckSeasonEnd();
  CheckLoginAllianceState();
}

void SocialService::CheckLoginAllianceState() {
  const std::string own = AllianceUtils::GetUserId();
  if (own.empty()) return;
  _connection.Call("alliance.id", nullptr, MakeDic({{"user_id", own}}),
                   {this, [this](const Error& error, const auto&, const std::shared_ptr<AttrDic>& reply) {
                      OnAllianceId(error, reply);
                    }});
}

void SocialService::OnAllianceId(const Error& error, const std::shared_ptr<AttrDic>& reply) {
  if (error.HasError()) {
    // The next connection begins with a new check.
    if (!WebsocketIsConnected()) return;
    if (_numRetryAfterError++ < kMaxRetriesOnError) return CheckLoginAllianceState();
    AllianceUtils::ThrowGenericErrorMessage();
    return ServiceLocator::GetGameStateManager()->GameStateSyncError();
  }
  _numRetryAfterError = 0;
  if (reply) PayBills(*Quarrow::Connection::ConnectionManager::GetResult(reply)->Get("bills")->AsList());

  const std::string id = reply ? AllianceUtils::ParseAllianceLongId(*reply) : std::string();
  const bool isMember = !id.empty() && id != "0";
  const bool hasLost = HaveAlliance() && id != GetAllianceId();
  if (hasLost) ForgetAlliance();
  if ((std::exchange(_wasDismissed, false) || hasLost) && !isMember)
    EventKickMember(nullptr, AllianceUtils::GetUserId());
  if (!isMember) {
    _hasJoined = false;
    // Mates may have given something before they dismissed the player.
    return _donationsController->InitDonationsInBox();
  }
  if (!HaveAlliance() && HaveAllianceLoaded()) return;
  if (!HaveAlliance()) {
    _hasJoined = true;
    // From now on the alliance's screen waits for the load.
    GetPlayerBasicAlliance().Id = id;
    FollowPlayerIntoAlliance();
  }
  // Where the connection is lost before the load, the next check tells of it.
  _afterCheck = {this, &SocialService::OnCheckedAllianceLoaded};
  LoadAllianceWithChest(id);
}

void SocialService::PayBills(const Quarrow::Attributes::AttrList& bills) {
  for (const auto& element : bills.GetElements()) {
    const auto bill = element->AsDic();
    const auto id = bill->Get<std::string>("id");
    if (std::ranges::count(_userData.PaidBills, id) > 0) continue;
    const auto type = bill->Get<std::string>("type");
    if (type == "alliance") PayForAlliance(id);
    if (type == "donation") _donationsController->PayBill(*bill);
  }
}

void SocialService::PayForAlliance(const std::string& billId) {
  _userData.ChangeAtOnce([&] {
    _userData.PaidBills.push_back(billId);
    _userData.CreateAlliance();
    _userData.SaveState();
  });
}

void SocialService::OnCheckedAllianceLoaded(const Error& error, const AlliancePtr& /*alliance*/) {
  if (error.HasError() || !HaveAllianceLoaded()) return;
  InitAlliance();
  EventAfterBackground();
  if (!std::exchange(_hasJoined, false)) return;
  EventAllianceNotify(AllianceAction::JoinPrivateAlliance,
                      *MakeDic({{"user_name", AllianceUtils::GetUserId()}}));
}

void SocialService::InitAlliance() {
  _donationsController->InitDonationsInBox();
  EventInitAlliance();
}

}  // namespace KT::Common::Services
