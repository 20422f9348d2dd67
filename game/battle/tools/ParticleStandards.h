#pragma once

#include "game/battle/view/effects/Effect.h"

/// Effects that several screens use. Each name is that of a bundle, or a path among the shipped assets.
namespace KT::ParticleStandards {

inline constexpr char UpdradeHabitatParticle[] = "PFX_UpgradeBuildingHammerSign_01";
inline constexpr char CardRaritySpell[] = "PFX_UI_SpellCardBorder_01";
inline constexpr char EvolutionFX[] = "PFX_DragonGrowing_01";
inline constexpr char EvolveLevelUpDragon3DFX[] = "PFX_DragonLevelUp_02";
inline constexpr char UpgradeLevelUpDefense3DFX[] = "PFX_DefenseLevelUp_01";
inline constexpr char UpgradeLevelUpSpell3DFX[] = "PFX_SpellLevelUp_01";
inline constexpr char SpecialChargedFX[] = "PFX_SpecialCharged_01";
inline constexpr char CollectGoldFX[] = "PFX_CollectGold_01";
inline constexpr char CollectGemsFX[] = "PFX_CollectGems_01";
inline constexpr char CollectHammersFX[] = "PFX_CollectHammers_01";
inline constexpr char CollectXpFX[] = "PFX_CollectXp_01";
inline constexpr char CollectGenericFX[] = "PFX_CollectQuantity_01";
inline constexpr char CollectGenericTextureFX[] = "PFX_CollectQuantityTexture_01";
inline constexpr char AdmirationFX[] = "Prefabs/Fxs/fx_admiration";
inline constexpr char WarningFX[] = "Prefabs/Fxs/fx_warning";
inline constexpr char NewEggFX[] = "fx_eggwip_01";
inline constexpr char DefaultImpactFX[] = "fxctr_impact_01";
inline constexpr char ShadowFX[] = "Prefabs/Fxs/PFX_Shadow_01";
inline constexpr char Shine[] = "PFX_Shine_02";

using ::Game::DeterministicBattle::View::BattleViewsHelper::GetFX;

/// A copy of the effect, or of its placeholder, below the parent and on its layer. Null where there is
/// neither.
inline Engine::SceneObject* ShowParticleInUI(const std::string& particleName, Engine::SceneObject& parent,
                                             const Engine::Vector3& scale = Engine::Vector3::One()) {
  const Engine::SceneObject* original = particleName.empty() ? nullptr : GetFX(particleName, true);
  if (!original) return nullptr;
  Engine::SceneObject* particle = Engine::Copy(*original, &parent);
  particle->SetLayerBelow(parent.GetLayer());
  if (scale != Engine::Vector3::One()) particle->GetTransform().SetLocalScale(scale);
  return particle;
}

}  // namespace KT::ParticleStandards
