#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Fields.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// A method that a template names, on whatever component of the target lists it.
struct BoundCall {
  /// Without one, the call goes to the nearest object that takes it: the sender's, or one above.
  Ref<SceneObject> Target;
  std::string Method;
  /// What the method is given, if it takes anything; the sender otherwise.
  Ref<SceneObject> Argument;
};
BOOST_DESCRIBE_STRUCT(BoundCall, (), (Target, Method, Argument))

/// The object that takes a call of this sender; null when there is none.
SceneObject* FindReceiver(const BoundCall& call, Component& sender);

/// What a control tells others. Code adds listeners as to any event; templates name methods:
///
///     "clicked": "Close"
///     "clicked": ["Close", {"target": "shop", "method": "OnTab", "argument": "gems"}]
///
/// Copies take along what the template named, and none of the listeners.
class BoundEvent {
 public:
  void Add(Callback<void()> listener) { _listeners.Add(std::move(listener)); }
  void Remove(const Callback<void()>& listener) { _listeners.Remove(listener); }
  void Bind(SceneObject* target, std::string method, SceneObject* argument = nullptr);
  /// Drops the template's calls as well.
  void Clear();
  bool HasListeners() const { return !_calls.empty() || _listeners.HasListeners(); }
  const std::vector<BoundCall>& GetCalls() const { return _calls; }
  /// From now on it does what another control's event does now, wherever its own control stands: the same
  /// calls reach the same receivers, and the same listeners hear of it.
  void Imitate(const BoundEvent& other, Component& otherSender);

  /// First the template's calls, then the listeners. What one of them throws is logged, as is a call that
  /// nobody takes.
  void Raise(Component& sender) const;

  friend void ReadValue(BoundEvent& event, const Data& data, FieldReader& reader);

 private:
  std::vector<BoundCall> _calls;
  Event<> _listeners;

  BOOST_DESCRIBE_CLASS(BoundEvent, (), (), (), (_calls))
};

}  // namespace Engine
