#pragma once

#include "framework/scripts/ScriptEventDispatcher.h"
#include "framework/scripts/ScriptModel.h"

namespace Quarrow::ScriptEvents {

/// A step at work. It listens before it raises its own event, so that event may lead it forward; only later
/// ones lead it backward.
class ScriptStep final : public Engine::Watched {
 public:
  enum class Decision : int { Forward = 0, Backward = 1 };
  /// With the event that decided; an empty name and null for a step that doesn't wait.
  using Callback = Engine::Callback<void(Decision, const std::string&, const std::shared_ptr<Attr>&)>;

  /// Throws without a dispatcher.
  ScriptStep(IScriptEventDispatcher* dispatcher, ScriptStepModel model);

  /// The callback may run inside this call, and may destroy the step.
  void Run(Callback callback);
  void Reset();
  bool IsRunning() const { return _phase != Phase::Idle; }
  std::string ToString() const { return _model.Describe("ScriptStep"); }

 private:
  enum class Phase : int { Idle, Raising, Waiting };

  void OnEvent(const std::string& name, const std::shared_ptr<Attr>& arguments);
  void Finish(Decision decision, const std::string& name, const std::shared_ptr<Attr>& arguments);

  Engine::Ref<IScriptEventDispatcher> _dispatcher;
  ScriptStepModel _model;
  Phase _phase = Phase::Idle;
  Callback _callback;
};

/// Runs steps one after the other. The next one begins inside the delivery of the event that ended the last.
class Script final : public Engine::Watched {
 public:
  /// Throws without a dispatcher.
  Script(IScriptEventDispatcher* dispatcher, const ScriptModel& model);
  Script(IScriptEventDispatcher* dispatcher, std::vector<ScriptStepModel> steps)
      : Script(dispatcher, ScriptModel{std::move(steps)}) {}

  Engine::Event<> StepStarted;
  Engine::Event<ScriptStep::Decision, const std::string&, const std::shared_ptr<Attr>&> StepFinished;

  /// Goes on with the step after the current one; throws while the script runs. `finished` may destroy it.
  void Run(Engine::Callback<void()> finished = {});
  /// Back to before the first step.
  void Reset();

  /// -1 before the first run.
  int GetCurrentStepNum() const { return _currentStepNum; }
  void SetCurrentStepNum(int number) { _currentStepNum = number; }
  /// Null unless it runs.
  ScriptStep* GetCurrentStep() const;
  int GetStepsCount() const { return static_cast<int>(_steps.size()); }
  bool IsRunning() const { return _currentStepNum >= 0 && !IsFinished(); }
  bool IsFinished() const { return _currentStepNum >= GetStepsCount(); }
  std::string ToString() const;

 private:
  void RunCurrentStep();
  void OnDecision(ScriptStep::Decision decision, const std::string& name,
                  const std::shared_ptr<Attr>& arguments);

  std::vector<std::unique_ptr<ScriptStep>> _steps;
  int _currentStepNum = -1;
  Engine::Callback<void()> _finished;
};

}  // namespace Quarrow::ScriptEvents
