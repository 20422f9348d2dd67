#include "game/battle/view/towers/DefenseView.h"

#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "framework/core/scene/ObjectPool.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "game/battle/units/towers/DefenseEffects.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/bars/BattleLevelIndicator.h"
#include "game/battle/view/bars/Overlay.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/battle/view/effects/Fetching.h"
#include "game/model/GameData.h"

namespace Game::DeterministicBattle::View {
namespace {

constexpr char kPlayerBarPath[] = "RadaZEzora/GUI/PlayerBattleLevelIndicator";
constexpr char kEnemyBarPath[] = "RadaZEzora/GUI/EnemyBattleLevelIndicator";
constexpr float kLevelOffset = -45;
constexpr float kDefenseScale = 1.1f;
constexpr float kRotationSpeed = 4;

}  // namespace

const BattleTowerModel& GetTowerCard(const DefenseController& tower) {
  const auto& towers = tower.GetMap().GetGameData().GetBattleTowers();
  return *Engine::Require(towers.FindByTowerID(tower.GetModel()->GetDefenseModelId()));
}

// ---- appearing ----

void DefenseView::InitData(DefenseController* controller) {
  _dataModel = &GetTowerCard(*controller);
  _controller = controller;
  _isPlayer = IsLocal(*Engine::Require(controller->GetTeam())->GetModel());
  controller->SetView(this);
  controller->OnStartAttack.Add(Guard(&DefenseView::OnStartAttack));
  controller->OnDoDamage.Add(Guard(&DefenseView::OnDoDamage));
  FetchBundlesOf(controller->GetMap().GetGameData(), *_dataModel);
  Run(DownloadAsset());
}

Routine DefenseView::DownloadAsset() {
  // The tower has no place yet, and a derived view isn't set up.
  co_yield NextFrame{};
  // Some towers show their projectiles before they shoot.
  const std::vector<std::string> bundles{_dataModel->AssetTowerName, _dataModel->AssetProjectileName};
  auto arrival = WaitForBundles(bundles);
  co_yield arrival;

  GetTransform().SetPosition(ToScene(_controller->GetPosition()));
  if (SceneObject* original = FindTemplate(_dataModel->AssetTowerName)) {
    PlaceFigure(*original);
    InitView();
  }
  Appear();
}

void DefenseView::PlaceFigure(SceneObject& original) {
  _defenseObject = Quarrow::Pooling::ObjectPool::Spawn(&original, GetObject(), {}, Yaw(GetFxRotationY()));
  _defenseObject->GetTransform().SetLocalScale(Vector3::One() * kDefenseScale);
  _animator = _defenseObject->FindBelow<Engine::Animator>();
  _emitter = _defenseObject->FindBelow("Emitter");
  _chargeJoint = _defenseObject->FindBelow("Dummy");
  _controlDummy = _defenseObject->FindBelow("b_control");
  _skin.Add(*_defenseObject);
  if (_isShootingDue && _controller->IsAttacking()) SetIsShooting(true);
}

void DefenseView::Appear() {
  const float seconds = static_cast<float>(_controller->GetModel()->GetDeployTime()) / 1000;
  Engine::Tween::Scale(*GetObject(), Engine::Between(Vector3(), Vector3::One()),
                       {.Seconds = seconds, .Ease = Engine::Ease::OutExpo});
  ShowLevelIndicator();
  BattleViewsHelper::CreateEffectCollector(GetObject(), static_cast<float>(-_dataModel->ManaCost), "ic-mana");
  RaiseAttackSound(_dataModel->SpawnSound);
}

void DefenseView::ShowLevelIndicator() {
  if (_levelIndicator) return _levelIndicator->SetIsActive(true);
  _levelIndicator = ShowOver(*GetObject(), _isPlayer ? kPlayerBarPath : kEnemyBarPath, kLevelOffset);
  if (!_levelIndicator) return;
  auto& indicator = *Engine::Require(_levelIndicator->Get<KT::BattleLevelIndicator>());
  indicator.GetTransform().SetLocalScale(Vector3::One() * indicator.GetBattleScale());
  indicator.SetLevel(_controller->GetModel()->GetLevel());
  indicator.SetActive(true);
}

void DefenseView::HideLevelIndicator() {
  if (_levelIndicator) _levelIndicator->SetIsActive(false);
}

// ---- aiming ----

void DefenseView::OnFrame() {
  if (IsLoaded()) EngineUpdate();
}

void DefenseView::EngineUpdate() {
  if (IsStunned()) {
    _isAttacking = false;
    return;
  }
  UpdateAttack();
  const bool wasAttacking = std::exchange(_isAttacking, _controller->IsAttacking());
  if (_isAttacking && !wasAttacking) ShowChargeFX(true);
}

void DefenseView::UpdateAttack() {
  if (_controller->GetDamage() < Fix64::One) return;
  UpdateAnimationSpeed();
  RotateTower();
}

void DefenseView::RotateTower() {
  const BattleDragonView* aim = FindDragonView(_controller->GetTarget());
  if (!aim) aim = FindDragonView(_controller->EnemyOnRange({}, false));
  if (aim) return GetControlDummy().LookAt(GetPlace(aim->GetImpactFXBone()));
  _chargeFx.Recycle();
  TurnTowards(Yaw(GetFxRotationY()));
}

Engine::Transform& DefenseView::GetControlDummy() const {
  return (_controlDummy ? _controlDummy : _defenseObject)->GetTransform();
}

void DefenseView::TurnTowards(const Quaternion& rotation) const {
  Engine::Transform& joint = GetControlDummy();
  joint.SetRotation(Lerp(joint.GetRotation(), rotation, GetFollowShare(kRotationSpeed)));
}

// ---- shooting ----

bool DefenseView::IsBattleEnded() const {
  return _controller->GetMap().IsBattleEnded();
}

float DefenseView::GetSpeedOfEffects() const {
  const DefenseModel& model = *_controller->GetModel();
  return GetEffectSpeed(model.GetAttackSpeedRageFactor(), model.GetAttackSpeedSlowFactor());
}

void DefenseView::UpdateAnimationSpeed() const {
  if (_animator && _controller->GetCurrentAttackSpeed() > 0)
    _animator->SetSpeed(
        GetShare(_controller->GetModel()->GetAttackSpeed(), _controller->GetCurrentAttackSpeed()));
}

void DefenseView::SetIsShooting(bool isShooting) {
  _isShootingDue = isShooting;
  if (_animator) _animator->SetBool("shoot", isShooting);
}

void DefenseView::OnDoDamage() {
  if (!IsLoaded()) return;
  ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetEmitTransform(), 1);
  _chargeFx.Recycle();
  RaiseAttackSound(_dataModel->AttackSound);
  ShowChargeFX(false);
}

