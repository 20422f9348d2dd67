#include "game/battle/units/CardTables.h"

#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/DeterministicBattleDataHelper.h"
#include "game/model/combat/ZIZCombatModel.h"

namespace Game::DeterministicBattle::Controller {

int FindDragonCard(const GameData& data, std::string_view creatureType) {
  return Engine::Require(data.GetDragons().FindByCreatureType(creatureType))->Id;
}

Fix64 DragonCard::Grow(Fix64 value) const {
  return KT::Model::Game::Dragons::DragonProgressionDictionary::GetAcumulativeStatValue(
      value, Dragon->GetModel()->GetLevel(), Row.LevelMP);
}

}  // namespace Game::DeterministicBattle::Controller

namespace Game::DeterministicBattle::DeterministicBattleDataHelper {

using namespace Controller;
using KT::Model::Game::BattleTowers::BattleTowerModel;

void AddBehavioursToDragon(BattleDragonController* dragon) {
  const GameData& data = dragon->GetMap().GetGameData();
  const auto& card = *Engine::Require(data.GetDragons().FindById(dragon->GetModel()->GetUnitCardID()));
  const ZIZBehaviorSetModel* row = data.GetZIZCombat().ZIZBehaviorSet.FindByBehaviorSet(card.BehaviorSet);
  if (row) AddAbilities({dragon, *row});
}

void AddBehavioursToSpell(BattleSpellController* spell) {
  const GameData& data = spell->GetMap().GetGameData();
  const BattleSpellModel& model = *spell->GetModel();
  const auto& spells = data.GetSpells();
  const std::string& name = Engine::Require(spells.FindById(model.GetUnitCardID()))->BehaviorSet;
  AddEffect({spell, *Engine::Require(spells.SpellBehaviorSet.FindByBehaviorSet(name)),
             *Engine::Require(spells.SpellLevels.FindByBehaviorLevel(name, model.GetLevel())),
             data.GetZIZCombat().ZIZConstants});
}

DefenseController* GetControllerForDefense(const std::string& towerId, int cardLevel, int order,
                                           TeamController* team) {
  MapController& map = team->GetMap();
  const GameData& data = map.GetGameData();
  auto* model = map.Make<DefenseModel>();
  model->SetPosition(DeterministicBattleUtils::GetTowerPos(data, order, team->GetModel()->GetIdx()));
  const BattleTowerModel* tower = data.GetBattleTowers().FindByTowerID(towerId);
  if (!tower) return map.Make<DefenseController>(model, team);

  const ZIZBehaviorSetModel& row = tower->GetBehaviorSetModel();
  const auto* special =
      data.GetBattleTowers().BattleTowerSpecialDefenses.FindByBehaviorLevel(towerId, cardLevel);
  model->SetDamage(special ? special->Attack : row.Damage);
  model->SetDefenseModelId(towerId);
  model->SetLevel(cardLevel);
  model->SetAttackSpeed(row.AttackSpeed);
  model->SetFirstAttackSpeed(tower->FirstAttackSpeed);
  model->SetMaxRange(row.AttackDistanceMax);
  model->SetMinRange(row.AttackDistanceMin);
  model->SetTargets(DataTargetToBattle(tower->GetTargetingType()));
  model->SetProjectileSpeed(tower->ProjectileSpeed);
  model->SetAdjacentLanes(row.AdjLane);
  model->SetAttackRadius(row.HitSegment);
  model->SetManaCost(tower->ManaCost);
  model->SetDeployTime(data.GetZIZCombat().ZIZGlobals.GetInt("DefenseDeployTime", 0));
  return MakeTower({model, team, *tower, row, special});
}

}  // namespace Game::DeterministicBattle::DeterministicBattleDataHelper
