#pragma once

#include "framework/map/tilemap/Building.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::TileMap {

/// Answers a building's selection: a model that has a position tween hops once, and a value swings for as
/// long as it stays selected, for a material to follow.
class BuildingGUI final : public Quarrow::TileMap::BaseBuildingGUI {
 public:
  enum class BuildingSelectionColor : int { CURRENT_TILE, TILE_FREE, TILE_BUSY };

  void ShowSelectedMarker();
  void HideSelectedMarker() { SetColorAnimation(false); }
  /// Starts the hop, or puts the model down.
  void SetPositionAnimation(bool enabled);
  void SetColorAnimation(bool enabled);
  /// From 0.3 to 0.7.
  float GetMatcapBlendFactor() const { return _matcapBlendFactor; }

 private:
  static constexpr float kMinBlendFactor = 0.3f;
  static constexpr float kMaxBlendFactor = 0.7f;

  void OnBuildingSelected(const Quarrow::TileMap::BuildingSelectedEvent& e) override;
  void OnBuildingCreated(const Quarrow::TileMap::BuildingCreatedEvent&) override { ShowSelectedMarker(); }
  void OnHopTurns();
  Routine Pulse();

  float _matcapBlendFactor = kMaxBlendFactor;
  bool _isPulseRising = false;
  bool _isHopRising = false;

  BOOST_DESCRIBE_CLASS(BuildingGUI, (Quarrow::TileMap::BaseBuildingGUI), (), (), ())
};

/// Marks a footprint on the ground, with an arrow bouncing at each side. No template uses it.
class SelectionIndicator final : public Component {
 public:
  using BuildingSelectionColor = BuildingGUI::BuildingSelectionColor;

  /// In tiles.
  void Show(Vector2 buildingSize);
  void ChangeColor(BuildingSelectionColor color);
  BuildingSelectionColor GetCurrentColor() const { return _currentColor; }

 private:
  void InitializeArrow(SceneObject& arrow, Vector2 buildingSize, const Vector3& side) const;

  Ref<SceneObject> _marker;
  Ref<SceneObject> _arrowUp;
  Ref<SceneObject> _arrowDown;
  Ref<SceneObject> _arrowLeft;
  Ref<SceneObject> _arrowRight;
  float _tileSize = 2;
  Color _currentTileColor;
  Color _freeTileColor{0, 1, 0, 1};
  Color _busyTileColor{1, 0, 0, 1};
  BuildingSelectionColor _currentColor = BuildingSelectionColor::CURRENT_TILE;

  BOOST_DESCRIBE_CLASS(SelectionIndicator, (), (), (),
                       (_marker, _arrowUp, _arrowDown, _arrowLeft, _arrowRight, _tileSize, _currentTileColor,
                        _freeTileColor, _busyTileColor))
};

}  // namespace KT::BuildMap::TileMap
