/*
 * Takes a screen through its states, with or without its animation. `Show` and `Hide` load the
 * controller, switch its object on and run a routine there; the routine calls the begin hook,
 * waits for the animation and calls the end hook, and each of these hooks raises `ViewEvent`. The
 * immediate versions use the same hooks without waiting. A full change holds a token while it
 * runs, by which a second request knows to join it. Hiding ends in `CheckDestroyOnHide`, which may
 * hand the controller to the factory.
 */
#include "framework/gui/control/UIViewController.h"

#include "engine/scene/Routines.h"
#include "framework/gui/control/UIViewControllerFactory.h"

namespace Quarrow::GUIControl {

using Engine::Routine;
using enum UIViewController::ViewState;

ENGINE_REGISTER([] { Engine::Register<UIViewController>("Quarrow.GUIControl.UIViewController"); });

UIViewControllerFactory& UIViewController::GetFactory() {
  static UIViewControllerFactory factory;
  return factory;
}

// ---- its life

void UIViewController::OnWake() {
  AwakeEvent(*this);
  OnAwake();
}

void UIViewController::OnStart() {
  if (!_parentController && GetObject()->IsActiveInHierarchy() && !_showCoroutine) ShowImmediate();
}

void UIViewController::OnDestroy() {
  // Set before the hide below, since `HideImmediate` loads again and could otherwise move the
  // object.
  _isBeingDestroyed = true;
  if (!_loaded) return;
  // One that destroys itself is here inside the end of its hide.
  if (_viewState != Destroying) HideImmediate(false);
  OnDestroyed();
}

bool UIViewController::Load() {
  // Marked before `OnLoad` runs, so a `Load` from inside it doesn't start it again.
  const bool isFirst = !std::exchange(_loaded, true);
  if (isFirst) OnLoad();

  const Engine::SceneObject* above = GetObject()->GetParent();
  if (above && !_parentController) _parentController = above->FindAbove<UIViewController>();
  if (!above && _parentController) SetParent(_parentController->GetObject());
  return isFirst;
}

void UIViewController::SetParent(Engine::SceneObject* parent) {
  if (!_isBeingDestroyed) GetObject()->SetParent(parent, false);
}

Engine::SceneObject* UIViewController::Instantiate(const Engine::SceneObject& prototype) {
  Engine::SceneObject* object = Engine::Copy(prototype);
  InstantiateEvent(*this, *object);
  return object;
}

void UIViewController::SetAnimation(std::shared_ptr<UIViewAnimation> animation) {
  if (_animation) _animation->Reset();
  if (animation) animation->Load(*this);
  _animation = std::move(animation);
}

bool UIViewController::IsStable() const {
  return _viewState != Appearing && _viewState != Disappearing && _viewState != Destroying;
}

void UIViewController::ChangeState(ViewState state) {
  _viewState = state;
  NotifyViewEvent();
}

UIViewController::RoutineHandle UIViewController::Activate(Routine routine) {
  if (IsGone()) return nullptr;
  GetObject()->SetIsActive(true);
  return Run(std::move(routine));
}

void UIViewController::Reset() {
  for (RoutineHandle* held : {&_showCoroutine, &_hideCoroutine}) {
    if (const RoutineHandle running = std::exchange(*held, nullptr)) running->Stop();
  }
  if (_animation) _animation->Reset();
}

// ---- showing

bool UIViewController::Show() {
  Load();
  StartShowCoroutine(DoShowCoroutine());
  return true;
}

Routine UIViewController::ShowCoroutine() {
  Show();
  co_yield _showCoroutine;
}

void UIViewController::ShowImmediate() {
  Load();
  if (_viewState != Shown && _viewState != Appearing) OnAppearing();
  GetObject()->SetIsActive(true);
  if (_viewState != Shown) OnAppeared();
}

Routine UIViewController::DoShowCoroutine() {
  // `Run` has not returned yet, so `_showCoroutine` still holds the earlier run, and that is what
  // this waits for. A run that was cut short leaves `Appearing` behind, but its token has expired,
  // and the appearing starts afresh.
  if (_viewState == Appearing && !_fullAppear.expired()) {
    co_yield _showCoroutine;
  } else if (_viewState != Shown) {
    co_yield FullAppear();
  }
}

Routine UIViewController::FullAppear() {
  const auto running = std::make_shared<bool>();
  _fullAppear = running;
  OnAppearing();
  co_yield Appear();
  if (IsGone()) co_return;
  OnAppeared();
  // Where nothing had to wait, `StartShowCoroutine` then stores the ended run, by which `OnStart`
  // knows that a show was asked for.
  _showCoroutine = nullptr;
}

void UIViewController::OnAppearing() {
  ChangeState(Appearing);
}

Routine UIViewController::Appear() {
  // Held here, since the animation may be replaced while it runs.
  const auto animation = _animation;
  if (animation) co_yield animation->Appear();
}

void UIViewController::OnAppeared() {
  _destroyOnHide = false;
  ChangeState(Shown);
}

// ---- hiding

bool UIViewController::Hide(bool destroy) {
  Load();
  StartHideCoroutine(DoHideCoroutine(destroy));
  return true;
}

Routine UIViewController::HideCoroutine(bool destroy) {
  Hide(destroy);
  co_yield _hideCoroutine;
}

void UIViewController::HideImmediate(bool destroy) {
  Load();
  // From `Shown` this reports `Disappearing` and then `Hidden`; from `Disappearing` only `Hidden`;
  // from `Hidden` neither.
  if (_viewState != Hidden && _viewState != Disappearing && _viewState != Destroyed) OnDisappearing();
  Disable();
  if (_viewState != Hidden && _viewState != Destroyed) OnDisappeared();
  CheckDestroyOnHide(destroy);
}

Routine UIViewController::DoHideCoroutine(bool destroy) {
  // `Activate` has just switched the object on, so it must go off again even with nothing to hide.
  if (_viewState == Initial || _viewState == Hidden) {
    Disable();
  } else if (_viewState == Disappearing && !_fullDisappear.expired()) {
    // The running hide keeps its own `destroy`, so a later wish goes through the field: `Hide()`
    // joined by `Hide(true)` still ends in destruction.
    _destroyOnHide = _destroyOnHide || destroy;
    co_yield _hideCoroutine;
  } else {
    co_yield FullDisappear(destroy);
  }
}

Routine UIViewController::FullDisappear(bool destroy) {
  const auto running = std::make_shared<bool>();
  _fullDisappear = running;
  OnDisappearing();
  co_yield Disappear();
  if (IsGone()) co_return;
  // This ends the object's routines, but the present one only at its next wait.
  Disable();
  OnDisappeared();
  _hideCoroutine = nullptr;
  CheckDestroyOnHide(destroy);
}

void UIViewController::OnDisappearing() {
  ChangeState(Disappearing);
}

Routine UIViewController::Disappear() {
  if (!_animation) co_return;
  co_yield Engine::EndOfFrame();
  // Read after the wait, in which the animation may have been replaced.
  const auto animation = _animation;
  if (animation) co_yield animation->Disappear();
}

void UIViewController::OnDisappeared() {
  // Not through `ChangeState`, so that listeners hear of `Hidden` only after the layers are taken
  // back.
  _viewState = Hidden;
  RemoveLayers();
  NotifyViewEvent();
}

void UIViewController::CheckDestroyOnHide(bool force) {
  if ((!_destroyOnHide && !force) || _viewState == Destroying || _viewState == Destroyed) return;
  // Set first, so that `OnDestroy`, if it comes from within `Destroy`, doesn't hide once more.
  ChangeState(Destroying);
  GetFactory().Destroy(*this);
  ChangeState(Destroyed);
}

}  // namespace Quarrow::GUIControl
