#include "engine/ui/controls/BoundEvent.h"

#include "engine/core/Console.h"

namespace Engine {
namespace {

Argument GetArgument(const BoundCall& call, Component& sender) {
  return call.Argument.WasSet() ? Ref<Watched>(call.Argument) : Ref<Watched>(&sender);
}

BoundCall ReadCall(const Data& data, FieldReader& reader) {
  BoundCall call;
  if (data.GetKind() == Data::Kind::Text) {
    call.Method = data.AsText();
  } else {
    ValueOf<BoundCall>::Read(call, data, reader);
  }
  return call;
}

}  // namespace

SceneObject* FindReceiver(const BoundCall& call, Component& sender) {
  const Argument argument = GetArgument(call, sender);
  if (call.Target.WasSet())
    return call.Target && call.Target->Takes(call.Method, argument) ? call.Target.Get() : nullptr;
  SceneObject* object = sender.GetObject();
  while (object && !object->Takes(call.Method, argument)) object = object->GetParent();
  return object;
}

void BoundEvent::Bind(SceneObject* target, std::string method, SceneObject* argument) {
  _calls.push_back({target, std::move(method), argument});
}

void BoundEvent::Clear() {
  _calls.clear();
  _listeners.Clear();
}

void BoundEvent::Imitate(const BoundEvent& other, Component& otherSender) {
  _calls = other._calls;
  for (BoundCall& call : _calls) {
    if (!call.Target.WasSet()) call.Target = FindReceiver(call, otherSender);
    if (!call.Argument.WasSet()) call.Argument = otherSender.GetObject();
  }
  _listeners.Assign(other._listeners);
}

void BoundEvent::Raise(Component& sender) const {
  // A receiver may change the list, or destroy the sender with it.
  const std::vector<BoundCall> calls = _calls;
  const Ref<Component> source = &sender;
  for (const BoundCall& call : calls) {
    const bool isLeftWithoutReceiver = call.Target.WasSet() ? !call.Target : !source;
    if (isLeftWithoutReceiver) continue;
    if (SceneObject* receiver = FindReceiver(call, sender)) {
      receiver->Send(call.Method, GetArgument(call, sender));
    } else {
      Console::Write(LogKind::Error, "Nobody takes the call of \"" + call.Method + "\" from \"" +
                                         sender.GetObject()->GetName() + "\"");
    }
  }
  if (source) RaiseGuarded("a listener", _listeners);
}

void ReadValue(BoundEvent& event, const Data& data, FieldReader& reader) {
  event._calls.clear();
  if (data.GetKind() == Data::Kind::List) {
    for (std::size_t i = 0; i < data.GetCount(); i++) event._calls.push_back(ReadCall(data[i], reader));
  } else if (data) {
    event._calls.push_back(ReadCall(data, reader));
  }
}

}  // namespace Engine
