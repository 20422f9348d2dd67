#pragma once

#include "engine/ui/widgets/Sprite.h"
#include "game/ui/buttons/ButtonViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {

/// Slides in from an offset, and out twice as fast. No show or hide is ignored: each goes on from where the
/// button is. No template uses it.
class SlidingButtonViewPresenter : public ButtonViewPresenter {
 public:
  void Show(Callback<void()> endAnimationCallback = {}) override;
  void Hide(Callback<void()> endAnimationCallback = {}) override;

  /// Where it stood in its first frame, or at its first slide, unless another place has been set.
  const Vector3& GetShownPosition();
  void SetShownPosition(const Vector3& position) { _shownPosition = position; }
  void ClearCurrentGoTransition();

 protected:
  void StartEngineMsg() override { GetShownPosition(); }
  float PlayShowTransition() override;
  float PlayHideTransition() override;

 private:
  float Slide(const Vector3& to, float secondsForAll, float delay, Engine::Ease ease);

  Vector3 _hiddenOffset;
  float _transitionTime = 0.15f;
  float _showDelay = 0.1f;
  std::optional<Vector3> _shownPosition;
  Tween::Handle _currentGoTransition;

  BOOST_DESCRIBE_CLASS(SlidingButtonViewPresenter, (ButtonViewPresenter), (), (),
                       (_hiddenOffset, _transitionTime, _showDelay))
};

class SlidingButtonWithBadgesViewPresenter final : public SlidingButtonViewPresenter {
 public:
  void SetBadgeCount(int number);

 private:
  Ref<Label> _badgeLabel;
  Ref<Sprite> _badgeSprite;

  BOOST_DESCRIBE_CLASS(SlidingButtonWithBadgesViewPresenter, (SlidingButtonViewPresenter), (), (),
                       (_badgeLabel, _badgeSprite))
};

}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT {
using BuildMap::UI::Common::Presenters::SlidingButtonViewPresenter;
using BuildMap::UI::Common::Presenters::SlidingButtonWithBadgesViewPresenter;
}  // namespace KT
