#include "framework/scripts/ScriptBridge.h"

#include "engine/scene/SceneObject.h"
#include "framework/core/Log.h"

namespace Quarrow::ScriptEvents {
namespace {

class RunScriptActionParser final : public BaseScriptEventParser<RunScriptAction> {
 public:
  explicit RunScriptActionParser(IScriptParser& scriptParser)
      : BaseScriptEventParser("action.base.run_script"), _scriptParser(scriptParser) {}

 private:
  RunScriptAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    return {_scriptParser.Parse(data)};
  }

  IScriptParser& _scriptParser;
};

class LogActionParser final : public BaseScriptEventParser<LogAction> {
 public:
  LogActionParser() : BaseScriptEventParser("action.log") {}

 private:
  LogAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    if (data->IsValue()) return {.Message = data->ToString()};
    LogAction action{.Message = data->AsDic()->Get<std::string>("msg")};
    const auto type = data->AsDic()->Get<std::string>("type");
    if (type == "error") action.Type = Engine::LogKind::Error;
    if (type == "warn") action.Type = Engine::LogKind::Warning;
    return action;
  }
};

class WaitActionParser final : public BaseScriptEventParser<WaitAction> {
 public:
  explicit WaitActionParser(IScriptEventDispatcher& dispatcher)
      : BaseScriptEventParser("action.wait"), _dispatcher(dispatcher) {}

 private:
  WaitAction ParseEvent(const std::shared_ptr<Attr>& data) override {
    const auto action = Engine::Require(data->AsDic()->Get("action"))->AsDic();
    return {data->AsDic()->Get<float>("secs"), ScriptEventDispatcherExtension::Parse(_dispatcher, *action)};
  }

  IScriptEventDispatcher& _dispatcher;
};

}  // namespace

void ScriptBridge::Load(IEventDispatcher& dispatcher) {
  Bridge::Load(dispatcher);
  AddListener<RunScriptAction>(dispatcher, {this, &ScriptBridge::OnRunScript});
  AddListener<LogAction>(dispatcher, {this, &ScriptBridge::OnLog});
  AddListener<WaitAction>(dispatcher, {this, &ScriptBridge::OnWait});
}

void ScriptBridge::Load(IScriptEventDispatcher& dispatcher) {
  _scriptDispatcher = &dispatcher;
  dispatcher.AddParser(std::make_shared<RunScriptActionParser>(_scriptParser));
  dispatcher.AddParser(std::make_shared<LogActionParser>());
  dispatcher.AddParser(std::make_shared<WaitActionParser>(dispatcher));
}

void ScriptBridge::Dispose() {
  _scripts.clear();
  if (!_dispatcher) return;
  RemoveListener<RunScriptAction>(*_dispatcher, {this, &ScriptBridge::OnRunScript});
  RemoveListener<LogAction>(*_dispatcher, {this, &ScriptBridge::OnLog});
  RemoveListener<WaitAction>(*_dispatcher, {this, &ScriptBridge::OnWait});
}

void ScriptBridge::OnRunScript(const RunScriptAction& action) {
  const auto script = _scripts.emplace_back(Engine::Make<Script>(_scriptDispatcher.Get(), action.Script));
  script->Run({this, [this, ended = script.get()] {
                 std::erase_if(_scripts, [ended](const auto& other) { return other.get() == ended; });
               }});
}

void ScriptBridge::OnLog(const LogAction& action) {
  if (action.Type == Engine::LogKind::Error)
    LOG_E(action.Message + " - " + (action.Object ? action.Object->GetName() : ""));
}

void ScriptBridge::OnWait(const WaitAction& action) {
  _runner->StartCoroutine(Wait(action));
}

Engine::Routine ScriptBridge::Wait(WaitAction action) {
  const Engine::Seconds delay{action.Seconds};
  co_yield delay;
  Raise(action.Action);
}

}  // namespace Quarrow::ScriptEvents
