#include "game/tutorials/manager/TutorialConfigurator.h"

#include "framework/attributes/MakeDic.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/UserData.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/tutorials/model/Tutorial.h"
#include "game/tutorials/model/TutorialObjectives.h"
#include "game/tutorials/model/TutorialSteps.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::Tutorials {
namespace {

using Quarrow::Attributes::PlainValue;

template <class Step = TutorialStep>
Step& GetStep(Tutorial& tutorial, std::string_view id) {
  return dynamic_cast<Step&>(*Engine::Require(tutorial.TutorialObjective->FindStepById(id)));
}

void RemoveStep(TutorialObjective& objective, std::string_view id) {
  const auto found = std::ranges::find(objective.Steps, id, &TutorialStep::Id);
  if (found != objective.Steps.end()) objective.Steps.erase(found);
}

void Set(std::shared_ptr<AttrDic>& data, std::string_view key, const PlainValue& value) {
  if (!data) data = Quarrow::Attributes::MakeDic();
  data->SetValue(key, value);
}

void SetInCondition(TutorialStep& step, std::string_view key, const PlainValue& value) {
  Set(Engine::At(step.CompleteConditions, 0)->Data, key, value);
}

/// The step points at this target, and completes for no other.
void SetTarget(TutorialStep& step, std::string_view key, const PlainValue& value) {
  Set(step.Data, key, value);
  SetInCondition(step, key, value);
}

}  // namespace

void TutorialConfigurator::Init(const Model::Game::GameData& gameData, const UserData& userData) {
  _gameData = &gameData;
  _userData = &userData;
}

std::shared_ptr<Tutorial> TutorialConfigurator::ConfigureTutorial(
    const std::shared_ptr<Tutorial>& tutorial) const {
  if (!tutorial || tutorial->ConfigurationType == TutorialConfigurationType::None || !_userData)
    return tutorial;
  const auto copy = tutorial->Clone();
  if (copy->ConfigurationType == TutorialConfigurationType::FreeChest) ConfigureFreeChestTutorial(*copy);
  return copy;
}

bool TutorialConfigurator::ConfigureFreeChestTutorial(Tutorial& tutorial) const {
  TutorialObjective& objective = *Engine::At(tutorial.TutorialObjective->SubObjectives, 0);
  if (!_gameData->GetChests().FindByNameId("chest_mystery") ||
      _gameData->GetGlobals().GetBool("ChestShopAvailable", false)) {
    RemoveStep(objective, "1014");
  } else {
    RemoveStep(objective, "1012");
    RemoveStep(objective, "1013");
  }
  return true;
}

// ---- texts ----

bool TutorialConfigurator::ConfigureShowPushNotificationTutorial(Tutorial& tutorial,
                                                                 const std::string& firstText,
                                                                 const std::string& secondText) {
  SetTextIdForTextStep(tutorial, "1", firstText, true);
  SetTextIdForTextStep(tutorial, "2", secondText, true);
  return true;
}

bool TutorialConfigurator::ConfigureRewardTutorial(Tutorial& tutorial, const std::string& text,
                                                   const std::string& globalKeyReward,
                                                   const std::string& keyCategory) {
  SetTextIdForTextStep(tutorial, "1", text, true);
  Set(GetStep(tutorial, "1").Data, "GlobalKeyReward", globalKeyReward);
  Set(GetStep(tutorial, "1").Data, "CategoryKey", keyCategory);
  return true;
}

// ---- buildings ----

bool TutorialConfigurator::VisitFirst(Tutorial& tutorial, std::string_view name,
                                      const std::function<bool(const BuildingInstance&)>& fits) const {
  for (const BuildingInstance* building : _userData->GetCity().GetBuildings().FindByName(name)) {
    if (!fits(*building)) continue;
    SetBuildingIdForCameraStep(tutorial, "1", building->Id);
    SetBuildingIdForSelectBuildingStep(tutorial, "2", building->Id);
    return true;
  }
  return false;
}

bool TutorialConfigurator::ConfigureBoostUpgradeBuildingTutorial(Tutorial& tutorial,
                                                                 std::string_view buildingName,
                                                                 int level) const {
  return VisitFirst(tutorial, buildingName, [level](const BuildingInstance& building) {
    return building.ModelRef->Level + 1 == level && building.IsUpgrading();
  });
}

bool TutorialConfigurator::ConfigureUpgradeTutorial(Tutorial& tutorial, std::string_view buildingName,
                                                    int level, bool vuzazozuzarButton) const {
  const bool isFound = VisitFirst(tutorial, buildingName, [level](const BuildingInstance& building) {
    return building.ModelRef->Level < level && !building.IsUpgrading();
  });
  if (isFound && vuzazozuzarButton) GetStep<TutorialStepUIArrow>(tutorial, "4").ArrowOffset = {100, 43};
  return isFound;
}

bool TutorialConfigurator::ConfigureCollectHabitatTutorial(Tutorial& tutorial) const {
  for (const BuildingInstance& building : _userData->GetCity().GetBuildings()) {
    if (!building.ModelRef->IsHabitat() || building.GetCurrentGold() <= 0) continue;
    ConfigureCollectTutorialForBuilding(tutorial, building);
    return true;
  }
  return false;
}

void TutorialConfigurator::ConfigureCollectTutorialForBuilding(Tutorial& tutorial,
                                                               const BuildingInstance& building) {
  Set(GetStep<TutorialStepRaiseEvent>(tutorial, "1").Data, "BuildingId", building.Id);
  SetBuildingIdForCameraStep(tutorial, "2", building.Id);
  SetBuildingIdForSelectBuildingStep(tutorial, "3", building.Id);
}

