#pragma once

#include "engine/core/Console.h"
#include "game/battle/sim/BattleModels.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/creatures/stage/Effect.h"

namespace Engine {
class Sound;
}
namespace KT::Model::Game::User {
struct UnitBaseModel;
}

namespace Game::DeterministicBattle::View {

using namespace Controller;
using BattleViewsHelper::kKept;
using BattleViewsHelper::ShowParticleFX;
using Engine::NextFrame;
using Engine::Seconds;

/// Base of everything that shows a part of the battle. A view reads its controller in every frame and listens
/// to its events; all that it ever writes there is that it exists.
///
/// Views point into the map, which outlives the scene. Nothing is given back when the scene ends, since the
/// pools end with it.
class BattleView : public Engine::Component {
 public:
  /// After the battle's step and the two sides.
  static constexpr int kFrameOrder = 100;

  Vector3 GetPosition() const { return GetTransform().GetPosition(); }

 protected:
  /// A listener for an event of the simulation. What it throws is logged and goes no further: it would cut
  /// the step short on this device alone.
  template <class View, class... A>
  Callback<void(A...)> Guard(void (View::*method)(A...)) {
    return {this, [view = static_cast<View*>(this), method](A... arguments) {
              Engine::Guarded("a battle's view", [&] { (view->*method)(arguments...); });
            }};
  }
};

/// Whether a behaviour works on its unit, or is about to.
bool IsAttached(const BaseBehaviorController& behaviour, BattleUnitModel& unit);

// ---- places ----

/// Where a view waits for its first frame.
inline const Vector3 kOffTheBoard{-1000, -1000, -1000};

/// The local player's castle is on the left of the scene, whichever side it is in the simulation.
Vector3 ToScene(const Fix64Vector& gamePoint);
bool IsLocal(const TeamModel& team);
/// Where the harm shows that a stone or a castle takes in this row.
Vector3 GetImpactPlace(const BattleEntityController& obstacle, float z);

inline Vector3 GetPlace(const SceneObject& object) {
  return object.GetTransform().GetPosition();
}

inline Quaternion Yaw(float degrees) {
  return Quaternion::FromEuler({0, degrees, 0});
}
/// In degrees: the way in which a side walks and shoots. It also brings an effect that is drawn for a castle
/// from the origin to that side's castle.
inline float GetFacing(bool isPlayer) {
  return isPlayer ? 90 : 270;
}
/// For the dust of a castle that is attacked.
inline Quaternion GetCastleRotation(const TeamModel& attacked) {
  return Yaw(attacked.GetIdx() == 0 ? 90 : 270);
}

/// Of the rings below a side's dragons, and of the line around those that stand together.
Color GetSideColor(bool isPlayer);

// ---- time ----

/// What changes with the battle's steps, as it is between them.
template <class T>
class Glide {
 public:
  /// Its value at a time before the first call of `Follow`; or else it begins with what that is given.
  void Begin(const T& value, int time) {
    _to = value;
    _time = time;
  }
  /// Once a frame, with its value after the last step, and the battle's time.
  T Follow(const T& value, int now) {
    if (_time < 0) _to = value;
    if (now != _time) {
      _from = _to;
      _span = static_cast<float>(now - std::exchange(_time, now));
    }
    _to = value;
    return Engine::Lerp(_to, _from, std::min(GetStage().GetDelay() / _span, 1.f));
  }

 private:
  T _from{};
  T _to{};
  /// Of `_to`, and the milliseconds between the two.
  int _time = -1;
  float _span = 1;
};

/// The scaled seconds of this frame.
float GetDelta();
/// The share of the remaining way that a follower of this speed covers in this frame.
inline float GetFollowShare(float speed) {
  return std::clamp(GetDelta() * speed, 0.f, 1.f);
}
/// This frame's step of a bar towards its value, which it does reach.
float EaseTowards(float shown, float value, float speed);
/// `part` of `whole`; 0 of nothing.
float GetShare(Fix64 part, Fix64 whole);
/// By what rage and slow, in per cent, multiply the speed of an attack's effects.
float GetEffectSpeed(int rageFactor, int slowFactor);
/// The width of a beam that grows hotter: 1 at first, 2 from half of its increases, 3 at all of them.
int GetBeamStage(int currentIncrease, int maxIncreases);

// ---- effects and sounds ----

inline constexpr char kCastleImpactFX[] = "PFX_BuildingDamage_01";
inline constexpr char kCastleLoopFX[] = "PFX_BuildingDamageLoop_01";
inline constexpr char kHealFX[] = "PFX_EarthHeal_01";

/// An entry of a list of effects; the empty name, which shows nothing, where the list is shorter.
const std::string& GetEntry(const std::vector<std::string>& names, int index = 0);

// All are silent for an empty name, and while the battle is fast-forwarded.
void RaiseAttackSound(const std::string& group);
void RaiseImpactSound(const std::string& group);
void RaiseSpawnSound(const std::string& group);
void RaiseDeathSound();
/// Of an attack that strikes at once.
void RaiseBlowSounds(const KT::Model::Game::User::UnitBaseModel& card);

/// A sound that lasts as long as a flame, a beam or a charge.
class KeptSound {
 public:
  KeptSound() = default;
  KeptSound(const KeptSound&) = delete;
  KeptSound& operator=(const KeptSound&) = delete;
  ~KeptSound() { Stop(); }

  /// One that sounds already goes on.
  void Start(const std::string& group);
  void Stop();

 private:
  std::shared_ptr<Engine::Sound> _sound;
};

/// The glow of a unit that is being healed. A stream of heals keeps one effect alive.
class HealGlow {
 public:
  void Show(const Vector3& position);
  /// Once a frame.
  void Update();
  void Recycle() const { _effect.Recycle(); }

 private:
  Effect _effect;
  float _remaining = 0;
};

}  // namespace Game::DeterministicBattle::View
