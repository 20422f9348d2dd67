#include "game/battle/sim/MapController.h"
#include "game/battle/sim/StateHash.h"
#include "game/battle/units/projectiles/ProjectileController.h"
#include "game/battle/units/spells/BattleSpellController.h"
#include "game/battle/units/towers/DefenseController.h"

/// What helps to compare two runs of a battle: the state as a number and as text.
namespace Game::DeterministicBattle::Controller {

namespace {

std::string DescribeUnit(const BattleEntityController& entity, const BattleUnitModel& model) {
  return ",Team: " + std::to_string(entity.GetTeamModel()->GetIdx()) +
         ",Name: " + std::to_string(model.GetUnitCardID()) + ",Level: " + std::to_string(model.GetLevel());
}

std::string Describe(const BattleDragonController& dragon) {
  const BattleDragonModel& model = *dragon.GetModel();
  std::string text = DescribeUnit(dragon, model) + ",Position: " + model.GetPosition().ToString() +
                     ",Health: " + model.GetCurrentHealth().ToString("F10");
  if (model.GetAttackSpeedSlowFactor() > 0) {
    text += ",SlowFactor: " + std::to_string(model.GetAttackSpeedSlowFactor());
  }
  if (model.GetAttackSpeedRageFactor() > 0) {
    text += ",RageFactor: " + std::to_string(model.GetAttackSpeedRageFactor());
  }
  BattleEntityController* target = dragon.GetAttackTarget();
  if (const auto* targetDragon = As<BattleDragonController>(target)) {
    text += ",AttackTarget->Target Dragon->" + std::to_string(targetDragon->GetModel()->GetUnitCardID());
  } else if (target) {
    text += ",AttackTarget->Target Castle->" + std::to_string(target->GetTeamModel()->GetIdx());
  }
  return text;
}

std::string Describe(const BattleSpellController& spell) {
  const BattleSpellModel& model = *spell.GetModel();
  return DescribeUnit(spell, model) + ",TargetPosition: " + model.GetTargetPosition().ToString() +
         ",Damage: " + std::to_string(int(model.GetDamage()));
}

std::string Describe(const ProjectileController& projectile) {
  BattleEntityController* sender = projectile.GetSender();
  std::string text = ", Sender Team: " + std::to_string(sender->GetTeamModel()->GetIdx());
  if (const auto* dragon = As<BattleDragonController>(sender)) {
    text += ", Sender Dragon: " + std::to_string(dragon->GetModel()->GetUnitCardID());
  } else if (const auto* defense = As<DefenseController>(sender)) {
    text += ", Sender Defense: " + std::to_string(defense->GetModel()->GetUnitCardID());
  }
  BattleEntityController* target = projectile.GetTarget();
  if (const auto* dragon = As<BattleDragonController>(target)) {
    if (dragon->IsAlive()) text += ", Target Dragon: " + std::to_string(dragon->GetModel()->GetUnitCardID());
  } else if (target && target->Is(EntityKind::Obstacle)) {
    text += ", Target Obstacle: " + std::to_string(target->GetTeamModel()->GetIdx());
  }
  return text;
}

/// Every unit of a list with its place in it.
template <class List>
std::string DescribeAll(const char* title, const char* unit, const List& list) {
  if (list.empty()) return {};
  std::string text = title;
  for (std::size_t i = 0; i < list.size(); ++i) text += unit + std::to_string(i) + Describe(*list[i]);
  return text;
}

}  // namespace

std::int32_t MapController::GetHashCode() const {
  StateHash hash;
  for (const BattleLaneController* lane : _lanes) hash.Add(*lane);
  for (const TeamController* team : _teams) hash.Add(*team);
  for (const ProjectileController* projectile : _projectiles) hash.Add(*projectile);
  return hash.Add(_battleDuration, _overtime, _elapsedTime);
}

std::string MapController::ToString() {
  std::string text = "\nMapController ";
  for (std::size_t i = 0; i < _teams.size(); ++i) {
    text += "\nTeam " + std::to_string(i) + ": " + _teams[i]->ToString();
  }
  for (BattleLaneController* lane : _lanes) {
    if (lane->GetDragons().empty() && lane->GetSpells().empty()) continue;
    text += "\nLane: " + std::to_string(lane->GetID());
    text += DescribeAll("\nDragons: ", "\nDragon ", lane->GetDragons());
    text += DescribeAll("\nSpells: ", " Spell ", lane->GetSpells());
  }
  text += DescribeAll("\nProjectiles: ", "\nProjectile: ", _projectiles);
  if (!_gameEvents.IsEmpty()) {
    text += "\nGame events: \n" + _gameEvents.ToString();
    _gameEvents.Clear();
  }
  return text;
}

}  // namespace Game::DeterministicBattle::Controller
