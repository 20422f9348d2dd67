#pragma once

#include <variant>

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Curve.h"

namespace Engine {

/// How a tween runs. One set of these may serve several.
struct TweenTiming {
  float Seconds = 0;
  /// Below 0 counts as none.
  float Delay = 0;
  Easing Ease = Engine::Ease::OutQuad;
  /// How often it runs; 0 for without end.
  int Times = 1;
  /// Every second run leads back again.
  bool Swings = false;
  bool IgnoresTimeScale = false;
  /// After the delay, before the first change.
  Callback<void()> Started = {};
  Callback<void()> Stepped = {};
  /// When all is done. The tween has ended by then: the callback may start another one.
  Callback<void()> Completed = {};
  /// By which it can be stopped.
  std::string Name = {};
};

/// From where to where a value goes. A plain value is where it ends; it begins at what is present when the
/// delay is over. A given beginning is applied when the tween is made.
template <class T>
struct Way {
  Way(const T& to) : To(to) {}
  Way(std::optional<T> from, std::optional<T> to, bool isRelative)
      : Begin(std::move(from)), To(std::move(to)), IsRelative(isRelative) {}

  std::optional<T> Begin;
  std::optional<T> To;
  bool IsRelative = false;
};
/// To the present value and this on top.
template <class T>
Way<T> By(const T& change) {
  return {std::nullopt, change, true};
}
/// From this to the value that is present when the tween is made.
template <class T>
Way<T> From(const T& value) {
  return {value, std::nullopt, false};
}
template <class T>
Way<T> Between(const T& from, const T& to) {
  return {from, to, false};
}

/// A change of something over time. The frame moves it, after all frame steps; the first step of a new one
/// comes with the next frame. It ends silently when its target is destroyed, and goes on while that is
/// inactive. Several may run on one target.
///
///     Tween::Fade(*widget, 0, {0.2f});
///     Tween::Scale(*star, Vector3::One(), {.Seconds = 0.3f, .Completed = {this, &Stars::Next}});
///     Tween::Property(*bar, &Sprite::GetFillAmount, &Sprite::SetFillAmount, 1.f, {2});
///
/// A routine may wait for one, from a variable: `const auto rise = Tween::Move(…); co_yield rise;`. A chain
/// is a routine that waits for several.
class Tween : public Awaited {
 public:
  using Handle = std::shared_ptr<Tween>;

  static Handle Move(SceneObject& object, const Way<Vector3>& way, TweenTiming timing);
  static Handle MoveLocal(SceneObject& object, const Way<Vector3>& way, TweenTiming timing);
  /// By the shortest turn.
  static Handle Rotate(SceneObject& object, const Way<Quaternion>& way, TweenTiming timing);
  static Handle RotateLocal(SceneObject& object, const Way<Quaternion>& way, TweenTiming timing);
  static Handle Scale(SceneObject& object, const Way<Vector3>& way, TweenTiming timing);
  /// Along the smooth line through all points, in the coordinates of the world.
  static Handle Follow(SceneObject& object, std::vector<Vector3> points, TweenTiming timing);

  /// The scale swings around its present value, ever less, and ends there; the ease doesn't matter.
  static Handle PunchScale(SceneObject& object, const Vector3& most, TweenTiming timing);
  /// The same with a few even swings, each axis by itself. Where in a swing they begin is up to chance.
  static Handle ShakeScale(SceneObject& object, const Vector3& most, TweenTiming timing);
  static Handle ShakePosition(SceneObject& object, const Vector3& most, TweenTiming timing);

  /// Anything with an alpha or a colour: a widget, a panel, a renderer.
  template <class T>
  static Handle Fade(T& target, const Way<float>& way, TweenTiming timing) {
    return Property(target, &T::GetAlpha, &T::SetAlpha, way, std::move(timing));
  }
  template <class T>
  static Handle Tint(T& target, const Way<Color>& way, TweenTiming timing) {
    return Property(target, &T::GetColor, &T::SetColor, way, std::move(timing));
  }
  /// Any property of a component or another watched object.
  template <class T, class Getter, class Setter, class V>
  static Handle Property(T& target, Getter get, Setter set, const V& way, TweenTiming timing);
  /// A value that only the callback sees.
  static Handle Value(Watched& target, float from, float to, Callback<void(float)> step, TweenTiming timing);

