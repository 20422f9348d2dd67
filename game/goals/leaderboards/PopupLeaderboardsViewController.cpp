#include "game/goals/leaderboards/PopupLeaderboardsViewController.h"

#include "framework/attributes/AttrList.h"
#include "game/events/AllianceEvents.h"
#include "game/events/Dispatch.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapCover.h"
#include "game/hud/MapHud.h"
#include "game/map/HomeMap.h"
#include "game/model/GlobalsModel.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/progress/FacebookIncentive.h"
#include "game/rewards/CollectChest.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendQuery.h"
#include "game/social/AllianceUtils.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/ui/helpers/Extensions.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

constexpr float kWaitToUpdateForceSeason = 0.5f;

}  // namespace

PopupLeaderboardsViewController::PopupLeaderboardsViewController()
    : PopupViewController("Common/Popups/PopupLeaderboardsView", Localize("HUD_LEADERBOARDS_KEY")) {}

// ---- opening and closing ----

void PopupLeaderboardsViewController::ShowView() {
  if (IsShown()) return;
  _backAction.Take({this, &PopupLeaderboardsViewController::HideView});
  PopupViewController::ShowView();
  MapCover::RestAsItIs();
}

void PopupLeaderboardsViewController::InitViewData() {
  PopupViewController::InitViewData();
  _presenter = &GetPresenter<View>();
  _presenter->TabButtonTouch.Add({this, &PopupLeaderboardsViewController::OnTabTouch});
  _presenter->PlayerRowEventTouch.Add({this, &PopupLeaderboardsViewController::OnTapLeaderBoardPlayer});
  _presenter->AllianceRowEventTouch.Add({this, &PopupLeaderboardsViewController::OnTapLeaderBoardAlliance});
  _presenter->OnAlliancesRewardsTouchEvent.Add(
      {this, &PopupLeaderboardsViewController::OnAlliancesRewardsTouch});
  _presenter->OnForceSeasonEndEvent.Add({this, &PopupLeaderboardsViewController::OnForceSeasonEnd});
  _presenter->FacebookButtonTouch.Add({this, &PopupLeaderboardsViewController::OnFacebookButtonTouch});
  _presenter->GooglePlayButtonTouch.Add({this, &PopupLeaderboardsViewController::OnGooglePlayButtonTouch});
  _presenter->InitRewards(FacebookIncentive::GetRewards());
  _presenter->ShowTab(TabType::Global);
  _showing = std::make_unique<Watched>();
  Listen<Events::OpenAllianceFromProfile>({_showing.get(), [this](const auto&) { CloseLeaderBoard(); }});
  if (const auto social = ServiceLocator::GetSocialService(); social) {
    social->EventAllianceNotify.Add(
        {_showing.get(), [this](const auto&...) { _presenter->ShowTournament(); }});
    social->EventKickMember.Add({_showing.get(), [this](const auto&...) { _presenter->ShowTournament(); }});
  }
  UpdateLeaderboardsCommands();
}

void PopupLeaderboardsViewController::HideView() {
  _showing = nullptr;
  _friendsRequest = nullptr;
  _backAction.Release();
  PopupViewController::HideView();
  MapCover::WakeUnlessCovered();
}

// ---- the rankings of players and alliances ----

void PopupLeaderboardsViewController::UpdateLeaderboardsCommands() {
  RequestLeaderboard(TabType::Global, CountryTab::Local);
  RequestLeaderboard(TabType::Global, CountryTab::Global);
  RequestLeaderboard(TabType::Alliances, CountryTab::Local);
  RequestLeaderboard(TabType::Alliances, CountryTab::Global);
}

