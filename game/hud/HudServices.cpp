#include "game/hud/HudServices.h"

#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/player/UserData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::HUD {

bool IsTutorialRunning() {
  const Service<IHudTutorials> tutorials;
  return tutorials && tutorials->IsTutorialRunning();
}

int GetLevelToUnlockAlliances() {
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  return alliances.Globals.GetInt(alliances.kMinLevelToUnlockAlliances, 0);
}

bool AreAlliancesUnlocked() {
  return ServiceLocator::GetUserData()->GetLevel() >= GetLevelToUnlockAlliances();
}

bool CheckAlliancesUnlocked() {
  const bool areUnlocked = AreAlliancesUnlocked();
  if (!areUnlocked) Notify(Localize("HUD_ALLIANCE_NOTUTORIAL_NOTIFICATION_KEY", GetLevelToUnlockAlliances()));
  return areUnlocked;
}

}  // namespace KT::BuildMap::UI::HUD
