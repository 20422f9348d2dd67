#pragma once

#include <string_view>

#include "engine/core/Callback.h"
#include "engine/scene/SceneObject.h"

namespace Quarrow::GUIAnimation {

class Animation;

/// How a screen reaches its timelines: each is the object "Animations/<name>" below it. Looking one up
/// activates them all.
namespace GUIAnimationUtility {

inline constexpr std::string_view kBaseAnimationsName = "Animations";

/// Null where there is none.
Animation* GetAnimation(Engine::SceneObject& object, std::string_view animationName);
/// From its beginning. Without such a timeline it calls back at once, and gives false.
bool Play(Engine::SceneObject& object, std::string_view animationName,
          Engine::Callback<void()> onEndCallback = {});
bool ResetAndPlay(Engine::SceneObject& object, std::string_view animationName,
                  Engine::Callback<void()> onEndCallback = {});
/// Back to its start values, and forwards again.
void Reset(Engine::SceneObject& object, std::string_view animationName);
void Stop(Engine::SceneObject& object, std::string_view animationName);
void StopAllAnimations(Engine::SceneObject& object);
void SetActiveAllAnimations(Engine::SceneObject& object, bool isActive);

/// On the object or below it, active or not.
template <class T>
T* GetComponentRecursiveDown(const Engine::SceneObject& object) {
  return object.FindBelow<T>(Engine::Search::Everything);
}
inline void SetLayerRecursively(Engine::SceneObject& object, int layer) {
  object.SetLayerBelow(layer);
}

}  // namespace GUIAnimationUtility
}  // namespace Quarrow::GUIAnimation
