#pragma once

#include "engine/animation/Clip.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Moves the objects that clips name, below the one that it belongs to. Where a clip leaves something alone
/// that another one moves, it stands as it did before the first clip came.
class Rig {
 public:
  struct Playing {
    std::shared_ptr<const Clip> Of;
    float Time = 0;
    /// Against all that comes before it.
    float Weight = 1;
    /// Leaves alone what the clip doesn't move, so that the clips before it show there.
    bool IsOnTop = false;
  };

  /// Shows the pose that these clips make together.
  void Show(SceneObject& root, std::span<const Playing> clips, bool movesRoot = true);
  /// Looks for all objects anew when a clip is next shown.
  void Forget();

 private:
  struct Pose {
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale;
  };
  struct Part {
    Ref<SceneObject> Object;
    Pose Rest;
    Pose Now;
    unsigned Moved = 0;  // a bit for each kind of track
  };
  struct Bound {
    std::shared_ptr<const Clip> Of;
    std::vector<int> Parts;  // of each track; -1 where the object is missing
  };

  struct Shown {
    const Clip* Of;
    float Place;
    float Weight;
    friend bool operator==(const Shown&, const Shown&) = default;
  };

  const Bound& Bind(SceneObject& root, const std::shared_ptr<const Clip>& clip);
  void Blend(const Bound& bound, const Playing& playing);

  std::vector<Part> _parts;
  std::vector<Bound> _bound;
  std::optional<std::vector<Shown>> _shown;
  std::vector<Pose> _poses;  // of the clip that is being blended in
};

/// A component that plays clips on its object. The frame moves it after all routines; the events of the clips
/// follow when every pose stands.
class Animated : public Component {
 public:
  bool IgnoresTimeScale() const { return _ignoresTimeScale; }
  void SetIgnoresTimeScale(bool ignores) { _ignoresTimeScale = ignores; }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual void Advance(float seconds) = 0;
  /// Notes the events that lie between two times of playing.
  void Pass(const Clip& clip, float from, float to);

  Rig _rig;

 private:
  friend class Animations;

  bool _ignoresTimeScale = false;

  BOOST_DESCRIBE_CLASS(Animated, (), (), (), (_ignoresTimeScale))
};

}  // namespace Engine
