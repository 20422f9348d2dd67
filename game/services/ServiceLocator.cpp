#include "game/services/ServiceLocator.h"

#include "engine/scene/Routines.h"

namespace KT {
namespace {

using Action = ServiceLocator::Action;

Engine::Routine CallNextFrame(Action action) {
  co_yield Engine::NextFrame{};
  action();
}

Engine::Routine CallAfter(float seconds, Action action) {
  co_yield Engine::Seconds{seconds};
  action();
}

Engine::Routine Repeat(float seconds, Action action) {
  while (true) {
    action();
    co_yield Engine::Seconds{seconds};
  }
}

ENGINE_REGISTER([] { Engine::Register<ServiceLocator>("ServiceLocator"); });

}  // namespace

void ServiceLocator::CallMethodNextUpdate(Action method) {
  _queuedMethods.push_back(std::move(method));
}

void ServiceLocator::CallMethodNextFrame(Action method) {
  Run(CallNextFrame(std::move(method)));
}

void ServiceLocator::ExecuteDelayedAction(float delaySecs, Action action) {
  if (action) Run(CallAfter(delaySecs, std::move(action)));
}

void ServiceLocator::UpdateEach(float secs, Action action) {
  if (action) _activeCoroutines.push_back(Run(Repeat(secs, std::move(action))));
}

void ServiceLocator::StopRepeatedActions() {
  for (const auto& routine : std::exchange(_activeCoroutines, {})) routine->Stop();
}

void ServiceLocator::OnFrame() {
  Updating();
  while (!_queuedMethods.empty()) {
    const Action method = std::move(_queuedMethods.front());
    _queuedMethods.pop_front();
    method();
  }
}

}  // namespace KT
