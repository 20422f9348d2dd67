/*
 * Finds an animation by name on the controller's object and runs it as a routine that lasts until
 * it has finished or gone.
 */
#include "framework/gui/control/UIToolAnimation.h"

#include "framework/gui/animation/Animation.h"
#include "framework/gui/animation/GUIAnimationUtility.h"
#include "framework/gui/control/UIViewController.h"

namespace Quarrow::GUIControl {

void UIToolAnimation::Load(UIViewController& controller) {
  _anim = GUIAnimation::GUIAnimationUtility::GetAnimation(*controller.GetObject(), _name);
}

bool UIToolAnimation::Revert() {
  if (_anim) _anim->RevertToOriginal(false);
  return static_cast<bool>(_anim);
}

Engine::Routine UIToolAnimation::Play(Engine::Ref<GUIAnimation::Animation> animation, bool inverted) {
  if (!animation) co_return;
  // Already turned the wanted way, it goes on with `Play`; with `inverted` true and `IsInverted()`
  // false, it is played backwards instead.
  animation->IsInverted() == inverted ? animation->Play() : animation->PlayBackwards();
  while (animation && !animation->HasFinished()) co_yield Engine::NextFrame();
  if (animation) animation->Stop();
}

}  // namespace Quarrow::GUIControl
