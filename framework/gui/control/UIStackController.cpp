#include "framework/gui/control/UIStackController.h"

#include <ranges>

#include "engine/scene/Routines.h"
#include "framework/core/text/Format.h"

namespace Quarrow::GUIControl {

using Engine::Routine;

ENGINE_REGISTER([] { Engine::Register<UIStackController>("Quarrow.GUIControl.UIStackController"); });

namespace {

void SetActive(const Engine::Ref<Engine::SceneObject>& object, bool isActive) {
  if (object) object->SetIsActive(isActive);
}

}  // namespace

// ---- the entries

std::vector<UIStackController::Entry>& UIStackController::GetEntries() const {
  std::erase(_stack, Entry());
  return _stack;
}

UIViewController* UIStackController::GetTop() const {
  return GetEntries().empty() ? nullptr : _stack.back().Get();
}

UIViewController* UIStackController::Resolve(const Child& child) {
  if (const auto* type = std::get_if<ControllerType>(&child)) return CreateChild(*type);
  if (const auto* object = std::get_if<Engine::SceneObject*>(&child)) return GetControllerOf(*object);
  return RequireController(std::get<UIViewController*>(child));
}

UIViewController* UIStackController::PutOnTop(UIViewController* controller) {
  UIViewController* previous = GetTop();
  AddChild(controller);
  _stack.push_back(controller);
  return previous;
}

void UIStackController::RemoveBelowTop() {
  if (GetCount() > 1) _stack.erase(_stack.end() - 2);
}

// ---- what it hears

void UIStackController::OnAppearing() {
  UIParentController::OnAppearing();
  SetActive(_background, true);
}

void UIStackController::OnDisappeared() {
  SetActive(_background, false);
  UIParentController::OnDisappeared();
}

void UIStackController::OnDisable() {
  // The action's routine ends with the object's activity.
  if (!GetObject()->IsActiveInHierarchy()) EndAction();
}

void UIStackController::OnChildViewStateChanged(UIViewController& child, ViewState state) {
  if (state == ViewState::Disappearing && _action == ActionType::None && &child == GetTop()) Pop();
  if (state == ViewState::Destroying) std::erase(_stack, Entry(&child));
}

// ---- asking for actions

UIViewController* UIStackController::Push(const Child& child) {
  UIViewController* controller = Resolve(child);
  StartActionCoroutine(DoPushCoroutine(controller, ActionType::Push), ActionType::Push);
  return controller;
}

UIViewController* UIStackController::Replace(const Child& child, ActionType action) {
  UIViewController* controller = Resolve(child);
  StartActionCoroutine(DoReplaceCoroutine(controller, action), action);
  return controller;
}

void UIStackController::Pop() {
  StartActionCoroutine(DoPopCoroutine(), ActionType::Pop);
}

void UIStackController::PopUntil(const ControllerType& type) {
  const PopCondition isOfType(
      this, [type](const UIViewController& entry) { return type.Info->Index == typeid(entry); });
  StartActionCoroutine(DoPopUntilCondition(isOfType, ActionType::PopUntilType), ActionType::PopUntilType);
}

void UIStackController::PopUntil(int position, ActionType action) {
  // The count still includes the top, and shrinks as the screens below it go.
  const PopCondition isLowEnough(
      this, [this, position](const UIViewController&) { return position >= GetCount(); });
  StartActionCoroutine(DoPopUntilCondition(isLowEnough, action), action);
}

void UIStackController::PopUntilCheckPoint(const std::string& name) {
  const auto checkpoint = _checkpoints.find(name);
  if (checkpoint == _checkpoints.end())
    throw Engine::KeyNotFoundError(Utils::Format("Could not find checkpoint '{0}'.", name));
  PopUntil(checkpoint->second, ActionType::PopUntilCheck);
}

Routine UIStackController::PushCoroutine(Child child) {
  Push(child);
  co_yield _actionCoroutine;
}

Routine UIStackController::ReplaceCoroutine(Child child, ActionType action) {
  Replace(child, action);
  co_yield _actionCoroutine;
}

Routine UIStackController::PopCoroutine() {
  Pop();
  co_yield _actionCoroutine;
}

Routine UIStackController::PopUntilCoroutine(ControllerType type) {
  PopUntil(type);
  co_yield _actionCoroutine;
}

Routine UIStackController::PopUntilCoroutine(int position) {
  PopUntil(position);
  co_yield _actionCoroutine;
}

Routine UIStackController::PopUntilCheckPointCoroutine(std::string name) {
  PopUntilCheckPoint(name);
  co_yield _actionCoroutine;
}

// ---- changes without an action

UIViewController* UIStackController::ChangeImmediately(const Child& child, ActionType action) {
  UIViewController* controller = Resolve(child);
  UIViewController* from = PutOnTop(controller);
  SetupTransition(from, controller, action);
  if (from) from->HideImmediate(false);
  controller->ShowImmediate();
  return controller;
}

UIViewController* UIStackController::PushImmediate(const Child& child) {
  return ChangeImmediately(child, ActionType::Push);
}

UIViewController* UIStackController::ReplaceImmediate(const Child& child) {
  UIViewController* controller = ChangeImmediately(child, ActionType::Replace);
  RemoveBelowTop();
  return controller;
}

UIViewController* UIStackController::PushBehind(const Child& child) {
  if (GetCount() == 0) return Push(child);
  UIViewController* controller = Resolve(child);
  AddChild(controller);
  if (_backContainer) controller->GetObject()->SetParent(_backContainer.Get());
  controller->HideImmediate(false);
  _stack.insert(_stack.begin(), controller);
  return controller;
}

void UIStackController::PopImmediate() {
  if (UIViewController* top = GetTop()) {
    // Taken off first: a top screen that hides is popped, and destroyed.
    _stack.pop_back();
    top->HideImmediate(false);
  }
  if (UIViewController* top = GetTop()) return top->ShowImmediate();
  HideImmediate(false);
}

// ---- running actions

UIViewController::RoutineHandle UIStackController::StartActionCoroutine(Routine routine, ActionType action) {
  if (IsPopAction(_action)) {
    if (const Entry popped = std::exchange(_popped, {})) popped->HideImmediate(true);
    if (GetCount() == 0) Hide(false);
  }
  if (const RoutineHandle running = std::exchange(_actionCoroutine, nullptr)) running->Stop();

  const int number = ++_actionNumber;
  if (!GetObject()->IsActiveInHierarchy()) {
    EndAction();
    return nullptr;
  }
  _action = action;
  const RoutineHandle started = Run(DoActionCoroutine(std::move(routine), number));
  if (number == _actionNumber) {
    _actionCoroutine = started;
  } else {
    started->Stop();
  }
  return started;
}

Routine UIStackController::DoActionCoroutine(Routine routine, int number) {
  SetActive(_blocker, true);
  std::exception_ptr failure;
  try {
    co_yield routine;
  } catch (...) {
    failure = std::current_exception();
  }
  // The blocker goes off after a failure too, or nothing could be touched again.
  if (number == _actionNumber) EndAction();
  if (failure) std::rethrow_exception(failure);
}

void UIStackController::EndAction() {
  SetActive(_blocker, false);
  _actionCoroutine = nullptr;
  _action = ActionType::None;
  _popped = nullptr;
}

Routine UIStackController::DoPushCoroutine(Entry controller, ActionType action) {
  const Entry from = PutOnTop(controller.Get());
  co_yield DoTransition(from, controller, action);
  // It has closed itself before the push had ended, when no pop could start.
  if (_action == action && controller && controller.Get() == GetTop() &&
      controller->GetState() == ViewState::Hidden)
    Pop();
}

Routine UIStackController::DoReplaceCoroutine(Entry controller, ActionType action) {
  const Entry replaced = GetTop();
  co_yield DoPushCoroutine(controller, action);
  if (const auto found = std::ranges::find(_stack, replaced); found != _stack.end()) _stack.erase(found);
}

Routine UIStackController::DoPopCoroutine() {
  const Entry top = GetTop();
  const Entry target = GetCount() > 1 ? _stack.end()[-2] : Entry();
  co_yield DoPopTransition(top, target, ActionType::Pop);
}

Routine UIStackController::DoPopUntilCondition(PopCondition condition, ActionType action) {
  const Entry top = GetTop();
  const std::vector<Entry> entries = _stack;
  Entry target;
  for (const Entry& entry : entries | std::views::reverse) {
    if (entry && condition(*entry)) {
      target = entry;
      break;
    }
    if (entry && entry != top) entry->HideImmediate(true);
  }
  co_yield DoPopTransition(top, target, action);
}

Routine UIStackController::DoPopTransition(Entry top, Entry target, ActionType action) {
  if (top == target) co_return;
  _popped = top;
  if (top) top->SetDestroyOnHide(true);
  co_yield DoTransition(top, target, action);
  // One that wasn't fully shown has had no hide that destroys it.
  if (top) top->HideImmediate(true);
}

// ---- transitions

Routine UIStackController::DoTransition(Entry from, Entry to, ActionType action) {
  if (from == to) co_return;
  SetupTransition(from.Get(), to.Get(), action);
  if (to) to->GetObject()->SetIsActive(false);
  co_yield Engine::NextFrame();

  // Either screen may be gone by now.
  if (to) to->GetObject()->SetIsActive(true);
  Routine move = _simultaneousAnimations ? MoveTogether(from, to) : MoveInTurn(from, to);
  co_yield move;
}

Routine UIStackController::MoveTogether(Entry from, Entry to) {
  if (from && (!to || from->GetState() == ViewState::Shown)) from->Hide(false);
  if (to) {
    Show();
    if (to) to->Show();
  } else {
    Hide(false);
  }
  while (!IsStable() || (from && !from->IsStable()) || (to && !to->IsStable())) co_yield Engine::NextFrame();
}

Routine UIStackController::MoveInTurn(Entry from, Entry to) {
  if (from) co_yield from->HideCoroutine(false);
  if (to && GetState() != ViewState::Shown) co_yield ShowCoroutine();
  Routine last = to ? to->ShowCoroutine() : HideCoroutine(false);
  co_yield last;
}

void UIStackController::SetupTransition(UIViewController* from, UIViewController* to, ActionType action) {
  if (to && _frontContainer) to->SetParent(_frontContainer.Get());
  if (from && _backContainer) from->SetParent(_backContainer.Get());
  if (action == ActionType::Push && SetAnimations(from, to, ChildUpAnimation)) return;
  if (IsPopAction(action) && SetAnimations(from, to, ChildDownAnimation)) return;
  if (action != ActionType::None) SetAnimations(from, to, ChildAnimation);
}

bool UIStackController::SetAnimations(UIViewController* from, UIViewController* to,
                                      const std::shared_ptr<UIViewAnimation>& animation) {
  for (UIViewController* controller : {to, from}) {
    if (controller && animation) controller->SetAnimation(animation->Clone());
  }
  return animation != nullptr;
}

}  // namespace Quarrow::GUIControl
