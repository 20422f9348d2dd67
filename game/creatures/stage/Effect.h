#pragma once

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Bundle;
}

namespace Game::DeterministicBattle::View {

using Engine::Callback;
using Engine::Color;
using Engine::Quaternion;
using Engine::Ref;
using Engine::Routine;
using Engine::SceneObject;
using Engine::Vector3;

class PooledCopy;

/// One use of an effect from the pool. It reads as empty once the copy has gone back, by its time or by
/// anybody's hand, so it never reaches the copy's next user. Calls on an empty one do nothing.
class Effect {
 public:
  Effect() = default;
  /// Takes a copy of a template from the pool.
  explicit Effect(SceneObject& original);

  SceneObject* Get() const;
  explicit operator bool() const { return Get() != nullptr; }
  SceneObject* operator->() const { return Engine::Require(Get()); }

  /// Gives it back to the pool: now, or after so many scaled seconds.
  void Recycle(float delay = 0) const;
  /// Ends its particle systems, whose last particles fade until it goes back after the delay.
  void Stop(float delay) const;

  // In the world.
  void SetPosition(const Vector3& position) const;
  void SetEuler(const Vector3& degrees) const;
  /// Leaves its parent, and stays where it is.
  void Detach() const;
  /// Multiplies the speed of its particle systems.
  void ScaleSpeed(float factor) const;
  /// Sets the colour of a marker.
  void Tint(const Color& color) const;
  /// Something that has to be undone before the copy goes back.
  void OnRecycle(Callback<void()> undo) const;

 private:
  Ref<PooledCopy> _copy;
  int _use = 0;
};

/// Gives back all effects that hang below an object, before that is recycled or destroyed itself.
void RecycleEffectsBelow(SceneObject& object);

// ---- bundles, each of which holds a template of its own name ----

/// Null until it has been downloaded.
Engine::Bundle* FindBundle(const std::string& name);
SceneObject* FindTemplate(const std::string& name);
/// Starts the download, so that the bundle is there when it is needed. An empty name is ignored.
void FetchBundle(const std::string& name);
/// Ends when all have arrived or failed. Empty names are ignored.
Routine WaitForBundles(std::vector<std::string> names);

namespace BattleViewsHelper {

/// Stands in for an effect that hasn't been downloaded yet.
inline constexpr char kProjectileBundlePlaceholder[] = "PFX_FireBallFire_01";
/// As a time: the effect stays until its owner gives it back.
inline constexpr float kKept = -1;

/// A template by its name. One that isn't there is asked for, and the placeholder or null stands for it.
SceneObject* GetFX(const std::string& name, bool returnDefault);

/// Shows an effect for so many seconds, below `target` or, where that is null, in the world. Empty for an
/// empty name, and for a timed effect while the battle is fast-forwarded.
Effect ShowParticleFX(const std::string& particleName, SceneObject* target, const Vector3& pos,
                      const Quaternion& rot, float destroyTime = kKept);

inline Effect ShowParticleFX(const std::string& particleName, SceneObject* target,
                             float destroyTime = kKept) {
  return ShowParticleFX(particleName, target, {}, {}, destroyTime);
}
inline Effect ShowParticleFX(const std::string& particleName, const Vector3& pos, const Quaternion& rot,
                             float destroyTime = kKept) {
  return ShowParticleFX(particleName, nullptr, pos, rot, destroyTime);
}
inline Effect ShowParticleFX(const std::string& particleName, const Vector3& pos, float destroyTime = kKept) {
  return ShowParticleFX(particleName, nullptr, pos, {}, destroyTime);
}

}  // namespace BattleViewsHelper
}  // namespace Game::DeterministicBattle::View
