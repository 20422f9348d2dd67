/*
 * Runs the intro as a single routine from `OnStart`: sound, pause, load, pause, removal. The
 * animation is only tested here, not started.
 */
#include "framework/core/scene/IntroScreenController.h"

#include "engine/animation/Animated.h"
#include "engine/audio/Audio.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"

namespace Quarrow::IntroAnimation {

ENGINE_REGISTER([] {
  Engine::Register<IntroScreenController>("Quarrow.IntroAnimation.IntroScreenController");
});

void IntroScreenController::OnStart() {
  Run(Play());
}

Engine::Routine IntroScreenController::Play() {
  if (_introAnimation && _introSound) {
    _introSound->Play();
    if (_delaySecsBeforeLoading > 0) co_yield Engine::Seconds{_delaySecsBeforeLoading};
  }
  // Added to the current scene, because this object must outlast the load to finish the routine.
  const auto load = Engine::World::Get().GetScenes().LoadAsync(_nextSceneToLoadName, Engine::SceneMode::Add);
  co_yield load;
  if (_delaySecsDeleteAfterLoading > 0) co_yield Engine::Seconds{_delaySecsDeleteAfterLoading};
  Engine::Destroy(GetObject());
  // Comes after the removal, so that the intro's own assets can count as unused.
  Engine::Assets::Get().UnloadUnused();
}

}  // namespace Quarrow::IntroAnimation