void PopupLeaderboardsViewController::RequestLeaderboard(TabType type, CountryTab country) {
  const bool isForPlayers = type == TabType::Global;
  std::string path = isForPlayers ? "query/leaderboard" : "query/alliance.leaderboard";
  if (country == CountryTab::Local) path += ".local";
  auto request = BackendQuery::Make(path);
  if (country == CountryTab::Local) request.AddQueryParam("country_code", _userData->GetCountryCode());
  const auto onAnswer = [this, isForPlayers, type, country](const Answer& answer) {
    Leaderboards::Leaderboard ranking(*answer->AsDic(), isForPlayers ? "user" : "own");
    _presenter->InitializeRanking(type, country, std::move(ranking));
  };
  Send(std::move(request), *_showing, {this, onAnswer});
}

void PopupLeaderboardsViewController::Send(Quarrow::Network::HttpRequest request, Watched& guard,
                                           Callback<void(const Answer&)> onAnswer) {
  const auto onResponse = [this, onAnswer](const Quarrow::Network::HttpResponse& response) {
    const auto answer = BackendQuery::ReadOrNotify(response);
    if (answer) return onAnswer(answer);
    // A player's menu or profile may lie over the list.
    Raise(Events::ForceCloseAlliance());
    HideView();
  };
  ServiceLocator::GetHttpClient()->Send(std::move(request), {&guard, onResponse});
}

void PopupLeaderboardsViewController::OnForceSeasonEnd() {
  // The season may end while the popup fades out.
  if (!_showing) return;
  const auto onReply = [this](const Answer&, const Quarrow::Base::Error& error) {
    if (error.HasError()) return;
    ExecuteAfterDelay(*_presenter, kWaitToUpdateForceSeason, {_showing.get(), [this] {
                                                                _presenter->ForgetTournaments();
                                                                UpdateLeaderboardsCommands();
                                                              }});
  };
  AllianceUtils::RequestForceEndSeasonCommand(_presenter->GetCurrentSeasonID(), {_showing.get(), onReply});
}

// ---- touches ----

void PopupLeaderboardsViewController::OnTabTouch(TabType type) {
  _presenter->ShowTab(type);
  if (type == TabType::Friends) OnFriendsTabTouch();
}

void PopupLeaderboardsViewController::OnTapLeaderBoardPlayer(const std::string& userId,
                                                             const std::string& userName,
                                                             const Vector3& place) {
  Make<TooltipMemberController>(TooltipMemberTarget{.MemberId = userId,
                                                    .NameMember = userName,
                                                    .Position = place,
                                                    .MinPosition = _presenter->GetMinPositionScrollView(),
                                                    .MaxPosition = _presenter->GetMaxPositionScrollView(),
                                                    .Depth = _presenter->GetBaseViewDepth() + 100})
      ->ShowView();
}

void PopupLeaderboardsViewController::OnTapLeaderBoardAlliance(const std::string& allianceId,
                                                               const std::string&, const Vector3&) {
  HideView();
  // The lesson about alliances begins on the map, as from the chest bar.
  if (_guiController->IsAnyViewOpen() && HomeMap::IsAllianceTutorialDue())
    return RaiseCollectChest(ChestScreens::Close);
  const Service<Model::User::IAllianceMembership> membership;
  ServiceLocator::GetMapHud()->GetHud()->OpenAlliancesFromProfile(
      allianceId, membership && membership->GetAllianceId() == allianceId);
}

void PopupLeaderboardsViewController::OnAlliancesRewardsTouch() {
  const auto social = ServiceLocator::GetSocialService();
  if (!social || !social->WebsocketIsConnected())
    return Notify(Localize("HUD_LEADERBOARD_NOT_LOADED_ALLIANCES_KEY"));
  HideView();
  const Service<Model::User::IAllianceMembership> membership;
  if (HUD::HasAlliance())
    ServiceLocator::GetMapHud()->GetHud()->OpenAlliancesRewardsFromProfile(membership->GetAllianceId());
}

void PopupLeaderboardsViewController::CloseLeaderBoard() {
  HideView();
  // Without a connection the alliance hasn't opened.
  if (_guiController->IsAnyViewOpen()) MapCover::Clear();
}

}  // namespace KT::Common::UI::Popups::Controllers
