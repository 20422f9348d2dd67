#pragma once

#include <map>

#include "framework/events/EventDispatcher.h"
#include "framework/scripts/IScriptCondition.h"
#include "framework/scripts/ScriptEventConverters.h"

namespace Quarrow::ScriptEvents {

class IScriptEventDispatcher;

/// Adds the parsers and serializers of a service.
struct IScriptEventsBridge : virtual IDisposable {
  virtual void Load(IScriptEventDispatcher& dispatcher) = 0;
};

/// The second face of a typed dispatcher, on which events are a dotted name and a tree of arguments.
///
/// What is raised here becomes a typed event there, by the parser of its name. What is raised there is heard
/// here if a serializer names it. So a script can ask for "action.alert" and wait for "event.app.quit"
/// without knowing either service.
class IScriptEventDispatcher {
 public:
  using ArgumentsListener = Engine::Callback<void(const std::shared_ptr<Attr>&)>;
  using NamedListener = Engine::Callback<void(const std::string&, const std::shared_ptr<Attr>&)>;

  virtual ~IScriptEventDispatcher() = default;

  // Listeners to everything run first, then those to the name, then those with a condition. One that is added
  // twice for a name is called twice; the others are kept once.
  virtual void AddListener(const std::string& name, ArgumentsListener listener) = 0;
  virtual void AddListener(NamedListener listener) = 0;
  virtual void AddListener(ScriptCondition condition, NamedListener listener) = 0;
  /// Removes it once from every name. Whether it was there.
  virtual bool RemoveListener(const ArgumentsListener& listener) = 0;
  virtual bool RemoveListener(const NamedListener& listener) = 0;

  virtual void AddConverter(std::shared_ptr<IScriptEventConverter> converter) = 0;
  /// The first one that knows an event names it.
  virtual void AddSerializer(std::shared_ptr<IScriptEventSerializer> serializer) = 0;
  /// The last one of a name counts.
  virtual void AddParser(std::shared_ptr<IScriptEventParser> parser) = 0;
  /// Loads the bridge, unless it was added before. It belongs to somebody else.
  virtual void AddBridge(IScriptEventsBridge* bridge) = 0;

  virtual void Raise(const std::string& name, const std::shared_ptr<Attr>& args) = 0;
  /// The typed event that `Raise` would raise.
  virtual AnyEvent Parse(const std::string& name, const std::shared_ptr<Attr>& args) = 0;
};

class ScriptEventDispatcher final : public IScriptEventDispatcher,
                                    public virtual IDisposable,
                                    public Engine::Watched {
 public:
  explicit ScriptEventDispatcher(IEventDispatcher& dispatcher);

  /// Takes what listeners throw, so that the delivery goes on. With nobody here it reaches whoever raised.
  Engine::Event<std::exception_ptr> ExceptionThrown;

  void AddListener(const std::string& name, ArgumentsListener listener) override;
  void AddListener(NamedListener listener) override;
  void AddListener(ScriptCondition condition, NamedListener listener) override;
  bool RemoveListener(const ArgumentsListener& listener) override;
  bool RemoveListener(const NamedListener& listener) override;

  void AddConverter(std::shared_ptr<IScriptEventConverter> converter) override;
  void AddSerializer(std::shared_ptr<IScriptEventSerializer> serializer) override;
  void AddParser(std::shared_ptr<IScriptEventParser> parser) override;
  void AddBridge(IScriptEventsBridge* bridge) override;
  void AddBridges(const std::vector<IScriptEventsBridge*>& bridges);

  void Raise(const std::string& name, const std::shared_ptr<Attr>& args) override;
  AnyEvent Parse(const std::string& name, const std::shared_ptr<Attr>& args) override;

  /// Forgets everything but the listeners with a condition.
  void Clear();
  /// Leaves the typed dispatcher, disposes the bridges, then clears.
  void Dispose() override;

 private:
  struct ConditionListener {
    ScriptCondition Condition;
    NamedListener Action;
    friend bool operator==(const ConditionListener&, const ConditionListener&) = default;
  };

  void OnRaised(const AnyEvent& event);
  void Deliver(const std::string& name, const std::shared_ptr<Attr>& args);

  Engine::Ref<IEventDispatcher> _dispatcher;
  std::map<std::string, std::vector<ArgumentsListener>> _listeners;
  std::vector<NamedListener> _defaultListeners;
  std::vector<ConditionListener> _conditionListeners;
  std::vector<std::shared_ptr<IScriptEventParser>> _parsers;
  std::vector<std::shared_ptr<IScriptEventSerializer>> _serializers;
  std::vector<Engine::Ref<IScriptEventsBridge>> _bridges;
};

namespace ScriptEventDispatcherExtension {

/// The typed event that a document refers to: {"name": …, "args": …}, [name, args], or a name alone.
AnyEvent Parse(IScriptEventDispatcher& dispatcher, const Attr& data);

}  // namespace ScriptEventDispatcherExtension
}  // namespace Quarrow::ScriptEvents
