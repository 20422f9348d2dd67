#include "game/battle/units/dragons/ProtectiveBehaviours.h"

#include "game/battle/sim/MapController.h"

namespace Game::DeterministicBattle::Controller {

// ---- damage sent back ----

ReturnDamageBackBehaviourController::ReturnDamageBackBehaviourController(BattleDragonController* dragon,
                                                                         std::string_view name,
                                                                         Fix64 returnedDamagePerHit)
    : DragonBehaviourController(dragon, name), _returnedDamagePerHit(returnedDamagePerHit) {
  AddProperty(BehaviourProperty::GetDamage);
}

void ReturnDamageBackBehaviourController::OnHit(const HitInfo& info) {
  if (info.DamageDealerId != -1) {
    BattleDragonController* attacker = GetMap().GetDragonFromMap(info.DamageDealerId);
    if (attacker && attacker->IsAlive() && !attacker->GetModel()->ThrowsProjectile()) {
      ReturnDamage(*attacker);
      OnHitReceived(info.DamageDealerId);
    }
  }
  GetDragon()->HitReceived(info);
  GetModel()->Hit(info);
  if (!GetDragon()->IsAlive()) GetDragon()->SetState(DragonState::Dead);
}

void ReturnDamageBackBehaviourController::ReturnDamage(BattleDragonController& attacker) {
  HitInfo hit{_returnedDamagePerHit, GetModel()->GetInstanceID(), GetModel()->GetPosition()};
  const BattleDragonModel& model = *attacker.GetModel();
  if (model.FindBehaviour<ReturnDamageBackBehaviourController>()) {
    // Nobody's hit isn't returned once more.
    hit.DamageDealerId = -1;
  } else if (model.IsPropertyOverridden(BehaviourProperty::GetDamage)) {
    model.GetBehaviours().front()->OnHit(hit);
    return;
  }
  GetMap().Strike(GetDragon(), &attacker, hit);
}

// ---- shell ----

void TurtleBehaviourController::Update(int /*deltaMillis*/) {
  const BattleDragonController& turtle = *GetDragon();
  const auto& dragons = turtle.GetLane()->GetDragons();
  const bool isThreatened =
      std::any_of(dragons.begin(), dragons.end(), [&turtle](const BattleDragonController* other) {
        return !turtle.IsSameTeam(*other) && other->IsAlive() && !turtle.IsBehindMe(*other);
      });
  if (isThreatened == _shielded) return;
  _shielded = isThreatened;
  for (const BehaviourProperty property : {BehaviourProperty::Movement, BehaviourProperty::Attack}) {
    if (_shielded) {
      AddProperty(property);
    } else {
      RemoveProperty(property);
    }
  }
}

// ---- vampire ----

VampireBehaviourController::VampireBehaviourController(BattleDragonController* dragon, std::string_view name,
                                                       int multiplier)
    : DragonBehaviourController(dragon, name), _multiplier(multiplier) {
  dragon->OnDoDamage.Add(this, &VampireBehaviourController::Shoot);
}

void VampireBehaviourController::Shoot() {
  GetDragon()->Heal(
      {GetDragon()->GetDamage() * _multiplier / 100, GetModel()->GetInstanceID(), Fix64Vector::zero});
}

}  // namespace Game::DeterministicBattle::Controller
