/*
 * Judges whether the player has reached an objective, either from the list of recorded ids or from
 * the present state of city and dragons. Only the do-once kind depends on Record having been
 * called; the statistic, building and dragon kinds are worked out anew at each call. Cloning
 * copies the concrete kind first and then lets Detach replace what the copy still shares.
 */
#include "game/tutorials/model/TutorialObjectives.h"

#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/city/Stats.h"
#include "game/tutorials/model/TutorialSteps.h"

namespace KT::Model::Game::Tutorials {

bool IsRecorded(const UserData& userData, int objectiveId) {
  return std::ranges::count(userData.CompletedTutorialObjectives, objectiveId) > 0;
}

void Record(UserData& userData, int objectiveId) {
  if (!IsRecorded(userData, objectiveId)) userData.CompletedTutorialObjectives.push_back(objectiveId);
}

std::shared_ptr<TutorialObjective> TutorialObjective::CreateTutorialObjectiveByType(
    TutorialObjectiveType type) {
  // clang-format off
  switch (type) {
    case TutorialObjectiveType::DoOnce: return std::make_shared<DoOnceTutorialObjective>();
    case TutorialObjectiveType::StatValue: return std::make_shared<StatValueTutorialObjective>();
    case TutorialObjectiveType::Building: return std::make_shared<BuildingTutorialObjective>();
    case TutorialObjectiveType::Uncompletable: return std::make_shared<UncompletableTutorialObjective>();
  }
  // clang-format on
  return nullptr;
}

TutorialStep* TutorialObjective::FindStepById(std::string_view stepId) const {
  // The search compares ids through the pointers, so Steps must hold no null. The result is not
  // owned by the caller and is valid only while the step lives.
  const auto found = std::ranges::find(Steps, stepId, &TutorialStep::Id);
  return found == Steps.end() ? nullptr : found->get();
}

void TutorialObjective::Detach() {
  // The copied vectors still point at the original's objects. Each sub-objective's Clone detaches
  // in turn, so the whole tree below is copied.
  for (auto& objective : SubObjectives) objective = objective->Clone();
  for (auto& step : Steps) step = step->Clone();
}

bool StatValueTutorialObjective::CheckCompleted(const UserData& userData) const {
  const auto& stats = userData.GetCity().GetStats();
  // The limit itself isn't enough: with a MaxValue of 4 the fifth unit completes it, and with 0
  // the first.
  if (Stat == "CollectedGold") return stats.CollectedGold > MaxValue;
  if (Stat == "DragonMaxLevel") return stats.GetDragonMaxLevel() > MaxValue;
  if (Stat == "CollectedChests") return std::ranges::distance(stats.CollectedChests) > MaxValue;
  return true;
}

bool BuildingTutorialObjective::CheckCompleted(const UserData& userData) const {
  const int count = userData.GetCity().GetBuildings().NumberBuildingsWithType(BuildingType);
  // With both limits left at 0, this holds only while there is no such building.
  return count >= MinValue && count <= MaxValue;
}

bool DragonTutorialObjective::CheckCompleted(const UserData& userData) const {
  // The signed size keeps the comparison with an int free of unsigned conversion.
  return std::ssize(userData.GetDragonDictionary().FindByType(CreatureType)) >= MinValue;
}

}  // namespace KT::Model::Game::Tutorials
