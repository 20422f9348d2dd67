// The controllers of all kinds of buildings but habitats, and the choice between them.

#include "framework/map/tilemap/BuildingEvents.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/events/Dispatch.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/HudServices.h"
#include "game/hud/MapHud.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/buildings/BuildingUtils.h"
#include "game/map/buildings/HabitatController.h"
#include "game/map/popups/PopupUpgradeHeadquarterViewController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/models/UnitController.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::TileMap {
namespace {

using Model::Game::Buildings::BuildingType;
using Quarrow::TileMap::BuildingTouchEvent;

HUDBuildMapController& GetHud() {
  return *Engine::Require(ServiceLocator::GetMapHud()->GetHud());
}

/// The button by which a building opens a screen.
struct Door {
  ButtonType Type;
  const char* TextKey;
  const char* Sprite;
  const char* ActionId;
  void (*Open)();

  void AddTo(ButtonDataList& buttons) const {
    if (IsVisiting()) return;
    const auto button = std::make_shared<ActionButtonData>();
    button->ButtonType = Type;
    button->ActionText = Localize(TextKey);
    button->SpriteName = Sprite;
    button->ActionId = ActionId;
    button->Order = 1;
    button->SoundName = "OpenBreedingView";
    button->ClickCallback = Open;
    buttons.push_back(button);
  }
};

void OpenDragons() {
  ServiceLocator::GetMapHud()->HideXP(TypeTransition::DIRECT_MOVE);
  GetHud().OnOpenDragons();
}

void OpenAlliances() {
  if (!HUD::CheckAlliancesUnlocked()) return;
  Raise(Events::AlliancePressed());
  GetHud().OpenAlliances();
}

constexpr Door kDragonsDoor{ButtonType::DragonVuzazozuzar, "HUD_VUZAZOZUZAR_VUZAZOZUZAR_KEY",
                            "ic-vuzazozuzar", "OnOpenDragons", OpenDragons};
constexpr Door kAllianceDoor{ButtonType::Alliance, "HUD_ALLIANCE_INFO_TITLE_KEY", "gr-alliance-level",
                             "OpenAlliances", OpenAlliances};
constexpr Door kDefensesDoor{ButtonType::SpellVuzazozuzar, "HUD_BUTTON_DEFENSE_KEY", "ic-defenses",
                             "OpenDefenses", [] { GetHud().OnOpenDefenses(); }};
constexpr Door kSpellsDoor{ButtonType::SpellVuzazozuzar, "HUD_BUTTON_SPELL_KEY", "ic-spells", "OpenSpells",
                           [] { GetHud().OnOpenSpells(); }};

/// The alliance's hall, and a house of spells or defences that belongs to no single card.
class HallController final : public BuildingController {
 public:
  explicit HallController(const Door& door) : _door(door) {}

 private:
  ButtonDataList GetBaseButtons() override {
    ButtonDataList buttons = BuildingController::GetBaseButtons();
    _door.AddTo(buttons);
    return buttons;
  }

  const Door& _door;
};

/// The castle grows with the player's level, so it has no button to upgrade it.
class HeadquarterController final : public BuildingController {
  void InitInternalData() override {
    Grow();
    BuildingController::InitInternalData();
    ServiceLocator::GetBuildMapController()->SetHeadquarterController(this);
  }

  void RegisterEventHandlers() override {
    BuildingController::RegisterEventHandlers();
    Listen<Events::LevelUpEvent>({_listening.get(), [this](const auto&) {
                                    Grow();
                                    GetBuildingPresenter()->ReloadAsset();
                                  }});
  }

  void Grow() {
    for (const BuildingModel* next = GetModel().UpgradesTo; next && next->HQLevel <= _userData->GetLevel();
         next = next->UpgradesTo)
      _buildingInstance->UpgradeToNextLevel();
  }

  ButtonDataList GetBaseButtons() override {
    ButtonDataList buttons{MakeInfoButton()};
    kDragonsDoor.AddTo(buttons);
    return buttons;
  }

