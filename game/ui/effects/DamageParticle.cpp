/*
 * Picks a sign for a blow and hangs it over the unit that was hit. An effectiveness is first
 * turned into a type, the type passes a cooldown, and ShowParticle then loads the template and
 * gives it its picture. The cooldown's memory is shared by all units.
 */
#include "game/ui/effects/DamageParticle.h"

#include "engine/render/Texture.h"
#include "engine/resources/Assets.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/TimeUtils.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/transitions/WidgetFader.h"

namespace KT::BattleMap2::DamageParticle {
namespace {

constexpr double kParticleCooldown = 0.5;

ParticleType lastDamageParticleType = ParticleType::None;
double lastParticleTimestamp = 0;

std::string GetTextureNameByParticleType(ParticleType type) {
  // In the order of ParticleType; SlowDown and SpeedUp borrow the critical picture.
  constexpr const char* kNames[] = {"",          "gr-weak",     "gr-strong",  "gr-critical",
                                    "gr-immune", "gr-critical", "gr-critical"};
  // A negative type becomes a huge number in the cast, so this one comparison catches both ends.
  return static_cast<std::size_t>(type) < std::size(kNames) ? kNames[static_cast<std::size_t>(type)] : "";
}

}  // namespace

void ShowEffectivenessParticle(SceneObject& target, const Vector3& offset, float effectiveness,
                               bool isCritical) {
  // The order decides: a critical blow shows as critical even at an effectiveness of 0, and 0 has
  // to be caught as immune before the test for weak.
  if (isCritical) return ShowEffectivenessParticle(target, offset, ParticleType::Critical);
  if (effectiveness <= 0) return ShowEffectivenessParticle(target, offset, ParticleType::Immune);
  if (effectiveness < 0.7f) return ShowEffectivenessParticle(target, offset, ParticleType::Weak);
  if (effectiveness > 1.2f) return ShowEffectivenessParticle(target, offset, ParticleType::Strong);
}

void ShowEffectivenessParticle(SceneObject& target, const Vector3& offset, ParticleType particleType) {
  const double now = Quarrow::Utils::TimeUtils::GetTimestampDouble();
  // Only a repeat of the last type is held back. After Weak at 10.0 seconds, Weak at 10.3 is
  // dropped, but Strong at 10.4 shows, and so does Weak at 10.5. A dropped sign doesn't prolong
  // the cooldown.
  if (particleType == lastDamageParticleType && now - lastParticleTimestamp <= kParticleCooldown) return;
  lastDamageParticleType = particleType;
  lastParticleTimestamp = now;
  ShowParticle(target, offset, particleType);
}

// Called directly, this skips the cooldown and leaves its memory unchanged.
void ShowParticle(SceneObject& target, const Vector3& offset, ParticleType particleType) {
  const std::string directory = "RadaZEzora/GUI/";
  auto& sign = *Engine::Require(
      UIExtensions::LoadUIPresenterFromPrefab<UIFollowTargetRadaZEzora>(directory + "fx_damage_particle"));
  sign.SetTarget(&target);
  sign.SetOffset(offset);
  sign.GetObject()
      ->FindBelow<Picture>(Engine::Search::Everything)
      ->SetTexture(Engine::Assets::Get().Load<Engine::Texture>("textures/" +
                                                               GetTextureNameByParticleType(particleType)));
}

}  // namespace KT::BattleMap2::DamageParticle
