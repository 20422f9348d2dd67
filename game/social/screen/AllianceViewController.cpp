#include "game/social/screen/AllianceViewController.h"

#include "engine/scene/World.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "game/events/AllianceEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/ShopEvents.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/leagues/screen/LeagueNRewardsViewController.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/social/AllianceUtils.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/screen/AllianceViewInfoPresenter.h"
#include "game/social/screen/AllianceViewPresenter.h"
#include "game/social/screen/SwitchControllerAlliance.h"
#include "game/social/service/SocialService.h"
#include "game/social/tabs/create/AllianceCreateController.h"
#include "game/social/tabs/create/AllianceViewCreatePresenter.h"
#include "game/social/tabs/gifts/AllianceGiftsController.h"
#include "game/social/tabs/gifts/AllianceGiftsPresenter.h"
#include "game/social/tabs/gifts/AllianceViewGiftsPresenter.h"
#include "game/social/tabs/lobby/AllianceLobbyController.h"
#include "game/social/tabs/lobby/AllianceViewLobbyPresenter.h"
#include "game/social/tabs/search/AllianceSearchController.h"
#include "game/social/tabs/search/AllianceSearchPresenter.h"
#include "game/social/tabs/search/AllianceViewSearchPresenter.h"
#include "game/social/tabs/tournament/AllianceTournamentController.h"
#include "game/social/tabs/tournament/AllianceViewTournamentPresenter.h"
#include "game/ui/question/QuestionDialogViewController.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipRequests.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
namespace {

using AllianceUtils::GetSocial;

/// Of the frame, on every tab: it ends where the column of tabs does.
constexpr int kHeight = 596;

}  // namespace

AllianceViewController::AllianceViewController() {
  Listen<Events::GetAllianceTutorialReward>({this, [this](const auto&) { OnGetAllianceTutorialReward(); }});
}

// ---- opening ----

void AllianceViewController::ShowView(bool forceScreen) {
  if (!CanShow()) {
    GetSocial().CheckReloadAllianceInfo();
    return std::exchange(_onCloseCallback, {})();
  }
  BaseViewController::ShowView();
  _map.Cover(true);
  _viewPresenter->SetIsAnimated(false);
  _viewPresenter->Show({this, [this] { _map.SwitchCameraOff(); }});
  if (!forceScreen) OpenOwnTab();
  if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController()) bar->OnTryToShowAllianceLevelUp();
  Raise(Events::OnAlliancesShown());
}

bool AllianceViewController::CanShow() const {
  if (!GetSocial().CanOpenAlliance()) {
    Notify(Localize("ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY"));
    return false;
  }
  const auto& player = *ServiceLocator::GetUserData();
  const Service<HUD::IHudTutorials> tutorials;
  if (player.IsAllianceTutorialCompleted() || !tutorials || tutorials->IsAllianceTutorialEnabled() ||
      !HUD::AreAlliancesUnlocked())
    return true;
  tutorials->TryToStartSomeAllianceTutorial();
  // It has nothing to teach to a player who has an alliance.
  return player.IsAllianceTutorialCompleted();
}

void AllianceViewController::ShowWithCloseCallback(Callback<void()> onClose) {
  _onCloseCallback = std::move(onClose);
  ShowView(false);
}

void AllianceViewController::ShowAllianceFromProfile(bool isMyAlliance, const std::string& allianceId) {
  if (!_viewPresenter) return;
  if (isMyAlliance) return OpenTab(ScreenAlliance::MEMBERS);
  auto& search = GetTab<AllianceSearchController>(ScreenAlliance::SEARCH_ALLIANCE);
  search.SetSearchIsProfile(true);
  OpenTab(ScreenAlliance::SEARCH_ALLIANCE);
  search.SetSearchIsProfile(false);
  search.ShowMembersInAlliance(allianceId);
}

void AllianceViewController::ShowAllianceRewardsFromProfile(const std::string& /*allianceId*/) {
  if (!_viewPresenter) return;
  OpenTab(ScreenAlliance::TOURNAMENT);
  RequestTournament(true);
}

void AllianceViewController::ShowGiftsTab() {
  if (_viewPresenter) OpenTab(ScreenAlliance::GIFTS);
}

