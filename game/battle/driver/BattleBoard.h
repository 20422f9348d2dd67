#pragma once

#include "game/battle/driver/Forward.h"
#include "game/battle/driver/LaneController.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// The lanes and columns that a finger can point at, and the red plane that covers the columns in which the
/// player may not drop a dragon. Each banner that a side earns opens one more column to it.
class BattleBoard final : public Component {
 public:
  /// The fifth column is the last that both sides may use at first.
  void Init(BattleController& battle);
  void AddColumn(BattleTeamController& team, float delay);

  /// The id counts from 1.
  LaneController& GetLaneForId(int laneId) const { return *Engine::At(_lanes, laneId - 1); }
  /// Whether the point is taken by what would be in the way of a dragon, or of a wall.
  static bool IsThereObstacleInPos(const Vector3& pos, bool isForWall);

  /// The lane or column lights up with the next `ShowSelection`.
  void AddToSelection(LaneController& lane);
  void ShowSelection() const;
  void UnselectLanes();

  bool IsPlaneRedShown() const { return _planeRed->IsEnabled(); }
  /// It stays while it is being pushed back.
  void ShowPlaneRed(bool isWanted) { _planeRed->SetIsEnabled(isWanted || _isWidening); }
  void HidePlaneRed() { _planeRed->SetIsEnabled(false); }

 private:
  void SetupColumns(BattleTeamController& team, int columnType);
  Vector3 GetPlaneRedScale(int columnType) const;
  Routine WidenPlayersArea(float delay);

  std::vector<Ref<LaneController>> _lanes;
  /// From the player's castle on.
  std::vector<Ref<LaneController>> _columns;
  Ref<Engine::Renderer> _planeRed;
  /// Its length, by the player's last column.
  std::vector<float> _planeRedScale;

  BattleController* _battle = nullptr;
  std::vector<LaneController*> _selectedLanes;
  bool _isWidening = false;

  BOOST_DESCRIBE_CLASS(BattleBoard, (), (), (), (_lanes, _columns, _planeRed, _planeRedScale))
};

}  // namespace KT
