#include "game/map/sequences/AnimationManager.h"

#include "game/ui/views/Views.h"

namespace KT::KTAnimation {
namespace {

using BuildMap::BuildmapAnimation::Animation::SequenceBuilder;

ENGINE_REGISTER([] { Engine::Register<AnimationManager>("KT.KTAnimation.AnimationManager"); });

}  // namespace

AnimationManager& AnimationManager::Create(SceneObject& sceneController) {
  auto& controller = *sceneController.Add<BuildMap::BuildmapAnimation::BuildmapAnimationController>();
  const SceneObject& original = Views::LoadTemplate("BuildMap/Prefabs/Animations/AnimationManager");
  auto& manager = Views::GetPresenter<AnimationManager>(*Engine::Copy(original, &sceneController));
  manager._provided.Reset(&manager);
  manager._forTheHud.Reset(&manager);
  for (SequenceBuilder* builder : manager.GetObject()->GetAll<SequenceBuilder>()) builder->Init(controller);
  return manager;
}

void AnimationManager::OnDestroy() {
  _provided.Reset();
  _forTheHud.Reset();
}

bool AnimationManager::IsAnyAnimationActivated() const {
  return std::ranges::any_of(GetObject()->GetAll<SequenceBuilder>(), &SequenceBuilder::IsAnimationActivated);
}

bool AnimationManager::IsRevealingOnTheMap() const {
  return std::ranges::any_of(GetObject()->GetAll<SequenceBuilder>(), [](const SequenceBuilder* builder) {
    return builder->IsAnimationActivated() && builder->RevealsOnTheMap();
  });
}

}  // namespace KT::KTAnimation
