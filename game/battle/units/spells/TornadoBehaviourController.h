#pragma once

#include "game/battle/sim/BattleDragonController.h"

namespace Game::DeterministicBattle::Controller {

/// How a tornado pulls.
struct TornadoPull {
  /// Its centre.
  Fix64Vector TornadoPosition;
  int Duration = 0;
  int TimeBetweenDamage = 0;
  Fix64 Damage;
  /// By which the speed grows in a second.
  Fix64 AccelerationSpeed;
};

/// Draws a dragon towards the centre of a tornado, faster and faster and across the lanes, and wounds it.
/// Stones hold it back.
class TornadoBehaviourController final : public DragonBehaviourController {
 public:
  TornadoBehaviourController(BattleDragonController* dragon, std::string_view name, const TornadoPull& pull,
                             Fix64 speed);

  /// The pull goes on in another way. It keeps its speed and the time of its next hit.
  void Redirect(const TornadoPull& pull);
  void Update(int deltaMillis) override;

 private:
  void OnAttach() override;
  void ChooseMovementTarget();
  void Pull(int deltaMillis);
  bool IsThereAnyStoneInRange(const Fix64Vector& position) const;

  TornadoPull _pull;
  Fix64 _speed;
  int _currentTimeToDamage;
  /// Those that stood when the pull began.
  BattleList<ObstacleController*> _stonesInMap;
};

}  // namespace Game::DeterministicBattle::Controller
