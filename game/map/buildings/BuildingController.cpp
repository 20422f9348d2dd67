#include "game/map/buildings/BuildingController.h"

#include "engine/scene/Layers.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/creatures/CreatureController.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/map/buildings/BuildingGUI.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/buildings/BuildingUtils.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/map/dragons/DragonManager.h"
#include "game/map/dragons/Patrols.h"
#include "game/map/popups/BuildingInfoPopups.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/services/GameFunctionalityConfiguration.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::TileMap {
namespace {

using Quarrow::TileMap::BuildingSelectedEvent;

MapTouchController& GetTouchController() {
  return ServiceLocator::GetBuildMapController()->GetMapTouchController();
}

}  // namespace

// ---- its life ----

void BuildingController::Init(std::shared_ptr<BuildingInstance> buildingInstance, SceneObject& parent,
                              UserData& userData) {
  _buildingInstance = std::move(buildingInstance);
  _userData = &userData;

  SceneObject& container = *Engine::Create(GetModel().Name, &parent);
  container.SetLayer(Engine::Layers::Find("Building"));
  container.GetTransform().SetPosition(BuildingManager::GetBuildingPosition(*_buildingInstance));
  _buildingComponent = container.Add<Quarrow::TileMap::Building>();
  container.Add<BuildingGUI>()->SetModelObject(&container);
  _presenter = CreateBuildingPresenter(container);
  _presenter->Init(*this);

  InitInternalData();
  InitStateMachine();
  RegisterEventHandlers();
}

BuildingPresenter* BuildingController::CreateBuildingPresenter(SceneObject& container) {
  return container.Add<BuildingPresenter>();
}

void BuildingController::InitInternalData() {
  if (HasDragonPatrols())
    _patrols = &DragonsPatrolController::SetUp(*_presenter->GetObject(), _presenter->GetBuildingGO());
  for (const Dragons* list : {&_dragons, &_dragonsDuplicated}) {
    for (auto dragon = list->rbegin(); dragon != list->rend(); ++dragon) {
      if (*dragon) AddDragonToPatrolRoute(**dragon);
    }
  }
}

void BuildingController::RegisterEventHandlers() {
  AddListener<BuildingSelectedEvent>(_buildingComponent->GetEventDispatcher(),
                                     {_listening.get(), [this](const auto& e) { OnBuildingSelected(e); }});
}

std::vector<std::string> BuildingController::GetBundleNames() const {
  const DragonModel* dragon =
      GetModel().IsHabitat() ? BuildingUtils::GetBuildingDragons(*_buildingInstance) : nullptr;
  return {dragon ? dragon->AssetName : BuildingManager::GetBuildingAssetName(*_buildingInstance)};
}

void BuildingController::OnAssetResult(bool hasModel) {
  _downloadState = ResourceManagement::EDownloadState::Downloaded;
  if (hasModel) {
    InitInternalData();
    if (!_isInteractionEnabled) _presenter->EnableInteraction(false);
    if (_isSelected) _presenter->TogglePulsingEffect(true);
  }
  DownloadFinished();
}

void BuildingController::Update() {
  _stateMachine.Update();
}

void BuildingController::TearDown() {
  if (!std::exchange(_listening, nullptr)) return;
  _backAction.Release();
  _stateMachine.Dispose();
  if (auto* map = _buildingComponent ? _buildingComponent->GetMapTouchController() : nullptr)
    map->RemoveBuildingFromMap(*_buildingComponent);
  _buildingComponent = nullptr;
  Engine::Destroy(std::exchange(_presenter, nullptr));
}

Callback<void()> BuildingController::Later(std::function<void(BuildingController&)> call) const {
  BuildingManager* manager = ServiceLocator::GetBuildingManager();
  return {manager, [manager, id = GetId(), call = std::move(call)] {
            if (BuildingController* building = manager->GetMapBuildingById(id)) call(*building);
          }};
}

// ---- what it is ----

int BuildingController::GetId() const {
  return _buildingInstance->Id;
}

const BuildingModel& BuildingController::GetModel() const {
  return *Engine::Require(_buildingInstance->ModelRef);
}

bool BuildingController::IsRebuilt() const {
  return GetModel().Level > 0;
}

std::string BuildingController::GetBuildingName() const {
  const BuildingModel& model = GetModel();
  if (model.GetUpgradesMax().Level < 2 || model.IsBreedingCave() || model.IsHeadquarter() || !IsRebuilt())
    return model.GetShopName();
  return model.GetShopName() + Localize("HUD_SHOP_LEVEL_KEY", model.Level);
}

int BuildingController::GetResourceAmount() const {
  return _buildingInstance->GetStoredResourceQuantity(GetModel().GetResourceProduction());
}

std::string BuildingController::GetBuyActionNameByBuildingModel(const BuildingModel& buildingModel) {
  return buildingModel.IsHabitat() ? "BuyHabitat" : "BuyBuilding";
}

