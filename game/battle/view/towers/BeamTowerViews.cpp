#include "game/battle/view/towers/BeamTowerViews.h"

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/BattleLaneController.h"
#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/ShotTowers.h"
#include "game/battle/units/towers/SniperDefenseController.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/dragons/BattleDragonView.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"

namespace Game::DeterministicBattle::View {
namespace {

using BattleViewsHelper::CreateBeam;

/// Where beams end on an entity; null unless it is a dragon with a view.
SceneObject* FindBody(BattleEntityController* entity) {
  const BattleDragonView* dragon = FindDragonView(entity);
  return dragon ? &dragon->GetImpactFXBone() : nullptr;
}

void Release(const Beam& beam) {
  if (beam) beam->Release();
}

}  // namespace

// ---- the machine gun ----

void MachineGunDefenseView::InitView() {
  _tiltJoint = GetObject()->FindBelow("b_control_v");
}

void MachineGunDefenseView::EngineUpdate() {
  const bool fires =
      GetController().IsAttacking() && GetController().GetTarget() && !IsStunned() && !IsBattleEnded();
  if (fires != _isFiring) fires ? StartAttack() : StopAttack();
  DefenseView::EngineUpdate();
}

void MachineGunDefenseView::StartAttack() {
  _isFiring = true;
  Aim();
  _muzzleFx = ShowParticleFX(GetDataModel().AssetProjectileName, &GetEmitTransform());
  _shellsFx = ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetEmitTransform());
  _impactFx = ShowParticleFX(GetRow().FXImpact, _targetPos);
  _tracers = CreateBeam(GetEmitTransform(), GetRow().FXCharge, false, false);
  SetIsShooting(true);
  _attackSound.Start(GetDataModel().AttackSound);
}

void MachineGunDefenseView::StopAttack() {
  _isFiring = false;
  for (const Effect& effect : {_muzzleFx, _shellsFx, _impactFx}) effect.Recycle();
  Release(_tracers);
  SetIsShooting(false);
  _attackSound.Stop();
}

void MachineGunDefenseView::Aim() {
  using namespace BattlePositionsConverter;
  BattleEntityController* target = GetController().GetTarget();
  const BattleDragonView* dragon = FindDragonView(target);
  if (!dragon) return;
  const DefenseModel& tower = *GetController().GetModel();
  const float reach =
      std::trunc(static_cast<float>(tower.GetMaxRange() * DeterministicBattleUtils::kGameToEngineWidth));
  const float castle = kEngineDistanceToCastle;
  const float left = IsPlayer() ? -castle : castle - reach - kEngineTileHalfWidth;
  const float right = IsPlayer() ? reach - kEngineTileHalfWidth - castle : castle;
  Vector3 point = GetPlace(dragon->GetSpot());
  point.X = std::max(left, std::min(point.X, right));
  // Fire that spreads to both neighbours is centred on an inner lane.
  const int lane = target->GetLane()->GetID();
  _targetPos = BattleViewsHelper::GetParticlePosition(
      point, tower.AdjacentLanes() ? std::clamp(lane, 1, 2) : lane, true);
}

void MachineGunDefenseView::UpdateAttack() {
  RotateTower();
  if (!_isFiring) return;
  Aim();
  _impactFx.SetPosition(_targetPos);
  UpdateAnimationSpeed();
  if (!_tracers) return;
  _tracers->UdpateFx(_targetPos, 1, 1);
  _tracers->ScaleVector(GetSpeedOfEffects());
}

void MachineGunDefenseView::RotateTower() {
  const BattleDragonView* dragon = FindDragonView(GetController().GetTarget());
  if (!dragon) {
    TurnTowards(Yaw(GetFxRotationY()));
    if (_tiltJoint) _tiltJoint->GetTransform().SetRotation(GetControlDummy().GetRotation());
    return;
  }
  Vector3 point = GetPlace(dragon->GetSpot());
  if (_tiltJoint) point.Y = GetControlDummy().GetPosition().Y;
  GetControlDummy().LookAt(point);
  if (_tiltJoint) _tiltJoint->GetTransform().LookAt(GetPlace(dragon->GetImpactFXBone()));
}

// ---- the inferno ----

void InfernoDefenseView::EngineUpdate() {
  const auto& inferno = GetController<InfernoDefenseController>();
  const bool burns = inferno.IsDealingDamage() && !IsBattleEnded();
  if (burns != _isBurning) burns ? StartAttack() : StopAttack();
  const SceneObject* body = _isBurning ? FindBody(inferno.GetTarget()) : nullptr;
  if (!body) return;

  if (_beam) {
    const auto width =
        static_cast<float>(GetBeamStage(inferno.GetCurrentIncrease(), inferno.GetMaxIncreases()));
    _beam->UdpateFx(body, width, width);
    _beam->ScaleVector(GetSpeedOfEffects());
  }
  if (!_impactFx) _impactFx = ShowParticleFX(GetRow().FXImpact, GetPlace(*body));
  _impactFx.SetPosition(GetPlace(*body));
}

