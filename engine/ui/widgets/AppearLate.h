#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

/// Leaves the area on its object unseen for a moment whenever that is switched on, and then fades it in: for
/// what stands there only while something else is on its way, which mostly comes at once. Off and on again
/// within a frame, it stays as it was.
class AppearLate final : public Component {
 public:
  static constexpr float kDelay = 0.3f;
  static constexpr float kFadeTime = 0.2f;

  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

 private:
  float _time = 0;
  /// In which it was switched off.
  std::int64_t _lastFrame = -1;

  BOOST_DESCRIBE_CLASS(AppearLate, (), (), (), ())
};

}  // namespace Engine