  void OnInfoButtonPressed() override {
    ShowPopup(Make<PopupUpgradeHeadquarterViewController>(_buildingInstance));
    Raise(Events::OpenInfoPopupEvent());
  }
};

/// The pedestal of one spell or defence. Once the card is owned, its figure stands there and a tap opens it.
class UnitBuildingController final : public BuildingController {
 public:
  explicit UnitBuildingController(const UnitBaseModel& unit) : _unit(unit) {}

 private:
  static constexpr float kPedestalHeight = 0.3f;
  static constexpr float kYawToCamera = 190;

  bool IsLocked() const { return BuildingUtils::IsBuildingLocked(*_buildingInstance); }
  bool IsLeagueReached() const {
    return !GetModel().IsSpell() || _unit.LeagueIndex <= _userData->GetHighestLeagueId();
  }

  void SwapHabitat() override { GetBuildingPresenter()->ReloadAsset(); }

  void InitInternalData() override {
    BuildingController::InitInternalData();
    if (GetDownloadState() != ResourceManagement::EDownloadState::Downloaded || IsLocked() || _figure) return;
    const BuildingPresenter& view = *GetBuildingPresenter();
    _figure = Engine::Create(_unit.GetName(), view.GetBuildingGO());
    _figure->GetTransform().SetLocalPosition(view.GetCenterPosition() + Vector3::Up() * kPedestalHeight);
    _figure->GetTransform().SetLocalEuler({0, kYawToCamera, 0});
    _figure->Add<UnitController>()->LoadUnitAsset(_unit);
  }

  void RegisterEventHandlers() override {
    BuildingController::RegisterEventHandlers();
    AddListener<BuildingTouchEvent>(GetBuildingComponent()->GetEventDispatcher(),
                                    {_listening.get(), [this](const auto& e) { OnBuildingTouched(e); }});
  }

  /// An empty pedestal only says why it is empty, and isn't selected.
  void OnBuildingTouched(const BuildingTouchEvent& e) {
    if (!IsLocked()) return;
    Engine::Require(GetBuildingComponent()->GetMapTouchController())->ClearSelection();
    if (IsLeagueReached()) Notify(GetWhyLocked());
    Quarrow::Touches::MultiTouchInput::CancelTouch(e.fingerId);
  }

  void OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e) override {
    if (!e.selected || IsVisiting() || !IsLeagueReached() || IsLocked()) return;
    GetHud().OpenGenericDetailFromSomePlace(&_unit, nullptr, OpenedDetailViewFrom::MAP);
    Raise(Events::HideBuildmapView());
    RaiseSelectedInGame();
  }

  std::string GetWhyLocked() const {
    if (GetModel().IsSpell()) return Localize("NOTIFICATION_SPELL_NOT_DISCOVERED_KEY");
    if (HUD::AreAlliancesUnlocked()) return Localize("NOTIFICATION_DEFEFENSE_NOT_DISCOVERED_KEY");
    return Localize("NOTIFICATION_DEFENSE_LOCKED_KEY", HUD::GetLevelToUnlockAlliances());
  }

  const UnitBaseModel& _unit;
  Ref<SceneObject> _figure;
};

std::shared_ptr<BuildingController> MakeController(const BuildingInstance& building) {
  if (const UnitBaseModel* unit = BuildingUtils::GetBuildingUnit(building))
    return Make<UnitBuildingController>(*unit);
  switch (Engine::Require(building.ModelRef)->Type) {
    case BuildingType::HeadQuarter:
      return Make<HeadquarterController>();
    case BuildingType::Habitat:
      return Make<HabitatController>();
    case BuildingType::Alliance:
      return Make<HallController>(kAllianceDoor);
    case BuildingType::Defense:
      return Make<HallController>(kDefensesDoor);
    case BuildingType::Spell:
      return Make<HallController>(kSpellsDoor);
    default:
      return Make<BuildingController>();
  }
}

}  // namespace

std::shared_ptr<BuildingController> BuildingController::CreateFromBuildingInstance(
    std::shared_ptr<BuildingInstance> buildingInstance, SceneObject& parent, UserData& userData) {
  const auto controller = MakeController(*buildingInstance);
  controller->Init(std::move(buildingInstance), parent, userData);
  return controller;
}

}  // namespace KT::BuildMap::TileMap
