// How a creature gets its model, and gives it back.

#include "engine/animation/Animator.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/Layers.h"
#include "engine/scene/World.h"
#include "framework/core/scene/ObjectPool.h"
#include "game/assets/DownloadManager.h"
#include "game/creatures/AnimationEventDispatcher.h"
#include "game/creatures/CreatureController.h"
#include "game/creatures/stage/BattleStage.h"
#include "game/creatures/stage/Effect.h"
#include "game/model/dragons/DragonModel.h"
#include "game/player/cards/DragonInstance.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/utils/Paths.h"

namespace KT::Battle::Creatures {
namespace {

namespace View = ::Game::DeterministicBattle::View;
using Engine::Search;
using Quarrow::Pooling::ObjectPool;

constexpr int kDragonWithHelmet = 1011;

bool AreDetailLevelsWanted() {
  const auto performance = ServiceLocator::GetPerformanceSettingsManager();
  return performance && performance->GetSettings().ApplyLod;
}

}  // namespace

CreatureController* CreatureController::LoadCreatureController(std::shared_ptr<DragonInstance> dragonInstance,
                                                               CreatureAnimatorType animatorType,
                                                               const std::string& sufix,
                                                               float scaleMultiplier,
                                                               LoadCallback loadCallback, bool useLodGroup,
                                                               bool isDebug) {
  const std::string& name = Engine::Require(Engine::Require(dragonInstance)->GetModelRef())->GetName();
  SceneObject* object = Engine::Create(name + "_" + std::to_string(dragonInstance->Id));
  object->SetLayer(Engine::Layers::Find("Characters"));
  auto* creature = object->Add<CreatureController>();
  creature->Init(std::move(dragonInstance), animatorType, sufix, scaleMultiplier, std::move(loadCallback),
                 useLodGroup, isDebug);
  return creature;
}

CreatureController* CreatureController::LoadCreatureControllerWithFXCharge(
    std::shared_ptr<DragonInstance> dragonInstance, CreatureAnimatorType animatorType,
    const std::string& sufix, float scaleMultiplier, LoadCallback loadCallback, bool showFxCharge) {
  CreatureController* creature = LoadCreatureController(std::move(dragonInstance), animatorType, sufix,
                                                        scaleMultiplier, std::move(loadCallback), true);
  if (showFxCharge) creature->SetChargeFX();
  return creature;
}

void CreatureController::Init(std::shared_ptr<DragonInstance> dragonInstance,
                              CreatureAnimatorType animatorType, const std::string& sufix,
                              float scaleMultiplier, LoadCallback loadCallback, bool useLodGroup,
                              bool isDebug) {
  _dragon = std::move(dragonInstance);
  _creatureAnimatorType = animatorType;
  _animatorSufix = sufix.empty() ? "" : sufix + "_";
  _scaleMultiplier = scaleMultiplier;
  _assetLoadCallback = std::move(loadCallback);
  _useLodGroup = useLodGroup;
  if (GetDragonModel().PathFile.empty()) return;
  ShowPlaceholder(isDebug);
  RunApart(Load());
}

void CreatureController::Init(std::shared_ptr<DragonInstance> dragon) {
  if (dragon) _dragon = std::move(dragon);
}

const Model::Game::Dragons::DragonModel& CreatureController::GetDragonModel() const {
  return *Engine::Require(Engine::Require(_dragon)->GetModelRef());
}

std::vector<std::string> CreatureController::GetBundleNames() const {
  return {GetDragonModel().GetDragonBundle(), GetDragonModel().GetAnimationsBundle()};
}

void CreatureController::SetChargeFX() {
  _fxCharge = GetDragonModel().GetBehaviorSetModel().FXCharge;
}

SceneObject* CreatureController::GetFX(const std::string& name) {
  const SceneObject* original = View::BattleViewsHelper::GetFX(name, false);
  return original ? Engine::Copy(*original) : nullptr;
}

std::string CreatureController::GetShownName() const {
  return GetDragonModel().GetName();
}

void CreatureController::RunApart(Routine routine) {
  Engine::World::Get().GetRoutines().Start(std::move(routine));
}

void CreatureController::ShowPlaceholder(bool isDebug) {
  const std::string path =
      Paths::Combine(Paths::Placeholders, isDebug ? "drg_placeholder_test" : "drg_placeholder");
  Adopt(ObjectPool::Spawn(Engine::Require(Engine::Assets::Get().LoadTemplate(path))));
}

void CreatureController::Adopt(SceneObject* object) {
  _dragonGameObject = object;
  object->SetParent(GetObject(), false);
  object->GetTransform().SetLocalScale(Vector3::One());
}

Routine CreatureController::Load() {
  // Whoever has made the view still has things to tell it.
  co_yield NextFrame{};
  std::vector<std::string> bundles = GetBundleNames();
  if (!_fxCharge.empty()) bundles.push_back(_fxCharge);
  auto arrival = View::WaitForBundles(bundles);
  co_yield arrival;

  SceneObject* original = View::FindTemplate(bundles[0]);
  if (original && View::FindBundle(bundles[1])) {
    BuildModel(*original);
  } else {
    _downloadState = EDownloadState::Error;
  }
  std::exchange(_assetLoadCallback, {})(this);
  if (!IsGone()) DownloadFinished();
}

void CreatureController::BuildModel(SceneObject& original) {
  ReturnModel();
  Adopt(ObjectPool::Spawn(&original));
  _downloadState = EDownloadState::Downloaded;
  _dragonGameObject->GetTransform().SetLocalScale(Vector3::One() * _scaleMultiplier);

  BindAnimator();
  BindDetailLevels();
  _skin.Add(*_dragonGameObject, [](const std::string& name) { return name.find("shadow") == name.npos; });
  ApplyCurrentAnimatorState();
  if (!_shouldHideShadow) ShowShadow();
  ShowRenderer(_activeRenderer);
  if (GetDragonModel().Id == kDragonWithHelmet) Run(AddHelmet());
  SetDarkMode(_isDark);
  SetFlyingDragonHeight();
  if (_isDisabled) DisableCreature();

  SceneObject* bone = SearchBone("SpecialFXDummy");
  View::BattleViewsHelper::ShowParticleFX(_fxCharge, bone ? bone : GetObject());
}

void CreatureController::BindAnimator() {
  _animator = _dragonGameObject->FindBelow<Engine::Animator>(Search::Everything);
  if (!_animator) return;
  LoadAnimator(_creatureAnimatorType);
  _animator->GetObject()->GetOrAdd<AnimationEventDispatcher>()->AnimationEvent.Add(
      {this, &CreatureController::OnAnimationEvent});
  _animator->SetMovesRoot(false);
}

void CreatureController::LoadAnimator(CreatureAnimatorType type) {
  if (!_animator) return;
  if (type == CreatureAnimatorType::None) return _animator->SetMachine(nullptr);
  Engine::Bundle* machines = View::FindBundle(GetDragonModel().GetAnimationsBundle());
  if (!machines) return;

  // Bundles find their assets in any case of letters.
  const std::string name = GetDragonModel().PathFile + "_" + _animatorSufix + Engine::GetEnumName(type);
  if (auto machine = machines->Load<Engine::StateMachine>(name)) _animator->SetMachine(std::move(machine));
  if (type == CreatureAnimatorType::UI) _speed = 0;
  if (type == CreatureAnimatorType::Map) {
    _speed = 1;
    _animator->SetRestsUnseen(true);
  }
}

void CreatureController::LoadDragonAnimator(CreatureAnimatorType type) {
  if (!GetDragonModel().PathFile.empty()) RunApart(ChangeAnimator(type));
}

Routine CreatureController::ChangeAnimator(CreatureAnimatorType type) {
  co_yield EndOfFrame{};
  co_yield EndOfFrame{};
  auto arrival = DownloadManager::GetInstance().WaitDownload(GetDragonModel().GetAnimationsBundle());
  co_yield arrival;
  LoadAnimator(type);
}

void CreatureController::BindDetailLevels() {
  _lodGroup = _dragonGameObject->FindBelow<Engine::DetailLevels>(Search::Everything);
  if (!_lodGroup) return;
  if (_useLodGroup && AreDetailLevelsWanted()) {
    _lods = _lodGroup->GetLevels();
    const SceneObject* plain = _dragonGameObject->FindBelow(GetDragonModel().PathFile + "_LOD");
    _lodRenderer = plain ? plain->Get<Engine::Renderer>() : nullptr;
  } else {
    RemoveDetailLevels(*_dragonGameObject, GetDragonModel().PathFile);
  }
}

void CreatureController::SetFlyingDragonHeight() {
  Engine::Transform& model = _dragonGameObject->GetTransform();
  model.SetLocalPosition({0, GetDragonModel().BattleFlyingHeight, 0});
  if (IsZIZCombat()) {
    model.SetRotation(View::GetStage().GetLaneRotation(_laneToDeploy - 1));
    model.SetLocalScale(Vector3::One() * GetDragonModel().BattleScale);
    SetDeployMode();
  }
  const Vector3 place = GetTransform().GetLocalPosition();
  GetTransform().SetLocalPosition({place.X, 0, place.Z});
}

/// The next user of a pooled model finds it as its template is.
void CreatureController::ReturnModel() {
  if (!_dragonGameObject) return;
  View::RecycleEffectsBelow(*GetObject());
  Engine::Destroy(_helmetObj);
  _skin.Clear();
  for (auto* renderer : _dragonGameObject->FindAllBelow<Engine::Renderer>(Search::Everything))
    renderer->SetIsEnabled(true);
  if (_animator) {
    _animator->SetRestsUnseen(false);
    Engine::Destroy(_animator->Get<AnimationEventDispatcher>());
  }
  _dragonGameObject->GetTransform().SetLocalScale(Vector3::One());
  ObjectPool::Recycle(std::exchange(_dragonGameObject, {}).Get());
}

void CreatureController::ForceDestroyCreature() {
  ClearAssetLoadCallback();
  ReturnModel();
  Engine::Destroy(GetObject());
}

}  // namespace KT::Battle::Creatures