void DefenseView::ShowChargeFX(bool firstTime) {
  const std::string& name = firstTime ? GetEntry(GetRow().FXSpecials, 1) : GetRow().FXCharge;
  if (!_chargeFx && !name.empty()) Run(ShowChargeNextFrame(name));
}

Routine DefenseView::ShowChargeNextFrame(std::string name) {
  co_yield NextFrame{};
  if (_chargeFx) co_return;
  _chargeFx = ShowParticleFX(name, &GetFxChargeTransform());
  _chargeFx.ScaleSpeed(GetSpeedOfEffects());
}

// ---- ice ----

void FreezerDefenseBehaviourView::InitData(SlowAttackDefenseBehaviourController* controller) {
  _controller = controller;
  controller->SetHasView(true);
}

void FreezerDefenseBehaviourView::OnFrame() {
  DefenseView& tower = *Engine::Require(Get<DefenseView>());
  if (!tower.IsLoaded()) return;
  if (!_frost) {
    _frost.emplace().Begin(tower.GetSkin(), Frost::kFrozenMaterial);
    _castleEffect = ShowParticleFX("PFX_FreezingCastle_01", Vector3(), Yaw(tower.GetFxRotationY()));
  }
  // A slow that a stronger one replaces leaves with time to spare.
  const bool lasts =
      IsAttached(*_controller, *_controller->GetModel()) && _controller->GetTimeRemaining() >= 1;
  if (_frost->Update(tower.GetSkin(), lasts)) return;
  _castleEffect.Recycle();
  Engine::Destroy(this);
}

}  // namespace Game::DeterministicBattle::View
