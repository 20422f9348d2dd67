// The part of a building's controller that upgrades it.

#include "framework/core/TimeUtils.h"
#include "game/events/Dispatch.h"
#include "game/events/MapEvents.h"
#include "game/hud/MapHud.h"
#include "game/hud/bottom/BottomPanelViewController.h"
#include "game/hud/particles/ResourceParticles.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/buildings/BuildingPresenter.h"
#include "game/map/cameras/CameraMoves.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/MapScreens.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/model/economy/CurrencyConverter.h"
#include "game/model/levels/XPModel.h"
#include "game/player/UserData.h"
#include "game/player/city/BuildingInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/ResourceChecker.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/notifications/NotificationDispatcher.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::TileMap {
namespace {

using Model::User::City;

/// Goes on at once where the player has so much, and else once the rest has been bought.
void WhenAffordable(City& city, Resource::Type type, int price, const Callback<void()>& then) {
  // Both ways end in `then`, which may run well after this call, so it has to check again whatever
  // could have changed in the meantime.
  Model::User::ResourceChecker& checker = city.GetResourceChecker();
  checker.CheckResources(
      type, price, then,
      {&checker, [&] {
         // The outer handler borrows the parameters by reference and can therefore run only while
         // this call lasts. The inner one holds its own copy of `then`, since it waits for the
         // popup. Its bool is ignored.
         checker.NoResourcesAvailablePopup(type, price, {&checker, [then](bool) { then(); }}, {}, true);
       }});
}

// Booked under the id of the level being bought, so callers read `UpgradesTo` and pay before the
// building is replaced.
void PayGems(City& city, int gems, const BuildingModel& nextLevel) {
  city.PayEconomicResource(Resource::Type::GEMS, gems,
                           {"Building", "SpeedUpBuilding", std::to_string(nextLevel.Id)});
}

// Adds no buttons of its own: it keeps the empty list of the base class, and entering it only has
// the controller rebuild what it shows.
class BuildingControllerStateIdle final : public BuildingState {
 public:
  explicit BuildingControllerStateIdle(BuildingController& building) : _building(building) {}

  void OnStateEnter() override { _building.ReloadButtons(); }

 private:
  BuildingController& _building;
};

/// More than three at once can't be read before they go.
bool HasRoomForNotice() {
  // With two notices up, that of a finished upgrade becomes the third. With three, the upgrade
  // stays unfinished until one has gone.
  return ServiceLocator::GetNotificationDispatcher()->GetNotificationMessages().size() < 3;
}

// Entered by a fresh upgrade as well as by a saved one, so it takes its times from the instance
// and keeps none itself. It holds a plain reference to the controller whose state machine owns it.
class BuildingControllerStateUpgrading final : public BuildingState {
 public:
  explicit BuildingControllerStateUpgrading(BuildingController& building) : _building(building) {}

  void OnStateEnter() override {
    _building.ReloadButtons();
    const BuildingInstance& instance = _building.GetBuildingInstance();
    BuildingPresenter& view = *_building.GetBuildingPresenter();
    // The empty callback is meant: the end of the countdown finishes nothing, as `Update` does
    // that once its other conditions hold too.
    view.ShowProgressBar(instance.UpgradeStartTS, instance.GetWorkTime(), "gr-bar-level", {},
                         City::GetCurrencyConversion().MaximumFreeTimeToGems());
    view.StartLoopFX("fx_upgradebuilding_01");
  }

  void OnStateExit() override {
    BuildingPresenter* view = _building.GetBuildingPresenter();
    // Leaving has to work after the view has gone, whereas entering needs one.
    if (!view) return;
    view->HideProgressBar();
    view->StopLoopFX();
  }

  /// An upgrade that has ended while the player was away waits until it can be watched.
  void Update() override {
    // Asked again at the next update while anything stands in the way. Finishing comes last here
    // because it hands the building over to another controller.
    if (_building.GetBuildingInstance().IsUpgradeTimeFinished() &&
        ServiceLocator::GetBuildMapController()->IsMapStable() && MapScreens::IsAccountSettled() &&
        !ServiceLocator::GetGUIController()->IsAnyViewOpen() && HasRoomForNotice())
      _building.FinishConstructOrUpgrade();
  }

  ButtonDataList GetStateButtons() override {
    const auto button = std::make_shared<SpeedupButtonData>();
    button->ActionText = Localize("HUD_BUTTON_FINISH_NOW_KEY");
    button->ActionId = "Upgrade";
    button->EndTS = _building.GetBuildingInstance().GetUpgradeEndTime();
    button->Order = 10;
    // The button carries no price, because `SpeedUp` works it out at the tap.
    button->ClickCallback = {&_building, &BuildingController::SpeedUp};
    return {button};
  }

 private:
  BuildingController& _building;
};

}  // namespace

