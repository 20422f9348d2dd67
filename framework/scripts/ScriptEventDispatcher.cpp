/*
 * Carries events between a typed dispatcher and listeners that know only a name and a tree of
 * arguments. `Raise` parses the name into a typed event and sends it to the typed dispatcher,
 * whose default listener `OnRaised` turns it back into a name and arguments for `Deliver`. Events
 * raised on the typed side enter at `OnRaised` as well. Parsers are searched from the newest and
 * serializers from the oldest, so the order of registration decides which one is used.
 */
#include "framework/scripts/ScriptEventDispatcher.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace Quarrow::ScriptEvents {
namespace {

template <class T>
void AddOnce(std::vector<T>& list, T element) {
  if (std::ranges::count(list, element) == 0) list.push_back(std::move(element));
}

template <class T>
bool RemoveFirst(std::vector<T>& list, const T& element) {
  const auto found = std::ranges::find(list, element);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

/// Walks a copy, so that listeners may change the list.
template <class T, class Call>
void CallEach(std::vector<T> listeners, const Engine::Event<std::exception_ptr>& exceptionThrown, Call call) {
  for (const T& listener : listeners) {
    try {
      call(listener);
    } catch (...) {
      // With no handler the exception ends the walk; with one, the walk goes on. If the second of
      // three listeners throws, the third is called only when there is a handler.
      if (!exceptionThrown.HasListeners()) throw;
      exceptionThrown(std::current_exception());
    }
  }
}

}  // namespace

ScriptEventDispatcher::ScriptEventDispatcher(IEventDispatcher& dispatcher) : _dispatcher(&dispatcher) {
  dispatcher.AddDefaultListener({this, &ScriptEventDispatcher::OnRaised});
}

void ScriptEventDispatcher::AddListener(const std::string& name, ArgumentsListener listener) {
  _listeners[name].push_back(std::move(listener));
}

void ScriptEventDispatcher::AddListener(NamedListener listener) {
  std::erase_if(_defaultListeners, [](const NamedListener& other) { return !other; });
  AddOnce(_defaultListeners, std::move(listener));
}

void ScriptEventDispatcher::AddListener(ScriptCondition condition, NamedListener listener) {
  // The pair is what counts as a duplicate: one action under two different conditions is kept
  // twice, and runs twice when both match.
  AddOnce(_conditionListeners, {std::move(condition), std::move(listener)});
}

bool ScriptEventDispatcher::RemoveListener(const ArgumentsListener& listener) {
  bool found = false;
  // `|=` doesn't short-circuit, so the search goes on after a hit. A listener held twice by one
  // name and once by another keeps one entry under the first.
  for (auto& [name, listeners] : _listeners) found |= RemoveFirst(listeners, listener);
  return found;
}

bool ScriptEventDispatcher::RemoveListener(const NamedListener& listener) {
  const auto isMeant = [&](const ConditionListener& other) { return other.Action == listener; };
  // Done before the return, where `||` would skip it once a default listener was found.
  const bool hadCondition = std::erase_if(_conditionListeners, isMeant) > 0;
  return RemoveFirst(_defaultListeners, listener) || hadCondition;
}

void ScriptEventDispatcher::AddConverter(std::shared_ptr<IScriptEventConverter> converter) {
  AddSerializer(converter);
  AddParser(converter);
}

void ScriptEventDispatcher::AddSerializer(std::shared_ptr<IScriptEventSerializer> serializer) {
  if (serializer) AddOnce(_serializers, std::move(serializer));
}

void ScriptEventDispatcher::AddParser(std::shared_ptr<IScriptEventParser> parser) {
  if (parser) AddOnce(_parsers, std::move(parser));
}

void ScriptEventDispatcher::AddBridge(IScriptEventsBridge* bridge) {
  if (!bridge || std::ranges::count(_bridges, Engine::Ref(bridge)) > 0) return;
  // Recorded only after loading, so a bridge whose `Load` throws can be added again.
  bridge->Load(*this);
  _bridges.emplace_back(bridge);
}

void ScriptEventDispatcher::AddBridges(const std::vector<IScriptEventsBridge*>& bridges) {
  for (IScriptEventsBridge* bridge : bridges) AddBridge(bridge);
}

AnyEvent ScriptEventDispatcher::Parse(const std::string& name, const std::shared_ptr<Attr>& args) {
  // Searching backwards lets a later parser replace an earlier one of the same name. Adding a
  // parser that is already in the list doesn't move it to the end.
  const auto parser = std::find_if(_parsers.rbegin(), _parsers.rend(),
                                   [&](const auto& one) { return one->GetName() == name; });
  if (parser != _parsers.rend()) return (*parser)->Parse(args);
  return std::make_shared<ScriptEventAction>(ScriptEventAction{name, args});
}

void ScriptEventDispatcher::Raise(const std::string& name, const std::shared_ptr<Attr>& args) {
  // A parser may give an empty event. The typed dispatcher is then passed over, and only the
  // listeners here are told.
  if (const AnyEvent event = Parse(name, args)) {
    _dispatcher->Raise(event);
  } else {
    Deliver(name, args);
  }
}

void ScriptEventDispatcher::OnRaised(const AnyEvent& event) {
  if (const auto* named = event.As<ScriptEventAction>()) return Deliver(named->Name, named->Arguments);
  for (const auto& serializer : _serializers) {
    const std::shared_ptr<Attr> args = serializer->Serialize(event);
    if (!args) continue;
    // A serializer with an empty name still claims the event: nothing is delivered, and the later
    // serializers aren't asked.
    if (const std::string name = serializer->GetName(); !name.empty()) Deliver(name, args);
    return;
  }
}

void ScriptEventDispatcher::Deliver(const std::string& name, const std::shared_ptr<Attr>& args) {
  CallEach(_defaultListeners, ExceptionThrown, [&](const NamedListener& listener) { listener(name, args); });
  // Looked up after the default listeners have run, so a listener that one of them adds for this
  // name is called in the same delivery.
  if (const auto named = _listeners.find(name); named != _listeners.end()) {
    CallEach(named->second, ExceptionThrown, [&](const ArgumentsListener& listener) { listener(args); });
  }
  CallEach(_conditionListeners, ExceptionThrown, [&](const ConditionListener& listener) {
    // A missing condition matches every event.
    if (listener.Action && (!listener.Condition || listener.Condition->Matches(name, args)))
      listener.Action(name, args);
  });
}

void ScriptEventDispatcher::Clear() {
  _listeners.clear();
  _defaultListeners.clear();
  _serializers.clear();
  _parsers.clear();
  _bridges.clear();
}

void ScriptEventDispatcher::Dispose() {
  if (_dispatcher) _dispatcher->RemoveDefaultListener({this, &ScriptEventDispatcher::OnRaised});
  // The list is emptied before the first bridge is disposed, so a bridge that calls back into this
  // method doesn't start a second round.
  for (const auto& bridge : std::exchange(_bridges, {})) {
    if (bridge) bridge->Dispose();
  }
  Clear();
}

AnyEvent ScriptEventDispatcherExtension::Parse(IScriptEventDispatcher& dispatcher, const Attr& data) {
  if (data.IsDic())
    return dispatcher.Parse(data.AsDic()->Get<std::string>("name"), data.AsDic()->Get("args"));
  if (data.IsList()) return dispatcher.Parse(data.AsList()->Get<std::string>(0), data.AsList()->Get(1));
  return dispatcher.Parse(data.ToString(), Attr::Invalid());
}

}  // namespace Quarrow::ScriptEvents
