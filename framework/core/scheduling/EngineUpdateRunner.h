#pragma once

#include "engine/scene/Component.h"
#include "framework/core/scheduling/ICoroutineRunner.h"
#include "framework/core/scheduling/UpdateScheduler.h"

namespace Quarrow::Utils {

/// Gives services their part in the frame: it ticks the scheduler and carries routines on.
class EngineUpdateRunner final : public Engine::Component, public ICoroutineRunner, public IUpdateScheduler {
 public:
  std::shared_ptr<Engine::RunningRoutine> StartCoroutine(Engine::Routine routine) override;
  void StopCoroutine(const std::shared_ptr<Engine::RunningRoutine>& running) override;

  void Add(IUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) override {
    _scheduler.Add(elm, updateTimeMode, interval);
  }
  void Remove(IUpdateable* elm) override { _scheduler.Remove(elm); }
  bool Contains(IUpdateable* elm) const override { return _scheduler.Contains(elm); }
  void Add(IDeltaUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) override {
    _scheduler.Add(elm, updateTimeMode, interval);
  }
  void Remove(IDeltaUpdateable* elm) override { _scheduler.Remove(elm); }
  bool Contains(IDeltaUpdateable* elm) const override { return _scheduler.Contains(elm); }

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Tick();

  UpdateScheduler _scheduler;
};

}  // namespace Quarrow::Utils
