#include "game/ui/hud/HudServices.h"

#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/player/PlayerServices.h"
#include "game/model/player/UserData.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::UI::HUD {

bool IsTutorialRunning() {
  const Service<IHudTutorials> tutorials;
  return tutorials && tutorials->IsTutorialRunning();
}

bool HasAlliance() {
  const Service<Model::User::IAllianceMembership> membership;
  return membership && !membership->GetAllianceId().empty();
}

int GetLevelToUnlockAlliances() {
  const auto& alliances = ServiceLocator::GetGameData()->GetAllianceGameData();
  return alliances.Globals.GetInt(alliances.kMinLevelToUnlockAlliances, 0);
}

bool AreAlliancesUnlocked() {
  return ServiceLocator::GetUserData()->GetLevel() >= GetLevelToUnlockAlliances();
}

}  // namespace KT::BuildMap::UI::HUD
