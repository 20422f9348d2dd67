/*
 * Tests the player's buildings, dragons or level to decide whether a tutorial may start. Init
 * first settles which events prompt such a test: events given beforehand are kept, otherwise
 * LoadDefaultCheckStartEvents may supply some. Tutorial subscribes to that list, so Init has to
 * come before the registration. The selected-building kind reuses the counting loop of the amount
 * kind through the Counts hook.
 */
#include "game/tutorials/model/StartConditions.h"

#include "framework/attributes/MakeDic.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/services/ServiceLocator.h"

namespace KT::Model::Game::Tutorials {

std::shared_ptr<TutorialStartCondition> TutorialStartCondition::CreateTutorialStartConditionByType(
    TutorialStartConditionType type) {
  using enum TutorialStartConditionType;
  // clang-format off
  switch (type) {
    case Always: return std::make_shared<AlwaysTutorialStartCondition>();
    case Building: return std::make_shared<BuildingAmountTutorialStartCondition>();
    case BuildingSelected: return std::make_shared<BuildingSelectedTutorialStartCondition>();
    case Dragon: return std::make_shared<DragonAmountTutorialStartCondition>();
    case Never: return std::make_shared<NeverTutorialStartCondition>();
  }
  // clang-format on
  return nullptr;
}

void TutorialStartCondition::Init() {
  // The flag has to be taken before the defaults fill the list. In a second call they would pass
  // for explicit events, and Tutorial::CanStart(false) would then refuse.
  IsEventTriggered = !CheckStartEvents.empty();
  if (!IsEventTriggered) LoadDefaultCheckStartEvents();
}

// ---- buildings ----

bool BuildingAmountTutorialStartCondition::CheckStartCondition(const UserData& userData) const {
  int count = 0;
  for (const auto& building : userData.GetCity().GetBuildings()) {
    const auto& model = *building.ModelRef;
    if (BuildingType != Buildings::BuildingType::Unknown && model.Type != BuildingType) continue;
    if (!BuildingName.empty() && model.Name != BuildingName) continue;
    // A level 2 building under upgrade counts as 3, so it meets a Level of 3 but drops out when
    // MaxLevel is 2.
    const int level = model.Level + (building.IsUpgrading() ? 1 : 0);
    if (level >= Level && level <= MaxLevel && Counts(building.Id)) count++;
  }
  return count >= Amount && count <= MaxAmount;
}

void BuildingAmountTutorialStartCondition::LoadDefaultCheckStartEvents() {
  CheckStartEvents = {Make<EventCondition>("BuildingUpgradeEvent")};
  // This only adds a moment for the test. The count takes in a running upgrade with or without the
  // flag.
  if (CountStartUpgradeuildings) CheckStartEvents.push_back(Make<EventCondition>("UpgradeStartedEvent"));
}

void BuildingSelectedTutorialStartCondition::LoadDefaultCheckStartEvents() {
  const auto add = [this](const char* event) {
    CheckStartEvents.push_back(
        Make<EventCondition>(event, Quarrow::Attributes::MakeDic({{"BuildingName", BuildingName}})));
  };
  if (NeedsToBeSelected) add("BuildingSelectedGameEvent");
  if (NeedsToBeTouched) add("BuildingTouchedGameEvent");
}

bool BuildingSelectedTutorialStartCondition::Counts(int buildingId) const {
  if (!NeedsToBeSelected && !NeedsToBeTouched) return true;
  const auto buildings = ServiceLocator::GetBuildingManager();
  const auto* building = buildings ? buildings->GetMapBuildingById(buildingId) : nullptr;
  // When both flags are set, selection alone decides. Without a manager or a map building nothing
  // counts.
  return building && (NeedsToBeSelected ? building->IsSelected() : building->IsTouched());
}

bool UnlockedBuildingStartCondition::CheckStartCondition(const UserData& userData) const {
  const auto models = userData.GetGameDataRef().GetBuildings().FindByBuildingType(BuildingType);
  // The empty case comes first because std::ranges::min needs at least one element. If the
  // lowest-level model has HQLevel 4, a player of level 3 fails and one of level 4 passes.
  return !models.empty() &&
         userData.GetLevel() >= std::ranges::min(models, {}, &Buildings::BuildingModel::Level)->HQLevel;
}

void UnlockedBuildingStartCondition::LoadDefaultCheckStartEvents() {
  CheckStartEvents = {Make<EventCondition>("BuildingUpgradeEvent")};
}

// ---- the others ----

bool DragonAmountTutorialStartCondition::CheckStartCondition(const UserData& userData) const {
  // This kind has no default events, so unless some are given it relies on CanStart(false) being
  // called.
  int count = 0;
  for (const auto& dragon : userData.GetDragonDictionary()) {
    const auto& model = *dragon.BaseModelRef;
    if ((Type.empty() || Type == model.Type) && dragon.Level >= Level && model.Rarity >= Rarity) count++;
  }
  return count >= Amount;
}

bool CompositeTutorialStartCondition::CheckStartCondition(const UserData& userData) const {
  // With no members the count is 0, so an empty composite never allows a start.
  return std::ranges::count_if(Conditions,
                               [&](const auto& one) { return one->CheckStartCondition(userData); }) > 0;
}

void CompositeTutorialStartCondition::LoadDefaultCheckStartEvents() {
  for (const auto& condition : Conditions) condition->LoadDefaultCheckStartEvents();
}

}  // namespace KT::Model::Game::Tutorials
