#include "game/ui/views/BaseViewPresenter.h"

#include "engine/physics/Collider.h"
#include "engine/resources/Assets.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Routines.h"
#include "engine/scene/World.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/scene/GameObjectExtension.h"
#include "game/assets/AssetManager.h"

namespace KT::BuildMap::UI {
namespace {

ENGINE_REGISTER([] { Engine::Register<BaseViewPresenter>("KT.BuildMap.UI.BaseViewPresenter"); });

/// The component's own routines would end where the view is switched off meanwhile: on its way in its buttons
/// would stay off for good, and on its way out it would never be gone.
std::shared_ptr<RunningRoutine> KeepRunning(Routine transition) {
  auto running = std::make_shared<RunningRoutine>(std::move(transition));
  Engine::World::Get().GetRoutines().Start(running);
  return running;
}

}  // namespace

void BaseViewPresenter::OnWake() {
  if (!_isAnimated) _isScaleAnimated = false;
  _viewRoot = Quarrow::Base::BreakIfNull(GetViewRoot(), "A panel or a widget on " + GetObject()->GetName());
  if (!_viewRoot) return;
  // A list that is filled while its screen is switched off has shown its rows already.
  if (IsHidden()) SetAlpha(0);
  FindChildPresenters();
  _restingScale = GetTransform().GetLocalScale();
  AwakeEngineMsg();
}

void BaseViewPresenter::FindChildPresenters() {
  _childPresenters.clear();
  for (BaseViewPresenter* presenter : GetObject()->FindAllBelow<BaseViewPresenter>()) {
    if (presenter != this) _childPresenters.emplace_back(presenter);
  }
}

// ---- showing ----

void BaseViewPresenter::Show(Callback<void()> endAnimationCallback) {
  if (IsShown()) return;
  OnViewWillShow();
  if (CanAnimate()) {
    _transition = KeepRunning(RunShow(std::move(endAnimationCallback)));
  } else {
    OnViewDidShow(std::move(endAnimationCallback));
  }
}

void BaseViewPresenter::ShowWithoutTransition() {
  const bool wasAnimated = std::exchange(_isAnimated, false);
  Show();
  _isAnimated = wasAnimated;
}

void BaseViewPresenter::OnViewWillShow() {
  StopTransition();
  ViewWillShow();
}

Routine BaseViewPresenter::RunShow(Callback<void()> endAnimationCallback) {
  _viewState = EViewState::ShowTransition;
  const RealSeconds length{PlayShowTransition()};
  co_yield length;
  OnViewDidShow(endAnimationCallback);
}

float BaseViewPresenter::PlayShowTransition() {
  Tween::Fade(*_viewRoot, Engine::Between(0.f, 1.f), GetShowTiming());
  if (_isScaleAnimated) {
    Tween::Scale(*GetObject(), Engine::Between(Vector3(), _restingScale.value()),
                 GetShowTiming(Engine::Ease::OutBack));
  }
  return _showTransitionTimeSecs + _showTransitionDelayTime;
}

void BaseViewPresenter::OnViewDidShow(Callback<void()> endAnimationCallback) {
  if (IsGone() || !GetViewRoot()) return;
  _transition = nullptr;
  _viewState = EViewState::Shown;
  SetAlpha(1);
  if (_restingScale) GetTransform().SetLocalScale(*_restingScale);
  ActivateButtons();
  ViewDidShow();
  endAnimationCallback();
}

// ---- hiding ----

void BaseViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  if (IsHidden()) return;
  OnViewWillHide();
  if (CanAnimate()) {
    _transition = KeepRunning(RunHide(std::move(endAnimationCallback)));
  } else {
    OnViewDidHide(std::move(endAnimationCallback));
  }
}

void BaseViewPresenter::HideWithoutTransition() {
  const bool wasAnimated = std::exchange(_isAnimated, false);
  Hide();
  _isAnimated = wasAnimated;
}

void BaseViewPresenter::OnViewWillHide() {
  DisableButtons();
  StopTransition();
  ViewWillHide();
}

Routine BaseViewPresenter::RunHide(Callback<void()> endAnimationCallback) {
  _viewState = EViewState::HideTransition;
  const RealSeconds length{PlayHideTransition()};
  co_yield length;
  OnViewDidHide(endAnimationCallback);
}

