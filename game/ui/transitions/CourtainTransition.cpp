/*
 * Covers the screen, runs a callback while the game is hidden, and uncovers it again. The
 * controller's functions create a cover and start either the closing hole or the fade to a colour;
 * both finish in the callback made by Uncover, which fades the cover away and destroys it. The
 * fades are named for the game behind: fading in makes the cover transparent. Each transition
 * first stops the cover's running tweens, so a new one replaces the old.
 */
#include "game/ui/transitions/CourtainTransition.h"

#include "engine/ui/widgets/Widget.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::CourtainTransition {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<CourtainTransitionViewPresenter>(
      "KT.BuildMap.UI.CourtainTransition.Presenters.CourtainTransitionViewPresenter");
});

CourtainTransitionViewPresenter& CreateCover() {
  return Views::GetPresenter<CourtainTransitionViewPresenter>(
      Views::Create("BuildMap/GUI/KTCourtainTransitionView"));
}

/// What follows once the game is hidden.
Callback<void()> Uncover(CourtainTransitionViewPresenter& cover, Callback<void()> covered,
                         Callback<void()> ended) {
  // The cover is destroyed first, so ended must not use it.
  const auto end = [&cover, ended] {
    Engine::Destroy(cover.GetObject());
    ended();
  };
  // The covered callback may take the cover down with it, so IsGone is asked before the fade of 1
  // second starts.
  return {&cover, [&cover, covered, end] {
            covered();
            if (!cover.IsGone()) cover.StartFadeInTransition(1, {&cover, end});
          }};
}

}  // namespace

void CourtainTransitionViewPresenter::StartCourtainTransition(float transitionTime, float initialScale,
                                                              float endScale, EasingCurves::EaseType easeType,
                                                              Callback<void()> endTransitionCallback) {
  // Captures by copy because it runs after the function has returned. The tween itself is linear
  // and the curve is applied here: from 32 to 0 with easeInQuad, half the time gives a share of
  // 0.25 and a scale of 24.
  const auto step = [=, this](float share) {
    ScaleHole(LerpClamped(initialScale, endScale, EasingCurves::applyEasingCurve(0, 1, share, easeType)));
  };
  Tween::StopAll(*GetObject());
  ScaleHole(initialScale);
  Tween::Value(*this, 0, 1, {this, step},
               {.Seconds = transitionTime,
                .Ease = Engine::Ease::Linear,
                .Completed = std::move(endTransitionCallback)});
}

void CourtainTransitionViewPresenter::ScaleHole(float scale) {
  _centerTexture->GetTransform().SetLocalScale(Vector3::One() * scale);
  // Refreshed after the scale, so that the sides are laid out for the hole's new size.
  for (const Ref<Widget>& side : _sideSprites) side->UpdateAnchors();
}

void CourtainTransitionViewPresenter::StartFadeInTransition(float transitionTime,
                                                            Callback<void()> endTransitionCallback) {
  Fade(transitionTime, 1, 0, std::move(endTransitionCallback));
}

void CourtainTransitionViewPresenter::StartFadeOutTransition(float transitionTime,
                                                             Callback<void()> endTransitionCallback) {
  Fade(transitionTime, 0, 1, std::move(endTransitionCallback));
}

void CourtainTransitionViewPresenter::Fade(float seconds, float startAlpha, float endAlpha,
                                           Callback<void()> callback) {
  Tween::StopAll(*GetObject());
  // At 0 the hole is closed, so the cover fades as one whole surface.
  ScaleHole(0);
  Tween::Fade(*GetViewRoot(), Engine::Between(startAlpha, endAlpha),
              {.Seconds = seconds, .Ease = Engine::Ease::Linear, .Completed = std::move(callback)});
}

void CourtainTransitionViewPresenter::SetBackgroundColor(const Color& color) {
  for (const Ref<Widget>& side : _sideSprites) side->SetColor(color);
}

CourtainTransitionViewPresenter& CourtainTransitionViewController::CreateCourtainTransitionPlusFadeIn(
    Callback<void()> courtainTransitionEndCallback, Callback<void()> fadeInEndCallback) {
  CourtainTransitionViewPresenter& cover = CreateCover();
  // The first callback runs when the hole has closed after 1.3 seconds, the second when the cover
  // has faded and gone.
  cover.StartCourtainTransition(
      1.3f, 32, 0, EasingCurves::EaseType::easeInQuad,
      Uncover(cover, std::move(courtainTransitionEndCallback), std::move(fadeInEndCallback)));
  return cover;
}

CourtainTransitionViewPresenter& CourtainTransitionViewController::CreateFadeInFadeOut(
    float duration, const Color& color, Callback<void()> fadeOutEndedCallback) {
  CourtainTransitionViewPresenter& cover = CreateCover();
  cover.SetBackgroundColor(color);
  // Here fadeOutEndedCallback runs once the colour hides the game, while the cover is still there.
  cover.StartFadeOutTransition(duration / 2, Uncover(cover, std::move(fadeOutEndedCallback), {}));
  return cover;
}

}  // namespace KT::BuildMap::UI::CourtainTransition