void BuildingController::InitStateMachine() {
  // Must be added before the start, which may change to it at once.
  _stateMachine.AddState(State::BASE_IDLE, std::make_shared<BuildingControllerStateIdle>(*this));
  StartStateMachine(State::BASE_IDLE);
}

// `idleState` must have been added already. It is entered only if no upgrade is running, so a kind
// of building with an idle state of its own can pass that id instead.
void BuildingController::StartStateMachine(std::int16_t idleState) {
  // A saved upgrade may lead to a level that the configuration no longer has.
  if (_buildingInstance->IsUpgrading() && !GetModel().UpgradesTo) EndWork();
  _stateMachine.AddState(State::UPGRADING, std::make_shared<BuildingControllerStateUpgrading>(*this));
  // No way leads back from there: the next level has a controller of its own.
  _stateMachine.SetTransition(Transition::ON_START_UPGRADE, State::UPGRADING);
  // `EndWork` above sets the start to 0, so an upgrade that has no next level ends up in
  // `idleState` here.
  _stateMachine.ChangeToState(_buildingInstance->IsUpgrading() ? State::UPGRADING : idleState);
}

// ---- starting ----

bool BuildingController::CanStartUpgrade() const {
  // Says nothing about the price. The view is required because the upgrading state and `Replace`
  // both draw on it. Since callbacks can arrive late, `Upgrade` asks this again.
  return _presenter && !_buildingInstance->IsUpgrading() && GetModel().UpgradesTo;
}

bool BuildingController::CanPayHammers() const {
  const BuildingModel* next = GetModel().UpgradesTo;
  // False at the last level, and true where the next one asks for no hammers.
  return next && (!next->HammerCost || _userData->DoIHaveEnoughResources(*next->HammerCost));
}

void BuildingController::OnConfirmUpgradeButtonPressed(const std::string& origin) {
  if (!CanStartUpgrade()) return;
  // The chain is built from its end: this step is wrapped in the check for workers if one is
  // needed, and then handed to the check for gold. It runs the other way round: gold, worker,
  // `Upgrade`. Nothing is paid before the last.
  Callback<void()> start = Later([origin](BuildingController& building) { building.Upgrade(origin); });
  City& city = _userData->GetCity();
  Model::User::ResourceChecker& checker = city.GetResourceChecker();
  // It is the present level's time that says whether a worker is needed.
  if (GetModel().BuildTime > 0) start = {&checker, [&checker, start] { checker.CheckWorkers(start); }};
  const BuildingModel& next = *GetModel().UpgradesTo;
  WhenAffordable(city, next.GetGoldPriceType(), next.GetGoldPrice(), start);
}

void BuildingController::Upgrade(const std::string& origin) {
  if (!CanStartUpgrade()) return;
  const BuildingModel& model = GetModel();
  const BuildingModel& next = *model.UpgradesTo;
  City& city = _userData->GetCity();
  city.StartWork(*_buildingInstance);
  for (const auto& [type, price] : {std::pair(next.GetGoldPriceType(), next.GetGoldPrice()),
                                    std::pair(next.GetHammersPriceType(), next.GetHammersPrice())}) {
    // A price of 0 is left out: 500 gold and no hammers make one payment, not two.
    if (price > 0) city.PayEconomicResource(type, price, {"LevelUpHabitat", std::to_string(next.Id)});
  }
  // Must be set before the transition, since entering the upgrading state reads it for the
  // progress bar.
  _buildingInstance->UpgradeStartTS = Quarrow::Utils::TimeUtils::GetTimestamp();
  _stateMachine.ChangeToStateWithTransition(Transition::ON_START_UPGRADE);

  Events::UpgradeStartedEvent event;
  // Describes the level being left, not the one being bought, and is raised when the upgrade is
  // already running.
  event.BuildingInstanceId = GetId();
  event.BuildingModelId = model.Id;
  event.BuildingName = model.Name;
  event.BuildingLevel = model.Level;
  event.Origin = origin;
  Raise(event);
}

// ---- while it runs ----

void BuildingController::ApplyRewardSpeedUpBuildingTime(int seconds) {
  // Moves the start back instead of ending the work, which is left to the state's `Update`. A
  // start of 1000 less 300 seconds becomes 700; less 1200 it would be -200 and becomes 1.
  if (!_presenter || !_buildingInstance->IsUpgrading()) return;
  // A start of 0 would mean that no upgrade runs.
  _buildingInstance->UpgradeStartTS = std::max<std::int64_t>(_buildingInstance->UpgradeStartTS - seconds, 1);
  _presenter->SetProgressBarValues(_buildingInstance->UpgradeStartTS, _buildingInstance->GetWorkTime(),
                                   "gr-bar-build");
}

void BuildingController::SpeedUp() {
  if (!_buildingInstance->IsUpgrading()) return;
  // This price serves only the check. What is paid is worked out afresh in
  // `SpeedUpCurrentUpgrade`.
  WhenAffordable(_userData->GetCity(), Resource::Type::GEMS, _buildingInstance->GetCostSpeedUpUpgrading(),
                 Later(&BuildingController::SpeedUpCurrentUpgrade));
}

