#include "game/battle/sim/BattleModels.h"

#include "game/battle/sim/BehaviourControllers.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"

namespace Game::DeterministicBattle::Model {

std::int32_t HitInfo::GetHashCode() const {
  return StateHash(Damage, DamageDealerId, DamagePosition);
}

void BattleEntityModel::Hit(const HitInfo& info) {
  _currentHealth = Fix64Math::Min(Fix64Math::Max(_currentHealth - info.Damage, 0), _maxHealth);
}

void BattleEntityModel::Heal(const HitInfo& info) {
  _currentHealth = Fix64Math::Min(_currentHealth + info.Damage, _maxHealth);
}

std::int32_t BattleEntityModel::GetHashCode() const {
  return StateHash(_maxHealth, _currentHealth, _radius, _position, _direction, _useDistanceToXY,
                   _armourMaxHealth, _armourCurrentHealth);
}

BattleUnitModel::BattleUnitModel(Controller::MapController& map)
    : _map(map),
      _instanceID(map.DrawInstanceID()),
      _behaviours(map.GetStorage().GetResource()),
      _behavioursToRemove(map.GetStorage().GetResource()),
      _behavioursToAdd(map.GetStorage().GetResource()) {}

bool BattleUnitModel::CanTarget(const BattleDragonModel& other) const {
  return _targets != TargetTypes::Castle && Matches(_targets, other.GetMoves());
}

void BattleUnitModel::ApplyAdditions() {
  if (_behavioursToAdd.empty()) return;
  _behaviours.insert(_behaviours.end(), _behavioursToAdd.begin(), _behavioursToAdd.end());
  _behavioursToAdd.clear();
  RefreshOverridden();
}

void BattleUnitModel::ApplyRemovals() {
  if (_behavioursToRemove.empty()) return;
  for (Controller::BaseBehaviorController* behaviour : _behavioursToRemove) {
    const auto found = std::find(_behaviours.begin(), _behaviours.end(), behaviour);
    if (found != _behaviours.end()) _behaviours.erase(found);
  }
  _behavioursToRemove.clear();
  RefreshOverridden();
}

void BattleUnitModel::UpdateBehaviours(int deltaMillis) {
  for (std::size_t i = 0; i < _behaviours.size(); ++i) _behaviours[i]->Update(deltaMillis);
}

void BattleUnitModel::RefreshOverridden() {
  _overridden = 0;
  for (const Controller::BaseBehaviorController* behaviour : _behaviours)
    _overridden |= behaviour->GetOverridden();
}

std::int32_t BattleUnitModel::GetHashCode() const {
  return StateHash(_instanceID, _manaCost, _level, _damage, _castleDamage, _attackSpeed, _firstAttackSpeed,
                   _deployTime, _speed, _originalSpeed, _range, _element) ^
         BattleEntityModel::GetHashCode();
}

void BattleDragonModel::Hit(const HitInfo& info) {
  BattleEntityModel::Hit(info);
  BattleLog& log = GetMap().GetGameEvents();
  if (_currentHealth == Fix64::Zero) {
    log.Add("Dragon {0} took {1} damage and has been killed!", _unitCardID, info.Damage);
  } else {
    log.Add("Dragon {0} has been hit for {1} damage. Current health: {2}.", _unitCardID, info.Damage,
            _currentHealth);
  }
}

void BattleDragonModel::Heal(const HitInfo& info) {
  const Fix64 before = _currentHealth;
  BattleEntityModel::Heal(info);
  // Healers go on without a pause, and the log lasts as long as the battle.
  if (_currentHealth == before) return;
  GetMap().GetGameEvents().Add("Dragon {0} has restored {1} damage. Current health: {2}.", _unitCardID,
                               info.Damage, _currentHealth);
}

std::int32_t BattleDragonModel::GetHashCode() const {
  return StateHash(_deployLane, _deployOffset, _weight, _attackSpeedSlowFactor, _movementSpeedSlowFactor,
                   _attackSpeedRageFactor, _movementSpeedRageFactor) ^
         BattleUnitModel::GetHashCode();
}

std::int32_t BattleSpellModel::GetHashCode() const {
  return StateHash(_targetPosition, _rangeY, _isTargetingCastle) ^ BattleUnitModel::GetHashCode();
}

std::int32_t DefenseModel::GetHashCode() const {
  return StateHash(_maxRange, _minRange, _projectileSpeed, _adjacentLanes, _attackSpeedSlowFactor,
                   _attackSpeedRageFactor, _attackRadius) ^
         BattleUnitModel::GetHashCode();
}

TeamModel::TeamModel(int idx, Fix64 health, std::string name, bool useDistanceToXY)
    : _idx(idx), _name(std::move(name)) {
  _maxHealth = health;
  _currentHealth = health;
  _useDistanceToXY = useDistanceToXY;
}

std::int32_t TeamModel::GetHashCode() const {
  return StateHash(_bannersEarned, _bannersLost, _idx, _manaGenerationMultiplier, _mana, _maxMana,
                   _explosionDamage) ^
         BattleEntityModel::GetHashCode();
}

}  // namespace Game::DeterministicBattle::Model
