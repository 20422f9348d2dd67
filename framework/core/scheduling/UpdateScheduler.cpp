#include "framework/core/scheduling/UpdateScheduler.h"

#include "framework/core/TimeUtils.h"

namespace Quarrow::Utils {

namespace {

/// The device's own time, whatever the server says.
double ReadWallClock() {
  return TimeUtils::GetTimestampDouble(TimeUtils::GetDeviceNow());
}

/// The class's name without its namespaces, and the message.
std::string Describe(const std::exception_ptr& exception) {
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& error) {
    const std::string name = Engine::Readable(typeid(error).name());
    const std::size_t scope = name.rfind("::");
    return (scope == std::string::npos ? name : name.substr(scope + 2)) + ": " + error.what();
  } catch (...) {
    return "Unknown exception";
  }
}

std::string CreateMessage(const std::vector<std::exception_ptr>& exceptions) {
  std::string message = "Multiple Exceptions thrown:\n";
  for (std::size_t i = 0; i < exceptions.size(); i++) {
    message += std::to_string(i + 1) + ". " + Describe(exceptions[i]) + "\n\n";
  }
  return message;
}

/// Null for what is null, or no longer whole enough to be known.
template <class T>
Engine::Handle<Engine::Life> KeyOf(T* elm) {
  const Engine::Watched* watched = elm ? Engine::WatchedPart(elm) : nullptr;
  return watched ? watched->GetLife() : Engine::Handle<Engine::Life>();
}

}  // namespace

bool UpdateableTimer::Step(float delta, float& elapsed) {
  if (_interval == IUpdateScheduler::EveryPass) {
    elapsed = delta;
    return true;
  }
  _current += delta;
  if (!(_current >= _interval)) return false;
  _current -= _interval;
  elapsed = _interval;
  return true;
}

UpdateScheduler::AggregateException::AggregateException(std::vector<std::exception_ptr> exceptions)
    : std::runtime_error(CreateMessage(exceptions)), _exceptions(std::move(exceptions)) {}

UpdateScheduler::UpdateScheduler(std::function<double()> now) : _now(now ? std::move(now) : ReadWallClock) {}

void UpdateScheduler::Add(IUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) {
  if (elm)
    Request(Engine::Require(KeyOf(elm)), Handler{updateTimeMode, UpdateableTimer(interval), elm, nullptr});
}

void UpdateScheduler::Add(IDeltaUpdateable* elm, UpdateableTimeMode updateTimeMode, float interval) {
  if (elm)
    Request(Engine::Require(KeyOf(elm)), Handler{updateTimeMode, UpdateableTimer(interval), nullptr, elm});
}

void UpdateScheduler::Remove(IUpdateable* elm) {
  Request(KeyOf(elm), std::nullopt);
}
void UpdateScheduler::Remove(IDeltaUpdateable* elm) {
  Request(KeyOf(elm), std::nullopt);
}
bool UpdateScheduler::Contains(IUpdateable* elm) const {
  return Contains(KeyOf(elm));
}
bool UpdateScheduler::Contains(IDeltaUpdateable* elm) const {
  return Contains(KeyOf(elm));
}

void UpdateScheduler::Request(Key object, std::optional<Handler> handler) {
  if (!object) return;
  _dirty = true;
  const auto known = std::find_if(_changes.begin(), _changes.end(),
                                  [&](const Change& change) { return change.Object == object; });
  if (known != _changes.end() && known->Tick) {
    known->Tick = handler;
    return;
  }
  // Added again after a removal, a newcomer stands behind those that were added meanwhile.
  if (known != _changes.end()) _changes.erase(known);
  _changes.push_back({std::move(object), handler});
}

bool UpdateScheduler::Contains(const Key& object) const {
  if (!object) return false;
  for (const Change& change : _changes) {
    if (change.Object == object) return change.Tick.has_value();
  }
  return std::any_of(_elements.begin(), _elements.end(),
                     [&](const Element& element) { return element.Object == object; });
}

void UpdateScheduler::Synchronize() {
  if (!_dirty) return;
  for (Change& change : _changes) {
    const auto present = std::find_if(_elements.begin(), _elements.end(), [&](const Element& element) {
      return element.Object == change.Object;
    });
    if (!change.Tick) {
      if (present != _elements.end()) _elements.erase(present);
    } else if (present != _elements.end()) {
      present->Tick = *change.Tick;
    } else {
      _elements.push_back({std::move(change.Object), *change.Tick});
    }
  }
  _changes.clear();
  std::erase_if(_elements, [](const Element& element) { return !element.Object->IsAlive(); });
  _dirty = false;
}

UpdateableTime UpdateScheduler::GetUpdateTime(float deltaTime, float unscaledDeltaTime) {
  const double now = _now();
  // A clock that is set back would hold up timers for as long.
  const double passed = std::max(now - _lastUpdateTimestamp.value_or(now), 0.0);
  _lastUpdateTimestamp = now;
  return {deltaTime, unscaledDeltaTime, static_cast<float>(passed)};
}

void UpdateScheduler::Handler::Update(const UpdateableTime& time) {
  const float delta = Mode == UpdateableTimeMode::GameTimeScaled ? time.DeltaTime
                      : Mode == UpdateableTimeMode::RealTime     ? time.RealDeltaTime
                                                                 : time.UnscaledDeltaTime;
  float elapsed = 0;
  if (!Timer.Step(delta, elapsed)) return;
  if (Plain) {
    Plain->Update();
  } else {
    WithDelta->Update(elapsed);
  }
}

void UpdateScheduler::Update(float deltaTime, float unscaledDeltaTime) {
  Synchronize();
  _exceptions.clear();
  const UpdateableTime time = GetUpdateTime(deltaTime, unscaledDeltaTime);
  for (Element& element : _elements) {
    if (!element.Object->IsAlive()) {
      _dirty = true;
      continue;
    }
    try {
      element.Tick.Update(time);
    } catch (...) {
      _exceptions.push_back(std::current_exception());
    }
  }
  if (!_exceptions.empty()) throw AggregateException(_exceptions);
  Synchronize();
}

void UpdateSchedulerExtension::Add(IUpdateScheduler& scheduler, IUpdateable* elm) {
  scheduler.Add(elm, UpdateableTimeMode::GameTimeUnscaled, IUpdateScheduler::EveryPass);
}

void UpdateSchedulerExtension::Add(IUpdateScheduler& scheduler, const std::vector<IUpdateable*>& elements) {
  for (IUpdateable* elm : elements) Add(scheduler, elm);
}

void UpdateSchedulerExtension::AddFixed(IUpdateScheduler& scheduler, IUpdateable* elm, double interval,
                                        UpdateableTimeMode updateTimeMode) {
  scheduler.Add(elm, updateTimeMode, static_cast<float>(interval));
}

}  // namespace Quarrow::Utils
