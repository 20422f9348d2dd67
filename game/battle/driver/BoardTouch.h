#pragma once

#include <array>

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "game/battle/driver/CardPreviews.h"

namespace KT {

/// Finds out what a finger on the board points at, and previews, moves, drops or cancels the active card
/// there.
class BoardTouch {
 public:
  explicit BoardTouch(BattleController& battle) : _battle(battle) {}

  /// Whether the rest of the scene's frame is to run.
  bool Dispatch(const Engine::Touch& touch);
  /// The preview was taken off the board.
  void ForgetLane() { _currentLane = nullptr; }

 private:
  /// Where the finger is, for the interface.
  enum class Cover : int {
    None,
    /// The hand and the bars, which lie beside the board.
    HUD,
    /// Buttons and popups, which may lie over it.
    TopHUD
  };

  std::size_t Cast(Vector2 screenPoint);
  bool TouchBeside(const Engine::Touch& touch, Cover cover);
  /// The finger counts as being on the cell that is nearest to it. Where that has a wall, another wall stays
  /// where it was.
  void MoveToEdge(Vector2 screenPoint);
  /// As a finger on that cell would meet it.
  static bool IsWallAt(float x, const LaneController& lane);
  void TouchCastle(BattleTeamController& castle, const Engine::Touch& touch, Cover cover);
  /// False where the interface or the mana keeps the card from following.
  bool TouchLane(LaneController& lane, const Vector3& point, const Engine::Touch& touch, Cover cover);
  /// The nearest place on the player's side of the point at which no obstacle is in the way.
  Vector3 StepBackFromObstacles(Vector3 point, const LaneController& lane) const;
  bool IsManaGhostingUnit() const;

  BattleController& _battle;
  /// Several walls may stand before a column and its lane.
  std::array<Engine::RayHit, 16> _hits;
  // What the finger points at; beside the board, the nearest cell.
  Ref<LaneController> _currentLane;
  Vector3 _currentPoint;
};

}  // namespace KT