void AllianceViewController::InitViewData() {
  CleanViewData();
  if (_viewPresenter) Engine::Destroy(_viewPresenter->GetObject());
  _viewPresenter = CreateView<AllianceViewPresenter>("BuildMap/GUI/Alliance/KTAllianceView");
  _viewPresenter->GetButtonSwitchController().SetGiftsNumber(
      GetSocial().GetAllianceMessageCenter().GetMessagesCount());
  MakeTabs();
  RegisterListeners();
  RegisterServiceListeners();
  _backKey.Take({this, &AllianceViewController::BackButton});
}

template <class Tab, class Presenter, class... Panels>
void AllianceViewController::MakeTab(ScreenAlliance which, Panels&... panels) {
  SceneObject& content = *_viewPresenter->GetContent(which).GetObject();
  const auto tab = Make<Tab>(*this, Views::GetPresenter<Presenter>(content), panels...);
  Views::KeepAlive(*_viewPresenter->GetObject(), tab);
  _tabs[static_cast<std::size_t>(which)] = tab.get();
}

void AllianceViewController::MakeTabs() {
  MakeTab<AllianceLobbyController, AllianceViewLobbyPresenter>(ScreenAlliance::ALLIANCE_INFO);
  MakeTab<AllianceCreateController, AllianceViewCreatePresenter>(ScreenAlliance::CREATE_ALLIANCE);
  MakeTab<AllianceMemberController, AllianceViewMemberPresenter>(ScreenAlliance::MEMBERS);
  MakeTab<AllianceTournamentController, AllianceViewTournamentPresenter>(ScreenAlliance::TOURNAMENT);
  MakeTab<AllianceGiftsController, AllianceViewGiftsPresenter>(
      ScreenAlliance::GIFTS,
      Views::GetPresenter<AllianceGiftsPresenter>(*_viewPresenter->GetGiftsPanel().GetObject()));
  MakeTab<AllianceSearchController, AllianceViewSearchPresenter>(
      ScreenAlliance::SEARCH_ALLIANCE,
      Views::GetPresenter<AllianceSearchPresenter>(*_viewPresenter->GetSearchPanel().GetObject()));
}

void AllianceViewController::RegisterListeners() {
  _listening = std::make_unique<Watched>();
  Watched* guard = _listening.get();
  auto& view = *_viewPresenter;
  view.BackButtonTouch.Add({guard, [this] { BackButton(); }});
  view.GetButtonSwitchController().Pressed.Add({guard, [this](ScreenAlliance tab) { OnTabPressed(tab); }});
  auto& info = view.GetAllianceViewInfoPresenter();
  info.EventJoinButtonTouch.Add({guard, [this] { OnPressedJoin(); }});
  info.EventLeaveButtonTouch.Add({guard, [this] { OnPressedLeave(); }});
  info.EventEditButtonTouch.Add({guard, [this] { ChangeTab(ScreenAlliance::CREATE_ALLIANCE); }});

  Listen<Events::AllianceGiftsBadge>({guard, [this](const auto& e) {
                                        _viewPresenter->GetButtonSwitchController().SetGiftsNumber(e.Number);
                                      }});
  Listen<Events::AllianceLockScreenEvent>(
      {guard, [this](const auto& e) { _viewPresenter->ShowBlockScreen(e.Locked); }});
  const auto onChest = [this](const Events::CollectChestEvent& e) {
    if (!e.DestroyView) return;
    // New cards are about to be shown on the map.
    _onCloseCallback = {};
    BaseViewController::HideView();
    DestroyView(false);
  };
  Listen<Events::CollectChestEvent>({guard, onChest});
  // The shop that sells what an alliance costs shows the map's purse, which this screen hides. The leagues,
  // which may lie below, bring their own.
  const auto showPurse = [](bool isShown) {
    if (_guiController->IsOpen<BuildMap::UI::Leagues::LeagueNRewardsViewController>()) return;
    auto& purse = *Engine::Require(ServiceLocator::GetMapHud()->GetHudBarsPresenter());
    isShown ? purse.ShowWithoutTransition() : purse.HideWithoutTransition();
  };
  Listen<Events::OpenShopEvent>({guard, [showPurse](const auto&) { showPurse(true); }});
  Listen<Events::CloseShopEvent>({guard, [showPurse](const auto&) { showPurse(false); }});
}

