#pragma once

#include "game/battle/units/ObstacleController.h"
#include "game/battle/units/spells/BattleSpellController.h"

namespace Game::DeterministicBattle::Controller {

class EarthSpikesSpellBehaviourController;

/// One spike. When its turn comes it throws up the strongest enemy that no other spike of the spell has
/// thrown, and hits it as it comes down.
class EarthSpikesController final : public ObstacleController {
 public:
  EarthSpikesController(MapController& map, EarthSpikesSpellBehaviourController* behaviour, int delayTime);

  EarthSpikesSpellBehaviourController* GetBehaviourController() const { return _behaviourController; }
  /// Whom it has thrown, or null.
  BattleDragonController* GetCurrentEnemy() const { return _currentEnemy; }
  bool IsAlive() const override { return _isAlive; }
  void Update(int deltaMillis) override;

 private:
  void Explode();

  EarthSpikesSpellBehaviourController* _behaviourController;
  BattleDragonController* _currentEnemy = nullptr;
  /// Until its turn, then until the hit.
  int _currentDelayTime;
  bool _hasDelay = true;
  bool _isAlive = true;
};

/// Raises spikes one after another around the aim, and slows the enemies there while any of them stands.
class EarthSpikesSpellBehaviourController final : public SpellBehaviourController {
 public:
  struct Spikes {
    Fix64 Damage;
    /// Along the lanes; all of them are in reach.
    int Range = 0;
    int Amount = 0;
    /// From one spike to the next.
    int DelayTime = 0;
    // Of a thrown dragon.
    int AnimationTimeUp = 0;
    int AnimationTimeDown = 0;
    /// In per cent.
    int SlowFactor = 0;
  };

  EarthSpikesSpellBehaviourController(BattleSpellController* spell, std::string_view name,
                                      const Spikes& spikes);

  const Spikes& GetSpikes() const { return _spikes; }
  void Update(int deltaMillis) override;
  /// The strongest enemy in reach that wasn't picked before, or null.
  BattleDragonController* PickEnemy();

 private:
  void DoDamage();
  template <class Action>
  void ForEachEnemy(Action action);

  Spikes _spikes;
  BattleList<BattleDragonController*> _enemiesAttacked;
  BattleList<EarthSpikesController*> _earthSpikesController;
};

}  // namespace Game::DeterministicBattle::Controller
