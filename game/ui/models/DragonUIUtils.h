#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/player/Forward.h"
#include "game/utils/EngineNames.h"

/// Chests and eggs as models in a screen, and rarities as stars and names.
namespace KT::Utils::DragonUIUtils {

inline constexpr char kDarkColorShaderName[] = "quarrowCG/qCG_Fx_diffuseOnlyGrayscale_SOLID";

/// Enables so many of the sprites, and disables the rest.
void ApplyRarity(int rarity, const std::vector<Ref<Sprite>>& sprites);
std::string GetDragonRarityName(int rarity);

inline std::string GetChestPrefabName(const std::string& chestName, bool hasAnim) {
  return hasAnim ? chestName + "_Anim" : chestName;
}
/// Gives an object "CHEST" below the dummy at once, or null for an empty name. The model appears in it,
/// without its effects, if `behav` is still active when it has been downloaded.
SceneObject* GetChestPrefab(Component& behav, const std::string& chestName, bool hasAnim,
                            SceneObject& chestDummy, bool removeCollider = false);
/// The egg settles below the dummy a moment later.
SceneObject* GetEggPrefab(Component& behav,
                          std::shared_ptr<Model::User::Dragons::DragonInstance> dragonInstance,
                          SceneObject& eggDummy);

/// Greys the models on and below an object.
void ChangeGrayMode(const SceneObject& g);

}  // namespace KT::Utils::DragonUIUtils

namespace KT {
namespace DragonUIUtils = Utils::DragonUIUtils;
}