float BaseViewPresenter::PlayHideTransition() {
  if (_isScaleAnimated) Tween::Scale(*GetObject(), Vector3(), GetHideTiming());
  Tween::Fade(*_viewRoot, 0.f, GetHideTiming());
  return _hideTransitionTimeSecs + _hideTransitionDelayTime;
}

void BaseViewPresenter::OnViewDidHide(Callback<void()> endAnimationCallback) {
  _transition = nullptr;
  SetAlpha(0);
  _viewState = EViewState::Hidden;
  DisableButtons();
  ViewDidHide();
  endAnimationCallback();
}

void BaseViewPresenter::StopTransition() {
  if (IsGone()) return;
  if (const Engine::Area* root = GetViewRoot()) Tween::StopAll(*root);
  Tween::StopAll(*GetObject());
  if (const auto transition = std::exchange(_transition, nullptr)) transition->Stop();
}

Engine::TweenTiming BaseViewPresenter::GetShowTiming(Engine::Ease ease) const {
  return {.Seconds = _showTransitionTimeSecs,
          .Delay = _showTransitionDelayTime,
          .Ease = ease,
          .IgnoresTimeScale = true};
}

Engine::TweenTiming BaseViewPresenter::GetHideTiming(Engine::Ease ease) const {
  return {.Seconds = _hideTransitionTimeSecs,
          .Delay = _hideTransitionDelayTime,
          .Ease = ease,
          .IgnoresTimeScale = true};
}

// ---- the root and what is below it ----

Engine::Area* BaseViewPresenter::GetViewRoot() const {
  return _viewRoot.WasSet() ? _viewRoot.Get() : Get<Engine::Area>();
}

void BaseViewPresenter::SetAlpha(float value) {
  if (Engine::Area* root = GetViewRoot()) root->SetAlpha(value);
}

void BaseViewPresenter::Enable() {
  Engine::Require(GetViewRoot())->SetIsEnabled(true);
}

void BaseViewPresenter::Disable() {
  Engine::Require(GetViewRoot())->SetIsEnabled(false);
}

int BaseViewPresenter::GetBaseViewDepth() const {
  const auto* panel = dynamic_cast<const Panel*>(GetViewRoot());
  return panel ? panel->GetDepth() : 0;
}

void BaseViewPresenter::SetBaseViewDepth(int depth) {
  if (auto* panel = dynamic_cast<Panel*>(GetViewRoot())) panel->SetDepth(depth);
}

void BaseViewPresenter::SetLayer(std::string_view layerName) {
  GetObject()->SetLayerBelow(Engine::Layers::Find(layerName));
}

void BaseViewPresenter::LoadTextureWithName(Picture& texture, const std::string& thumbName,
                                            bool downloadThumbnail) {
  if (thumbName.empty()) return;
  if (downloadThumbnail) {
    AssetManager::GetInstance().DownloadThumbnail(&texture, thumbName, {}, true);
  } else {
    texture.SetTexture(Engine::Assets::Get().Load<Engine::Texture>(thumbName));
  }
}

void BaseViewPresenter::SetButtonsActive(bool doActivateColliders) {
  // A view may be shown while its object is still switched off, and nothing below that counts as active.
  const auto which = GetObject()->IsActiveInHierarchy() ? Engine::Search::Active : Engine::Search::Everything;
  for (Button* button : GetObject()->FindAllBelow<Button>(which)) button->SetIsEnabled(doActivateColliders);
}

void BaseViewPresenter::SetCollidersActive(bool value) {
  for (Engine::Collider* collider : GetObject()->FindAllBelow<Engine::Collider>())
    collider->SetIsEnabled(value);
}

Engine::TweenTable BaseViewPresenter::CreateHashTransition(std::string mainKey, Engine::TweenValue mainValue,
                                                           Engine::Ease ease, float time, float delayTime) {
  return {{std::move(mainKey), std::move(mainValue)},
          {"easetype", ease},
          {"time", time},
          {"islocal", true},
          {"delay", delayTime},
          {"ignoretimescale", true}};
}

}  // namespace KT::BuildMap::UI
