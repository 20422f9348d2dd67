#include "game/hud/bottom/BottomPanelViewController.h"

#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "game/events/AppEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/events/ShopEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewPresenter.h"
#include "game/hud/right/HUDRightElementsViewController.h"
#include "game/hud/right/HUDRightElementsViewPresenter.h"
#include "game/model/GameData.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/shop/ShopModel.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/ui/root/GUIController.h"

namespace KT::BuildMap::UI::HUD::Controllers {
namespace {

using ComingFromScene = Model::User::UserData::ComingFromScene;

constexpr char kReplayModeKey[] = "ReplayMode";

bool IsEnabled(GameFunctionalityType feature) {
  return ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(feature);
}

bool IsAnySequencePlaying() {
  const Service<IMapSequences> sequences;
  return sequences && sequences->IsAnyAnimationActivated();
}

/// A screen that is open asks again when it closes.
void TryToStartAllianceTutorial(IHudTutorials& tutorials) {
  if (!ServiceLocator::GetGUIController()->IsAnyViewOpen()) tutorials.TryToStartSomeAllianceTutorial();
}

}  // namespace

BottomPanelViewController::BottomPanelViewController(Model::User::UserData& userData,
                                                     bool isVisitingOtherPlayers)
    : _userData(userData),
      _isVisitingOtherPlayers(isVisitingOtherPlayers),
      _viewPresenter(Engine::Find<Presenters::BottomPanelViewPresenter>()) {
  SetIsPersistentInScene(true);
  WireButtons();
  if (const Service<IHudSocial> social; social)
    social->ConnectionChanged.Add({_listening.get(), [this] { RefreshSpinner(); }});
  RefreshSpinner();
  ApplyGameFunctionalityConfiguration();
  _screens = Service<IHudScreenMaker>()->MakeBottomScreens();
  Engine::Preferences::Get().SetInt(kReplayModeKey, 0);
}

void BottomPanelViewController::Uninitialize() {
  _listening.reset();
  _whileShown.reset();
  LeaveViewStack();
  _screens->ChestBar->HideView();
}

void BottomPanelViewController::WireButtons() {
  const auto onClick = [this](Event<>& clicked, auto action) { clicked.Add({_listening.get(), action}); };
  auto& view = *_viewPresenter;
  onClick(view.GetHomeBtn().ButtonClicked, [] { Service<IGameFlow>()->ReturnToIsland(); });
  onClick(view.GetZIZButton().ButtonClicked, [this] { OpenLeagues(); });
  onClick(view.GetShopButton().ButtonClicked, [this] { OpenShop(); });
  onClick(view.GetDeckBtn().ButtonClicked, [] { ServiceLocator::GetMapHud()->GetHud()->OpenDeck(); });
  onClick(view.GetAllianceButton().ButtonClicked, [this] { OpenAlliances(); });
  onClick(view.NormalChestsClicked, [this] { OpenLeagues(); });
  onClick(view.OnMysteryButtonClicked, [this] { _screens->ChestBar->OpenMysteryChest(); });
  onClick(view.OnDragonButtonClicked, [this] { _screens->ChestBar->OpenDragonChest(); });
}

void BottomPanelViewController::InitViewData() {
  _whileShown = std::make_unique<Watched>();
  Watched* guard = _whileShown.get();
  Listen<Events::EmptySlotClickedEvent>({guard, [this](const auto&) {
                                           if (_screens->Leagues->HasView()) return;
                                           // The slot isn't a button, which would have a sound by itself.
                                           RaiseButtonSound("Bottom");
                                           OpenLeagues();
                                         }});
  Listen<Events::ChangedGameFunctionalityConfigurationEvent>(
      {guard, [this](const auto&) { ApplyGameFunctionalityConfiguration(); }});
  Listen<Events::ShopOpenedEvent>({guard, [this](const auto& e) {
                                     if (e.Source == IHudShop::OpenSource::ShopButton)
                                       _viewPresenter->OnShopOpened();
                                   }});
  const auto refreshBadges = [this](const auto&) { _viewPresenter->RefreshDeckBadges(_userData); };
  const auto refreshCardsHint = [this](const auto&) { _viewPresenter->RefreshNewCardsHint(_userData); };
  Listen<Events::LevelUpCardEvent>({guard, refreshBadges});
  Listen<Events::CardsUpdateEvent>({guard, refreshBadges});
  Listen<Events::RefreshDragonCardEvent>({guard, refreshBadges});
  Listen<Events::RefreshDragonCardEvent>({guard, refreshCardsHint});
  Listen<Events::ShopCardReloadEvent>({guard, refreshCardsHint});
  Listen<Events::RefreshOfferPackEvent>(
      {guard, [this](const auto&) { _viewPresenter->RefreshNewOffersHint(_userData); }});
  // The screen that sold it may have closed before the payment was checked.
  Listen<Events::ShopItemPurchaseCompletedEvent>({guard, [this](const auto&) { AwaitPendingShopChest(); }});
}

// ---- showing ----

void BottomPanelViewController::ShowViewWithoutTransition() {
  const bool wasShown = IsShown();
  if (wasShown) {
    // The chests stand where a building's buttons do.
    if (!_visibleButtons) RefreshChestBar();
  } else {
    ShowView();
    _viewPresenter->ShowWithoutTransition();
    ApplyGameFunctionalityConfiguration();
    // A pending chest with a new card has led to the deck, with the right column still switched off.
    SetIsRightColumnActive(true);
    if (IsMapAtRest() && !_guiController->IsAnyViewOpen() && FindPendingShopChest()) {
      // Whoever shows the HUD isn't done yet: another chest may just be closing.
      return AwaitPendingShopChest();
    }
  }
  TryToStartTutorials(wasShown);
}

void BottomPanelViewController::HideView() {
  BaseViewController::HideView();
  if (!_viewPresenter) return;
  _viewPresenter->GetShopButton().SetStateButton(false);
  _viewPresenter->Hide();
  // The leagues' screen has borrowed the chests while it is open.
  if (!_screens->Leagues->HasView()) _screens->ChestBar->HideUpdated();
}

void BottomPanelViewController::ApplyGameFunctionalityConfiguration() {
  if (!_visibleButtons && _viewPresenter->IsShown()) {
    ShowRestingButtons();
    _viewPresenter->RefreshDeckBadges(_userData);
    _viewPresenter->RefreshNewCardsHint(_userData);
    _viewPresenter->RefreshNewOffersHint(_userData);
    const Service<IHudSocial> social;
    _viewPresenter->GetAllianceButton().SetNumber(
        social && _userData.IsBattleTrainingFinished() ? social->GetAllianceMessageCount() : 0);
    RefreshChestBar();
  }
  if (!_userData.IsMainTutorialCompleted()) _userData.HideIntroAnimation = true;
}

void BottomPanelViewController::ShowRestingButtons() {
  _viewPresenter->ShowRestingButtons(_isVisitingOtherPlayers, IsEnabled(GameFunctionalityType::ShopButton),
                                     IsEnabled(GameFunctionalityType::ZIZBattleButton));
}

void BottomPanelViewController::RefreshSpinner() {
  const Service<IHudSocial> social;
  _viewPresenter->SetIsConnecting(social && !social->IsWebSocketConnected());
}

void BottomPanelViewController::ShowBattleChest() {
  if (_screens->ChestBar->GetPresenter()) _screens->ChestBar->ShowUpdated();
}

void BottomPanelViewController::RefreshChestBar() {
  ShowBattleChest();
  _screens->ChestBar->ReturnToMainHud();
}

void BottomPanelViewController::SetAreChestsTouchable(bool areTouchable) {
  BaseViewPresenter* chests = _screens->ChestBar->GetPresenter();
  if (chests) chests->SetCollidersActive(areTouchable && chests->IsShown());
}

void BottomPanelViewController::SetIsChestBarShown(bool isShown) {
  BaseViewPresenter* chests = _screens->ChestBar->GetPresenter();
  if (!chests) return;
  chests->SetCollidersActive(isShown);
  if (!isShown) return chests->Hide();
  chests->Show();
  ShowBattleChest();
}

// ---- the selected building ----

void BottomPanelViewController::ShowButtons(ButtonDataList buttonData, SelectedBuilding building,
                                            std::optional<BuildingProgress> progress) {
  std::ranges::stable_sort(buttonData, {}, [](const auto& data) { return data->Order; });
  _currentButtons = std::move(buttonData);
  _visibleButtons = true;
  if (!IsEnabled(GameFunctionalityType::BottomBuildingPanel)) {
    _viewPresenter->GetRow().Hide();
    if (_viewPresenter->IsShown()) _viewPresenter->ShowRestingButtons(_isVisitingOtherPlayers, false, false);
    return;
  }
  _viewPresenter->HideRestingButtons();
  SetIsChestBarShown(false);
  _viewPresenter->GetRow().Show(_currentButtons, std::move(building), std::move(progress),
                                _isVisitingOtherPlayers);
}

void BottomPanelViewController::HideButtons() {
  _visibleButtons = false;
  if (!_viewPresenter) return;
  _viewPresenter->GetRow().Hide();
  ShowRestingButtons();
  if (IsShown()) {
    SetIsChestBarShown(true);
  } else if (BaseViewPresenter* chests = _screens->ChestBar->GetPresenter()) {
    // A screen covers the map. The chests stay hidden, and can be touched when they come back.
    chests->SetCollidersActive(true);
  }
  const Service<IHudTutorials> tutorials;
  if (!tutorials || !IsMapAtRest()) return;
  tutorials->TryToStartNextMiniTutorial();
  TryToStartAllianceTutorial(*tutorials);
}

void BottomPanelViewController::UpdateResourceBarData(std::int64_t startTS, float startProgress,
                                                      std::int64_t endTS) {
  _viewPresenter->GetRow().UpdateProgress(startTS, startProgress, endTS);
}

SceneObject* BottomPanelViewController::GetViewElement(UIElementType type,
                                                       const Quarrow::Attributes::AttrDic* data) {
  switch (type) {
    case UIElementType::Alliances:
      return _viewPresenter->GetAllianceButton().GetObject();
    case UIElementType::ShopButton:
      return _visibleButtons ? nullptr : _viewPresenter->GetShopButton().GetObject();
    case UIElementType::ZIZButton:
      return _viewPresenter->GetZIZButton().GetObject();
    case UIElementType::BottomButton:
      return _viewPresenter->GetRow().FindButton(data);
    default:
      return nullptr;
  }
}

// ---- what has waited ----

bool BottomPanelViewController::IsMapAtRest() const {
  return _canShowTutorials && !IsAnySequencePlaying();
}

void BottomPanelViewController::TryToStartTutorials(bool staysFromTutorial) {
  const Service<IHudTutorials> tutorials;
  if (!tutorials || !IsMapAtRest() || tutorials->IsTutorialRunning()) return;
  if (tutorials->TryToStartNextMiniTutorial()) {
    _userData.ComingFromBattle = ComingFromScene::FromTutorial;
    OpenLeagues();
    if (!staysFromTutorial) _userData.ComingFromBattle = ComingFromScene::None;
  }
  TryToStartAllianceTutorial(*tutorials);
}

std::shared_ptr<Model::User::Chests::ChestInstance> BottomPanelViewController::FindPendingShopChest() const {
  if (!_userData.GetGameDataRef().GetShopData().ShopGlobalsModel.GetBool("RecoverPendingChestShop", true))
    return nullptr;
  for (const auto& chest : _userData.GetChestsPendingShop()) {
    if (chest->SlotId == chest->kSlotForShop && !chest->TryingOpenShopChest) return chest;
  }
  return nullptr;
}

void BottomPanelViewController::AwaitPendingShopChest() {
  ServiceLocator::GetInstance()->CallMethodNextFrame({_listening.get(), [this] { OpenPendingShopChest(); }});
}

void BottomPanelViewController::OpenPendingShopChest() {
  const Service<IHudChests> chests;
  const auto chest = FindPendingShopChest();
  // A screen that covers the map leads back here when it closes.
  if (!chest || !chests || !IsShown()) return;
  // It may be paid in the middle of a lesson, below a popup, or while the player writes to mates.
  const auto* hud = ServiceLocator::GetMapHud()->GetHud();
  const bool isChatting = hud && hud->IsChatOpen();
  if (!IsMapAtRest() || IsTutorialRunning() || isChatting || _guiController->IsAnyViewOpen())
    return AwaitPendingShopChest();
  SetIsHudShown(false);
  chests->OpenPendingShopChest(chest, {this, [this] {
                                         if (!FindPendingShopChest()) SetIsHudShown(true);
                                       }});
}

void BottomPanelViewController::SetIsHudShown(bool isShown) {
  if (!isShown) ServiceLocator::GetMapHud()->HideHUD(true);
  SetIsRightColumnActive(isShown);
  if (isShown) ServiceLocator::GetMapHud()->ShowHUD(true);
}

void BottomPanelViewController::SetIsRightColumnActive(bool isActive) {
  ServiceLocator::GetMapHud()->GetRightElementsController()->GetViewPresenter()->GetObject()->SetIsActive(
      isActive);
}

void BottomPanelViewController::CheckOpenScreenAfterComingFromBattle() {
  const ComingFromScene from = _userData.ComingFromBattle;
  if (from == ComingFromScene::DovuzoVA) ServiceLocator::GetMapHud()->GetHud()->OpenDovuzoVA();
  if (from == ComingFromScene::MyDeck) ServiceLocator::GetMapHud()->GetHud()->OpenDeck();
  if (from == ComingFromScene::LeagueAndRewards) OpenLeagues();
  _userData.ComingFromBattle = ComingFromScene::None;
  // The player mustn't be left with neither a screen nor the HUD.
  if (from != ComingFromScene::FromTutorial && !IsShown() && !_guiController->IsAnyViewOpen())
    ServiceLocator::GetMapHud()->ShowHUD(true);
}

void BottomPanelViewController::OnTryToShowAllianceLevelUp() {
  BaseViewController& popup = *_screens->AllianceLevelUp;
  const std::optional<int> tier = Model::User::GetLoadedAllianceLevel();
  if (popup.IsShown() || IsAnySequencePlaying()) return;
  if (_userData.IsFullAllianceTutorialCompleted() && tier && _userData.LastAllianceTier < *tier)
    popup.ShowView();
}

// ---- the resting buttons ----

void BottomPanelViewController::OpenLeagues() {
  _screens->Leagues->ShowView();
}

std::shared_ptr<BaseViewController> BottomPanelViewController::OpenLeagueWithDetail(
    const Model::User::UnitBaseModel* unit, OpenedDetailViewFrom from) {
  Raise(Events::HideBuildmapView());
  OpenLeagues();
  return ServiceLocator::GetMapHud()->GetHud()->OpenGenericDetailFromSomePlace(unit, _screens->Leagues.get(),
                                                                               from);
}

void BottomPanelViewController::OpenShop() {
  _userData.GetShopDataModel().ShopHasBeenOpened();
  Raise(Events::ShopOpenedEvent(IHudShop::OpenSource::ShopButton));
  Raise(Events::HUDIconClickedEvent("shop"));
  if (const Service<IHudShop> shop; shop) shop->ShowShop();
}

void BottomPanelViewController::OpenAlliances() {
  if (CheckAlliancesUnlocked()) ServiceLocator::GetMapHud()->GetHud()->OpenAlliances();
}

}  // namespace KT::BuildMap::UI::HUD::Controllers
