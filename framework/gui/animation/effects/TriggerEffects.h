#pragma once

#include "framework/gui/animation/Effect.h"

namespace Engine {
class Clip;
}

namespace Quarrow::GUIAnimation {

/// A list that an effect shares with the effects that `Copy` it. A copy of a whole template gets one of its
/// own, which leads into the copy.
struct SharedObjects {
  using List = std::vector<Engine::Ref<Engine::SceneObject>>;
  std::shared_ptr<List> Objects = std::make_shared<List>();
};

}  // namespace Quarrow::GUIAnimation

template <>
struct Engine::ValueOf<Quarrow::GUIAnimation::SharedObjects> {
  using Shared = Quarrow::GUIAnimation::SharedObjects;
  static void Read(Shared& list, const Data& data, FieldReader& reader) {
    ValueOf<Shared::List>::Read(*list.Objects, data, reader);
  }
  static void Copy(Shared& to, const Shared& from, const References& references) {
    to = {};
    ValueOf<Shared::List>::Copy(*to.Objects, *from.Objects, references);
  }
};

/// What these do stays done: only the enabler's reset puts anything back.
namespace Quarrow::GUIAnimation {

/// Switches its target to one state as a pass begins, and to the other at its time.
class GameObjectEnablerEffect final : public TriggerEffect {
 public:
  static std::optional<bool> Read(const Engine::SceneObject& target) { return target.IsActive(); }
  static bool Differ(const bool& a, const bool& b) { return a != b; }
  using TargetValueMonitor = ValueMonitorOf<bool, &Read, &Differ>;

  bool GetStartValue() const { return _startValue; }
  void SetStartValue(bool isActive) { _startValue = isActive; }
  bool GetEndValue() const { return _endValue; }
  void SetEndValue(bool isActive) { _endValue = isActive; }
  /// At first it acts in one pass only, and never again.
  void SetDisableAfterPlay(bool value) { _disableAfterPlay = value; }

  void DoAction() override;
  void OnReset() override;
  void Invert(bool invertTime) override;
  void CopyActionValues(const Effect& other) override;
  void SetOrCreateDefaultValues() override { _startValue = _endValue = true; }
  std::unique_ptr<StepMonitor> CreateTargetMonitor() const override {
    return std::make_unique<TargetValueMonitor>();
  }

 private:
  bool CanAct() const { return GetTarget() && !(_disableAfterPlay && _hasBeenPlayed); }

  bool _startValue = true;
  bool _endValue = true;
  bool _disableAfterPlay = true;
  bool _hasBeenPlayed = false;

  BOOST_DESCRIBE_CLASS(GameObjectEnablerEffect, (TriggerEffect), (), (),
                       (_startValue, _endValue, _disableAfterPlay))
};

/// Plays a state of the first animator on its target or below.
class AnimatorEffect final : public TriggerEffect {
 public:
  const std::string& GetStateName() const { return _stateName; }
  void SetStateName(std::string name) { _stateName = std::move(name); }
  /// Activates the animator's object first.
  void PlayAnimation(const Engine::SceneObject& object) const;
  /// Of those that play now, the one that is named as the state; or null.
  std::shared_ptr<const Engine::Clip> GetCurrentAnimationClip() const;

  void DoAction() override;
  float GetFixedDuration() const override;
  /// Made from the clip's name, whatever it was given.
  std::string GetStepName() const override;
  void CopyActionValues(const Effect& other) override;

 private:
  std::string _stateName = "Main";

  BOOST_DESCRIBE_CLASS(AnimatorEffect, (TriggerEffect), (), (), (_stateName))
};

/// Calls a method by its name on every component of its target and above that lists it.
class CallbackEffect final : public TriggerEffect {
 public:
  const std::string& GetMethod() const { return _method; }
  void SetMethod(std::string method) { _method = std::move(method); }
  /// The one argument; an empty text is none.
  const std::string& GetParameters() const { return _parameters; }
  void SetParameters(std::string parameters) { _parameters = std::move(parameters); }

  void DoAction() override;
  void CopyActionValues(const Effect& other) override;

 private:
  std::string _method = "OnEvent";
  std::string _parameters = "OnEvent";

  BOOST_DESCRIBE_CLASS(CallbackEffect, (TriggerEffect), (), (), (_method, _parameters))
};

/// Plays the first particle system on each of its objects or below, with its children.
class ParticlePlayerEffect final : public TriggerEffect {
 public:
  SharedObjects::List& GetParticles() { return *_particles.Objects; }
  static void PlayParticle(const Engine::SceneObject& object);

  void DoAction() override;
  void CopyActionValues(const Effect& other) override;

 private:
  SharedObjects _particles;

  BOOST_DESCRIBE_CLASS(ParticlePlayerEffect, (TriggerEffect), (), (), (_particles))
};

/// Stops them. What is in the air lives out its time.
class ParticleStopperEffect final : public TriggerEffect {
 public:
  SharedObjects::List& GetParticles() { return *_particles.Objects; }
  static void StopParticle(const Engine::SceneObject& object);

  void DoAction() override;
  void SaveValuesAt(float) override;
  void CopyActionValues(const Effect& other) override;

 private:
  SharedObjects _particles;

  BOOST_DESCRIBE_CLASS(ParticleStopperEffect, (TriggerEffect), (), (), (_particles))
};

/// Copies templates below its target, or to the top of the scene without one, and plays their particles. It
/// never removes them.
class ParticleSpawnerEffect final : public TriggerEffect {
 public:
  /// Each copy gets this message.
  static constexpr const char* kOnAnimationTriggeredMessage = "OnAnimationTriggered";
  static constexpr const char* kDefaultLayer = "UI";

  struct ISpawner {
    virtual ~ISpawner() = default;
    virtual Engine::SceneObject* Spawn(const Engine::SceneObject& prefab) = 0;
  };
  struct DefaultSpawner final : ISpawner {
    Engine::SceneObject* Spawn(const Engine::SceneObject& prefab) override { return Engine::Copy(prefab); }
  };
  /// One serves all of these effects; null brings the default one back.
  static ISpawner& GetSpawner();
  static void SetSpawner(std::shared_ptr<ISpawner> spawner);

  SharedObjects::List& GetParticlesPrefabs() { return *_particlesPrefabs.Objects; }
  std::string GetLayer() const { return _layer.empty() ? kDefaultLayer : _layer; }

  void DoAction() override;
  void CopyActionValues(const Effect& other) override;

 private:
  Engine::SceneObject& DoSpawnParticle(const Engine::SceneObject& prefab) const;
  void FixScale(Engine::SceneObject& instance) const;

  std::string _layer = kDefaultLayer;
  /// Whether a copy keeps its size in the world, however the group's object is scaled.
  bool _keepScale = true;
  SharedObjects _particlesPrefabs;

  BOOST_DESCRIBE_CLASS(ParticleSpawnerEffect, (TriggerEffect), (), (),
                       (_layer, _keepScale, _particlesPrefabs))
};

}  // namespace Quarrow::GUIAnimation
