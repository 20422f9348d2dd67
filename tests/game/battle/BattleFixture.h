#pragma once

#include <gtest/gtest.h>

#include "framework/attributes/AttrValue.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/towers/DefenseController.h"
#include "game/model/GameData.h"
#include "game/model/combat/ZIZCombatModel.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"

namespace Game::DeterministicBattle::Controller {

/// Writes down the names of the classes as which the battle announces its objects.
class RecordingViewCreator final : public View::IDeterministicBattleViewCreator {
 public:
#define BATTLE_CREATED(Class)                      \
  void Created(Class* controller) override {       \
    Announced.push_back(controller ? #Class : ""); \
  }
  BATTLE_ANNOUNCED_CLASSES(BATTLE_CREATED)
#undef BATTLE_CREATED
  std::vector<std::string> Announced;
};

/// A battle whose configuration is made in code. What a test wants to configure (`SetGlobal`, `Add…Card`)
/// comes before the first use of `Map()`; then it places dragons by hand, or plays cards, and counts steps.
class BattleFixture : public testing::Test {
 protected:
  using DragonModel = KT::Model::Game::Dragons::DragonModel;
  using SpellModel = KT::Model::Game::Spells::SpellModel;
  using BattleTowerModel = KT::Model::Game::BattleTowers::BattleTowerModel;

  static constexpr int kStep = 33;

  struct DragonValues {
    Fix64 Health = 1000;
    Fix64 Damage = 100;
    Fix64 CastleDamage = 100;
    int Range = 100;
    int Speed = 0;
    int AttackSpeed = 1000;
    int FirstAttackSpeed = 400;
    int Radius = 0;
    int Weight = 1;
    MovementMode Moves = MovementMode::Ground;
    TargetTypes Targets = TargetTypes::All;
    bool ThrowsProjectile = false;
  };

  BattleFixture() {
    Globals = {{"Flag1HealthPercentage", 35},
               {"Flag2HealthPercentage", 35},
               {"Flag3HealthPercentage", 30},
               {"ManaRefillRate", 2800},
               {"ManaRefillMP", 200},
               {"ManaMax", 10},
               {"InitialMana", 5},
               {"NormalGameTime", 180000},
               {"SuddenDeathTime", 60000}};
    Data.GetZIZCombat().ProgressionStats.Add(Rarity::Common, {{}, 110, 110});
  }

  // ---- configuration ----

  void SetGlobal(const std::string& key, int value) { Globals[key] = value; }

  /// A dragon card with a row of its own, which `set` fills. Its id is also its type's name.
  template <class Set>
  DragonModel& AddDragonCard(int id, const std::string& behaviorSet, Set set) {
    auto row = std::make_shared<KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel>();
    row->BehaviorSet = behaviorSet;
    row->HP = 1000;
    row->Attack = row->AttackCastle = 100;
    row->Range = 100;
    row->AttackSpeed = 1000;
    row->Group = row->VerticalGroup = 1;
    row->TargetingType = row->DamagingType = Movement::All;
    row->LevelMP = 1;
    set(*row);
    Data.GetZIZCombat().ZIZBehaviorSet.Add(id, row);
    return AddCard<DragonModel>(Data.GetDragons(), id, behaviorSet);
  }
  template <class Set>
  SpellModel& AddSpellCard(int id, const std::string& behaviorSet, Set set) {
    auto row = std::make_shared<KT::Model::Game::Spells::SpellBehaviorSetModel>();
    auto level = std::make_shared<KT::Model::Game::Spells::SpellLevelsModel>();
    row->BehaviorSet = level->Behavior = behaviorSet;
    row->TargetingType = Movement::All;
    level->Level = 1;
    set(*row, *level);
    Data.GetSpells().SpellBehaviorSet.Add(id, row);
    Data.GetSpells().SpellLevels.Add(id, level);
    return AddCard<SpellModel>(Data.GetSpells(), id, behaviorSet);
  }
  /// A tower card whose id as text is the tower's id.
  template <class Set>
  BattleTowerModel& AddTowerCard(int id, const std::string& behaviorSet, Set set) {
    auto row = std::make_shared<KT::Model::Game::ZIZCombat::ZIZBehaviorSetModel>();
    auto special = std::make_shared<KT::Model::Game::BattleTowers::BattleTowerSpecialDefensesModel>();
    row->BehaviorSet = behaviorSet;
    row->AttackSpeed = 1000;
    row->AttackDistanceMax = 1000;
    row->TargetingType = Movement::All;
    special->Behavior = std::to_string(id);
    special->Level = 1;
    special->Attack = 10000;
    set(*row, *special);
    Data.GetBattleTowers().ZIZBehaviorSet.Add(id, row);
    Data.GetBattleTowers().BattleTowerSpecialDefenses.Add(id, special);
    return AddCard<BattleTowerModel>(Data.GetBattleTowers(), id, behaviorSet);
  }

  // ---- the battle ----

