#include "game/battle/view/dragons/AttackViews.h"

#include "framework/core/Log.h"
#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/units/dragons/AreaAttackBehaviours.h"
#include "game/battle/units/dragons/AttackLoopBehaviours.h"
#include "game/battle/units/dragons/LianaBehaviourController.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::View {
namespace {

using BattleViewsHelper::CreateBeam;

constexpr float kBeamWidth = 2;

float GetEffectSpeedOf(const BattleDragonController& dragon) {
  return GetEffectSpeed(dragon.GetModel()->GetAttackSpeedRageFactor(),
                        dragon.GetModel()->GetAttackSpeedSlowFactor());
}

Effect ShowCastleLoop(const BattleEntityController& target, const Vector3& position) {
  return ShowParticleFX(kCastleLoopFX, position, GetCastleRotation(*Engine::Require(target.GetTeamModel())));
}

/// The dragon's view leaves the sounds of a ranged attack to a projectile, and a beam has none.
void RaiseBeamSounds(const BattleDragonController& dragon) {
  if (dragon.GetModel()->ThrowsProjectile()) RaiseBlowSounds(dragon.GetView()->GetDataModel());
}

}  // namespace

BeamTarget::BeamTarget(BattleEntityController& target, float height) {
  if (const BattleDragonView* dragon = FindDragonView(&target)) {
    _bone = &dragon->GetImpactFXBone();
  } else {
    _point = ToScene(target.GetPosition());
    _point->Y = height;
  }
}

// ---- whirls ----

void AxeDamageBehaviourView::InitView() {
  GetDragonView().SetAttackBone(false);
  GetDragonView().SetAttackParticles(true);
  GetDragon().OnAttackCicleStart.Add(Guard(&AxeDamageBehaviourView::OnAttackStarts));
}

void AxeDamageBehaviourView::OnAttackStarts(bool /*offsetTime*/) {
  _attackFx = ShowParticleFX(GetEntry(GetRow().FXSpecials), GetPlace(GetSpot()), 0.7f);
}

void AxeDamageBehaviourView::OnStateWillChange(DragonState newState) {
  if (newState == DragonState::Dead || newState == DragonState::Idle || newState == DragonState::PushBack)
    _attackFx.Recycle();
}

// ---- cannons ----

void CannonBehaviourView::InitView() {
  GetDragonView().SetAttackParticles(false);
  GetDragonView().LeaveAttackCycleToAbility();
  GetDragon().OnDoDamage.Add(Guard(&CannonBehaviourView::OnShoot));
}

void CannonBehaviourView::OnStateWillChange(DragonState newState) {
  if (newState != DragonState::Attacking) {
    Release();
    if (newState == DragonState::Idle || newState == DragonState::PushBack) GetMotion().PlayIdle();
    return;
  }
  ShowChargeUp(0);
  if (!GetMotion().IsMoving()) return;
  GetMotion().PlayIdle();
  StopRoutines();
  Run(ChargeAgain());
}

void CannonBehaviourView::ShowChargeUp(int secondsPassed) {
  _loadingObject.Recycle();
  _loadingObject = ShowParticleFX(GetRow().FXChargeUp, &GetDragonView().GetEmitFXBone(),
                                  static_cast<float>(GetRow().Time1 / 1000 - secondsPassed));
  _loadingObject.SetEuler(GetFacingRotation().GetEuler());
}

void CannonBehaviourView::OnShoot() {
  BattleEntityController* target = GetDragon().GetAttackTarget();
  if (!target) return;
  _target = {*target, 2};
  _loadingObject.Recycle();
  _beam = CreateBeam(GetDragonView().GetEmitFXBone(), GetRow().FXAttack, true, true, 1);
  EngineUpdate();
  ShowParticleFX(GetRow().FXImpact, *_target.GetPoint(), GetFacingRotation(), 1);
  RaiseBeamSounds(GetDragon());
  GetMotion().PlayAttackLoop();
  StopRoutines();
  Run(ChargeAgain());
}

Routine CannonBehaviourView::ChargeAgain() {
  co_yield Seconds{1};
  // Whoever walks up to a stone of its own side, or waits there, keeps its last target.
  if (!GetDragon().GetAttackTarget() || !GetDragon().IsAlive() ||
      GetDragon().GetState() != DragonState::Attacking) {
    co_return;
  }
  if (!_loadingObject) ShowChargeUp(1);
  GetMotion().PlayCharge();
}

void CannonBehaviourView::EngineUpdate() {
  if (const auto point = _target.GetPoint(); point && _beam) _beam->UdpateFx(*point, kBeamWidth, kBeamWidth);
}

void CannonBehaviourView::Release() {
  _target = {};
  _loadingObject.Recycle();
}

// ---- rays ----

void ChopperBehaviourView::InitView() {
  auto& chopper = GetController<ChopperBehaviourController>();
  chopper.OnStartShooting.Add(Guard(&ChopperBehaviourView::OnStartShooting));
  chopper.OnStopShooting.Add(Guard(&ChopperBehaviourView::OnStopShooting));
  GetDragonView().LeaveAttackCycleToAbility();
  // A view that is made after a fast-forward has missed the start.
  if (GetDragon().GetState() == DragonState::Attacking) OnStartShooting();
}

