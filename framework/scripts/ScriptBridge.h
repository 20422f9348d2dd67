#pragma once

#include "engine/core/Console.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "framework/scripts/Bridge.h"
#include "framework/scripts/Script.h"

namespace Engine {
class SceneObject;
}

namespace Quarrow::ScriptEvents {

/// "action.base.run_script", with the document of a script.
struct RunScriptAction {
  ScriptModel Script;
};

/// "action.log", with a text or {"type", "msg"}. Only errors are written.
struct LogAction {
  Engine::LogKind Type = Engine::LogKind::Message;
  std::string Message;
  Engine::Ref<Engine::SceneObject> Object;
};

/// "action.wait", with {"secs", "action": {"name", "args"}}. The seconds are of scaled game time.
struct WaitAction {
  float Seconds = 0;
  AnyEvent Action;
};

/// Carries out the actions that need no other service. It owns the scripts that it starts until they end.
class ScriptBridge final : public Bridge {
 public:
  /// The parser outlives the bridge.
  ScriptBridge(IScriptParser& scriptParser, Utils::ICoroutineRunner& runner)
      : _scriptParser(scriptParser), _runner(&runner) {}

  void Load(IEventDispatcher& dispatcher) override;
  void Load(IScriptEventDispatcher& dispatcher) override;
  void Dispose() override;

 private:
  void OnRunScript(const RunScriptAction& action);
  void OnLog(const LogAction& action);
  void OnWait(const WaitAction& action);
  Engine::Routine Wait(WaitAction action);

  IScriptParser& _scriptParser;
  Engine::Ref<Utils::ICoroutineRunner> _runner;
  Engine::Ref<IScriptEventDispatcher> _scriptDispatcher;
  std::vector<std::shared_ptr<Script>> _scripts;
};

}  // namespace Quarrow::ScriptEvents