void AllianceViewController::RegisterServiceListeners() {
  Watched* guard = _listening.get();
  auto& social = GetSocial();
  const auto refreshInfo = [this](const AlliancePtr& alliance) { RefreshInfoPanel(alliance); };
  social.EventChangedRank.Add({guard, [this](const AlliancePtr&, bool) {
                                 if (_screenState == ScreenAlliance::MEMBERS)
                                   _viewPresenter->GetAllianceViewInfoPresenter().ReloadEditButton();
                               }});
  // The screen was closed to leave, and opened again before the answer.
  social.EventAllianceNotify.Add({guard, [this](AllianceAction action, const auto&) {
                                    if (action == AllianceAction::LeaveAlliance &&
                                        !_viewPresenter->GetButtonSwitchController().IsLocked())
                                      OpenOwnTab();
                                  }});
  social.SetCallbackJoinAlliance({guard, [this] { AwaitAlliance(); }});
  social.EventEditAllianceInfo.Add({guard, refreshInfo});
  social.EventChangeAllianceInfo.Add({guard, refreshInfo});
  // Mates have joined or left, a new week has begun, or the phone has slept.
  social.EventAllianceLoaded.Add({guard, [this](const auto&...) {
                                    if (const auto& own = GetSocial().GetAllianceData()) RefreshMembers(own);
                                    RefreshScore();
                                  }});
  social.EventKickMember.Add(
      {guard, [this](const auto& alliance, const auto& userId) { OnKickMember(alliance, userId); }});
  social.EventRefreshAlliance.Add({guard, [this] { RefreshScore(); }});
  social.EventOnClosed.Add({guard, [this] {
                              HideViewWithoutTransition(
                                  Localize(Keys::ALLIANCE_NOTIFICATION_WAIT_UNTIL_WEBSOCKET_READY));
                            }});
  social.EventWillOnBackground.Add({guard, [this] { HideViewWithoutTransition(); }});
  // Before the connection ends, and with it each call that waits: the view has gone by then.
  ServiceLocator::GetAppEvents()->GetGameWillRestart().Add(1, {guard, [this] { CleanViewData(); }});
}

SceneObject* AllianceViewController::GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic*) {
  if (!_viewPresenter) return nullptr;
  if (type == UIElementType::BackButton) return _viewPresenter->GetBackButton();
  if (type == UIElementType::JoinAlliance)
    return _viewPresenter->GetAllianceViewInfoPresenter().GetJoinButton();
  if (type == UIElementType::OpenAllianceInfo)
    return GetTab<AllianceSearchController>(ScreenAlliance::SEARCH_ALLIANCE).GetMemberButton();
  return nullptr;
}

// ---- closing ----

bool AllianceViewController::IsHeldByTutorial() {
  return !ServiceLocator::GetUserData()->IsAllianceTutorialCompleted() && !GetSocial().HaveAlliance();
}

void AllianceViewController::HideView() {
  if (!IsHeldByTutorial()) Close(true);
}

void AllianceViewController::HideViewWithoutTransition(const std::string& notice) {
  if (!_viewPresenter || !_viewPresenter->GetObject()->IsActiveInHierarchy() ||
      !ServiceLocator::GetUserData()->IsAllianceTutorialCompleted())
    return;
  if (!notice.empty()) Notify(notice);
  Close(false);
}

void AllianceViewController::Close(bool isAnimated) {
  if (!_viewPresenter) return;
  CloseTooltip();
  Raise(Events::ForceCloseAlliance());
  BaseViewController::HideView();
  DestroyView(isAnimated);
  // The tabs may have dropped a load of it.
  GetSocial().CheckReloadAllianceInfo();
  // No lesson may begin below a screen that opens in this one's place, and covers the map in its turn.
  MapCover::Uncover(!_onCloseCallback);
  std::exchange(_onCloseCallback, {})();
  Raise(Events::OnAllianceClosed());
}

