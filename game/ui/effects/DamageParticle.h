#pragma once

#include "game/utils/EngineNames.h"

/// Signs over a unit that tell how well a blow has landed. Their template makes them fade and go.
namespace KT::BattleMap2::DamageParticle {

enum class ParticleType : int { None, Weak, Strong, Critical, Immune, SlowDown, SpeedUp };

/// Nothing for an ordinary blow, of an effectiveness from 0.7 to 1.2.
void ShowEffectivenessParticle(SceneObject& target, const Vector3& offset, float effectiveness,
                               bool isCritical);
/// The same sign comes twice a second at most, whichever unit it is for.
void ShowEffectivenessParticle(SceneObject& target, const Vector3& offset, ParticleType particleType);
void ShowParticle(SceneObject& target, const Vector3& offset, ParticleType particleType);

}  // namespace KT::BattleMap2::DamageParticle
