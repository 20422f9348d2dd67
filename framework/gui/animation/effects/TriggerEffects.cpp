/*
 * Carries out single actions at a moment of an animation: switching an object, playing an
 * animator's state, sending a message, and playing, stopping or spawning particles. DoAction is
 * the entry of each effect, and a target or component that isn't found is mostly passed over in
 * silence. The particle effects walk lists of objects and look below each for its particle system.
 * Spawning goes through one spawner that all spawner effects share.
 */
#include "framework/gui/animation/effects/TriggerEffects.h"

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/scene/Layers.h"
#include "framework/core/Log.h"
#include "framework/gui/animation/GUIAnimationUtility.h"
#include "framework/gui/animation/support/StepsManager.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;
using GUIAnimationUtility::GetComponentRecursiveDown;

namespace {

std::shared_ptr<ParticleSpawnerEffect::ISpawner> s_spawner;

/// Passes over those that are gone. It walks a copy, since the call may change the list.
template <class F>
void ForEachObject(SharedObjects::List objects, const F& call) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) call(*object);
  }
}

}  // namespace

// ---- switching an object

void GameObjectEnablerEffect::DoAction() {
  if (!CanAct()) return;
  _hasBeenPlayed = true;
  GetTarget()->SetIsActive(_endValue);
}

void GameObjectEnablerEffect::OnReset() {
  TriggerEffect::OnReset();
  // Puts back the start value, but only while the effect itself is enabled in the hierarchy.
  if (IsEnabledInHierarchy() && CanAct()) GetTarget()->SetIsActive(_startValue);
}

void GameObjectEnablerEffect::Invert(bool invertTime) {
  TriggerEffect::Invert(invertTime);
  // The action and the reset trade values: an effect that switched its target on and reset it to
  // off now switches it off and resets it to on.
  std::swap(_startValue, _endValue);
}

void GameObjectEnablerEffect::CopyActionValues(const Effect& other) {
  // The cast is to a reference, so an effect of another type throws before anything is copied.
  const auto& source = dynamic_cast<const GameObjectEnablerEffect&>(other);
  _startValue = source._startValue;
  _endValue = source._endValue;
}

// ---- an animator

void AnimatorEffect::DoAction() {
  if (GetTarget()) PlayAnimation(*GetTarget());
}

void AnimatorEffect::PlayAnimation(const SceneObject& object) const {
  auto* animator = GetComponentRecursiveDown<Animator>(object);
  if (!animator) return;
  // The animator may sit below the given object. Its own object is made active before Play, so
  // this also shows one that was hidden.
  animator->GetObject()->SetIsActive(true);
  animator->Play(_stateName);
}

std::shared_ptr<const Clip> AnimatorEffect::GetCurrentAnimationClip() const {
  const Animator* animator = GetTarget() ? GetComponentRecursiveDown<Animator>(*GetTarget()) : nullptr;
  if (!animator) return nullptr;
  for (const auto& clip : animator->GetClips()) {
    // Play takes the state's name, but the clip is sought by its own. A state whose clip is named
    // otherwise still plays, yet finds no clip here, so the duration and the step name fall back
    // to their plain forms.
    if (clip->GetName() == _stateName) return clip;
  }
  return nullptr;
}

float AnimatorEffect::GetFixedDuration() const {
  const auto clip = GetCurrentAnimationClip();
  return clip ? clip->GetLength() : TriggerEffect::GetFixedDuration();
}

std::string AnimatorEffect::GetStepName() const {
  const auto clip = GetCurrentAnimationClip();
  return StepsManager::GetStepName(GetType()) + (clip ? " (" + clip->GetName() + ")" : "");
}

void AnimatorEffect::CopyActionValues(const Effect& other) {
  _stateName = dynamic_cast<const AnimatorEffect&>(other)._stateName;
  // The target is taken over too, which the other effects here leave out of this copy.
  SetTarget(other.GetTarget());
}

