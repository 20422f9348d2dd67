// Components with which templates move, end and thin out their own objects.

#include "engine/core/Console.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/Quality.h"
#include "framework/core/math/RandomUtils.h"
#include "game/ui/effects/ObjRotator.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT {
namespace {

using Engine::ParticleSystem;
using Quarrow::Utils::RandomUtils::Range;

// ---- particles ----

/// Destroys its object when the particle system there, with those below it, has ended.
class ParticleSystemDestroy final : public Component {
  // Asks in every frame, and the object must have a particle system of its own, since the answer
  // is taken from it without a test for null.
  void OnFrame() override {
    if (!Engine::Require(Get<ParticleSystem>())->IsAlive()) Engine::Destroy(GetObject());
  }
};

/// The same for all that were on and below its object at the start, if any.
class ParticlesDestroy final : public Component {
  // The list is made once, so a system added below the object later doesn't keep it alive.
  void OnStart() override {
    for (ParticleSystem* system : GetObject()->FindAllBelow<ParticleSystem>()) _systems.emplace_back(system);
  }

  // With an empty list none_of is true, so an object without any particle system goes in its first
  // frame.
  void OnFrame() override {
    // A reference that tests false counts as ended, and so can't hold the object back.
    const auto isAlive = [](const Ref<ParticleSystem>& system) { return system && system->IsAlive(); };
    if (std::ranges::none_of(_systems, isAlive)) Engine::Destroy(GetObject());
  }

  std::vector<Ref<ParticleSystem>> _systems;
};

/// Destroys its object after one round of its particle system, even one that loops.
class ParticleSystemAutodestroy final : public Component {
  void OnStart() override {
    // The wait is the duration plus the longest lifetime, so that particles born at the very end
    // can still fade: 2 s and at most 1.5 s give 3.5 s. Without a system nothing is scheduled and
    // the object stays.
    if (const auto* system = Get<ParticleSystem>())
      Engine::Destroy(GetObject(), system->GetDuration() + system->GetLifetime().Most);
  }
};

/// Puts copies of its effect at the children of another object, each starting a little later.
class ParticleSpiralScript final : public Component {
  void buildSpiral() {
    // Keeps GetChild(i) within range in the loop below. Equal counts pass, and surplus pivots stay
    // unused.
    if (_transformPivots->GetChildCount() < _instanceAmount) {
      return Engine::Console::Write(Engine::LogKind::Error,
                                    "The number of transformPivots is lower than the instanceAmount");
    }
    SceneObject* spiral = Engine::Create(GetObject()->GetName() + "_spiral");
    spiral->GetTransform().SetPosition(GetTransform().GetPosition());
    // It shows nothing, and plays and stops the others.
    spiral->Add<ParticleSystem>()->SetIsEmitting(false);
    // One base for all systems of a copy, whatever delays they had of their own. With 0.5 and a
    // step of 0.1, copy 0 starts at 0.5 s, copy 1 at 0.6 s and copy 6 at 1.1 s.
    const float firstDelay = Engine::Require(Get<ParticleSystem>())->GetStartDelay();
    for (int i = 0; i < _instanceAmount; i++) {
      // The delays are written into a detached copy, so they are in place before the copy in the
      // scene is made from it. The detached one is freed at the end of each turn.
      std::unique_ptr<SceneObject> original = Engine::CopyDetached(*GetObject());
      for (auto* system : original->FindAllBelow<ParticleSystem>(Engine::Search::Everything))
        system->SetStartDelay(firstDelay + _delayDelta * static_cast<float>(i));
      const Engine::Transform& pivot = _transformPivots->GetChild(i)->GetTransform();
      SceneObject* copy = Engine::Copy(*original, pivot.GetPosition(), pivot.GetRotation(), spiral);
      copy->SetName(spiral->GetName() + "_" + std::to_string(i));
      // The copy brings this script along, and has no use for it.
      Engine::Destroy(copy->Get<ParticleSpiralScript>());
      copy->SetIsActive(true);
    }
    // The spiral becomes a sibling, not a child. As a child during the loop it would have been
    // taken into each further copy of this object.
    spiral->SetParent(GetObject()->GetParent());
  }

  int _instanceAmount = 7;
  float _delayDelta = 0.1f;
  Ref<SceneObject> _transformPivots;

  BOOST_DESCRIBE_CLASS(ParticleSpiralScript, (), (), (),
                       (buildSpiral, _instanceAmount, _delayDelta, _transformPivots))
};

// ---- motion ----

/// Turns its object by `rotation` in each frame, and swings its place and its scale.
class SimpleScriptAnimations final : public Component {
  // Each swing is added to the place and scale kept here, not to those of the last frame, so no
  // error builds up.
  void OnStart() override {
    _startingLocalPosition = GetTransform().GetLocalPosition();
    _startingLocalScale = GetTransform().GetLocalScale();
    // A random phase keeps objects with the same frequency from swinging together. It lies between
    // 0 and the frequency, taken as radians, and is 0 for a frequency of 0 or less.
    _offset = Range(0.f, std::max(0.f, _frequency));
  }

