#pragma once

#include "engine/core/math/Quaternion.h"
#include "game/services/preload/DownloadClass.h"

namespace Engine {
class SceneObject;
}

namespace KT::Common::Services {

/// The game's front to the framework's object pool: fills it from downloaded bundles, hands out dragons and
/// effects, and empties it after a battle.
class EBLObjectPool final {
 public:
  using SceneObject = Engine::SceneObject;

  /// From now on the pools survive scene loads.
  EBLObjectPool();

  /// A weak device pools only one in so many copies.
  void SetInstancesDivisor(int divisor) { _instancesDivisor = divisor > 1 ? divisor : 1; }
  /// Adds at least one copy, also to a pool that exists. Does nothing unless the bundle has arrived and holds
  /// a template of its name.
  void AddObjectToPool(const DownloadClass& poolClass);

  /// An active copy without a parent; null without a template.
  SceneObject* SpawnPooled(SceneObject* original) { return SpawnPooledParticle(original); }
  SceneObject* SpawnPooledParticle(SceneObject* original, const Engine::Vector3& position = {},
                                   const Engine::Quaternion& rotation = {});

  /// Null is ignored.
  void Recycle(SceneObject* instance);
  /// After so many seconds of game time, if it still exists then.
  void Recycle(SceneObject* instance, float destroyTime);

  /// Ends all pools with their idle copies. Those that are out stay, and return to no pool.
  void DestroyPooledParticles();

 private:
  int _instancesDivisor = 1;
};

}  // namespace KT::Common::Services
