#pragma once

#include <string>

#include "engine/core/Ref.h"
#include "framework/gui/control/UIViewAnimation.h"

namespace Quarrow::GUIAnimation {
class Animation;
}

namespace Quarrow::GUIControl {

/// Plays a timeline of the screen's own: forwards to appear, backwards to disappear. A screen that has none
/// of this name comes and goes at once.
class UIToolAnimation final : public UIViewAnimation {
 public:
  explicit UIToolAnimation(std::string name) : _name(std::move(name)) {}

  void Load(UIViewController& controller) override;
  Engine::Routine Appear() override { return Play(_anim, false); }
  Engine::Routine Disappear() override { return Play(_anim, true); }
  void Reset() override { Revert(); }
  std::shared_ptr<UIViewAnimation> Clone() const override { return std::make_shared<UIToolAnimation>(*this); }
  /// Stops the timeline where it is. False where there is none.
  bool Revert();

 private:
  static Engine::Routine Play(Engine::Ref<GUIAnimation::Animation> animation, bool inverted);

  std::string _name;
  Engine::Ref<GUIAnimation::Animation> _anim;
};

}  // namespace Quarrow::GUIControl