bool TutorialConfigurator::ConfigureExpandTutorial(Tutorial& tutorial, std::string_view buildingName) const {
  return VisitFirst(tutorial, buildingName, [](const BuildingInstance&) { return true; });
}

bool TutorialConfigurator::ConfigureActivateFarmProductionTutorial(Tutorial& tutorial) const {
  const int farms = _userData->GetCity().GetBuildings().NumberBuildingsWithName("food_farm");
  const bool areFew = farms < _gameData->GetGlobals().GetInt("ActivateAllVisible", 2);
  Set(GetStep(tutorial, "1").Data, "ActionId", areFew ? "FarmActivation" : "FarmAllActivation");
  return true;
}

// ---- dragons ----

const TutorialConfigurator::DragonInstance* TutorialConfigurator::GetFeedDragonInstanceByConfiguration(
    std::string_view dragonType, int level) const {
  const DragonInstance* best = nullptr;
  for (const DragonInstance& dragon : _userData->GetDragonDictionary()) {
    const bool fits = (dragonType.empty() || dragon.BaseModelRef->Type == dragonType) && dragon.Level < level;
    if (fits && (!best || dragon.Level > best->Level)) best = &dragon;
  }
  return best;
}

bool TutorialConfigurator::ConfigureFeedDragonsTutorial(Tutorial& tutorial, std::string_view dragonType,
                                                        int level) const {
  const DragonInstance* dragon = GetFeedDragonInstanceByConfiguration(dragonType, level);
  if (!dragon) return false;
  SetBuildingIdForCameraStep(tutorial, "1", dragon->BaseModelRef->BuildingId);
  SetBuildingIdForSelectBuildingStep(tutorial, "2", dragon->BaseModelRef->BuildingId);
  SetTarget(GetStep(tutorial, "3"), "DragonInstanceId", dragon->Id);
  SetInCondition(GetStep<TutorialStepUIArrow>(tutorial, "4"), "Level", level);
  return true;
}

bool TutorialConfigurator::ConfigurePlaceDragonTutorial(Tutorial& tutorial, const std::string& dragonType) {
  SetTarget(GetStep<TutorialStepUIArrow>(tutorial, "3"), "DragonType", dragonType);
  return true;
}

bool TutorialConfigurator::ConfigureSelectVuzazozuzarDragonButtonTutorial(
    Tutorial& tutorial, const Model::User::DragonModel* targetDragon, bool showGetItStep) {
  if (!targetDragon) return false;
  for (const char* id : {"1", "2"}) Set(GetStep(tutorial, id).Data, "DragonModelId", targetDragon->Id);
  if (showGetItStep) {
    Set(GetStep(tutorial, "3").Data, "DragonModelId", targetDragon->Id);
  } else {
    RemoveStep(*tutorial.TutorialObjective, "3");
  }
  return true;
}

// ---- the shop and quests ----

bool TutorialConfigurator::ConfigureBuyBuildingTutorial(Tutorial& tutorial, const std::string& tabName,
                                                        int itemId, bool skipOpenShopSteps) {
  if (skipOpenShopSteps || tabName == kDefaultShopTab) {
    RemoveStep(*tutorial.TutorialObjective, "3");
  } else {
    SetTarget(GetStep(tutorial, "3"), "TabName", tabName);
  }
  if (skipOpenShopSteps) {
    for (const char* id : {"1", "2"}) RemoveStep(*tutorial.TutorialObjective, id);
  }
  Set(GetStep(tutorial, "4").Data, "ItemId", itemId);
  Set(GetStep(tutorial, "5").Data, "TabName", tabName);
  SetTarget(GetStep(tutorial, "5"), "ItemId", itemId);
  return true;
}

bool TutorialConfigurator::ConfigureBuyDragonTutorial(Tutorial& tutorial, int itemId) {
  ConfigureBuyBuildingTutorial(tutorial, "Eggs", itemId, false);
  tutorial.TutorialObjective->Steps.pop_back();
  return true;
}

bool TutorialConfigurator::ConfigureFinishQuestTutorial(Tutorial& tutorial, int islandId, int nodeId) {
  for (const char* id : {"3", "4"})
    SetTarget(GetStep<TutorialStepUIArrow>(tutorial, id), "IslandId", islandId);
  SetTarget(GetStep(tutorial, "4"), "NodeId", nodeId);
  return true;
}

// ---- single steps ----

void TutorialConfigurator::SetTextIdForTextStep(Tutorial& tutorial, std::string_view stepId,
                                                const std::string& textKey, bool alreadyLocalized) {
  auto& step = GetStep<TutorialStepShowText>(tutorial, stepId);
  if (alreadyLocalized) {
    step.ForcedText = textKey;
  } else {
    step.TextKey = LocalizeOr(textKey, "");
  }
}

void TutorialConfigurator::SetBuildingIdForCameraStep(Tutorial& tutorial, std::string_view stepId,
                                                      int buildingId) {
  GetStep<TutorialStepCameraTransition>(tutorial, stepId).BuildingId = buildingId;
}

void TutorialConfigurator::SetBuildingIdForSelectBuildingStep(Tutorial& tutorial, std::string_view stepId,
                                                              int buildingId) {
  GetStep<TutorialStepSelectBuilding>(tutorial, stepId).BuildingId = buildingId;
}

}  // namespace KT::Common::Tutorials
