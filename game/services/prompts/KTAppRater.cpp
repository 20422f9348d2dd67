#include "game/services/prompts/KTAppRater.h"

#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/services/ServiceLocator.h"

namespace KT::Common::Services {

void KTAppRater::Init(const Model::Game::GameData& gameData) {
  UsesUntilPrompt = -1;
  EventsUntilPrompt = -1;
  DaysUntilPrompt = 0;
  DaysBeforeReminding = 0;
  UserLevelUntilPrompt = 3;
  AnyVersionRateIsValid = true;
  MaxPromptsPerDay = gameData.GetGlobals().GetInt("RateMaxPromptsPerDay", 3);
}

bool KTAppRater::PreRatingCustomConditionsHaveBeenMet() {
  if (ServiceLocator::GetBattleController()) return false;
  return !ConditionsAreSuccessfulShowRate || ConditionsAreSuccessfulShowRate();
}

void KTAppRater::RemoveKeys() {
  AppRater::RemoveKeys();
  RemoveKey("noRateAndCloseKey");
  RemoveKey("yesRateAndCloseKey");
}

}  // namespace KT::Common::Services
