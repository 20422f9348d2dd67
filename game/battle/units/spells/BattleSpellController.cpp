/*
 * Takes a cast spell through its states. Step time adds up until the deploy time is reached, then
 * the state turns to Attacking and OnDoDamage tells the subscribed behaviours to act, and Kill
 * ends it. What the spell does lies in the behaviours of its model, which are updated here in
 * every step and may override the deploy wait, the target check or the damage notice.
 */
#include "game/battle/units/spells/BattleSpellController.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"

namespace Game::DeterministicBattle::Controller {

BattleSpellController::BattleSpellController(MapController& map, BattleSpellModel* spellModel,
                                             TeamController* team, BattleLaneController* lane,
                                             const Fix64Vector& spellTargetPosition)
    : BattleEntityController(map, EntityKind::Spell, spellModel),
      OnDoDamage(map.GetStorage()),
      OnDidDamage(map.GetStorage()),
      _spellModel(spellModel) {
  spellModel->SetTeam(team->GetModel());
  spellModel->SetLane(lane);
  spellModel->SetTargetPosition(spellTargetPosition);
  map.Announce(this);
  spellModel->SetCurrentHealth(1);
  spellModel->SetDirection(team->IsLeftSidePlayer() ? Fix64Vector::right : Fix64Vector::left);
}

void BattleSpellController::Update(int deltaMillis) {
  // This comes first, so a behaviour told to act by OnDoDamage can already work in the behaviour
  // update of the same step.
  if (_state == SpellState::Deploying) UpdateDeploy(deltaMillis);
  // The other way round than for dragons and towers: what is added and removed in one step stays.
  _spellModel->ApplyRemovals();
  _spellModel->ApplyAdditions();
  _spellModel->UpdateBehaviours(deltaMillis);
}

void BattleSpellController::UpdateDeploy(int deltaMillis) {
  // While a behaviour overrides Deploy, the clock stands still and this method doesn't raise
  // OnDoDamage.
  if (_spellModel->IsPropertyOverridden(BehaviourProperty::Deploy)) return;
  _millisToDeploy += deltaMillis;
  if (_millisToDeploy < _spellModel->GetDeployTime()) return;
  // Set before the notification, so that subscribers find the spell attacking and a Kill from one
  // of them isn't overwritten.
  _state = SpellState::Attacking;
  OnDoDamage();
}

void BattleSpellController::Kill() {
  _spellModel->SetCurrentHealth(0);
  _state = SpellState::Destroy;
}

bool BattleSpellController::IsTargetValid(BattleEntityController* entity) const {
  // The first behaviour that overrides ValidateTarget decides alone: neither later ones nor the
  // default check below are asked.
  for (const BaseBehaviorController* behaviour : _spellModel->GetBehaviours()) {
    if (behaviour->Overrides(BehaviourProperty::ValidateTarget)) return behaviour->IsTargetValid(entity);
  }
  return entity && entity->IsAlive() && IsInRange(*entity, _spellModel->GetRange()) && entity->IsTargetable();
}

void BattleSpellController::DoDamage() {
  if (!_spellModel->IsPropertyOverridden(BehaviourProperty::DoDamage)) OnDidDamage();
}

std::int32_t BattleSpellController::GetHashCode() const {
  // A spell has no attack clock: it stands at 0.
  return StateHash(_state, 0, _millisToDeploy) ^ BattleEntityController::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Controller
