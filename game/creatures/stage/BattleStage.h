#pragma once

#include "engine/core/math/Quaternion.h"

namespace Game::DeterministicBattle::View {

/// What the views ask of the scene in which a battle is shown. Its controller provides this as a service.
class IBattleStage {
 public:
  virtual ~IBattleStage() = default;

  /// Whether the player of this device is the simulation's left side. Either way, that player's castle is
  /// shown on the left.
  virtual bool IsLeftsidePlayer() const = 0;
  virtual bool IsReplayMatch() const = 0;
  virtual bool IsRecoveringMatch() const = 0;
  virtual bool IsBattleEnded() const = 0;
  /// Whether the card that the player holds marks a column as out of reach.
  virtual bool IsPlaneRedActive(int column) const = 0;
  /// How a dragon that walks to the right stands in a lane. Lanes count from 0.
  virtual Engine::Quaternion GetLaneRotation(int laneId) const = 0;
  /// How many milliseconds the views stay behind the battle's last step, so that they move between the steps.
  virtual float GetDelay() const { return 0; }
};

/// The one that is provided. Without one, the left side plays and dragons stand upright.
const IBattleStage& GetStage();

}  // namespace Game::DeterministicBattle::View