void AllianceViewController::CleanViewData() {
  _backKey.Release();
  _listening = nullptr;
  if (const Service<SocialService> social; social) social->SetCallbackJoinAlliance({});
  for (const auto& tab : _tabs) {
    if (tab) tab->UnregisterListeners();
  }
  if (_question) _question->HideView();
}

/// The end of a slow hide must leave a view alone that was opened since.
void AllianceViewController::DestroyView(bool isAnimated) {
  AllianceViewPresenter* view = std::exchange(_viewPresenter, {}).Get();
  _tabs = {};
  _allianceToJoin = nullptr;
  _stepBack = {};
  _map.RestoreCamera();
  // Panels that are still on their way in would take touches yet.
  view->ShowBlockScreen(true);
  MapCover::SelectMapCamera();
  view->SetIsAnimated(isAnimated);
  view->SetIsScaleAnimated(false);
  view->Hide({view, [view] { Engine::Destroy(view->GetObject()); }});
}

void AllianceViewController::OnGetAllianceTutorialReward() {
  if (!_viewPresenter) return;
  BaseViewController::HideView();
  DestroyView(true);
  _map.Cover(true);
}

void AllianceViewController::ShowAllUI(bool show) {
  if (!_viewPresenter) return;
  _viewPresenter->GetObject()->SetIsActive(show);
  if (!show) {
    _wasMember = GetSocial().HaveAlliance();
    return;
  }
  _map.Cover(true);
  _map.SwitchCameraOff();
  // The player was dismissed meanwhile.
  if (std::exchange(_wasMember, false) && !GetSocial().HaveAlliance()) HideView();
}

// ---- the back button ----

void AllianceViewController::BackButton() {
  const auto& tabs = _viewPresenter->GetButtonSwitchController();
  if (tabs.IsLocked() && !ServiceLocator::GetUserData()->IsChestTutorialCompleted())
    return Notify(Localize("ALLIANCE_LOADING_JOIN_KEY"));
  if (!_stepBack && IsHeldByTutorial()) return _guiController->ShowNotEnabledNotification();
  RaiseSound("Button_Exit");
  CloseTooltip();
  if (!_stepBack) return HideView();
  const auto stepBack = _stepBack;
  RemoveCallbackBackButton();
  stepBack();
}

void AllianceViewController::AddCallbackBackButton(Callback<void()> action) {
  _stepBack = std::move(action);
  _viewPresenter->GetButtonSwitchController().ShowBackMemoryButton();
}

void AllianceViewController::RemoveCallbackBackButton() {
  _stepBack = {};
  _viewPresenter->GetButtonSwitchController().ShowDefaultBackButton();
}

// ---- tabs ----

AllianceContentController& AllianceViewController::GetTab(ScreenAlliance tab) const {
  return *_tabs[static_cast<std::size_t>(tab)];
}

void AllianceViewController::OpenOwnTab() {
  OpenTab(GetSocial().HaveAlliance() && GetSocial().HaveAllianceLoaded() ? ScreenAlliance::ALLIANCE_INFO
                                                                         : ScreenAlliance::SEARCH_ALLIANCE);
}

void AllianceViewController::OpenTab(ScreenAlliance tab) {
  auto& buttons = _viewPresenter->GetButtonSwitchController();
  buttons.ShowButtons(GetSocial().HaveAlliance());
  buttons.EnableButton(tab);
  ChangeTab(tab);
}

void AllianceViewController::ChangeTab(ScreenAlliance tab) {
  auto& view = *_viewPresenter;
  view.DisableLoadingBackground();
  RemoveCallbackBackButton();
  // The tab that is open already is filled anew in its place.
  view.GetContent(tab).SetIsAnimated(tab != _screenState || view.GetContent(tab).IsHidden());
  if (view.GetContent(_screenState).GetObject()->IsActive()) GetTab(_screenState).HideContent();
  view.HideDynamicPanels(_screenState, tab, false);
  _screenState = tab;
  view.ShowDynamicPanels(tab);
  view.ChangeHeightTo(kHeight);
  GetTab(tab).ReloadData();
  // A search may have refused or dropped a load of the own alliance.
  GetSocial().CheckReloadAllianceInfo();
}