void ChopperBehaviourView::OnStartShooting() {
  _isShooting = true;
  _shownStage = 0;
  GetMotion().PlayAttackLoop();
  _attackSound.Start(GetDragonView().GetDataModel().AttackSound);
  if (_beam) return;

  if (const BattleDragonController* dragon = GetController<ChopperBehaviourController>().GetDragonTarget()) {
    _targetPos = ToScene(dragon->GetPosition());
    if (dragon->GetModel()->GetMoves() != MovementMode::Ground) GetMotion().PlayIdle();
  }
  _beam = CreateBeam(GetDragonView().GetImpactFXBone(), GetRow().FXAttack, false, false);
}

void ChopperBehaviourView::EngineUpdate() {
  if (!_isShooting) return;
  const auto& chopper = GetController<ChopperBehaviourController>();
  if (const BattleDragonView* victim = FindDragonView(chopper.GetDragonTarget())) {
    const bool isOnGround = chopper.GetDragonTarget()->GetModel()->GetMoves() == MovementMode::Ground;
    _targetPos = isOnGround ? GetPlace(victim->GetSpot()) : GetPlace(victim->GetImpactFXBone());
    if (!_impactFx) _impactFx = ShowParticleFX(GetRow().FXImpact, _targetPos);
    _impactFx.SetPosition(_targetPos);
  } else if (!chopper.GetDragonTarget()) {
    AimAtObstacle();
  }
  if (!_beam) return;

  const int stage = GetBeamStage(chopper.GetCurrentIncrease(), chopper.GetMaxIncreases());
  _beam->UdpateFx(_targetPos, static_cast<float>(stage), static_cast<float>(stage));
  _beam->ScaleVector(GetEffectSpeedOf(GetDragon()));
  if (std::exchange(_shownStage, stage) == stage) return;
  _stageFx.Recycle();
  _stageFx = ShowParticleFX(GetEntry(GetRow().FXSpecials, stage - 1), &GetDragonView().GetEmitFXBone());
}

/// The ray has turned from a dragon to the castle or a stone, or began there.
void ChopperBehaviourView::AimAtObstacle() {
  static constexpr float kHeight = 4;
  const BattleEntityController* target = GetDragon().GetAttackTarget();
  if (!target) return;
  _impactFx.Recycle();
  _targetPos = ToScene(target->GetPosition()) + Vector3::Up() * kHeight;
  if (target->Is(EntityKind::AttackPoint) && !_castleEffect)
    _castleEffect = ShowCastleLoop(*target, _targetPos);
}

void ChopperBehaviourView::OnStopShooting() {
  _isShooting = false;
  _attackSound.Stop();
  GetMotion().PlayIdle();
  _stageFx.Recycle();
  _impactFx.Recycle();
  if (_beam) _beam->Release();
}

void ChopperBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsEnd(newState)) Release();
  // The end of the ray has made it stand.
  if (IsWalk(newState)) GetMotion().PlayWalk();
}

void ChopperBehaviourView::Release() {
  OnStopShooting();
  _castleEffect.Recycle();
}

// ---- flames ----

void FlamethrowerBehaviourView::InitView() {
  GetController<FlamethrowerBehaviourController>().OnStartAttack.Add(
      Guard(&FlamethrowerBehaviourView::OnStartAttack));
  if (GetDragon().GetState() != DragonState::Attacking) return;
  GetMotion().PlayAttackLoop();
  OnStartAttack();
}

void FlamethrowerBehaviourView::OnStartAttack() {
  if (!_effect) {
    _effect = ShowParticleFX(GetRow().FXAttack, &GetDragonView().GetEmitFXBone());
    _effect.ScaleSpeed(GetEffectSpeedOf(GetDragon()));
    _effect.SetEuler({0, GetFacing(GetDragonView().IsPlayer()), 90});
  }
  const BattleEntityController* target = GetDragon().GetAttackTarget();
  if (target && target->Is(EntityKind::AttackPoint) && !_castleEffect)
    _castleEffect = ShowCastleLoop(*target, ToScene(target->GetPosition()) + Vector3::Up());
  _attackSound.Start(GetDragonView().GetDataModel().AttackSound);
}

void FlamethrowerBehaviourView::OnStateWillChange(DragonState newState) {
  if (newState == DragonState::Attacking) return GetMotion().PlayAttackLoop();
  IsWalk(newState) ? GetMotion().PlayWalk() : GetMotion().PlayIdle();
  Release();
}

void FlamethrowerBehaviourView::Release() {
  _attackSound.Stop();
  _effect.Recycle();
  _castleEffect.Recycle();
}

// ---- heads ----

void HydraBehaviourView::InitView() {
  auto& hydra = GetController<HydraBehaviourController>();
  hydra.OnAttackCicleStartIndex.Add(Guard(&HydraBehaviourView::OnAttackCicleStartIndex));
  hydra.OnHeadStruck.Add(Guard(&HydraBehaviourView::OnHeadStruck));
}

