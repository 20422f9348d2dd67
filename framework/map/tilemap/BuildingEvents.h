#pragma once

#include "engine/core/math/Vector.h"

/// What a building says on its own dispatcher.
namespace Quarrow::TileMap {

class Building;

struct BuildingTouchEvent {
  int fingerId = 0;
};

struct BuildingSelectedEvent {
  int buildingId = 0;
  bool selected = false;
  bool restoredPosition = false;
  /// Null when it is unselected.
  Building* building = nullptr;
  bool isInConstruction = false;
  bool adyacentsSelected = false;
  bool hidePanelEvents = false;
};

struct BuildingPlacedEvent {
  int buildingId = 0;
  Building* building = nullptr;
};

// The rest is for games in which the player builds and moves buildings.

struct BuildingCreatedEvent {
  int buildingId = 0;
  Building* building = nullptr;
  bool createFromUser = false;
};

struct BuildingDeletedEvent {
  int buildingId = 0;
  Building* building = nullptr;
};

struct BuildingWaitTimeToActionEvent {
  int buildingId = 0;
  Building* building = nullptr;
  bool construction = false;
};

struct BuildingConstructionTimeFinishedEvent {
  int buildingId = 0;
  Building* building = nullptr;
  bool construction = false;
};

struct BuildingCancelConstructionActionEvent {
  int buildingId = 0;
  Building* building = nullptr;
  bool constructionType = false;
};

struct BuildingResourceAddedEvent {
  int buildingId = 0;
};

struct BuildingMoveEvent {
  enum class Type : int { START_MOVING, STOP_MOVING, MOVING };

  Type type = Type::START_MOVING;
  bool hidePanelEvents = false;
  int buildingId = 0;
};

struct BuildingSettledEvent {
  int buildingId = 0;
  Engine::Vector2 tileId;
  Engine::Vector2 tileArea;
  bool freeTile = false;
};

}  // namespace Quarrow::TileMap
