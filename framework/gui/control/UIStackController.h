#pragma once

#include <map>
#include <string>
#include <variant>

#include "framework/gui/control/UIParentController.h"

namespace Quarrow::GUIControl {

/// Keeps its children as a stack of screens, of which the top one is shown. What is popped is destroyed, and
/// a top screen that hides itself is popped. The stack shows itself with its first screen and hides with its
/// last.
///
/// One action runs at a time, as a transition that begins in the next frame; a new one cuts the running one
/// short. None starts while the stack's object is inactive. The immediate operations are no actions.
class UIStackController : public UIParentController {
 public:
  enum class ActionType : int {
    None = 0,
    Push = 1,
    Replace = 2,
    Pop = 3,
    PopUntilType = 4,
    PopUntilPos = 5,
    PopUntilCheck = 6
  };
  /// A controller, the object that has one, or the class of a child to be created.
  using Child = std::variant<UIViewController*, Engine::SceneObject*, ControllerType>;
  using PopCondition = Engine::Callback<bool(const UIViewController&)>;

  static bool IsPopAction(ActionType action) { return action >= ActionType::Pop; }
  int GetCount() const { return static_cast<int>(GetEntries().size()); }
  /// Null for an empty stack.
  UIViewController* GetTop() const;
  ActionType GetAction() const { return _action; }

  // Each gives the controller.
  UIViewController* Push(const Child& child);
  /// The replaced screen is hidden, and lives on.
  UIViewController* Replace(const Child& child, ActionType action = ActionType::Replace);
  /// Hidden, at the bottom; on an empty stack this is `Push`.
  UIViewController* PushBehind(const Child& child);
  UIViewController* PushImmediate(const Child& child);
  UIViewController* ReplaceImmediate(const Child& child);
  template <class T>
  T* Push() {
    return dynamic_cast<T*>(Push(ControllerType::Of<T>()));
  }
  template <class T>
  T* Replace(ActionType action = ActionType::Replace) {
    return dynamic_cast<T*>(Replace(ControllerType::Of<T>(), action));
  }
  template <class T>
  T* PushBehind() {
    return dynamic_cast<T*>(PushBehind(ControllerType::Of<T>()));
  }
  template <class T>
  T* PushImmediate() {
    return dynamic_cast<T*>(PushImmediate(ControllerType::Of<T>()));
  }
  template <class T>
  T* ReplaceImmediate() {
    return dynamic_cast<T*>(ReplaceImmediate(ControllerType::Of<T>()));
  }

  void Pop();
  /// The screen is hidden, and lives on.
  void PopImmediate();
  /// Down to a screen of exactly this class.
  void PopUntil(const ControllerType& type);
  template <class T>
  void PopUntil() {
    PopUntil(ControllerType::Of<T>());
  }
  /// Leaves one screen fewer than `position`; does nothing unless there are more than `position`.
  void PopUntil(int position, ActionType action = ActionType::PopUntilPos);
  void Clear() { PopUntil(0); }
  /// Set just after a push, it names the screens below the pushed one.
  void SetCheckPoint(const std::string& name) { _checkpoints[name] = GetCount(); }
  /// Throws for a name that was never set.
  void PopUntilCheckPoint(const std::string& name);

  // The actions for a routine, which goes on when they have ended.
  Engine::Routine PushCoroutine(Child child);
  Engine::Routine ReplaceCoroutine(Child child, ActionType action = ActionType::Replace);
  Engine::Routine PopCoroutine();
  Engine::Routine PopUntilCoroutine(ControllerType type);
  template <class T>
  Engine::Routine PopUntilCoroutine() {
    return PopUntilCoroutine(ControllerType::Of<T>());
  }
  Engine::Routine PopUntilCoroutine(int position);
  Engine::Routine PopUntilCheckPointCoroutine(std::string name);

  /// Whether the arriving screen moves together with the leaving one, or after it.
  void SetSimultaneousAnimations(bool value) { _simultaneousAnimations = value; }
  /// Both screens of a transition get a clone: of the first for a push, of the second for a pop, and
  /// otherwise of the third. Without any they keep their own.
  std::shared_ptr<UIViewAnimation> ChildUpAnimation;
  std::shared_ptr<UIViewAnimation> ChildDownAnimation;
  std::shared_ptr<UIViewAnimation> ChildAnimation;

 protected:
  using Entry = Engine::Ref<UIViewController>;

  void OnStart() override {}
  void OnDisable() override;
  void OnAppearing() override;
  void OnDisappeared() override;
  void OnChildViewStateChanged(UIViewController& child, ViewState state) override;

  /// Null where nothing was started.
  RoutineHandle StartActionCoroutine(Engine::Routine routine, ActionType action);
  Engine::Routine DoPushCoroutine(Entry controller, ActionType action);
  Engine::Routine DoReplaceCoroutine(Entry controller, ActionType action);
  Engine::Routine DoPopCoroutine();
  Engine::Routine DoPopUntilCondition(PopCondition condition, ActionType action);
  Engine::Routine DoTransition(Entry from, Entry to, ActionType action);
  void SetupTransition(UIViewController* from, UIViewController* to, ActionType action);
  /// False for no animation.
  static bool SetAnimations(UIViewController* from, UIViewController* to,
                            const std::shared_ptr<UIViewAnimation>& animation);

 private:
  UIViewController* Resolve(const Child& child);
  /// Without those that somebody else has destroyed.
  std::vector<Entry>& GetEntries() const;
  /// Gives the one that was on top.
  UIViewController* PutOnTop(UIViewController* controller);
  void RemoveBelowTop();
  UIViewController* ChangeImmediately(const Child& child, ActionType action);

  Engine::Routine DoActionCoroutine(Engine::Routine routine, int number);
  Engine::Routine DoPopTransition(Entry top, Entry target, ActionType action);
  Engine::Routine MoveTogether(Entry from, Entry to);
  Engine::Routine MoveInTurn(Entry from, Entry to);
  void EndAction();

  /// Active while the stack is shown.
  Engine::OptionalRef<Engine::SceneObject> _background;
  /// Where the arriving and the leaving screen of a transition stand.
  Engine::OptionalRef<Engine::SceneObject> _frontContainer;
  Engine::OptionalRef<Engine::SceneObject> _backContainer;
  /// Active while an action runs, to keep fingers away.
  Engine::OptionalRef<Engine::SceneObject> _blocker;
  bool _simultaneousAnimations = true;

  /// The bottom one first. A popped screen stays until it is destroyed.
  mutable std::vector<Entry> _stack;
  std::map<std::string, int> _checkpoints;
  ActionType _action = ActionType::None;
  RoutineHandle _actionCoroutine;
  /// Counts the actions. A screen's hook may start one while another is in the middle of a step.
  int _actionNumber = 0;
  /// The screen that the running action pops.
  Entry _popped;

  BOOST_DESCRIBE_CLASS(UIStackController, (UIParentController), (Pop, Clear), (),
                       (_background, _frontContainer, _backContainer, _blocker, _simultaneousAnimations))
};

}  // namespace Quarrow::GUIControl
