#pragma once

#include "engine/core/Event.h"
#include "game/battle/units/dragons/AbilityParts.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"

/// What a dragon does with its death to those around it.
namespace Game::DeterministicBattle::Controller {

using ExplodeEffectType = KT::Model::Game::ZIZCombat::ExplodeEffectType;

struct BombValues {
  /// Against dragons.
  Fix64 Amount;
  /// Against everything else.
  Fix64 AmountCastle;
  ExplodeEffectType Effect = ExplodeEffectType::Damage;
  /// 0 means the attack target alone.
  int Radius = 0;
  bool AdjacentLanes = false;

  // When the bomb goes off. It always does when the dragon dies with a target; without one, it takes any of
  // the three.
  bool ExplodeAtContact = false;
  bool ExplodeAtCastleContact = false;
  bool ExplodeAtDead = false;

  /// What dragons of the own side get from a bomb that heals.
  Fix64 HealAmount;
  /// What enemies get from a bomb that freezes.
  FreezeEffect Freeze;
};

/// Blows its dragon up, once: when it dies, or already when it starts to attack.
class BombBehaviourController final : public DragonBehaviourController {
 public:
  BombBehaviourController(BattleDragonController* dragon, std::string_view name, const BombValues& values)
      : DragonBehaviourController(dragon, name), _values(values) {}

  int GetRadius() const { return _values.Radius; }
  Engine::Event<> OnExplode;
  /// The dragon died, but had nothing to explode for.
  Engine::Event<> OnDie;

  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void Explode();
  void HitAround(const BattleEntityController* attackTarget);
  void ApplyHit(BattleEntityController* entity);

  BombValues _values;
  bool _damageTriggered = false;
};

/// Roots the enemies around its dragon when it dies.
class CoralBehaviourController final : public DragonBehaviourController {
 public:
  CoralBehaviourController(BattleDragonController* dragon, std::string_view name, int rootTime,
                           int rootDistance, bool adjacentLanes)
      : DragonBehaviourController(dragon, name),
        _time(rootTime),
        _distance(rootDistance),
        _adjacentLanes(adjacentLanes) {}
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  int _time;
  int _distance;
  bool _adjacentLanes;
};

}  // namespace Game::DeterministicBattle::Controller
