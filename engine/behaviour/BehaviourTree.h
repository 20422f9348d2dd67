#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

/// A node of a behaviour tree. The tree is a hierarchy of objects with one task each, so a template describes
/// it. No task lasts: each succeeds or fails within its call.
class BehaviourTask : public Component {
 public:
  virtual bool Perform() = 0;

 protected:
  /// Calls the nearest component, from this object upwards, that lists the method. Throws where none does.
  Argument Call(std::string_view method) const;
};

/// Performs its children in order until one fails.
class Sequence final : public BehaviourTask {
 public:
  bool Perform() override;

 private:
  /// It succeeds even so.
  bool _isOptional = false;

  BOOST_DESCRIBE_CLASS(Sequence, (), (), (), (_isOptional))
};

/// Performs its children in order until one succeeds.
class Selector final : public BehaviourTask {
 public:
  bool Perform() override;

  BOOST_DESCRIBE_CLASS(Selector, (), (), (), ())
};

/// Succeeds when a method answers true, or if negated, false.
class ConditionalPredicate final : public BehaviourTask {
 public:
  bool Perform() override { return std::get<bool>(Call(_predicateName)) != _negate; }

 private:
  std::string _predicateName;
  bool _negate = false;

  BOOST_DESCRIBE_CLASS(ConditionalPredicate, (), (), (), (_predicateName, _negate))
};

/// Calls a method and succeeds.
class InvokeMethod final : public BehaviourTask {
 public:
  bool Perform() override;

 private:
  std::string _methodName;

  BOOST_DESCRIBE_CLASS(InvokeMethod, (), (), (), (_methodName))
};

/// Passes through a tree of tasks: in the first frame after it is enabled, and then at an interval of game
/// time.
class BehaviourTree final : public Component {
 public:
  /// In seconds; 0 is every frame.
  float GetInterval() const { return _interval; }
  void SetInterval(float seconds) { _interval = seconds; }
  /// A manual tree passes only when it is ticked.
  void SetIsManual(bool isManual) { _isManual = isManual; }
  /// One pass, unless the tree is disabled.
  void Tick();

  void OnEnable() override { _untilNextPass = 0; }
  void OnFrame() override;

 private:
  Ref<BehaviourTask> _root;
  float _interval = 0;
  bool _isManual = false;
  float _untilNextPass = 0;

  BOOST_DESCRIBE_CLASS(BehaviourTree, (), (), (), (_root, _interval, _isManual))
};

}  // namespace Engine
