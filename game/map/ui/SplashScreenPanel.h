#pragma once

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The game's logo over the map's intro. It fades in and out, calls back, and destroys itself.
class SplashScreenPanel final : public Component {
 public:
  /// Calls back after 3.7 seconds.
  void StartSplashSequence(Callback<void()> splashHideCallback);
  /// Calls back after 1.8 seconds.
  void StartQuickSplashSequence(Callback<void()> splashHideCallback);

  void OnWake() override;

 private:
  struct Timing {
    float Delay;
    float FadeIn;
    /// From the beginning of the one fade to that of the other.
    float Stay;
    float FadeOut;
  };

  Routine Play(Timing timing, Callback<void()> splashHideCallback);

  Ref<Panel> _panel;
  Ref<SceneObject> _logo;

  BOOST_DESCRIBE_CLASS(SplashScreenPanel, (), (), (), (_panel, _logo))
};

}  // namespace KT