/// The player may come back from the shop after the upgrade has ended, or with too few gems.
void BuildingController::SpeedUpCurrentUpgrade() {
  if (!_buildingInstance->IsUpgrading()) return;
  const int price = _buildingInstance->GetCostSpeedUpUpgrading();
  City& city = _userData->GetCity();
  if (!city.CanPayResourcePrice(Resource::Type::GEMS, price)) return;
  // `UpgradesTo` can't be null here: `CanStartUpgrade` demands a next level, and
  // `StartStateMachine` ends a saved upgrade without one.
  PayGems(city, price, *GetModel().UpgradesTo);
  FinishConstructOrUpgrade();
}

// ---- ending ----

void BuildingController::EndWork() {
  // The counterpart of `StartWork` in `Upgrade`. Both steps belong together, as the 0 is what
  // makes `IsUpgrading` false.
  _userData->GetCity().FinishWork(*_buildingInstance);
  _buildingInstance->UpgradeStartTS = 0;
}

void BuildingController::FinishConstructOrUpgrade() {
  if (!_presenter || !_buildingInstance->IsUpgrading()) return;
  // Comes before the replacement, so that the building no longer counts as upgrading when its next
  // controller is made. It also makes a second call return at the guard.
  EndWork();

  // Read before the replacement, because the selection has to be carried over to the new
  // controller by hand.
  const bool wasSelected = _isSelected;
  BuildingController& next = Replace(/*xpParticles=*/10);
  if (wasSelected) next.Select();
  const BuildingModel& model = GetModel();
  Notify(Localize("NOT_BUILDING_UPDDATED_KEY", model.GetShopName(), model.Level));
  // This may bring a new level, whose popup takes the notice's place.
  next.GiveExperience(_userData->GetGameDataRef().GetXPModel().GetXPRewardForHabitat(model.Level), "Evolve");
  RaiseSound("BuildingUpgrade");
}

void BuildingController::OnConfirmUpgradeGemsButtonPressed() {
  if (!CanStartUpgrade()) return;
  const int cost = GetModel().UpgradesTo->GetInstantUpgradeCost();
  if (_userData->GetCity().CanPayResourcePrice(Resource::Type::GEMS, cost)) {
    DirectUpgradeBuilding(cost);
  } else {
    Model::User::ResourceChecker::OpenShopTreasure({}, cost);
  }
  // Hides the buttons whether the upgrade was bought or the shop opened. There may be no panel.
  if (auto* bar = ServiceLocator::GetMapHud()->GetBottomPanelController()) bar->HideButtons();
}

// Upgrades without any building time: no work is started and no start is set, so there is no
// `EndWork` either.
void BuildingController::DirectUpgradeBuilding(int gemCost) {
  if (!CanStartUpgrade()) return;
  City& city = _userData->GetCity();
  if (!city.CanPayResourcePrice(Resource::Type::GEMS, gemCost))
    return Notify(Localize("NOT_ENOUGHT_RESOURCES_TO_UPGRADE_BUILDING_KEY"));
  Cameras::PanZoomToBuilding(this);
  PayGems(city, gemCost, *GetModel().UpgradesTo);
  const BuildingController& next = Replace(/*xpParticles=*/20);
  // The reward is the model's own `Experience`, whereas an upgrade that ran its time takes it from
  // the experience table.
  next.GiveExperience(GetModel().Experience, GetModel().IsHeadquarter() ? "UpgradeTH" : "UpgradeHabitat");
}

// The effect and the particles come first, as they need the view of the old level. Callers go on
// using this controller afterwards, so it must outlive the call to `UpgradeMapBuilding`.
BuildingController& BuildingController::Replace(int xpParticles) {
  _presenter->PlayFx("fx_upgrade_01");
  if (!_userData->IsAtLastLevel()) {
    ResourceParticles::CollectParticlesFromWorld(Resource::Type::XP, _presenter->GetPositionBuilding(),
                                                 xpParticles);
  }
  BuildingController& next = ServiceLocator::GetBuildingManager()->UpgradeMapBuilding(*this);
  _userData->GetCity().SendResourcesEvent(Resource::Type::GOLD, {});
  return next;
}

void BuildingController::GiveExperience(int exp, const char* category) const {
  // Decides only about the particles; the experience is booked even if none of it is useful.
  // Called on the new controller, which must have its view by then.
  if (_userData->GetUsefulExperience(exp) > 0)
    ParticleUtils::SpawnCollectParticleFromWorld(*_presenter->GetObject(), exp);
  _userData->AddExp(exp, {category, std::to_string(GetModel().Id)},
                    ServiceLocator::GetMapHud()->CanShowTutorials());
}

}  // namespace KT::BuildMap::TileMap
