#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "framework/events/EventDispatcher.h"
#include "framework/map/tilemap/BuildingEvents.h"
#include "framework/map/touch/TouchDispatcher.h"

namespace Quarrow::TileMap {
namespace Services {

class MapTouchController;

/// Something on the map that can be touched, and that has a dispatcher of its own for its events.
class BaseBuilding : public Engine::Component, public Touches::ITouchable {
 public:
  ScriptEvents::EventDispatcher& GetEventDispatcher() { return _eventDispatcher; }
  /// That of the map above it.
  MapTouchController* GetMapTouchController() const;
  /// Its footprint along x and z.
  Engine::Vector2 GetArea() const { return _area; }

 private:
  ScriptEvents::EventDispatcher _eventDispatcher;
  Engine::Vector2 _area;

  BOOST_DESCRIBE_CLASS(BaseBuilding, (), (), (), (_area))
};

}  // namespace Services

/// A building that can be selected. The map's touch controller tells it what happens, and it passes that on
/// as events.
class Building : public Services::BaseBuilding {
 public:
  /// The `buildingId` of its events.
  int GetId() const { return GetObject()->GetId(); }
  Engine::SceneObject* GetModelObject() const { return _modelObject.Get(); }
  void SetModelObject(Engine::SceneObject* model) { _modelObject = model; }
  const std::string& GetResourceType() const { return _resourceType; }

  void OnTouched(int fingerId) { GetEventDispatcher().Raise(BuildingTouchEvent{fingerId}); }
  void OnSelected() { RaiseSelected(false); }
  /// Together with its neighbours.
  void OnSelectedAll() { RaiseSelected(true); }
  void OnUnselected(bool avoidPanelEvents = false);
  void Create() { OnCreated(); }

 protected:
  virtual void OnCreated() { GetEventDispatcher().Raise(BuildingPlacedEvent{GetId(), this}); }

 private:
  void RaiseSelected(bool withNeighbours);

  Engine::OptionalRef<Engine::SceneObject> _modelObject;
  std::string _resourceType;
  bool _isInConstructionMode = false;

  BOOST_DESCRIBE_CLASS(Building, (Services::BaseBuilding), (), (),
                       (_modelObject, _resourceType, _isInConstructionMode))
};

/// Base of what shows the state of the building on the same object. On another player's map it hears nothing.
class BaseBuildingGUI : public Engine::Component {
 public:
  Engine::SceneObject* GetModelObject() const { return _modelObject.Get(); }
  void SetModelObject(Engine::SceneObject* model) { _modelObject = model; }
  Services::BaseBuilding* GetBaseBuilding() const { return Get<Services::BaseBuilding>(); }

  void OnWake() override;

 protected:
  virtual void OnBuildingSelected(const BuildingSelectedEvent&) {}
  virtual void OnBuildingMove(const BuildingMoveEvent&) {}
  virtual void OnBuildingCreated(const BuildingCreatedEvent&) {}
  virtual void OnBuildingDeleted(const BuildingDeletedEvent&) {}
  virtual void OnBuildingPlaced(const BuildingPlacedEvent&) {}
  virtual void OnBuildingResourceAdded(const BuildingResourceAddedEvent&) {}
  virtual void OnBuildingWaitTimeToAction(const BuildingWaitTimeToActionEvent&) {}
  virtual void OnBuildingCancelConstructionAction(const BuildingCancelConstructionActionEvent&) {}
  virtual void OnBuildingConstructionTimeFinished(const BuildingConstructionTimeFinishedEvent&) {}

 private:
  Engine::OptionalRef<Engine::SceneObject> _modelObject;

  BOOST_DESCRIBE_CLASS(BaseBuildingGUI, (), (), (), (_modelObject))
};

}  // namespace Quarrow::TileMap
