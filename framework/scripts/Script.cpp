#include "framework/scripts/Script.h"

#include "framework/core/text/StringUtils.h"

namespace Quarrow::ScriptEvents {

using NamedListener = IScriptEventDispatcher::NamedListener;

// ---- a step ----

ScriptStep::ScriptStep(IScriptEventDispatcher* dispatcher, ScriptStepModel model)
    : _dispatcher(dispatcher), _model(std::move(model)) {
  if (!dispatcher) throw Engine::ArgumentError("dispatcher");
}

void ScriptStep::Run(Callback callback) {
  if (IsRunning()) throw Engine::InvalidOperationError("Step already running.");
  _callback = std::move(callback);
  _phase = Phase::Raising;
  if (_model.Forward) _dispatcher->AddListener(NamedListener(this, &ScriptStep::OnEvent));

  // The event may end the step, and with it the whole script.
  const Engine::Ref<ScriptStep> self(this);
  const ScriptStepModel model = _model;
  _dispatcher->Raise(model.Name, model.Arguments);
  if (!self || _phase != Phase::Raising) return;

  _phase = Phase::Waiting;
  if (!_model.Forward) Finish(Decision::Forward, {}, nullptr);
}

void ScriptStep::OnEvent(const std::string& name, const std::shared_ptr<Attr>& arguments) {
  if (!IsRunning()) return;
  if (_model.Forward->Matches(name, arguments)) {
    Finish(Decision::Forward, name, arguments);
  } else if (_phase == Phase::Waiting && _model.Backward && _model.Backward->Matches(name, arguments)) {
    Finish(Decision::Backward, name, arguments);
  }
}

void ScriptStep::Finish(Decision decision, const std::string& name, const std::shared_ptr<Attr>& arguments) {
  const Callback callback = _callback;
  Reset();
  callback(decision, name, arguments);
}

void ScriptStep::Reset() {
  if (_dispatcher) _dispatcher->RemoveListener(NamedListener(this, &ScriptStep::OnEvent));
  _callback = {};
  _phase = Phase::Idle;
}

// ---- a script ----

Script::Script(IScriptEventDispatcher* dispatcher, const ScriptModel& model) {
  if (!dispatcher) throw Engine::ArgumentError("dispatcher");
  for (const ScriptStepModel& step : model.Steps)
    _steps.push_back(std::make_unique<ScriptStep>(dispatcher, step));
}

ScriptStep* Script::GetCurrentStep() const {
  return IsRunning() ? Engine::At(_steps, _currentStepNum).get() : nullptr;
}

void Script::Run(Engine::Callback<void()> finished) {
  if (IsRunning()) throw Engine::InvalidOperationError("Already running.");
  _finished = std::move(finished);
  _currentStepNum++;
  RunCurrentStep();
}

void Script::RunCurrentStep() {
  if (ScriptStep* step = GetCurrentStep()) {
    StepStarted();
    step->Run({this, &Script::OnDecision});
  } else {
    const Engine::Callback<void()> finished = _finished;
    finished();
  }
}

void Script::OnDecision(ScriptStep::Decision decision, const std::string& name,
                        const std::shared_ptr<Attr>& arguments) {
  StepFinished(decision, name, arguments);
  _currentStepNum = std::max(0, _currentStepNum + (decision == ScriptStep::Decision::Forward ? 1 : -1));
  RunCurrentStep();
}

void Script::Reset() {
  if (ScriptStep* step = GetCurrentStep()) step->Reset();
  _currentStepNum = -1;
}

std::string Script::ToString() const {
  return Utils::Format("[Script:{0}]", Utils::StringUtils::Join(_steps));
}

}  // namespace Quarrow::ScriptEvents