int BuildingController::Collect() {
  _presenter->HideTooltip();
  RaiseCollected(0);
  return 0;
}

void BuildingController::RaiseCollected(int amount) const {
  Events::CollectEvent event(_buildingInstance, amount);
  event.ScreenPosition = Engine::Require(CameraManager::GetCurrentCamera())
                             ->WorldToView(_presenter->GetTransform().GetPosition());
  _buildingComponent->GetEventDispatcher().Raise(event);
  // Goals and tutorials wait for it without knowing the building.
  Raise(event);
}

// ---- selection ----

void BuildingController::Select() {
  GetTouchController().SelectBuilding(_buildingComponent.Get());
}

void BuildingController::SelectAndPanZoom(Callback<void()> endTransitionCamera) {
  Cameras::PanZoomToBuilding(this, std::move(endTransitionCamera));
  Select();
}

void BuildingController::UnselectAndPanZoom(Callback<void()> endTransitionCamera) {
  GetTouchController().ClearSelection();
  Cameras::PanZoomToBuilding(this, std::move(endTransitionCamera));
}

void BuildingController::SetIsInteractionEnabled(bool isEnabled) {
  _isInteractionEnabled = isEnabled;
  if (_presenter) _presenter->EnableInteraction(isEnabled);
}

void BuildingController::SetIsPlaceEnabled(bool isEnabled) {
  _isPlaceEnabled = isEnabled;
  if (_presenter) _presenter->ShowArrowIndicator(isEnabled);
}

bool BuildingController::IsClickable() const {
  const BuildingModel& model = GetModel();
  return !IsVisiting() ||
         (IsRebuilt() && (model.IsBreedingCave() || model.IsHabitat() || model.IsHeadquarter()));
}

void BuildingController::OnBuildingSelected(const BuildingSelectedEvent& e) {
  if (!IsClickable()) return;
  if (e.selected)
    RaiseSound(_buildingInstance->IsUpgrading() ? "BuildingInConstructionSelected" : "BuildingSelectedDS");
  _presenter->TogglePulsingEffect(e.selected);
  if (std::exchange(_isSelected, e.selected) != e.selected) {
    if (_isSelected) {
      ShowButtons();
      Cameras::LiftAboveButtons(*this);
      _backAction.Take({_listening.get(), [] { GetTouchController().Unselect(); }});
    } else {
      _backAction.Release();
      if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController()) bar->HideButtons();
    }
  }
  RaiseSelectedInGame();
}

void BuildingController::RaiseSelectedInGame() const {
  Events::BuildingSelectedGameEvent event;
  event.BuildingName = GetModel().Name;
  event.selected = _isSelected;
  Raise(event);
}

// ---- buttons and popups ----

void BuildingController::ReloadButtons() {
  if (_isSelected) ShowButtons();
}

void BuildingController::ShowButtons() {
  auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController();
  if (!bar) return;
  std::optional<BuildingProgress> progress = GetResourceBarInfo();
  if (_stateMachine.GetCurrentStateId() == State::UPGRADING) {
    // An upgrade ends once its last second is over.
    progress = {.Sprite = "gr-bar-level",
                .StartTS = _buildingInstance->UpgradeStartTS,
                .EndTS = _buildingInstance->GetUpgradeEndTime() + 1,
                .SecondsToFreeSpeedUp = Model::User::City::GetCurrencyConversion().MaximumFreeTimeToGems()};
  }
  bar->ShowButtons(GetButtons(), {GetTitle(), _buildingInstance}, progress);
}

ButtonDataList BuildingController::GetButtons() {
  if (!CanAddButtons()) return {};
  ButtonDataList buttons = GetBaseButtons();
  if (BuildingState* state = _stateMachine.GetCurrentState(); state && !IsVisiting())
    std::ranges::move(state->GetStateButtons(), std::back_inserter(buttons));
  return buttons;
}

ButtonDataList BuildingController::GetBaseButtons() {
  if (IsVisiting()) return {};
  if (!CanStartUpgrade() || GetModel().IsBreedingCave()) return {MakeInfoButton()};
  return {MakeUpgradeButton(), MakeInfoButton()};
}

std::shared_ptr<ButtonData> BuildingController::MakeUpgradeButton() {
  const BuildingModel& model = GetModel();
  const auto button = std::make_shared<HabitatButtonData>();
  button->ActionText = Localize("HUD_BUTTON_UPGRADE_KEY");
  button->ActionTextLevel = Localize("HUD_LEVEL_1ARG_KEY", model.Level);
  button->ActionId = "Upgrade";
  button->Sprite2Name = "ic-upgrade";
  button->TextureName = model.Thumb;
  button->CanUpgrade = CanPayHammers();
  button->Order = 10;
  button->ClickCallback = IfEnabled(
      model.IsHeadquarter() ? GameFunctionalityType::UpgradeHQPopup : GameFunctionalityType::UpgradePopup,
      Later([](BuildingController& building) { building.OnUpgradeButtonPressed("icon"); }));
  return button;
}

