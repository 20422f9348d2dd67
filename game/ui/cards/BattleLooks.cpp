#include "game/ui/cards/BattleLooks.h"

#include "engine/ui/widgets/Picture.h"
#include "game/assets/AssetManager.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/cards/AlliancePictures.h"
#include "game/ui/root/ButtonLooks.h"
#include "game/utils/texts/Localize.h"

namespace KT::BattleLooks {

void ShowThumbnail(Picture& picture, const std::string& name) {
  AssetManager& assets = AssetManager::GetInstance();
  assets.RemoveUITexture(&picture);
  picture.SetTexture(nullptr);
  picture.SetAlpha(1);
  assets.DownloadThumbnail(&picture, name, {}, true);
}

void SetIsGrey(Picture& picture, bool isGrey) {
  BuildMap::Services::ButtonLooks::ChangeShaderFloatProperty(picture, "_Greyscale", isGrey ? 1 : 0);
}

std::string GetPlayerName() {
  const std::string& name = ServiceLocator::GetUserData()->Player.Name;
  return name.empty() ? Localize("HUD_PLAYERSCORE_KEY") : name;
}

void ShowAllianceBadge(Picture& picture, int allianceIcon) {
  ShowThumbnail(picture, AlliancePictures::GetBadgeNameOrNone(allianceIcon));
}

std::string DescribeAlliance(const std::string& allianceName) {
  return allianceName.empty() ? Localize("HUD_NO_ALLIANCE_KEY") : allianceName;
}

int GetCombatGlobal(const char* key) {
  return ServiceLocator::GetGameData()->GetZIZCombat().ZIZGlobals.GetInt(key, 0);
}

std::string DescribeManaRefill() {
  return Localize("HUD_COMBAT_DOBLE_MANA_VALUE_KEY", GetCombatGlobal("ManaRefillMP") / 100);
}

}  // namespace KT::BattleLooks
