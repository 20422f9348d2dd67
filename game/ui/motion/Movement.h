#pragma once

#include <vector>

#include "game/utils/EngineNames.h"

/// The ways along which the steps of the map's sequences move an object through the world.
namespace KT::BuildMap::BuildmapAnimation::Animation {

struct Movement {
  virtual ~Movement() = default;

  /// Puts the target where it is after so many seconds.
  virtual void UpdateMovement(SceneObject& target, float currentTime) = 0;
  /// Whether a segment is over, so that the caller's clock begins anew.
  virtual bool NeedsResetTimeMovement(float /*deltaTime*/) const { return false; }

  /// Seconds of one segment; only a path has more than one.
  float TimeTransition = 0;
  Vector3 StartPoint;
  Vector3 EndPoint;
};

/// Straight, and slow at first.
struct LinealMovement : Movement {
  void UpdateMovement(SceneObject& target, float currentTime) override;
};

/// Straight, and slow at both ends.
struct LinealMovementEaseOut : Movement {
  void UpdateMovement(SceneObject& target, float currentTime) override;
};

struct ParabolicMovement : Movement {
  void UpdateMovement(SceneObject& target, float currentTime) override;
  float Height = 0;
};

/// The target is largest in the middle of its flight.
struct ParabolicMovementUI : ParabolicMovement {
  void UpdateMovement(SceneObject& target, float currentTime) override;
  Vector3 ScaleMin;
  Vector3 ScaleMax;
};

/// Bulges to the left.
struct ParabolicMovementLateralUI : Movement {
  void UpdateMovement(SceneObject& target, float currentTime) override;
  float Distance = 0;
};

/// At an even pace from waypoint to waypoint. After the last segment it repeats that one.
class PathMovement : public Movement {
 public:
  void UpdateMovement(SceneObject& target, float currentTime) override;
  bool NeedsResetTimeMovement(float deltaTime) const override { return deltaTime >= TimeTransition; }
  void IncrementPathId() { _pathId = std::min(_pathId + 1, Path.size()); }

  std::vector<Ref<SceneObject>> Path;

 private:
  std::size_t _pathId = 0;
};

}  // namespace KT::BuildMap::BuildmapAnimation::Animation