std::shared_ptr<ButtonData> BuildingController::MakeInfoButton() {
  const auto button = std::make_shared<ActionButtonData>();
  button->ActionText = Localize("HUD_BUTTON_INFO_KEY");
  button->SpriteName = "ic-info";
  button->Order = -100;
  button->ClickCallback =
      IfEnabled(GameFunctionalityType::InfoPopup, Later(&BuildingController::OnInfoButtonPressed));
  return button;
}

Callback<void()> BuildingController::IfEnabled(GameFunctionalityType feature, Callback<void()> action) {
  if (ServiceLocator::GetGameFunctionalityConfiguration()->IsFunctionalityEnabled(feature)) return action;
  return [] { ServiceLocator::GetGUIController()->ShowNotEnabledNotification(); };
}

void BuildingController::OnInfoButtonPressed() {
  ShowPopup(Make<PopupInfoNoBarsViewController>(_buildingInstance));
  Raise(Events::OpenInfoPopupEvent());
}

void BuildingController::OnUpgradeButtonPressed(const std::string& /*origin*/) {
  Events::OpenUpgradePopupEvent event;
  event.BuildingName = GetModel().Name;
  Raise(event);
}

void BuildingController::ShowPopup(const std::shared_ptr<PopupViewController>& popup) {
  GUIController* gui = ServiceLocator::GetGUIController();
  const PopupViewController* open = _popup.Get();
  const PopupViewController& next = *popup;
  if (!open || typeid(*open) != typeid(next)) {
    _popup = popup;
    popup->ViewHidden.Add({this, [this] { _popup = nullptr; }});
    // The map gets its touches back even if an upgrade has replaced this controller meanwhile.
    popup->ViewHidden.Add({gui, [gui] {
                             ServiceLocator::GetMapHud()->ShowBottomHUD();
                             gui->IgnoreBuildmapInput(false);
                           }});
  }
  gui->IgnoreBuildmapInput(true);
  _popup->ShowView();
}

// ---- dragons ----

void BuildingController::AddDragon(CreatureController& dragon) {
  AddFigure(_dragons, dragon);

  // A party's figures come on top of the dragon itself; else it is the first of its figures.
  const DragonModel& model = *Engine::Require(dragon.GetDragon()->GetModelRef());
  const bool isParty = !model.GetPartyGroup().empty();
  int groupIndex = 0;
  int countInGroup = 1;
  for (int figure = isParty ? 0 : 1; figure < model.GetNumberOfDragonsToInstantiate(); figure++) {
    const DragonModel* member =
        isParty ? model.GetDragonModelFromParty(model.GetPartyBehaviors(), model.GetPartyGroup(), groupIndex,
                                                countInGroup)
                : nullptr;
    const auto shown = member ? Make<DragonInstance>(member, 2 * figure) : dragon.GetDragon();
    AddFigure(_dragonsDuplicated,
              ServiceLocator::GetDragonManager()->LoadMapDragon(shown, model.HabitatScale));
  }
}

void BuildingController::AddFigure(Dragons& list, CreatureController& dragon) {
  list.emplace_back(&dragon);
  AddDragonToPatrolRoute(dragon);
  OnDragonAdded(dragon);
}

void BuildingController::RemoveDragon(CreatureController& dragon) {
  std::erase(_dragons, Ref(&dragon));
  std::erase_if(_dragonsDuplicated, [&dragon](const Ref<CreatureController>& figure) {
    return !figure || figure->GetDragon()->Id == dragon.GetDragon()->Id;
  });
  RemoveDragonFromPatrolRoute(dragon);
  OnDragonRemoved(dragon);
}

std::array<BuildingController::Dragons, 2> BuildingController::ReleaseDragons() {
  std::array released{std::exchange(_dragons, {}), std::exchange(_dragonsDuplicated, {})};
  for (Dragons& figures : released) {
    std::erase(figures, nullptr);
    for (const Ref<CreatureController>& dragon : figures) {
      RemoveDragonFromPatrolRoute(*dragon);
      OnDragonRemoved(*dragon);
    }
  }
  return released;
}

void BuildingController::TakeDragons(const std::array<Dragons, 2>& released) {
  for (const Ref<CreatureController>& dragon : released[0]) AddFigure(_dragons, *dragon);
  for (const Ref<CreatureController>& dragon : released[1]) AddFigure(_dragonsDuplicated, *dragon);
}

void BuildingController::AddDragonToPatrolRoute(CreatureController& dragon) {
  dragon.SetBuildingController(this);
  if (_patrols) _patrols->AddDragon(dragon);
}

void BuildingController::RemoveDragonFromPatrolRoute(CreatureController& dragon) {
  if (_patrols) DragonsPatrolController::RemoveDragon(dragon);
}

}  // namespace KT::BuildMap::TileMap