// ---- a message

void CallbackEffect::DoAction() {
  if (GetTarget())
    GetTarget()->SendUpwards(_method, _parameters.empty() ? Argument() : Argument(_parameters));
}

void CallbackEffect::CopyActionValues(const Effect& other) {
  const auto& source = dynamic_cast<const CallbackEffect&>(other);
  _method = source._method;
  _parameters = source._parameters;
}

// ---- particles

void ParticlePlayerEffect::PlayParticle(const SceneObject& object) {
  if (auto* particles = GetComponentRecursiveDown<ParticleSystem>(object)) particles->Play();
}

void ParticlePlayerEffect::DoAction() {
  ForEachObject(GetParticles(), PlayParticle);
}

void ParticlePlayerEffect::CopyActionValues(const Effect& other) {
  _particles = dynamic_cast<const ParticlePlayerEffect&>(other)._particles;
}

void ParticleStopperEffect::StopParticle(const SceneObject& object) {
  if (auto* particles = GetComponentRecursiveDown<ParticleSystem>(object)) particles->Stop();
}

void ParticleStopperEffect::DoAction() {
  ForEachObject(GetParticles(), StopParticle);
}

void ParticleStopperEffect::SaveValuesAt(float) {
  LOG_W(GetType().FullName + " -> SaveValues. Nothing to save :(");
}

void ParticleStopperEffect::CopyActionValues(const Effect& other) {
  _particles = dynamic_cast<const ParticleStopperEffect&>(other)._particles;
}

ParticleSpawnerEffect::ISpawner& ParticleSpawnerEffect::GetSpawner() {
  // Made on first use, so setting a null spawner brings the default back at the next spawn.
  if (!s_spawner) s_spawner = std::make_shared<DefaultSpawner>();
  return *s_spawner;
}

void ParticleSpawnerEffect::SetSpawner(std::shared_ptr<ISpawner> spawner) {
  s_spawner = std::move(spawner);
}

void ParticleSpawnerEffect::DoAction() {
  ForEachObject(GetParticlesPrefabs(), [this](const SceneObject& prefab) {
    SceneObject& instance = DoSpawnParticle(prefab);
    // A layer that isn't found gives a negative index, and the instance then keeps the layers it
    // has.
    if (const int layer = Layers::Find(GetLayer()); layer >= 0) instance.SetLayerBelow(layer);
    FixScale(instance);
  });
}

SceneObject& ParticleSpawnerEffect::DoSpawnParticle(const SceneObject& prefab) const {
  SceneObject& instance = *Require(GetSpawner().Spawn(prefab));
  // The parent is set before the particles play and the message goes out, so its receivers already
  // find the instance in its place.
  instance.SetParent(GetTarget(), false);
  ParticlePlayerEffect::PlayParticle(instance);
  instance.Send(kOnAnimationTriggeredMessage);
  return instance;
}

void ParticleSpawnerEffect::FixScale(SceneObject& instance) const {
  // Divides by the scale of the effect's own parent: a local scale of 1 under a parent at 0.5
  // becomes 2. Call it once for each instance, since a second call would divide again and give 4.
  if (!_keepScale || !GetParent()) return;
  const Vector3 own = instance.GetTransform().GetLocalScale(), group = GetParent()->GetTransform().GetScale();
  // A popup may be at a scale of 0 as it opens.
  const auto undo = [](float scale, float by) { return by == 0 ? scale : scale / by; };
  instance.GetTransform().SetLocalScale({undo(own.X, group.X), undo(own.Y, group.Y), undo(own.Z, group.Z)});
}

void ParticleSpawnerEffect::CopyActionValues(const Effect& other) {
  const auto& source = dynamic_cast<const ParticleSpawnerEffect&>(other);
  _particlesPrefabs = source._particlesPrefabs;
  _layer = source.GetLayer();
}

}  // namespace Quarrow::GUIAnimation