void InfernoDefenseView::StartAttack() {
  _isBurning = true;
  _beam = CreateBeam(GetEmitTransform(), GetDataModel().AssetProjectileName, false, true);
  _attackSound.Start(GetDataModel().AttackSound);
}

void InfernoDefenseView::StopAttack() {
  _isBurning = false;
  _attackSound.Stop();
  Release(_beam);
  _impactFx.Recycle();
}

// ---- the sniper ----

void SniperDefenseView::InitData(DefenseController* controller) {
  DefenseView::InitData(controller);
  auto& sniper = GetController<SniperDefenseController>();
  sniper.OnShoot.Add(Guard(&SniperDefenseView::OnStartAttack));
  sniper.OnShoot.Add(Guard(&SniperDefenseView::OnDoDamage));
}

void SniperDefenseView::EngineUpdate() {
  DefenseView::EngineUpdate();
  const auto& sniper = GetController<SniperDefenseController>();
  const bool wasTargetting = std::exchange(_isTargetting, sniper.IsTargetting() && !IsBattleEnded());
  if (!_isTargetting) return Release(_tracerBeam);
  if (!wasTargetting) _tracerBeam = CreateBeam(GetFxChargeTransform(), GetRow().FXCharge, false, false);
  if (_tracerBeam) _tracerBeam->UdpateFx(FindBody(sniper.GetTarget()), 1, 1);
}

void SniperDefenseView::RotateTower() {
  const auto& sniper = GetController<SniperDefenseController>();
  const SceneObject* body = sniper.IsTargetting() ? FindBody(sniper.GetTarget()) : nullptr;
  if (body && sniper.IsInRange(*sniper.GetTarget(), sniper.GetModel()->GetMaxRange())) {
    TurnTowards(Quaternion::LookAlong(GetPlace(*body) - GetControlDummy().GetPosition()));
  } else {
    TurnTowards(Yaw(GetFxRotationY()));
  }
}

// ---- the healer ----

void HealerDefenseView::InitView() {
  auto& healer = GetController<HealerDefenseController>();
  healer.OnHeal.Add(Guard(&HealerDefenseView::OnHeal));
  healer.OnStopAttack.Add(Guard(&HealerDefenseView::OnStopAttack));
}

void HealerDefenseView::OnHeal(const BattleList<BattleDragonController*>& healed) {
  std::erase_if(_beams, [&healed](const auto& entry) {
    const bool isOver = std::ranges::count(healed, entry.first) == 0;
    if (isOver) Release(entry.second);
    return isOver;
  });
  for (BattleDragonController* dragon : healed) {
    if (FindBody(dragon) &&
        std::ranges::count(_beams, dragon, [](const auto& entry) { return entry.first; }) == 0)
      _beams.emplace_back(dragon,
                          CreateBeam(GetEmitTransform(), GetDataModel().AssetProjectileName, false, true));
  }
}

void HealerDefenseView::EngineUpdate() {
  if (IsBattleEnded()) OnStopAttack();
  for (const auto& [dragon, beam] : _beams) {
    if (beam) beam->UdpateFx(FindBody(dragon), 1, 1);
  }
}

// ---- the chain ----

void ChainDefenseView::InitView() {
  GetController<ChainDefenseController>().OnAttack.Add(Guard(&ChainDefenseView::OnAttack));
}

void ChainDefenseView::OnAttack(const BattleList<BattleDragonController*>& hit) {
  if (DeterministicBattleViewsManager::IsViewCreationDisabled()) return;
  _hitEnemies.assign(hit.begin(), hit.end());
  _remaining = static_cast<float>(GetController<ChainDefenseController>().GetStunTime()) / 1000;
  _untilRefresh.reset();
  UpdateBeams(true);
  RaiseBlowSounds(GetDataModel());
}

void ChainDefenseView::UpdateBeams(bool showImpact) {
  static constexpr float kChainWidth = 2.5f;
  ClearBeams();
  SceneObject* origin = &GetEmitTransform();
  for (BattleDragonController* dragon : _hitEnemies) {
    SceneObject* body = FindBody(dragon);
    if (!body) continue;
    const Beam& beam =
        _beams.emplace_back(CreateBeam(*origin, GetDataModel().AssetProjectileName, false, true));
    if (beam) beam->UdpateFx(body, kChainWidth, kChainWidth);
    if (showImpact && _remaining > 0) ShowParticleFX(GetRow().FXImpact, body, _remaining);
    origin = body;
  }
}

void ChainDefenseView::ClearBeams() {
  std::ranges::for_each(std::exchange(_beams, {}), Release);
}

void ChainDefenseView::EngineUpdate() {
  static constexpr float kRefreshDelay = 0.5f;
  DefenseView::EngineUpdate();
  if (_beams.empty()) return;
  if ((_remaining -= GetDelta()) <= 0) return ClearBeams();
  if (std::erase_if(_hitEnemies, [](const BattleDragonController* dragon) { return !dragon->IsAlive(); }) >
      0) {
    _untilRefresh = kRefreshDelay;
  } else if (_untilRefresh && (*_untilRefresh -= GetDelta()) <= 0) {
    _untilRefresh.reset();
    UpdateBeams(false);
  }
}

}  // namespace Game::DeterministicBattle::View
