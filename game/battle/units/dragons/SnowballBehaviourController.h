#pragma once

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/units/dragons/AbilityParts.h"

namespace Game::DeterministicBattle::Controller {

/// A single roll, from the first step that the dragon walks until its time is up, it meets the edge of the
/// board, or it stops to fight. Enemies can't choose the dragon meanwhile unless it is frozen. It hits
/// everybody on its way once and freezes them; at the castle it slows the towers.
class SnowballBehaviourController final : public DragonBehaviourController {
 public:
  SnowballBehaviourController(BattleDragonController* dragon, std::string_view name, int rollTime,
                              Fix64 rollDamage, Fix64 rollDamageCastle, const FreezeEffect& freeze);

  void Update(int deltaMillis) override;
  bool IsTargetable() const override { return !_isCharging || GetDragon()->IsStunOrFrozen(); }
  void DragonStateWillChangeTo(DragonState newState) override;

 private:
  void HitDragons();
  void HitObstacles();
  void HitCastle();
  /// Whether the roll meets an enemy for the first time.
  bool Meets(BattleEntityController& enemy);
  HitInfo MakeHit(Fix64 damage) const;

  BattleList<const BattleEntityController*> _attackedEntities;
  int _rollTime;
  Fix64 _rollDamage;
  Fix64 _rollDamageCastle;
  FreezeEffect _freeze;
  bool _isCharging = false;
  bool _firstCharge = true;
};

}  // namespace Game::DeterministicBattle::Controller