  MapController& Map() {
    if (!_map) {
      KT::Common::Services::GlobalsModel::Table table;
      for (const auto& [key, value] : Globals)
        table.Add(key, Engine::Make<Quarrow::Attributes::AttrInt>(value));
      Data.GetZIZCombat().ZIZGlobals.SetGlobalsData(std::move(table));
      _map = std::make_unique<MapController>(
          Context, 180000, 60000, MapController::KAll,
          Engine::Callback<void()>::Unguarded(this, &BattleFixture::CountEnd));
      _map->SeedRandom("a match");
      for (TeamController* team : _map->GetTeams()) team->SetHealth(1500);
    }
    return *_map;
  }
  BattleLaneController& Lane(int id) { return *Engine::At(Map().GetLanes(), id); }
  TeamController& Team(int idx) { return *Engine::At(Map().GetTeams(), idx); }

  /// A dragon that is about to be deployed: the next step makes it walk.
  BattleDragonController* Place(int team, int lane, Fix64 x, const DragonValues& values) {
    auto* model = Map().Make<BattleDragonModel>();
    model->SetMaxHealth(values.Health);
    model->SetCurrentHealth(values.Health);
    model->SetDamage(values.Damage);
    model->SetCastleDamage(values.CastleDamage);
    model->SetRange(values.Range);
    model->SetSpeed(values.Speed);
    model->SetOriginalSpeed(values.Speed);
    model->SetAttackSpeed(values.AttackSpeed);
    model->SetFirstAttackSpeed(values.FirstAttackSpeed);
    model->SetRadius(values.Radius);
    model->SetWeight(values.Weight);
    model->SetMoves(values.Moves);
    model->SetTargets(values.Targets);
    model->SetDamageTargets(values.Targets);
    model->SetThrowsProjectile(values.ThrowsProjectile);
    auto* dragon = Map().Make<BattleDragonController>(model, &Team(team));
    Lane(lane).Add(dragon, 0, x);
    return dragon;
  }
  BattleDragonController* Place(int team, int lane, Fix64 x) { return Place(team, lane, x, DragonValues()); }

  /// The last dragon of a card that is played.
  BattleDragonController* Deploy(int card, int team, int lane, int column, int level = 1) {
    Map().DeployCard(
        {.UnitModelID = card, .LaneID = lane, .Column = column, .TeamIdx = team, .UnitLevel = level});
    return Lane(lane).GetDragons().back();
  }
  /// The tower of a card, which stands in the side's first slot.
  DefenseController* Build(int card, int team) {
    Map().SetDefenses({{std::to_string(card), 1}}, team);
    Map().ActivateDefense(team, 0);
    return Team(team).GetDefenses()[0];
  }

  /// A stone that stands for a minute.
  StoneController* PlaceStone(int team, int lane, Fix64 x, Fix64 health = 1000) {
    auto* stone = Map().Make<StoneController>(nullptr, health, 60000, 0, 1, Team(team).GetModel());
    stone->GetModel()->SetPosition(Lane(lane).GetOrigin() + Fix64Vector(x, 0, 0));
    Lane(lane).AddObstacle(stone);
    return stone;
  }

  void Step(int count = 1) {
    for (int i = 0; i < count; ++i) Map().Update(kStep);
  }
  /// Steps until something holds, and how many it took; -1 when it doesn't within a minute.
  template <class Condition>
  int StepUntil(Condition condition) {
    for (int i = 1; i < 60000 / kStep; ++i) {
      Step();
      if (condition()) return i;
    }
    return -1;
  }

  static Fix64 Health(const BattleEntityController* entity) { return entity->GetModel()->GetCurrentHealth(); }
  /// How much of its health an entity lacks, without a fraction.
  static int Lost(const BattleEntityController* entity) {
    return int(entity->GetModel()->GetMaxHealth() - Health(entity));
  }
  static HitInfo HitOf(Fix64 damage) { return {damage, -1, Fix64Vector::zero}; }

  KT::Model::Game::GameData Data;
  std::map<std::string, int> Globals;
  RecordingViewCreator Views;
  /// Guards the lambdas that listen.
  Engine::Watched Guard;
  BattleContext Context{&Data, &Views, nullptr, nullptr};
  int Ended = 0;

 private:
  using Movement = KT::Model::Game::Dragons::DragonTypes::MovementTargetingType;
  using Rarity = KT::Model::Game::Dragons::DragonTypes::Rarity;

  template <class Card, class Cards>
  Card& AddCard(Cards& cards, int id, const std::string& behaviorSet) {
    auto card = std::make_shared<Card>();
    card->Type = std::to_string(id);
    card->BehaviorSet = behaviorSet;
    card->ManaCost = 3;
    cards.Add(id, card);
    card->Link(Data);
    return *card;
  }
  void CountEnd() { ++Ended; }

  std::unique_ptr<MapController> _map;
};

}  // namespace Game::DeterministicBattle::Controller
