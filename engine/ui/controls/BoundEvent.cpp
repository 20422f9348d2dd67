#include "engine/ui/controls/BoundEvent.h"

#include "engine/core/Console.h"

namespace Engine {

void BoundEvent::Bind(SceneObject* target, std::string method, SceneObject* argument) {
  _calls.push_back({target, std::move(method), argument});
}

void BoundEvent::Clear() {
  _calls.clear();
  _listeners.Clear();
}

void BoundEvent::Raise(Component& sender) const {
  // A listener may change the list, or destroy the sender with it.
  const std::vector<BoundCall> calls = _calls;
  const Ref<Component> source = &sender;
  for (const BoundCall& call : calls) {
    Ref<Watched> argument = source;
    if (call.Argument.WasSet()) argument = call.Argument;
    if (call.Target) {
      call.Target->Send(call.Method, argument);
    } else if (!call.Target.WasSet() && source) {
      source->GetObject()->SendUpwards(call.Method, argument);
    }
  }
  if (source) Guarded("a listener", [this] { _listeners(); });
}

void ReadValue(BoundEvent& event, const Data& data, FieldReader& reader) {
  if (data.GetKind() != Data::Kind::List) data.Fail("a list of methods");
  event._calls.clear();
  for (std::size_t i = 0; i < data.GetCount(); i++) {
    BoundCall& call = event._calls.emplace_back();
    if (data[i].GetKind() == Data::Kind::Text) {
      call.Method = data[i].AsText();
    } else {
      ValueOf<BoundCall>::Read(call, data[i], reader);
    }
  }
}

}  // namespace Engine
