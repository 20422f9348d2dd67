/*
 * Pops a bubble up and away by scaling and fading, counts down to close it, and holds bubbles
 * within the screen. The two block variants settle whether it may close by itself, Show resets the
 * time left, and OnFrame uses that up and then hides the bubble. KeepOnScreen works apart from
 * this and corrects the place of its own object in late frames.
 */
#include "game/ui/tooltips/TooltipViewPresenter.h"

#include "engine/ui/UIRoot.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT::BuildMap::UI::Common::Presenters {
namespace {

const Vector3 kSmallest{0.25f, 0.25f, 0.25f};

/// Moves a bubble, which rests at its parent's place, as far as it would stick out of the screen.
class KeepOnScreen final : public Component {
 public:
  void OnLateFrame() override {
    const auto* root = GetObject()->FindAbove<Engine::UIRoot>();
    if (!root || GetTransform().GetScale().X == 0) return;
    Engine::Transform& place = GetTransform();
    // Starts again from the resting place each time, so shifts don't add up and the bubble returns
    // once there is room.
    place.SetLocalPosition({});
    const Engine::Rect bubble = Engine::GetBounds(*GetObject(), root->GetTransform());
    const Vector2 room = root->GetSize() / 2 - Vector2{kMargin, kMargin};
    const Vector3 back{GetWayBack(bubble.X, bubble.Width, room.X),
                       GetWayBack(bubble.Y, bubble.Height, room.Y), 0};
    if (back != Vector3())
      place.SetPosition(place.GetPosition() + Scale(back, root->GetTransform().GetScale()));
  }

 private:
  static constexpr float kMargin = 6;

  // With a room of 494, a bubble from -520 with length 100 moves by 26, and one from 450 by -56;
  // one that fits gives 0.
  static float GetWayBack(float from, float length, float room) {
    return std::max(0.f, -room - from) - std::max(0.f, from + length - room);
  }
};

ENGINE_REGISTER([] {
  Engine::Register<TooltipViewPresenter>("KT.BuildMap.UI.Common.Presenters.TooltipViewPresenter");
  Engine::Register<KeepOnScreen>("KT.KeepOnScreen");
});

}  // namespace

void TooltipViewPresenter::SetText(std::string text) {
  if (_label) _label->SetText(std::move(text));
}

void TooltipViewPresenter::MoveSpike(const Vector3& position) {
  if (!_label) return;
  Engine::Transform& place = _label->GetTransform();
  // Takes back the previous displacement first, so calls don't add up: 10 and then 30 leave the
  // label 30 from the template's place, not 40.
  place.SetLocalPosition(place.GetLocalPosition() - std::exchange(_displacement, position) + position);
}

void TooltipViewPresenter::Show(Callback<void()> endAnimationCallback) {
  _timeLeft = _timeToHide;
  BaseViewPresenter::Show(std::move(endAnimationCallback));
}

void TooltipViewPresenter::ShowWithBlock(Callback<void()> endAnimationCallback) {
  _blockAutoHide = true;
  Show(std::move(endAnimationCallback));
}

void TooltipViewPresenter::ShowWithNoBlock(Callback<void()> endAnimationCallback) {
  _blockAutoHide = false;
  Show(std::move(endAnimationCallback));
}

void TooltipViewPresenter::OnFrame() {
  if (!IsShown() || _blockAutoHide) return;
  _timeLeft -= GetFrameTime();
  if (_timeLeft <= 0) Hide(_autoHidden);
}

float TooltipViewPresenter::PlayShowTransition() {
  const Engine::TweenTiming timing{.Seconds = _showTransitionTimeSecs, .IgnoresTimeScale = true};
  // A hide that is still running would pull against the new tweens.
  Tween::StopAll(*GetObject());
  Tween::Scale(*GetObject(), Engine::Between(kSmallest, Vector3::One()), timing);
  Tween::Fade(*GetViewRoot(), 1.f, timing);
  return timing.Seconds;
}

float TooltipViewPresenter::PlayHideTransition() {
  const Engine::TweenTiming timing{.Seconds = _hideTransitionTimeSecs, .IgnoresTimeScale = true};
  Tween::StopAll(*GetObject());
  Tween::Scale(*GetObject(), kSmallest, timing);
  Tween::Fade(*GetViewRoot(), 0.f, timing);
  return timing.Seconds;
}

}  // namespace KT::BuildMap::UI::Common::Presenters
