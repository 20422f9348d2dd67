#pragma once

#include "game/ui/motion/Curves.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::BuildMap::UI::CourtainTransition {

/// A cover for the whole screen, with a hole that can close. It is seen as soon as it exists, and ignores
/// `Show` and `Hide`.
class CourtainTransitionViewPresenter final : public BaseViewPresenter {
 public:
  /// Scales the hole.
  void StartCourtainTransition(float transitionTime, float initialScale, float endScale,
                               EasingCurves::EaseType easeType, Callback<void()> endTransitionCallback);
  // Without the hole: the game comes into view, and goes out of it.
  void StartFadeInTransition(float transitionTime, Callback<void()> endTransitionCallback);
  void StartFadeOutTransition(float transitionTime, Callback<void()> endTransitionCallback);
  void SetBackgroundColor(const Color& color);

  void Show(Callback<void()> = {}) override {}
  void Hide(Callback<void()> = {}) override {}

 private:
  void AwakeEngineMsg() override { SetAlpha(1); }
  void ScaleHole(float scale);
  void Fade(float seconds, float startAlpha, float endAlpha, Callback<void()> callback);

  Ref<Widget> _centerTexture;
  /// Anchored to the hole, and to the screen's edges.
  std::vector<Ref<Widget>> _sideSprites;

  BOOST_DESCRIBE_CLASS(CourtainTransitionViewPresenter, (BaseViewPresenter), (), (),
                       (_centerTexture, _sideSprites))
};

/// Each of these makes a cover, calls back while it hides the game, fades it in a second and destroys it.
namespace CourtainTransitionViewController {

CourtainTransitionViewPresenter& CreateCourtainTransitionPlusFadeIn(
    Callback<void()> courtainTransitionEndCallback, Callback<void()> fadeInEndCallback);
/// The cover comes in half the duration.
CourtainTransitionViewPresenter& CreateFadeInFadeOut(float duration, const Color& color,
                                                     Callback<void()> fadeOutEndedCallback);

}  // namespace CourtainTransitionViewController
}  // namespace KT::BuildMap::UI::CourtainTransition
