#pragma once

#include "engine/tween/Tween.h"
#include "engine/ui/controls/BoundEvent.h"

namespace Engine {

enum class PlayStyle : int { Once, Loop, PingPong };
BOOST_DESCRIBE_ENUM(PlayStyle, Once, Loop, PingPong)

/// A tween that a template places on an object. It plays while it is enabled, and disables itself at the end.
///
/// Code finds the one on an object or adds it with `BeginTween`: there is one of each kind, so that starting
/// again replaces what runs.
class TweenPlayer : public Component {
 public:
  float GetDuration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }
  float GetDelay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }
  void SetStyle(PlayStyle style) { _style = style; }
  /// True at first: the interface moves while the game is paused.
  void SetIgnoresTimeScale(bool ignores) { _ignoresTimeScale = ignores; }

  /// On from where it stands, enabling it.
  void Play(bool isForward);
  void PlayForward() { Play(true); }
  void PlayReverse() { Play(false); }
  /// To where it begins, in its present direction; the delay counts anew. It neither starts nor stops.
  void ResetToBeginning();
  /// How far it has come, from 0 to 1.
  float GetShare() const { return _share; }
  /// Shows what is seen at a share of the way, from where it plays on.
  void Show(float share) { Apply(_ease(_share = share)); }

  /// At the end of a run in either direction; endless ones never raise it.
  BoundEvent Finished;

  void OnEnable() override;
  void OnFrame() override;

  /// Starts over, once and forward, in the given time. Without any it is at its end at once, and nobody is
  /// told.
  void Restart(float seconds);

 protected:
  /// The share has been eased.
  virtual void Apply(float share) = 0;
  /// False for one that code has just added, and that knows no values yet.
  virtual bool HasWay() const = 0;

 private:
  float _duration = 1;
  float _delay = 0;
  Easing _ease;
  PlayStyle _style = PlayStyle::Once;
  bool _ignoresTimeScale = true;
  float _share = 0;
  float _waited = 0;
  bool _isForward = true;

  BOOST_DESCRIBE_CLASS(TweenPlayer, (), (Finished, PlayForward, PlayReverse, ResetToBeginning), (),
                       (_duration, _delay, _ease, _style, _ignoresTimeScale))
};

template <class T>
class TweenPlayerOf : public TweenPlayer {
 public:
  const T& GetFrom() const { return _from; }
  void SetFrom(const T& from) { _from = from; }
  const T& GetTo() const { return _to; }
  void SetTo(const T& to) { _to = to; }

  virtual T GetValue() const = 0;
  virtual void SetValue(const T& value) = 0;

 protected:
  void Apply(float share) override { SetValue(share == 1 ? _to : Lerp(_from, _to, share)); }
  bool HasWay() const override { return _from != _to; }

  T _from{};
  T _to{};

  BOOST_DESCRIBE_CLASS(TweenPlayerOf, (TweenPlayer), (), (_from, _to), ())
};

/// Of the local position.
class TweenPosition final : public TweenPlayerOf<Vector3> {
 public:
  Vector3 GetValue() const override { return GetTransform().GetLocalPosition(); }
  void SetValue(const Vector3& value) override { GetTransform().SetLocalPosition(value); }
  BOOST_DESCRIBE_CLASS(TweenPosition, (TweenPlayerOf<Vector3>), (), (), ())
};

/// In degrees, each angle by itself: more than a full turn is possible.
class TweenRotation final : public TweenPlayerOf<Vector3> {
 public:
  Vector3 GetValue() const override { return GetTransform().GetLocalEuler(); }
  void SetValue(const Vector3& value) override { GetTransform().SetLocalEuler(value); }
  BOOST_DESCRIBE_CLASS(TweenRotation, (TweenPlayerOf<Vector3>), (), (), ())
};

class TweenScale final : public TweenPlayerOf<Vector3> {
 public:
  TweenScale() { _from = _to = Vector3::One(); }
  Vector3 GetValue() const override { return GetTransform().GetLocalScale(); }
  void SetValue(const Vector3& value) override { GetTransform().SetLocalScale(value); }
  BOOST_DESCRIBE_CLASS(TweenScale, (TweenPlayerOf<Vector3>), (), (), ())
};

/// Of the panel or widget on the object, or else of the 3D model there.
class TweenAlpha final : public TweenPlayerOf<float> {
 public:
  TweenAlpha() { _from = _to = 1; }
  float GetValue() const override;
  void SetValue(const float& value) override;
  BOOST_DESCRIBE_CLASS(TweenAlpha, (TweenPlayerOf<float>), (), (), ())
};

/// Of the widget on the object, or else of the 3D model there.
class TweenColor final : public TweenPlayerOf<Color> {
 public:
  Color GetValue() const override;
  void SetValue(const Color& value) override;
  BOOST_DESCRIBE_CLASS(TweenColor, (TweenPlayerOf<Color>), (), (), ())
};

/// Starts the object's tween of this kind from the present value: `BeginTween<TweenAlpha>(object, 0.3f, 0)`.
/// Delay, ease and listeners of the one that is there stay as they are.
template <class Player>
Player& BeginTween(SceneObject& object, float seconds,
                   const std::type_identity_t<decltype(std::declval<Player>().GetValue())>& to) {
  Player* player = object.GetOrAdd<Player>();
  player->SetFrom(player->GetValue());
  player->SetTo(to);
  player->Restart(seconds);
  return *player;
}

}  // namespace Engine
