#include "framework/gui/animation/GUIAnimationUtility.h"

#include "framework/gui/animation/Animation.h"

namespace Quarrow::GUIAnimation::GUIAnimationUtility {

using Engine::SceneObject;

namespace {

std::vector<Animation*> GetAll(const SceneObject& object) {
  const SceneObject* holder = object.FindChild(kBaseAnimationsName);
  return holder ? holder->FindAllBelow<Animation>(Engine::Search::Everything) : std::vector<Animation*>();
}

}  // namespace

Animation* GetAnimation(SceneObject& object, std::string_view animationName) {
  SetActiveAllAnimations(object, true);
  const SceneObject* found =
      object.FindChild(std::string(kBaseAnimationsName).append("/").append(animationName));
  return found ? found->Get<Animation>() : nullptr;
}

bool Play(SceneObject& object, std::string_view animationName, Engine::Callback<void()> onEndCallback) {
  Animation* animation = GetAnimation(object, animationName);
  if (!animation) {
    onEndCallback();
    return false;
  }
  animation->Play();
  animation->OnEndCallback = std::move(onEndCallback);
  return true;
}

bool ResetAndPlay(SceneObject& object, std::string_view animationName,
                  Engine::Callback<void()> onEndCallback) {
  Reset(object, animationName);
  return Play(object, animationName, std::move(onEndCallback));
}

void Reset(SceneObject& object, std::string_view animationName) {
  if (Animation* animation = GetAnimation(object, animationName)) animation->RevertToOriginal(true);
}

void Stop(SceneObject& object, std::string_view animationName) {
  if (Animation* animation = GetAnimation(object, animationName)) animation->Stop();
}

void StopAllAnimations(SceneObject& object) {
  SetActiveAllAnimations(object, true);
  for (Animation* animation : GetAll(object)) animation->Stop();
}

void SetActiveAllAnimations(SceneObject& object, bool isActive) {
  for (Animation* animation : GetAll(object)) animation->GetObject()->SetIsActive(isActive);
}

}  // namespace Quarrow::GUIAnimation::GUIAnimationUtility
