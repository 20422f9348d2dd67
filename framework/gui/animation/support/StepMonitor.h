#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <typeindex>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Quarrow::GUIAnimation {

/// Tells whoever writes a timeline that the value which an effect drives has been changed by hand.
class StepMonitor {
 public:
  virtual ~StepMonitor() = default;

  void Init(Engine::SceneObject* target) { Target = target; }
  /// Remembers the target's present value.
  virtual void Backup() = 0;
  virtual bool HasChanged() const = 0;

  Engine::Ref<Engine::SceneObject> Target;
};

/// A class of monitors, as a value.
struct MonitorType {
  template <std::derived_from<StepMonitor> T>
  static MonitorType Of() {
    return {typeid(T), []() -> std::unique_ptr<StepMonitor> { return std::make_unique<T>(); }};
  }

  std::type_index Index;
  std::unique_ptr<StepMonitor> (*Make)();
};

/// Watches what `Read` gives of the target. A target that is missing, or has no such value, never changes.
template <class T, std::optional<T> (*Read)(const Engine::SceneObject&), bool (*Differ)(const T&, const T&)>
class ValueMonitorOf final : public StepMonitor {
 public:
  void Backup() override { Value = ReadTarget().value_or(Value); }
  bool HasChanged() const override {
    const std::optional<T> present = ReadTarget();
    return present && Differ(Value, *present);
  }

  T Value{};

 private:
  std::optional<T> ReadTarget() const { return Target ? Read(*Target) : std::nullopt; }
};

/// A monitor for each of several targets.
class MultiTargetValueMonitor final : public StepMonitor {
 public:
  void Init(const std::vector<Engine::SceneObject*>& targets, const MonitorType& type) {
    Reset();
    for (Engine::SceneObject* target : targets) AddMonitors(target, type);
  }
  void Init(Engine::SceneObject* target, std::unique_ptr<StepMonitor> monitor) {
    AddMonitor(target, std::move(monitor));
  }
  /// Unless the target is watched already.
  void AddMonitors(Engine::SceneObject* target, const MonitorType& type) {
    if (GetTargetIndex(target) < 0) Append(target, type.Make());
  }
  /// It takes the place of all others.
  void AddMonitor(Engine::SceneObject* target, std::unique_ptr<StepMonitor> monitor) {
    Reset();
    if (monitor) Append(target, std::move(monitor));
  }
  bool RemoveTarget(const Engine::SceneObject* target) {
    return std::erase_if(_targetMonitors,
                         [&](const auto& monitor) { return monitor->Target.Get() == target; }) > 0;
  }
  void Reset() { _targetMonitors.clear(); }

  /// Of the monitor that came last.
  std::type_index GetMonitorType() const { return _monitorType; }
  /// -1 for one that isn't watched.
  int GetTargetIndex(const Engine::SceneObject* target) const {
    const auto found =
        std::ranges::find(_targetMonitors, target, [](const auto& one) { return one->Target.Get(); });
    return found == _targetMonitors.end() ? -1 : static_cast<int>(found - _targetMonitors.begin());
  }

  void Backup() override { std::ranges::for_each(_targetMonitors, &StepMonitor::Backup); }
  bool HasChanged() const override { return std::ranges::any_of(_targetMonitors, &StepMonitor::HasChanged); }

 private:
  void Append(Engine::SceneObject* target, std::unique_ptr<StepMonitor> monitor) {
    StepMonitor& added = *_targetMonitors.emplace_back(std::move(monitor));
    added.Target = target;
    _monitorType = typeid(added);
  }

  std::vector<std::unique_ptr<StepMonitor>> _targetMonitors;
  std::type_index _monitorType = typeid(void);
};

}  // namespace Quarrow::GUIAnimation