  // The turn comes before the test of the frequency, so an object with none still rotates.
  // Normalizing keeps the product of many small turns a valid rotation.
  void OnFrame() override {
    Engine::Transform& place = GetTransform();
    if (_rotation != Vector3())
      place.SetLocalRotation(
          (place.GetLocalRotation() * Engine::Quaternion::FromEuler(_rotation)).Normalized());
    if (_frequency <= 0) return;
    // With an offset of 0.5, a frequency of 2 and a time of 1 s this is sin(2.5), about 0.6, so a
    // way of 10 units moves the object 6 from its start.
    const float swing = std::sin(_offset + GetGameTime() * _frequency);
    // The world's way wins if both are set. The local one is turned by the present rotation, so it
    // changes direction as the object rotates.
    const Vector3 way =
        _sinWorldPosition != Vector3() ? _sinWorldPosition : place.GetRotation() * _sinLocalPosition;
    // A way or scale of zero isn't written at all, which leaves that value free for others to set.
    if (way != Vector3()) place.SetLocalPosition(_startingLocalPosition + way * swing);
    if (_sinLocalScale != Vector3()) place.SetLocalScale(_startingLocalScale + _sinLocalScale * swing);
  }

  Vector3 _rotation;
  Vector3 _sinLocalPosition;
  Vector3 _sinWorldPosition;
  Vector3 _sinLocalScale;
  /// In radians a second.
  float _frequency = 0;
  Vector3 _startingLocalPosition;
  Vector3 _startingLocalScale;
  float _offset = 0;

  BOOST_DESCRIBE_CLASS(SimpleScriptAnimations, (), (), (),
                       (_rotation, _sinLocalPosition, _sinWorldPosition, _sinLocalScale, _frequency))
};

// ---- quality ----

enum class QLevel : int { Fastest, Fast, Simple, Good, Beautiful, Fantastic };
// The names count as data here: IsPresentLevel compares them with the name of the current level,
// so renaming one ends its match.
BOOST_DESCRIBE_ENUM(QLevel, Fastest, Fast, Simple, Good, Beautiful, Fantastic)

bool IsPresentLevel(QLevel level) {
  // A current level whose name isn't in the enum matches nothing, and then nothing is removed.
  return Engine::GetEnumName(level) == Engine::Quality::Get().Level;
}

void Report(const SceneObject& object, const std::string& fate) {
  Engine::Console::Write(Engine::LogKind::Message, object.GetName() + " " + fate + " for QualityLevel '" +
                                                       Engine::Quality::Get().Level + "'");
}

/// Removes components at some levels of quality.
class QualityManagerComponent final : public Component {
  // Decided once, at the start; a later change of quality has no effect. An empty list of levels
  // also returns here, and the manager then stays on its object.
  void OnStart() override {
    if (std::ranges::none_of(_hideOnQualityLevels, IsPresentLevel)) return;
    for (const Ref<Component>& component : _componentsToHide) {
      // The report comes before the removal because it reads the name of the component's object.
      if (component) Report(*component->GetObject(), "removed");
      Engine::Destroy(component);
    }
    Engine::Destroy(this);
  }

  std::vector<Ref<Component>> _componentsToHide;
  std::vector<QLevel> _hideOnQualityLevels;

  BOOST_DESCRIBE_CLASS(QualityManagerComponent, (), (), (), (_componentsToHide, _hideOnQualityLevels))
};

/// The same for its whole object.
class QualityManagerGameObject final : public Component {
  void OnStart() override {
    if (std::ranges::none_of(_hideOnQualityLevels, IsPresentLevel)) return;
    Report(*GetObject(), "destroyed");
    Engine::Destroy(GetObject());
  }

  std::vector<QLevel> _hideOnQualityLevels;

  BOOST_DESCRIBE_CLASS(QualityManagerGameObject, (), (), (), (_hideOnQualityLevels))
};

/// Only marks a place.
class DrawGizmoCube final : public Component {};

// The names are literals, so renaming a class leaves its registered name as it was.
ENGINE_REGISTER([] {
  Engine::Register<ParticleSystemDestroy>("KT.Utils.ParticleSystemDestroy");
  Engine::Register<ParticlesDestroy>("KT.ParticlesDestroy");
  Engine::Register<ParticleSystemAutodestroy>("KT.ParticleSystemAutodestroy");
  Engine::Register<ParticleSpiralScript>("KT.ParticleSpiralScript");
  Engine::Register<SimpleScriptAnimations>("KT.SimpleScriptAnimations");
  Engine::Register<Obj_rotator>("KT.Obj_rotator");
  Engine::Register<QualityManagerComponent>("KT.QualityManagerComponent");
  Engine::Register<QualityManagerGameObject>("KT.QualityManagerGameObject");
  Engine::Register<DrawGizmoCube>("KT.DrawGizmoCube");
});

}  // namespace

// Up to 1 the starting angles stay as they are. With 90 and the default axis, 0 to 90 degrees are
// added about the vertical. The axis counts with its length here, whereas OnFrame takes only its
// direction.
void Obj_rotator::OnStart() {
  if (_randomRange > 1) GetTransform().SetEuler(GetTransform().GetEuler() + _axis * Range(0.f, _randomRange));
}

void Obj_rotator::OnFrame() {
  TurnThisFrame(*GetObject(), _axis.Normalized(), _speed);
}

}  // namespace KT
