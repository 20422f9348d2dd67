#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class Animated;
class AudioSource;
}  // namespace Engine

namespace Quarrow::IntroAnimation {

/// Plays an intro while the next scene loads beside it, and takes the intro away when that scene is there.
class IntroScreenController final : public Engine::Component {
 private:
  void OnStart() override;
  Engine::Routine Play();

  std::string _nextSceneToLoadName;
  float _delaySecsBeforeLoading = 0.3f;
  float _delaySecsDeleteAfterLoading = 1;
  /// Runs by itself; without it, or without the sound, loading begins at once.
  Engine::Ref<Engine::Animated> _introAnimation;
  Engine::Ref<Engine::AudioSource> _introSound;

  BOOST_DESCRIBE_CLASS(IntroScreenController, (), (), (),
                       (_nextSceneToLoadName, _delaySecsBeforeLoading, _delaySecsDeleteAfterLoading,
                        _introAnimation, _introSound))
};

}  // namespace Quarrow::IntroAnimation
