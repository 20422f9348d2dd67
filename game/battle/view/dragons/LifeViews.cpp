#include "game/battle/view/dragons/LifeViews.h"

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/dragons/BombBehaviours.h"
#include "game/battle/units/dragons/DeathBehaviours.h"
#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ExplodeAtTargetBehaviourController.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "game/battle/units/dragons/SummoningBehaviours.h"
#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"

namespace Game::DeterministicBattle::View {
namespace {

const BattleDragonView::DragonModel& GetCard(const BattleDragonController& dragon, int id) {
  return *Engine::Require(dragon.GetMap().GetGameData().GetDragons().FindById(id));
}

/// Where the simulation lets a dragon's blast act.
Vector3 GetBlastCentre(const BattleDragonController& dragon) {
  return ToScene(dragon.GetMap().GetParticlePosition(dragon.GetPosition()));
}

}  // namespace

// ---- summoning ----

void NecromancerBehaviourView::InitView() {
  auto& necromancer = GetController<NecromancerBehaviourController>();
  necromancer.OnSpawnStarts.Add(Guard(&NecromancerBehaviourView::OnSpawnStarts));
  necromancer.OnSpawnEnds.Add(Guard(&NecromancerBehaviourView::OnSpawnEnds));
}

void NecromancerBehaviourView::OnSpawnStarts() {
  ShowParticleFX(GetEntry(GetRow().FXSpecials), GetPlace(GetSpot()), 2);
  if (GetDragon().GetState() != DragonState::Attacking) GetMotion().PlaySpawn();
}

void NecromancerBehaviourView::OnSpawnEnds(const BattleList<Fix64Vector>& spawnPositions) {
  for (const Fix64Vector& position : spawnPositions)
    ShowParticleFX(GetEntry(GetRow().FXSpecials, 1), ToScene(position), 2);
  switch (GetDragon().GetState()) {
    case DragonState::Attacking:
      break;
    case DragonState::Idle:
    case DragonState::IdleRangeShootThroughtStone:
    case DragonState::MeleeWaitForStone:
    case DragonState::PushBack:
      GetMotion().PlayIdle();
      break;
    default:
      GetMotion().PlayWalk();
  }
  RaiseSpawnSound(
      GetCard(GetDragon(), GetController<NecromancerBehaviourController>().GetSpawnedId()).SpawnSound);
}

// ---- growing and melting ----

void GrowthBehaviourView::InitData(DragonBehaviourController* controller) {
  BehaviourView::InitData(controller);
  auto& growth = GetController<GrowthBehaviourController>();
  // Also before the first figure is there, which may be the wrong one by then.
  growth.OnModelChange.Add(Guard(&GrowthBehaviourView::OnModelChange));
  const int stage = Engine::At(growth.GetStages(), growth.GetCurrentEvolutionIndex())->GetUnitCardID();
  GetDragonView().ReplaceAsset(GetCard(GetDragon(), stage));
}

void GrowthBehaviourView::OnModelChange(int newModelId) {
  ShowParticleFX(GetEntry(GetRow().FXSpecials), GetPlace(GetDragonView().GetEmitFXBone()), 2);
  GetDragonView().ReplaceAsset(GetCard(GetDragon(), newModelId));
}

void MeltOverTimeBehaviourView::InitView() {
  GetController<MeltOverTimeBehaviourController>().OnWalkStarts.Add(
      Guard(&MeltOverTimeBehaviourView::OnWalkStarts));
  if (GetDragon().GetState() != DragonState::Deploying) OnWalkStarts();
}

void MeltOverTimeBehaviourView::OnWalkStarts() {
  if (_meltFx) return;
  _meltFx = ShowParticleFX(GetEntry(GetRow().FXSpecials), &GetDragonView().GetSpecialFXBone());
  _meltFx.SetEuler(GetFacingRotation().GetEuler());
}

void MeltOverTimeBehaviourView::OnStateWillChange(DragonState newState) {
  if (IsEnd(newState)) Release();
}

// ---- exploding ----

void BombBehaviourView::InitView() {
  auto* bomb = dynamic_cast<BombBehaviourController*>(&GetController<DragonBehaviourController>());
  if (!bomb) return;
  bomb->OnExplode.Add(Guard(&BombBehaviourView::OnExplode));
  bomb->OnDie.Add(Guard(&BombBehaviourView::OnDie));
}

void BombBehaviourView::OnExplode() {
  RaiseImpactSound(GetDragonView().GetDataModel().AttackSound);
  if (!GetRow().FXImpact.empty()) {
    const bool hitsAround = GetController<BombBehaviourController>().GetRadius() >= 1;
    const BattleEntityController* target = GetDragon().GetAttackTarget();
    const bool isFriendly = target && target->IsSameTeam(GetDragon());
    ShowParticleFX(isFriendly ? GetEntry(GetRow().FXSpecialImpacts) : GetRow().FXImpact,
                   hitsAround ? GetBlastCentre(GetDragon()) : GetPlace(GetDragonView().GetEmitFXBone()), 2);
  }
  GetDragonView().Vanish();
}

void BombBehaviourView::OnDie() {
  ShowParticleFX("PFX_SCN_CharDie_02", GetPlace(GetSpot()), 2);
}

void ExplodeAtTargetBehaviourView::InitView() {
  GetController<ExplodeAtTargetBehaviourController>().OnStartJumps.Add(
      Guard(&ExplodeAtTargetBehaviourView::OnStartJumps));
}

void SpecialDeathAnimationBehaviourView::InitView() {
  auto& death = GetController<SpecialDeathAnimationBehaviourController>();
  death.OnDeathStarts.Add(Guard(&SpecialDeathAnimationBehaviourView::OnDeathStarts));
  death.OnExplode.Add(Guard(&SpecialDeathAnimationBehaviourView::OnExplode));
  if (GetDragon().GetState() != DragonState::Attacking)
    _chargeFx = ShowParticleFX(GetRow().FXCharge, GetDragonView().GetDragonObject());
}

void SpecialDeathAnimationBehaviourView::OnStateWillChange(DragonState newState) {
  if (newState == DragonState::Attacking || newState == DragonState::Dead) Release();
}

void SpecialDeathAnimationBehaviourView::OnDeathStarts() {
  Run(GetMotion().PlayDie(GetController<SpecialDeathAnimationBehaviourController>().GetDeathDelay()));
}

void SpecialDeathAnimationBehaviourView::OnExplode() {
  ShowParticleFX(GetEntry(GetRow().FXSpecialImpacts), GetBlastCentre(GetDragon()), 2);
  GetDragonView().Vanish();
}

}  // namespace Game::DeterministicBattle::View
