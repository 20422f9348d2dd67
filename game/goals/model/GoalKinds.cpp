/*
 * Implements two goal kinds on top of the shared goal model, and the factory that picks one by the
 * definition's type. Each kind reacts to game events from its listeners, which exist only once
 * Init has called RegisterEvents. The upgrade goal doesn't tally events: an event only prompts it
 * to count the buildings in the player's city again. Its constructor looks up the target building
 * model first, because the listeners, the judging of state and the tutorials depend on that
 * pointer.
 */
#include "game/goals/model/GoalKinds.h"

#include "framework/attributes/AttrDic.h"
#include "game/events/MapEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/tutorials/manager/TutorialConfigurator.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Goals {

// ---- collecting

void CollectHabitatGoalController::RegisterEvents() {
  Listen<Events::CollectEvent>([this](const auto& e) {
    // Nothing in the city shows later that a collection took place, so the completed state is the
    // only trace, and IsGoalCompleted just reads it.
    if (e.BuildingInstanceRef->ModelRef->IsHabitat()) CompleteGoal();
  });
}

bool CollectHabitatGoalController::ConfigureTutorial(Tutorial& tutorial, TutorialConfigurator& configurator) {
  return configurator.ConfigureCollectHabitatTutorial(tutorial);
}

// ---- upgrading

UpgradeBuildingGoalController::UpgradeBuildingGoalController(std::shared_ptr<GoalModelJsonData> goal,
                                                             UserData& userData,
                                                             EventDispatcher& eventDispatcher)
    : GoalModel(std::move(goal), userData, eventDispatcher) {
  const auto& parameters = *GetGoal().Parameters;
  _level = std::max(parameters.Get<int>("Level"), 1);
  _buildingModel =
      userData.GetGameDataRef().GetBuildings().FindBuildingByTypeAndLevel(GetGoal().ObjectiveId, _level);
  if (!_buildingModel) {
    // IsGoalAvailable and IsGoalCompleted answer false without a model, so RefreshState has no way
    // to make this goal available later.
    SetState(States::Unavailable);
    return;
  }
  _requiredQuantity = std::max(parameters.Get<int>("Quantity"), 1);
  _showProgress = parameters.Get<bool>("ShowProgress");
  _finishOnStartConstruction = _requiredQuantity > 1 || parameters.Get<bool>("FinishOnStartConstruction");
  // Picks up an upgrade that was already running when the goal was created. A restored completed
  // or claimed state stays, since SetGoalInProgress refuses both. Nobody can have subscribed to
  // the event during construction, so callers must read the state.
  if (_requiredQuantity == 1 && CountBuildings(true) > 0) SetGoalInProgress();
}

void UpgradeBuildingGoalController::RegisterEvents() {
  Listen<Events::BuildingUpgradeEvent>([this](const auto& e) {
    // A level above the target counts too, so a building that goes past it still triggers the
    // judgement.
    if (_buildingModel && e.BuildingName == _buildingModel->Name && e.BuildingLevel >= _level)
      JudgeCompletion();
  });
  Listen<Events::UpgradeStartedEvent>([this](const auto& e) {
    const bool isOpen = GetState() == States::Available || GetState() == States::InProgress;
    // The event carries the level before the upgrade. For target level 5 only the start from 4
    // passes (4 + 1 = 5); a start from 3 is ignored.
    if (!isOpen || !_buildingModel || e.BuildingName != _buildingModel->Name || e.BuildingLevel + 1 != _level)
      return;
    SetGoalInProgress();
    // Comes after the change to in progress because it has the last word: it completes the goal,
    // or sets it back to available while the count is short.
    if (_finishOnStartConstruction) JudgeCompletion();
  });
}

void UpgradeBuildingGoalController::JudgeCompletion() {
  IsGoalCompleted() ? CompleteGoal() : SetState(States::Available);
}

int UpgradeBuildingGoalController::CountBuildings(bool withUpgrading) const {
  return static_cast<int>(
      std::ranges::count_if(GetUserData().GetCity().GetBuildings(), [&](const BuildingInstance& building) {
        const auto* model = building.ModelRef;
        // With target level 5, a building at 4 that is upgrading counts as 4 + 1 = 5 and is
        // included. One upgrading from 3 reaches only 4 and is not.
        const int ahead = withUpgrading && building.IsUpgrading() ? 1 : 0;
        return model && model->Name == GetGoal().ObjectiveId && model->Level + ahead >= _level;
      }));
}

bool UpgradeBuildingGoalController::IsGoalCompleted() {
  if (!_buildingModel) return false;
  // Also stores the count that GetCurrentQuantity reports, so the progress shown is only as fresh
  // as the last call.
  _currentQuantity = CountBuildings(_finishOnStartConstruction);
  return _currentQuantity >= _requiredQuantity;
}

