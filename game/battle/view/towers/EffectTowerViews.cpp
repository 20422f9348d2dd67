#include "game/battle/view/towers/EffectTowerViews.h"

#include "game/battle/sim/BattlePositionsConverter.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/SupportTowers.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"

namespace Game::DeterministicBattle::View {

// ---- the cauldron ----

void CauldronDefenseView::InitView() {
  _firstChargedFx = ShowInPot(GetEntry(GetRow().FXSpecials, 1));
}

Effect CauldronDefenseView::ShowInPot(const std::string& name) const {
  return ShowParticleFX(name, &GetEmitTransform(), {}, Quaternion::FromEuler({90, 0, 0}));
}

void CauldronDefenseView::EngineUpdate() {
  UpdateAnimationSpeed();
  if (IsStunned()) {
    // They come back only after the next pour.
    _firstChargedFx.Recycle();
    _chargedFX.Recycle();
  } else if (!std::exchange(_isCharged, true)) {
    _chargedFX = ShowInPot(GetEntry(GetRow().FXSpecials));
  }
}

Vector3 CauldronDefenseView::GetMiddleOfRange() const {
  const auto toScene = [](int length) {
    return std::trunc(static_cast<float>(length * DeterministicBattleUtils::kGameToEngineWidth));
  };
  const DefenseModel& tower = *GetController().GetModel();
  const float fromCastle =
      toScene(tower.GetMinRange()) + toScene(tower.GetMaxRange() - tower.GetMinRange()) / 2;
  const float x = fromCastle - BattlePositionsConverter::kEngineDistanceToCastle;
  return {IsPlayer() ? x : -x, 0, 0};
}

void CauldronDefenseView::OnDoDamage() {
  if (!IsLoaded()) return;
  const float seconds =
      static_cast<float>(std::max(GetController<CauldronDefenseController>().GetDuration(), 1)) / 1000;
  SetIsShooting(true);
  Run(Refill());
  ShowParticleFX(GetRow().FXCharge, GetPlace(GetEmitTransform()), Yaw(GetFxRotationY()), seconds);
  ShowParticleFX(GetRow().FXImpact, GetMiddleOfRange(), seconds);
  RaiseAttackSound(GetDataModel().AttackSound);
}

Routine CauldronDefenseView::Refill() {
  co_yield Seconds{1};
  _firstChargedFx.Recycle();
  _chargedFX.Recycle();
  _isCharged = false;
}

// ---- the worker and the mana ----

void ProgressDefenseView::InitView() {
  ShowChargeFX(true);
  if (auto* worker = As<WorkerDefenseController>(&GetController())) {
    worker->OnHeal.Add(Guard(&ProgressDefenseView::OnHeal));
    worker->OnStart.Add(Guard(&ProgressDefenseView::OnWorkStarts));
    _worker = GetObject()->FindBelow("PRP_DefenseWorker");
    if (_worker) _worker->SetIsActive(false);
  } else {
    GetController<ManaDefenseController>().OnEarn.Add(Guard(&ProgressDefenseView::OnEarn));
    _gem = GetObject()->FindBelow("b_cristal");
  }
}

void ProgressDefenseView::EngineUpdate() {
  DefenseView::EngineUpdate();
  UpdateAnimationSpeed();
  if (!_gem) return;
  const DefenseController& tower = GetController();
  _gem->GetTransform().SetLocalScale(
      Vector3::One() * GetShare(tower.GetMillisSinceLastAttack(), tower.GetModel()->GetAttackSpeed()));
}

void ProgressDefenseView::OnHeal(Fix64 amount) {
  ShowAmount(amount, "ic-health");
  if (_worker && !DeterministicBattleViewsManager::IsViewCreationDisabled()) Run(ShowWorker());
}

void ProgressDefenseView::OnEarn(Fix64 amount) {
  ShowAmount(amount, "ic-mana");
  ShowChargeFX(false);
}

void ProgressDefenseView::ShowAmount(Fix64 amount, const std::string& sprite) {
  RaiseAttackSound(GetDataModel().AttackSound);
  BattleViewsHelper::CreateEffectCollector(GetObject(), static_cast<float>(static_cast<int>(amount)), sprite);
  ShowParticleFX(GetEntry(GetRow().FXSpecials), GetPlace(GetEmitTransform()), 2);
}

Routine ProgressDefenseView::ShowWorker() {
  ShowParticleFX(GetRow().FXSpawn, GetPlace(*_worker), 2);
  _worker->SetIsActive(true);
  co_yield Seconds{3};
  _worker->SetIsActive(false);
}

void ProgressDefenseView::ShowChargeFX(bool /*firstTime*/) {
  Run(Recharge());
}

Routine ProgressDefenseView::Recharge() {
  co_yield Seconds{1};
  _glow.Recycle();
  _glow = ShowParticleFX(GetRow().FXCharge, &GetEmitTransform());
}

// ---- the shield ----

void ShieldDefenseView::EngineUpdate() {
  if (!GetController<ShieldDefenseController>().HasArmour()) return _shieldFx.Recycle();
  if (!_shieldFx)
    _shieldFx = ShowParticleFX(GetDataModel().AssetProjectileName, Vector3(), Yaw(GetFxRotationY()));
}

// ---- the spawner ----

void SpawnerDefenseView::InitView() {
  GetController<SpawnerDefenseController>().OnSpawnEnds.Add(Guard(&SpawnerDefenseView::OnSpawnEnds));
}

void SpawnerDefenseView::OnSpawnEnds(const BattleList<Fix64Vector>& /*positions*/) {
  ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetEmitTransform(), 1);
}

// ---- the triple archer ----

void TripleArcherDefenseView::InitView() {
  int number = 1;
  for (Cannon& cannon : _cannons) {
    cannon.Joint = GetObject()->FindBelow("Emitter" + std::to_string(number++));
    if (cannon.Joint) cannon.Rocket = ShowParticleFX(GetDataModel().AssetProjectileName, cannon.Joint.Get());
  }
}

Vector3 TripleArcherDefenseView::GetEmitterTransform(int index) {
  if (index < 0 || index >= std::ssize(_cannons) || !Engine::At(_cannons, index).Joint)
    return GetPlace(GetEmitTransform());
  const Cannon& cannon = Engine::At(_cannons, index);
  if (cannon.Rocket) Run(Reload(cannon.Rocket));
  return GetPlace(*cannon.Joint);
}

Routine TripleArcherDefenseView::Reload(Effect rocket) {
  rocket->SetIsActive(false);
  co_yield Seconds{1};
  if (rocket) rocket->SetIsActive(true);
}

}  // namespace Game::DeterministicBattle::View
