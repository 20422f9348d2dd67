#include "game/rewards/screen/RewardProp.h"

#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/physics/Collider.h"
#include "game/creatures/AnimationEventDispatcher.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"

namespace KT::Common::UI::Cards::Presenters {

bool RewardProp::ShowsParticles() {
  return ServiceLocator::GetPerformanceSettingsManager()->GetSettings().ShowParticles;
}

void RewardProp::SetUp(Engine::Animator& animator, const Vector3& colliderSize) {
  _animator = &animator;
  _events = animator.GetObject()->GetOrAdd<AnimationEventDispatcher>();
  _events->AnimationEvent.Add({this, &RewardProp::OnAnimationEvent});
  _collider = GetObject()->GetOrAdd<Engine::BoxCollider>();
  ResizeCollider(colliderSize);
  SetIsColliderEnabled(false);
}

bool RewardProp::IsColliderEnabled() const {
  return _collider->IsEnabled() && !_areTouchesBlocked;
}

void RewardProp::SetIsColliderEnabled(bool isEnabled) {
  _collider->SetIsEnabled(isEnabled);
}

void RewardProp::ResizeCollider(const Vector3& size) {
  _collider->SetSize(size);
}

bool RewardProp::HitByRay(const Engine::Ray& ray) const {
  constexpr float kReach = 100;
  Engine::RayHit hit;
  return IsColliderEnabled() && _collider->Cast(ray, hit, kReach);
}

void RewardProp::WaitFor(const std::string& event, float timeout, Callback<void()> then) {
  _events->WaitForAnimationEvent(event, timeout, std::move(then));
}

void RewardProp::OnAnimationEvent(SceneObject*, const std::string& event) {
  const std::size_t mark = event.find('_');
  const std::string order = event.substr(0, mark);
  const std::string name = event.substr(mark + 1);
  if (order == "PlaySound") return RaiseSound(name);

  const bool plays = order == "PlayParticles";
  SceneObject* effect =
      (plays || order == "StopParticles") && ShowsParticles() ? GetObject()->FindBelow(name) : nullptr;
  if (!effect) return;
  if (plays) effect->SetIsActive(true);
  for (auto* system : effect->FindAllBelow<Engine::ParticleSystem>())
    plays ? system->Play(false) : system->Stop(false);
}

}  // namespace KT::Common::UI::Cards::Presenters

namespace KT::Common::UI::Chests::Presenters {

void Chest3DViewPresenter::OnWake() {
  auto& animator =
      *Engine::Require(Engine::Require(GetObject()->FindChild("PRP_Chest_01"))->Get<Engine::Animator>());
  animator.SetIsEnabled(false);
  for (auto* system : GetObject()->FindAllBelow<Engine::ParticleSystem>()) system->Stop(false);
  // As with the cards, the finger may come down anywhere: the hint to tap stands beside the chest.
  SetUp(animator, {80, 80, 1});
}

void Chest3DViewPresenter::PlayStartAnimation(Callback<void()> finishCallback) {
  _animator->SetIsEnabled(true);
  WaitFor("Anim_PRP_Chest_Start_END", 2, std::move(finishCallback));
}

void Chest3DViewPresenter::PlayOpenAnimation(Callback<void()> finishCallback) {
  _animator->SetTrigger("OpenChest");
  WaitFor("Anim_PRP_Chest_Exit_END", 4, std::move(finishCallback));
}

Routine Chest3DViewPresenter::DoWaitForStateHash(Ref<Engine::Animator> animator, int stateHash,
                                                 Callback<void()> finishCallback) {
  while (animator && animator->GetState().Id == stateHash) co_yield NextFrame{};
  finishCallback();
}

std::vector<SceneObject*> Chest3DViewPresenter::GetChildsRecursiveWhere(
    SceneObject& gameObject, const std::function<bool(SceneObject&)>& pred) {
  std::vector<SceneObject*> found;
  if (pred(gameObject)) found.push_back(&gameObject);
  for (SceneObject* child : gameObject.GetChildren())
    std::ranges::copy(GetChildsRecursiveWhere(*child, pred), std::back_inserter(found));
  return found;
}

}  // namespace KT::Common::UI::Chests::Presenters
