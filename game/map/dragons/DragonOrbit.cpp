#include "game/map/dragons/DragonOrbit.h"

#include "engine/animation/Animator.h"
#include "engine/core/Text.h"
#include "engine/tween/Tween.h"
#include "engine/ui/widgets/Picture.h"
#include "framework/core/math/RandomUtils.h"
#include "game/assets/AssetManager.h"
#include "game/assets/DownloadManager.h"
#include "game/creatures/CreatureController.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/ui/effects/ParticleUtils.h"
#include "game/ui/helpers/FrameTime.h"

namespace KT {
namespace {

using Animation = CreatureController::Animation;
using Engine::Ease;

ENGINE_REGISTER([] {
  Engine::Register<DragonOrbit>("DragonOrbit");
  Engine::Register<RandMove>("RandMove");
});

}  // namespace

void DragonOrbit::OnWake() {
  _cameraDragonOrbit->GetCamera()->SetIsEnabled(false);
}

void DragonOrbit::Begin(float distance) {
  HideEnd();
  _cameraDragonOrbit->GetCamera()->SetIsEnabled(true);
  _cameraDragonOrbit->RestoreDefaultRotation(false);
  _cameraDragonOrbit->IgnoreInput = false;
  _cameraDragonOrbit->SetDistance(distance);
  _cameraDragonOrbit->TargetOffset = {-0.15f, -1.5f, -0.25f};
  _cameraDragonOrbit->Target = _dragonBase;
  Tween::StopAll(*_dragonBase);
  _dragonBase->GetTransform().SetLocalScale(Vector3::One());
}

void DragonOrbit::Present(float yaw) {
  _dragonGo->SetParent(GetObject());
  _dragonGo->SetLayerBelow(GetObject()->GetLayer());
  _dragonGo->GetTransform().SetLocalEuler({0, yaw, 0});
  Tween::Scale(*_dragonGo, Engine::Between(Vector3(), Vector3::One()), {0.5f});
  Tween::MoveLocal(*_dragonGo, Engine::Between(Vector3::Up(), Vector3()),
                   {.Seconds = 1, .Ease = Ease::Linear});
}

void DragonOrbit::Show(std::shared_ptr<Model::User::Dragons::DragonInstance> dragon) {
  Begin(7);
  if (!dragon) return;
  const auto& model = *Engine::Require(dragon->GetModelRef());
  _dragonController = CreatureController::LoadCreatureController(
      dragon, CreatureAnimatorType::RadaZEzora, "", model.HabitatScale, [](CreatureController* loaded) {
        if (Engine::Animator* animator = loaded->GetMyAnimator()) animator->SetMovesRoot(false);
      });
  _dragonController->SetAnimatorCullingMode(Battle::Creatures::AnimatorCullingMode::AlwaysAnimate);
  _dragonGo = _dragonController->GetObject();
  Present(0);
  AssetManager::GetInstance().DownloadThumbnail(_dragonThumb.Get(), model.GetThumbnailName());
  AssetManager::GetInstance().DownloadThumbnail(_eggThumb.Get(), model.GetEggThumbnailName());
  Run(LoadEgg(Engine::ToLower(model.GetEggPrefabName())));
}

Routine DragonOrbit::LoadEgg(std::string bundle) {
  Routine download = DownloadManager::GetInstance().WaitDownload(bundle);
  co_yield download;
  const SceneObject* egg = ParticleUtils::LoadBundle(bundle);
  if (!egg) co_return;
  _eggBase = Engine::Copy(*egg, _dragonBase.Get());
  _eggBase->GetTransform().SetLocalPosition({-0.33f, 0, -5});
  _eggBase->GetTransform().SetLocalEuler({0, 180, 0});
}

void DragonOrbit::Show(const Model::User::Buildings::BuildingInstance* building) {
  Begin(30);
  if (building) Run(LoadBuilding(BuildingManager::GetBuildingAssetName(*building)));
}

Routine DragonOrbit::LoadBuilding(std::string bundle) {
  Routine download = DownloadManager::GetInstance().WaitDownload(bundle);
  co_yield download;
  const SceneObject* model = ParticleUtils::LoadBundle(bundle);
  if (!model) co_return;
  _dragonGo = Engine::Create(bundle);
  Engine::Copy(*model, _dragonGo.Get());
  Present(180);
  Tween::Scale(*_dragonBase, Engine::Between(Vector3(), Vector3::One()),
               {.Seconds = 0.8f, .Ease = Ease::OutElastic});
  AssetManager::GetInstance().DownloadThumbnail(_dragonThumb.Get(), bundle + "_thumb");
}

void DragonOrbit::Hide() {
  _cameraDragonOrbit->IgnoreInput = true;
  if (!_dragonController) return;
  _dragonController->CrossFade(Animation::LevelUp, 0.25f);
  Tween::Scale(*_dragonGo, Vector3(),
               {.Seconds = 0.3f, .Ease = Ease::OutSine, .Completed = {this, &DragonOrbit::HideEnd}});
  Tween::Scale(*_dragonBase, Vector3(), {.Seconds = 0.3f, .Ease = Ease::InBack});
}

void DragonOrbit::HideEnd() {
  StopRoutines();
  _cameraDragonOrbit->GetCamera()->SetIsEnabled(false);
  if (_dragonController) _dragonController->ForceDestroyCreature();
  Engine::Destroy(_dragonGo);
  Engine::Destroy(_eggBase);
}

void DragonOrbit::PlayAnimation(Animation animation) {
  if (!_dragonController) return;
  _dragonController->Play(animation);
  _dragonController->SetSpeed(animation == Animation::Walk ? 1 : animation == Animation::Run ? 10 : 0);
}

void RandMove::OnFrame() {
  constexpr float kSpeed = 2;
  constexpr float kFarthest = 2;
  constexpr float kAtHome = 0.3f;
  const auto draw = [] { return Quarrow::Utils::RandomUtils::Range(-3.f, 3.f); };

  const Vector3 position = GetTransform().GetPosition();
  const Vector3 homewards = _home - position;
  Vector3& velocity = _isComingHome ? _homingVelocity : _strayingVelocity;
  velocity +=
      (_isComingHome ? homewards.Normalized() : Vector3(draw(), 0, draw())) * (kSpeed * GetFrameTime());
  GetTransform().SetPosition(position + velocity * GetFrameTime());
  _isComingHome = _isComingHome ? homewards.GetLength() >= kAtHome : homewards.GetLength() > kFarthest;
}

}  // namespace KT