void HydraBehaviourView::OnAttackCicleStartIndex(int dragonIndex) {
  const HydraDragon& head =
      Engine::At(GetController<HydraBehaviourController>().GetHydraDragons(), dragonIndex);
  GetMotion().PlayAttackHead(IsLate(head.MillisSinceLastAttackStarted, head.AttackSpeed), dragonIndex);
  GetMotion().PlayAttack(false);
  LOG_D("PLAY ATTACK " + std::to_string(dragonIndex));
}

void HydraBehaviourView::OnHeadStruck() {
  RaiseBlowSounds(GetDragonView().GetDataModel());
}

// ---- lightning ----

void LightningBehaviourView::InitView() {
  _jumps = dynamic_cast<ElectricChainBehaviourController*>(&GetController<DragonBehaviourController>());
  // A discharge that is thrown shows as projectiles.
  if (!_jumps && GetDragon().GetModel()->ThrowsProjectile()) return;
  GetDragonView().SetAttackParticles(false);
  GetDragonView().OnStrike.Add(Guard(&LightningBehaviourView::OnStrike));
  // The ability listens too, and has dealt all its hits by then.
  GetDragon().OnDoDamage.Add(Guard(&LightningBehaviourView::OnAttacked));
}

void LightningBehaviourView::OnStrike(BattleDragonView& victim) {
  Flash(GetPlace(victim.GetImpactFXBone()));
  if (_jumps) _lastStruck = &victim.GetImpactFXBone();
}

void LightningBehaviourView::OnAttacked() {
  _lastStruck = nullptr;
  BattleEntityController* target = GetDragon().GetAttackTarget();
  if (target && target->Is(EntityKind::Obstacle)) Flash(*BeamTarget(*target, 2).GetPoint());
  RaiseBeamSounds(GetDragon());
}

void LightningBehaviourView::Flash(const Vector3& end) {
  static constexpr float kFlashTime = 0.3f;
  SceneObject& origin = _lastStruck ? *_lastStruck : GetDragonView().GetEmitFXBone();
  if (const Beam beam = CreateBeam(origin, GetRow().FXAttack, false, false, kFlashTime))
    beam->UdpateFx(end, kBeamWidth, kBeamWidth);
  ShowParticleFX(GetRow().FXImpact, end, 1);
}

// ---- vines ----

void LianaBehaviourView::InitView() {
  auto& liana = GetController<LianaBehaviourController>();
  liana.OnStartChargesUp.Add(Guard(&LianaBehaviourView::OnStartChargesUp));
  liana.OnStartThrow.Add(Guard(&LianaBehaviourView::OnStartThrow));
  liana.OnEndThrow.Add(Guard(&LianaBehaviourView::OnEndThrow));
  liana.OnRemoveThrowing.Add(Guard(&LianaBehaviourView::OnRemoveThrowing));
  GetDragonView().LeaveAttackCycleToAbility();
  GetDragon().OnAttackCicleStart.Add(Guard(&LianaBehaviourView::OnAttackCicleStart));
}

void LianaBehaviourView::OnStartThrow() {
  _isThrowing = true;
  Release();
  _target = {*Engine::Require(GetController<LianaBehaviourController>().GetTarget()), 1};
  if (!GetRow().FXSpecials.empty()) {
    _beam = CreateBeam(GetDragonView().GetImpactFXBone(), GetEntry(GetRow().FXSpecials), false, false);
    _dashFX = ShowParticleFX(GetEntry(GetRow().FXSpecials, 1), &GetSpot(), {}, Yaw(270));
    SceneObject* bone = _target.GetBone();
    ShowParticleFX(GetRow().FXFirstHit, bone, bone ? Vector3() : *_target.GetPoint(), {}, 2);
  }
  _chargeSound.Start(GetDragonView().GetDataModel().ChargeSound);
  GetMotion().PlayCharge();
}

void LianaBehaviourView::OnEndThrow() {
  if (const auto point = _target.GetPoint()) ShowParticleFX(GetRow().FXFirstHit, *point, 2);
  _isThrowing = false;
  Release();
  GetMotion().PlayAttack(false);
}

void LianaBehaviourView::OnRemoveThrowing() {
  Release();
  GetMotion().PlayWalk();
}

void LianaBehaviourView::OnAttackCicleStart(bool offsetTime) {
  if (!_isThrowing) GetMotion().PlayAttack(GetDragonView().IsAttackLate(offsetTime));
}

void LianaBehaviourView::EngineUpdate() {
  if (!_beam) return;
  const auto point = _target.GetPoint();
  if (!point || GetDragon().GetState() != DragonState::Moving) return Release();
  _beam->UdpateFx(*point, kBeamWidth, kBeamWidth);
}

void LianaBehaviourView::Release() {
  _target = {};
  if (_beam) _beam->Release(0.2f);
  _dashFX.Recycle();
  _chargeSound.Stop();
}

}  // namespace Game::DeterministicBattle::View
