#include "engine/scene/Routines.h"

#include "engine/core/Console.h"
#include "engine/scene/Time.h"

namespace Engine {

void RunningRoutine::Stop() {
  _isDone = true;
  _routine.Stop();
  if (!_isStepping) _routine = Routine();
}

void Routines::Start(const std::shared_ptr<RunningRoutine>& running) {
  Step(*running);
  if (!running->_isDone) _running.push_back(running);
}

void Routines::Step(RunningRoutine& running) {
  running._isStepping = true;
  bool goesOn = false;
  Guarded("a routine", [&] { goesOn = running._routine.Step(); });
  running._isStepping = false;
  if (!goesOn || running._isDone) {
    running.Stop();
    return;
  }
  const Wait& wait = running._routine.Waiting();
  running._waitsSince = wait.For == Wait::Until::EndOfFrame ? _endOfFrames : _time.GetFrame();
  if (wait.For == Wait::Until::Seconds) running._due = _time.GetNow() + wait.Length;
  if (wait.For == Wait::Until::RealSeconds) running._due = _time.GetRealNow() + wait.Length;
}

bool Routines::IsOver(const RunningRoutine& running) const {
  const Wait& wait = running._routine.Waiting();
  if (wait.For == Wait::Until::EndOfFrame) return running._waitsSince < _endOfFrames;
  if (running._waitsSince >= _time.GetFrame()) return false;
  switch (wait.For) {
    case Wait::Until::Seconds:
      return running._due <= _time.GetNow();
    case Wait::Until::RealSeconds:
      return running._due <= _time.GetRealNow();
    case Wait::Until::Done:
      return !wait.Of || wait.Of->IsDone();
    default:
      return true;
  }
}

void Routines::StepAll(bool isEndOfFrame) {
  // Routines started meanwhile have just run their first stretch.
  const std::size_t count = _running.size();
  for (std::size_t i = 0; i < count; i++) {
    const std::shared_ptr<RunningRoutine> running = _running[i];
    if (running->_isDone) continue;
    if ((running->_routine.Waiting().For == Wait::Until::EndOfFrame) != isEndOfFrame) continue;
    if (IsOver(*running)) Step(*running);
  }
  std::erase_if(_running, [](const auto& running) { return running->IsDone(); });
}

void Routines::StepFrame() {
  StepAll(false);
}

void Routines::StepEndOfFrame() {
  _endOfFrames++;
  StepAll(true);
}

}  // namespace Engine