void AllianceViewController::OnTabPressed(ScreenAlliance tab) {
  const bool needsAlliance = tab == ScreenAlliance::MEMBERS || tab == ScreenAlliance::TOURNAMENT;
  if (needsAlliance && !GetSocial().HaveAlliance())
    return Notify(Localize("HUD_ALLIANCE_NOT_HAS_ALLIANCE_KEY"));
  if (tab == ScreenAlliance::ALLIANCE_INFO && !GetSocial().HaveAllianceLoaded())
    return Notify(Localize("ALLIANCE_LOADING_JOIN_KEY"));
  if (tab == ScreenAlliance::CREATE_ALLIANCE) GetSocial().RemoveCallbackSearchAlliances();
  ChangeTab(tab);
  if (tab == ScreenAlliance::TOURNAMENT) RequestTournament(false);
}

void AllianceViewController::RequestTournament(bool forceRequest) {
  _viewPresenter->EnableLoadingBackgroundDown(true);
  const auto onReply = [this](const TournamentPtr& data) {
    if (_screenState != ScreenAlliance::TOURNAMENT) return;
    GetTab<AllianceTournamentController>(ScreenAlliance::TOURNAMENT).Init(data);
    _viewPresenter->DisableLoadingBackground();
  };
  const auto onFailure = [this] {
    if (_screenState == ScreenAlliance::TOURNAMENT) _viewPresenter->DisableLoadingBackground();
  };
  AllianceUtils::RequestAlliancesTournament({_listening.get(), onReply}, forceRequest,
                                            {_listening.get(), onFailure});
}

// ---- the panel on the left ----

void AllianceViewController::ShowInfoAlliance(const AlliancePtr& alliance, bool showReduced) {
  _allianceToJoin = alliance;
  if (_screenState != ScreenAlliance::GIFTS) _viewPresenter->ShowInfoAlliance(alliance, showReduced);
}

void AllianceViewController::ReloadInfoAlliance() {
  if (const auto& own = GetSocial().GetAllianceData())
    _viewPresenter->GetAllianceViewInfoPresenter().ReloadInfoAlliance(*own);
}

void AllianceViewController::ShowMembersAllianceAfterSearch() {
  _viewPresenter->HideDynamicPanels(_screenState, ScreenAlliance::SEARCH_ALLIANCE, true);
  _viewPresenter->ShowColumnsToSearchMembersInAlliance();
}

// ---- the own alliance changes ----

/// In the search, the panel describes another alliance.
void AllianceViewController::RefreshInfoPanel(const AlliancePtr& alliance) {
  if (_screenState == ScreenAlliance::ALLIANCE_INFO || _screenState == ScreenAlliance::MEMBERS)
    _viewPresenter->ShowInfoAlliance(alliance, _screenState == ScreenAlliance::ALLIANCE_INFO);
}

void AllianceViewController::RefreshMembers(const AlliancePtr& alliance) {
  if (_screenState == ScreenAlliance::MEMBERS || _screenState == ScreenAlliance::TOURNAMENT) {
    _viewPresenter->GetContent(_screenState).Init(alliance);
    ReloadInfoAlliance();
  }
  if (_screenState == ScreenAlliance::ALLIANCE_INFO)
    GetTab<AllianceLobbyController>(_screenState).ReloadContributions();
}

void AllianceViewController::RefreshScore() {
  const auto& own = GetSocial().GetAllianceData();
  if (own && (_screenState == ScreenAlliance::ALLIANCE_INFO || _screenState == ScreenAlliance::MEMBERS))
    _viewPresenter->GetAllianceViewInfoPresenter().ReloadAllianceScore(*own);
}

void AllianceViewController::OnKickMember(const AlliancePtr& alliance, const std::string& userId) {
  if (!AllianceUtils::HasBeenKicked(userId)) return RefreshMembers(alliance);
  GetSocial().RegisterAlliance({}, nullptr);
  // While a gift's chest is shown in its place, the screen can only close afterwards.
  if (_viewPresenter->GetObject()->IsActive()) HideView();
}

}  // namespace KT::BuildMap::UI::Alliance::Controllers