bool UpgradeBuildingGoalController::IsGoalAvailable() const {
  if (!_buildingModel) return false;
  // A headquarters that only waits to be opened counts with its new level.
  const auto& castle = GetUserData().GetCity().GetBuildings().Headquarter;
  const bool isCastleReady = castle && castle->IsUpgrading() && castle->IsUpgradeTimeFinished();
  // With player level 6 and a finished headquarters upgrade waiting, 6 + 1 meets a required level
  // of 7.
  return GetUserData().GetLevel() + (isCastleReady ? 1 : 0) >= _buildingModel->HQLevel;
}

bool UpgradeBuildingGoalController::HasQuantity() const {
  const bool isOpen = GetState() == States::Available || GetState() == States::InProgress;
  return isOpen && _requiredQuantity > 1 && _showProgress;
}

auto UpgradeBuildingGoalController::GetUpgradeableBuildingList() const
    -> std::vector<const BuildingInstance*> {
  std::vector<const BuildingInstance*> buildings;
  for (const BuildingInstance& building : GetUserData().GetCity().GetBuildings()) {
    const auto* model = building.ModelRef;
    // A building that is being upgraded to the target is still listed, as its model keeps the old
    // level. GetTutorialId relies on this to tell running upgrades from idle buildings.
    if (model && model->Name == GetGoal().ObjectiveId && model->Level < _level)
      buildings.push_back(&building);
  }
  return buildings;
}

// ---- its tutorials

int UpgradeBuildingGoalController::GetTutorialId() const {
  const auto buildings = GetUpgradeableBuildingList();
  // Must come before all_of, which is true for an empty list and would pick the boost tutorial
  // with nothing to boost.
  if (buildings.empty()) return Tutorial::kGoalBuyBuildingTutorialId;
  return std::ranges::all_of(buildings, &BuildingInstance::IsUpgrading) ? GetBoostTutorialId()
                                                                        : Tutorial::kGoalUpgradeTutorialId;
}

// Besides answering, it raises the notification. ConfigureTutorial therefore calls it ahead of its
// test for the buy tutorial; swapped, the short circuit would skip the message.
bool UpgradeBuildingGoalController::CheckHasFreeWorkers() const {
  if (GetUserData().GetCity().HasFreeWorkers()) return true;
  GetDispatcher().Raise(Events::NotificationEvent::Create(Localize("NOT_WORKERS_BUSY")));
  return false;
}

bool UpgradeBuildingGoalController::ConfigureTutorial(Tutorial& tutorial,
                                                      TutorialConfigurator& configurator) {
  if (tutorial.Id == Tutorial::kGoalBoostBuyNUpgradeBuildingTutorialId || !_buildingModel) return false;
  // Nothing leads to a new building, but the player hears what keeps it from being built.
  if (!CheckHasFreeWorkers() || tutorial.Id == Tutorial::kGoalBuyBuildingTutorialId) return false;
  // Only a headquarters asks for dragons, and owning exactly the required number is enough: 10
  // required and 8 owned gives true, 10 and 10 gives false.
  const bool needsDragons = _buildingModel->IsHeadquarter() &&
                            _buildingModel->DragonsRequiredToUpgrade >
                                GetUserData().GetVuzazozuzar().GetNumOwnedDragonsWoutEvolutions();
  return configurator.ConfigureUpgradeTutorial(tutorial, _buildingModel->Name, _level, needsDragons);
}

bool UpgradeBuildingGoalController::ConfigureBoostTutorial(Tutorial& tutorial,
                                                           TutorialConfigurator& configurator) {
  return _buildingModel &&
         configurator.ConfigureBoostUpgradeBuildingTutorial(tutorial, _buildingModel->Name, _level);
}

std::string UpgradeBuildingGoalController::ToString() const {
  return GoalModel::ToString() + ", " + (_buildingModel ? _buildingModel->ToString() : std::string());
}

// ---- by type

std::shared_ptr<GoalModel> GoalModelFactory::Create(std::shared_ptr<GoalModelJsonData> goal,
                                                    UserData& userData, EventDispatcher& eventDispatcher) {
  // The type is read before the definition is moved on; after the move the local pointer must not
  // be used.
  switch (goal->Type) {
    case GoalTypes::CollectHabitat:
      return Make<CollectHabitatGoalController>(std::move(goal), userData, eventDispatcher);
    case GoalTypes::UpgradeBuilding:
      return Make<UpgradeBuildingGoalController>(std::move(goal), userData, eventDispatcher);
    default:
      return nullptr;
  }
}

}  // namespace KT::Common::Goals