  /// Stops all tweens of a target, those of an object's components included. Nothing of them runs any more.
  static void StopAll(const Watched& target);
  /// The same for those that have this name.
  static void StopAll(const Watched& target, std::string_view name);

  /// Leaves everything as it is now, without a callback.
  void Stop() { _isDone = true; }
  bool IsDone() const override { return _isDone; }

 protected:
  Tween(Watched& target, TweenTiming timing);

  virtual void Begin() = 0;
  /// The share has been eased.
  virtual void Step(float share) = 0;

 private:
  friend class Tweens;

  template <class T>
  class Of;

  static Handle Start(Handle tween);
  template <class Property, class T>
  static Handle Change(SceneObject& object, const Way<T>& way, TweenTiming timing);
  void Advance(float seconds);
  bool IsOf(const Watched& target) const;

  Ref<Watched> _target;
  TweenTiming _timing;
  float _elapsed;        // below 0 during the delay
  std::int64_t _madeIn;  // the frame
  bool _hasBegun = false;
  bool _isDone = false;
};

// ---- how values are added and blended ----

namespace Detail {
inline Quaternion Mix(const Quaternion& a, const Quaternion& b, float share) {
  return Slerp(a, b, share);
}
template <class T>
T Mix(const T& a, const T& b, float share) {
  return Lerp(a, b, share);
}
inline Quaternion Join(const Quaternion& a, const Quaternion& b) {
  return a * b;
}
inline Color Join(const Color& a, const Color& b) {
  return {a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A};
}
template <class T>
T Join(const T& a, const T& b) {
  return a + b;
}
}  // namespace Detail

template <class T>
class Tween::Of final : public Tween {
 public:
  Of(Watched& target, Callback<T()> get, Callback<void(T)> set, Way<T> way, TweenTiming timing)
      : Tween(target, std::move(timing)), _get(std::move(get)), _set(std::move(set)), _way(std::move(way)) {
    if (!_way.To) _way.To = _get();
    if (_way.Begin) _set(*_way.Begin);
  }

 private:
  void Begin() override {
    _from = _way.Begin ? *_way.Begin : _get();
    _to = _way.IsRelative ? Detail::Join(_from, *_way.To) : *_way.To;
  }
  void Step(float share) override { _set(share == 1 ? _to : Detail::Mix(_from, _to, share)); }

  Callback<T()> _get;
  Callback<void(T)> _set;
  Way<T> _way;
  T _from{};
  T _to{};
};

namespace Detail {
template <class T>
struct ValueOfWay {
  using Type = T;
};
template <class T>
struct ValueOfWay<Way<T>> {
  using Type = T;
};
}  // namespace Detail

template <class T, class Getter, class Setter, class V>
Tween::Handle Tween::Property(T& target, Getter get, Setter set, const V& way, TweenTiming timing) {
  using Type = typename Detail::ValueOfWay<V>::Type;
  return Start(std::make_shared<Of<Type>>(target, Callback<Type()>(&target, get),
                                          Callback<void(Type)>(&target, set), Way<Type>(way),
                                          std::move(timing)));
}

// ---- tweens by a table of keys ----

using TweenValue = std::variant<bool, float, Vector3, Color, Ease, std::string, SceneObject*>;
/// What is to change, "position", "rotation" (in degrees), "scale" or the plain numbers "from" and "to"; and
/// "time", "delay", "easetype", "islocal", "ignoretimescale", "name". "onstart", "onupdate" and "oncomplete"
/// name methods of the object, or of "onstarttarget" and so on; "onupdate" is given the number.
using TweenTable = std::vector<std::pair<std::string, TweenValue>>;

/// Throws for a key that it doesn't know, and for a value of the wrong kind.
Tween::Handle RunTween(SceneObject& object, const TweenTable& table);

}  // namespace Engine
