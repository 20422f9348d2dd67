#pragma once

#include "game/battle/sim/BattleEntityController.h"

namespace Game::DeterministicBattle::Controller {

/// Something that lies in a lane without walking or fighting like a dragon: a castle's attack point, a stone,
/// a mine, the area of a spell. Its lane updates it and drops it once it isn't alive.
class ObstacleController : public BattleEntityController {
 public:
  /// Set by the views.
  bool HasView() const { return _hasView; }
  void SetHasView(bool value) { _hasView = value; }

  explicit ObstacleController(MapController& map) : ObstacleController(map, EntityKind::Obstacle) {}

  /// Dragons of the other side may attack it.
  virtual bool CanBeAttacked() const { return false; }
  /// Explosions and other damage over an area reach it.
  virtual bool CanBeSecondaryAttacked() const { return false; }
  /// Dragons of its own side may attack it too.
  virtual bool CanBeAttackedBothTeams() const { return false; }
  virtual bool IsBowl() const { return false; }
  virtual void Kill() { GetModel()->SetCurrentHealth(0); }
  std::int32_t GetHashCode() const override;

 protected:
  ObstacleController(MapController& map, EntityKind kind) : BattleEntityController(map, kind) {}

  bool _hasView = false;
};

}  // namespace Game::DeterministicBattle::Controller
