#include "engine/tween/Tween.h"

#include <numbers>
#include <random>

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace Engine {

/// The running tweens of a world, in the order in which they were started.
class Tweens final : public Watched {
 public:
  explicit Tweens(World& world) : _time(world.GetTime()) { world.OnTweens.Add({this, &Tweens::Run}); }

  std::vector<Tween::Handle> Running;

 private:
  void Run() {
    if (Running.empty()) return;
    for (std::size_t i = 0; i < Running.size(); i++) {
      const Tween::Handle tween = Running[i];
      // What passed in this frame was before its time.
      if (tween->_madeIn == _time.GetFrame()) continue;
      const float seconds = tween->_timing.IgnoresTimeScale ? _time.GetUnscaledDelta() : _time.GetDelta();
      try {
        tween->Advance(seconds);
      } catch (...) {
        tween->Stop();
        Console::WriteCaught("a tween");
      }
    }
    std::erase_if(Running, [](const Tween::Handle& tween) { return tween->IsDone(); });
  }

  const Time& _time;
};

namespace {

std::vector<Tween::Handle>& GetRunning() {
  return World::Get().GetPart<Tweens>().Running;
}

}  // namespace

Tween::Tween(Watched& target, TweenTiming timing)
    : _target(&target),
      _timing(std::move(timing)),
      _elapsed(-std::max(_timing.Delay, 0.f)),
      _madeIn(World::Get().GetTime().GetFrame()) {}

Tween::Handle Tween::Start(Handle tween) {
  GetRunning().push_back(tween);
  return tween;
}

void Tween::Advance(float seconds) {
  // Each callback may stop the tween or destroy its target.
  const auto isOver = [this] { return _isDone = _isDone || !_target; };
  if (isOver()) return;
  _elapsed += seconds;
  if (_elapsed < 0) return;
  if (!_hasBegun) {
    _hasBegun = true;
    _timing.Started();
    if (isOver()) return;
    Begin();
  }
  const float runs = _timing.Seconds > 0 ? _elapsed / _timing.Seconds : static_cast<float>(_timing.Times);
  const bool isLast = _timing.Times > 0 && runs >= static_cast<float>(_timing.Times);
  const float run = isLast ? static_cast<float>(_timing.Times - 1) : std::floor(runs);
  float share = isLast ? 1 : runs - run;
  if (_timing.Swings && std::fmod(run, 2.f) == 1) share = 1 - share;
  Step(_timing.Ease(share));
  if (isOver()) return;
  _timing.Stepped();
  if (!isLast || isOver()) return;
  _isDone = true;
  _timing.Completed();
}

bool Tween::IsOf(const Watched& target) const {
  const Watched* own = _target.Get();
  if (own == &target) return true;
  const auto* component = dynamic_cast<const Component*>(own);
  return component && component->GetObject() == &target;
}

void Tween::StopAll(const Watched& target) {
  for (const Handle& tween : GetRunning()) {
    if (tween->IsOf(target)) tween->Stop();
  }
}

void Tween::StopAll(const Watched& target, std::string_view name) {
  for (const Handle& tween : GetRunning()) {
    if (tween->_timing.Name == name && tween->IsOf(target)) tween->Stop();
  }
}

// ---- transforms ----

namespace {

template <class T, auto Get, auto Set>
struct TransformProperty {
  static Callback<T()> Getter(SceneObject& object) {
    return Callback<T()>::Unguarded(&object.GetTransform(), Get);
  }
  static Callback<void(T)> Setter(SceneObject& object) {
    return Callback<void(T)>::Unguarded(&object.GetTransform(), Set);
  }
};
using Position = TransformProperty<Vector3, &Transform::GetPosition, &Transform::SetPosition>;
using LocalPosition = TransformProperty<Vector3, &Transform::GetLocalPosition, &Transform::SetLocalPosition>;
using Rotation = TransformProperty<Quaternion, &Transform::GetRotation, &Transform::SetRotation>;
using LocalRotation =
    TransformProperty<Quaternion, &Transform::GetLocalRotation, &Transform::SetLocalRotation>;
using LocalScale = TransformProperty<Vector3, &Transform::GetLocalScale, &Transform::SetLocalScale>;

/// Moves something around where it was when the tween began.
class Disturbance final : public Tween {
 public:
  enum class Kind : int { Punch, Shake };

  template <class Property>
  static Handle Make(Kind kind, SceneObject& object, const Vector3& most, TweenTiming timing, Property) {
    timing.Ease = Ease::Linear;
    return std::make_shared<Disturbance>(kind, object, most, std::move(timing), Property::Getter(object),
                                         Property::Setter(object));
  }
  Disturbance(Kind kind, SceneObject& object, const Vector3& most, TweenTiming timing,
              Callback<Vector3()> get, Callback<void(Vector3)> set)
      : Tween(object, std::move(timing)),
        _kind(kind),
        _most(most),
        _get(std::move(get)),
        _set(std::move(set)) {}

 private:
  /// Of a shake. With more, what is bright beside something dark would flicker.
  static constexpr float kSwings = 3;

  void Begin() override {
    static std::minstd_rand random;
    std::uniform_real_distribution<float> any;
    _center = _get();
    for (float& start : _starts) start = any(random);
  }
  void Step(float share) override { _set(share == 1 ? _center : _center + GetOffset(share)); }

  Vector3 GetOffset(float share) const {
    if (_kind == Kind::Punch)
      return _most * (std::exp2(-10 * share) * std::sin(share * 2 * std::numbers::pi_v<float> / 0.3f));
    const auto swing = [share](float start) {
      return std::sin((start + kSwings * share) * 2 * std::numbers::pi_v<float>);
    };
    return Engine::Scale(_most, {swing(_starts[0]), swing(_starts[1]), swing(_starts[2])}) * (1 - share);
  }

  Kind _kind;
  Vector3 _most;
  Vector3 _center;
  /// Where in its swing each axis begins, by chance.
  std::array<float, 3> _starts{};
  Callback<Vector3()> _get;
  Callback<void(Vector3)> _set;
};

}  // namespace

template <class Property, class T>
Tween::Handle Tween::Change(SceneObject& object, const Way<T>& way, TweenTiming timing) {
  return Start(std::make_shared<Of<T>>(object, Property::Getter(object), Property::Setter(object), way,
                                       std::move(timing)));
}

Tween::Handle Tween::Move(SceneObject& object, const Way<Vector3>& way, TweenTiming timing) {
  return Change<Position>(object, way, std::move(timing));
}
Tween::Handle Tween::MoveLocal(SceneObject& object, const Way<Vector3>& way, TweenTiming timing) {
  return Change<LocalPosition>(object, way, std::move(timing));
}
Tween::Handle Tween::Rotate(SceneObject& object, const Way<Quaternion>& way, TweenTiming timing) {
  return Change<Rotation>(object, way, std::move(timing));
}
Tween::Handle Tween::RotateLocal(SceneObject& object, const Way<Quaternion>& way, TweenTiming timing) {
  return Change<LocalRotation>(object, way, std::move(timing));
}
Tween::Handle Tween::Scale(SceneObject& object, const Way<Vector3>& way, TweenTiming timing) {
  return Change<LocalScale>(object, way, std::move(timing));
}

Tween::Handle Tween::Follow(SceneObject& object, std::vector<Vector3> points, TweenTiming timing) {
  const auto place = [&object, points = std::move(points)](float share) {
    object.GetTransform().SetPosition(PlaceOnPath(points, share));
  };
  return Value(object, 0, 1, {&object, place}, std::move(timing));
}

Tween::Handle Tween::PunchScale(SceneObject& object, const Vector3& most, TweenTiming timing) {
  return Start(Disturbance::Make(Disturbance::Kind::Punch, object, most, std::move(timing), LocalScale()));
}

Tween::Handle Tween::ShakeScale(SceneObject& object, const Vector3& most, TweenTiming timing) {
  return Start(Disturbance::Make(Disturbance::Kind::Shake, object, most, std::move(timing), LocalScale()));
}

Tween::Handle Tween::ShakePosition(SceneObject& object, const Vector3& most, TweenTiming timing) {
  return Start(Disturbance::Make(Disturbance::Kind::Shake, object, most, std::move(timing), LocalPosition()));
}

Tween::Handle Tween::Value(Watched& target, float from, float to, Callback<void(float)> step,
                           TweenTiming timing) {
  return Start(
      std::make_shared<Of<float>>(target, nullptr, std::move(step), Between(from, to), std::move(timing)));
}

// ---- tables ----

namespace {

/// The values of a table; what nobody asked for at the end is a mistake.
class TableReader {
 public:
  explicit TableReader(const TweenTable& table) : _table(table), _wasRead(table.size()) {}

  template <class T>
  std::optional<T> Find(std::string_view key) {
    std::optional<T> found;
    for (std::size_t i = 0; i < _table.size(); i++) {
      if (_table[i].first != key) continue;
      const T* value = std::get_if<T>(&_table[i].second);
      if (!value) throw ArgumentError("A tween's \"" + _table[i].first + "\" is of another kind");
      _wasRead[i] = true;
      found = *value;
    }
    return found;
  }
  /// The call of a method by name.
  template <class... A>
  Callback<void(A...)> FindCall(SceneObject& object, const std::string& key) {
    SceneObject* target = Find<SceneObject*>(key + "target").value_or(&object);
    const std::optional<std::string> method = Find<std::string>(key);
    if (!method || !target) return {};
    return {target, [target, method = *method](A... value) {
              if constexpr (sizeof...(A) == 0) {
                target->Send(method);
              } else {
                target->Send(method, static_cast<double>(value)...);
              }
            }};
  }
  void Finish() const {
    for (std::size_t i = 0; i < _table.size(); i++) {
      if (!_wasRead[i]) throw ArgumentError("A tween knows no \"" + _table[i].first + "\"");
    }
  }

 private:
  const TweenTable& _table;
  std::vector<bool> _wasRead;
};

}  // namespace

Tween::Handle RunTween(SceneObject& object, const TweenTable& table) {
  TableReader reader(table);
  TweenTiming timing;
  timing.Seconds = reader.Find<float>("time").value_or(1.f);
  timing.Delay = reader.Find<float>("delay").value_or(0.f);
  if (const auto ease = reader.Find<Ease>("easetype")) timing.Ease = *ease;
  timing.IgnoresTimeScale = reader.Find<bool>("ignoretimescale").value_or(false);
  timing.Name = reader.Find<std::string>("name").value_or("");
  timing.Started = reader.FindCall<>(object, "onstart");
  timing.Completed = reader.FindCall<>(object, "oncomplete");
  const bool isLocal = reader.Find<bool>("islocal").value_or(false);
  const Callback<void(float)> step = reader.FindCall<float>(object, "onupdate");
  const std::optional<Vector3> position = reader.Find<Vector3>("position");
  const std::optional<Vector3> rotation = reader.Find<Vector3>("rotation");
  const std::optional<Vector3> scale = reader.Find<Vector3>("scale");
  const std::optional<float> from = reader.Find<float>("from");
  const std::optional<float> to = reader.Find<float>("to");
  reader.Finish();
  if (position) return (isLocal ? Tween::MoveLocal : Tween::Move)(object, *position, std::move(timing));
  if (rotation) {
    const Quaternion turn = Quaternion::FromEuler(*rotation);
    return (isLocal ? Tween::RotateLocal : Tween::Rotate)(object, turn, std::move(timing));
  }
  if (scale) return Tween::Scale(object, *scale, std::move(timing));
  if (from && to) return Tween::Value(object, *from, *to, step, std::move(timing));
  throw ArgumentError("A tween needs something to change");
}

}  // namespace Engine
