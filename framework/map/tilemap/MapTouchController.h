#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "framework/map/LegacyStateMachine.h"
#include "framework/map/tilemap/Building.h"
#include "framework/map/tilemap/BuildingBehaviours.h"

namespace Quarrow::TileMap::Camera {
class ICameraController;
}

namespace Quarrow::TileMap::MapStates {

/// Decides what a touch on the map means.
class IMapState : public KT::Utils::ILegacyState {
 public:
  virtual void OnTouchUp(const Touches::TouchPoint& /*touch*/, Engine::SceneObject& /*touched*/) {}
  virtual void OnTouchDown(const Touches::TouchPoint& /*touch*/, Engine::SceneObject& /*touched*/) {}
  virtual void OnTouchMoves(const Touches::TouchPoint& /*touch*/, Engine::SceneObject& /*touched*/) {}
};

}  // namespace Quarrow::TileMap::MapStates

namespace Quarrow::TileMap::Services {

/// Beside a touch controller, it chooses the parent of each building.
class MapTouchOrganizer : public Engine::Component {
 public:
  virtual void Init(Engine::SceneObject& defaultParent) = 0;
  virtual Engine::SceneObject* GetOrganizedParent(Engine::SceneObject& building) = 0;
};

/// Stands above a map's buildings and ground, hears their touches, and keeps the selection.
///
/// A change of its state takes effect in its next frame step: until then touches reach the old state.
class MapTouchController : public Engine::Component, public Touches::ITouchAware {
 public:
  using Id = std::int16_t;
  using StateMachine = KT::Utils::LegacyStateMachine<Id, Id, MapStates::IMapState>;
  using Buildings = std::vector<Engine::Ref<Building>>;

  // Derived classes add their own numbers.
  struct State {
    static constexpr Id IDLE = 0, BUILDING_SELECTED = 1, BUILDING_CREATED = 3, BUILDING_PLACED = 4,
                        WAIT_TOUCH = 5;
  };
  struct Transition {
    static constexpr Id ON_BUILDING_SELECTED = 0, ON_UNSELECTED = 1, ON_CREATED = 4,
                        ON_WAIT_TO_CREATE_UNIT = 6, ON_WAIT_TOUCH = 7;
  };
  struct UnitCreatedEvent {
    std::string squadName;
  };

  // ---- buildings ----

  virtual void AddBuildingToMap(Building& building);
  /// Takes it out of the selection too, without telling it.
  virtual void RemoveBuildingFromMap(Building& building);
  /// Null for an object that is no building of this map.
  Building* GetBuildingByGameObject(const Engine::SceneObject* object) const;
  BuildingBehaviours::BuildingBehaviourCollection& GetBuildingBehaviours() { return _buildingBehaviours; }
  /// The parent for a building's object.
  Engine::SceneObject* GetControllerTransform(Engine::SceneObject& building) const;

  // ---- the selection; null selects nothing ----

  const Buildings& GetSelectedBuildings() const { return _selectedBuildings; }
  /// The first of them, or null.
  Building* GetBuildSelected() const;
  bool IsSelected(Building* building) const;

  void SelectBuilding(Building* building);
  /// From whichever state the map is in.
  void SelectBuildingForSelectedState(Building* building);
  void AddBuildingToSelectedList(Building* building, bool raiseEvents = true);
  void AddBuildingToSelectedListSilently(Building* building) { AddBuildingToSelectedList(building, false); }
  void AddBuildingToSelectedListSelectAll(Building* building);
  /// Leaves the state as it is.
  void ClearSelection();
  void Unselect();
  void ForceIdleState() { _stateMachine.ChangeToState(State::IDLE); }

  // ---- touches ----

  /// While it is set, every touch is ignored.
  bool IsBlockSelection() const { return _blockSelection; }
  void SetBlockSelection(bool isBlocked) { _blockSelection = isBlocked; }

  void OnTouchUp(const Touches::TouchPoint& touch, Engine::SceneObject* touched) override;
  void OnTouchMove(const Touches::TouchPoint& touch, Engine::SceneObject* touched) override;
  void OnTouchDown(const Touches::TouchPoint& touch, Engine::SceneObject* touched) override;
  void SaveTouchInput(const Touches::TouchPoint& touch, Engine::SceneObject* touched);
  static void TouchBuilding(int fingerId, Building* building);

  const Touches::TouchPoint& GetLastTouch() const { return _lastTouch; }
  Engine::SceneObject* GetLastTouched() const { return _lastTouched.Get(); }
  Building* GetLastBuildingTouched() const { return _lastBuildingTouched.Get(); }
  void SetLastBuildingTouched(Building* building) { _lastBuildingTouched = building; }
  /// Whether the finger came down on another object than this one.
  bool HasBegunElsewhere(const Engine::SceneObject& touched) const;
  /// The finger that drags the selected building.
  int CurrentTouchFingerId = 0;
  /// That which the template names, else the enabled one.
  Camera::ICameraController* GetCameraController() const;

  // ---- placing new buildings and units ----

  Building* GetBuildCreated() const { return _buildCreated.Get(); }
  void ForgetBuildCreated() { _buildCreated = nullptr; }
  void CreateBuilding(Building& building);
  void PlacedBuilding(Building& building);
  void WaitToCreateUnit() { _stateMachine.ChangeToStateWithTransition(Transition::ON_WAIT_TOUCH); }
  void UnselectWaitToCreateUnit() { ForceIdleState(); }
  /// A tap while the map waits for one.
  Engine::Event<const Touches::TouchPoint&, Engine::SceneObject&> TouchWaitEvent;

  StateMachine& GetStateMachine() { return _stateMachine; }

  void OnWake() override;
  void OnStart() override { InitStateMachine(); }
  void OnFrame() override { _stateMachine.Update(); }
  void OnDestroy() override { _stateMachine.Dispose(); }

 protected:
  virtual void InitStateMachine();
  /// Null for an unknown id.
  virtual std::shared_ptr<MapStates::IMapState> CreateState(Id state);

 private:
  /// Notes the touch, and gives the state that is to hear of it; null where it is ignored.
  MapStates::IMapState* Accept(const Touches::TouchPoint& touch, Engine::SceneObject* touched);

  StateMachine _stateMachine;
  Buildings _buildingList;
  Buildings _selectedBuildings;
  BuildingBehaviours::BuildingBehaviourCollection _buildingBehaviours;
  Engine::Ref<Building> _buildCreated;
  bool _blockSelection = false;

  Touches::TouchPoint _lastTouch;
  Engine::Ref<Engine::SceneObject> _lastTouched;
  Engine::Ref<Engine::SceneObject> _lastGameObjectDownTouched;
  Engine::Ref<Building> _lastBuildingTouched;
  Engine::OptionalRef<Engine::SceneObject> _cameraController;

  BOOST_DESCRIBE_CLASS(MapTouchController, (), (), (), (_cameraController))
};

}  // namespace Quarrow::TileMap::Services
