#include "framework/map/tilemap/MapTouchController.h"

#include <algorithm>

#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/MapStates.h"

namespace Quarrow::TileMap::Services {
namespace {

using Engine::Ref;
using Engine::SceneObject;
using Touches::TouchPoint;

ENGINE_REGISTER([] { Engine::Register<MapTouchController>("Quarrow.TileMap.Services.MapTouchController"); });

}  // namespace

void MapTouchController::OnWake() {
  if (auto* organizer = Get<MapTouchOrganizer>()) organizer->Init(*GetObject());
}

void MapTouchController::InitStateMachine() {
  for (const Id id : {State::IDLE, State::BUILDING_SELECTED, State::BUILDING_CREATED, State::BUILDING_PLACED,
                      State::WAIT_TOUCH})
    _stateMachine.AddState(id, CreateState(id));
  for (const Id from : {State::IDLE, State::BUILDING_SELECTED, State::BUILDING_CREATED})
    _stateMachine.SetTransition(Transition::ON_BUILDING_SELECTED, from, State::BUILDING_SELECTED);
  for (const Id from : {State::IDLE, State::BUILDING_SELECTED})
    _stateMachine.SetTransition(Transition::ON_CREATED, from, State::BUILDING_CREATED);
  _stateMachine.SetTransition(Transition::ON_UNSELECTED, State::BUILDING_SELECTED, State::IDLE);
  _stateMachine.SetTransition(Transition::ON_WAIT_TOUCH, State::IDLE, State::WAIT_TOUCH);
  ForceIdleState();
}

std::shared_ptr<MapStates::IMapState> MapTouchController::CreateState(Id state) {
  using namespace MapStates;
  if (state == State::IDLE) return std::make_shared<MapIdleState>(*this);
  if (state == State::BUILDING_SELECTED) return std::make_shared<MapBuildingSelectedState>(*this);
  if (state == State::BUILDING_CREATED) return std::make_shared<MapBuildingCreatedState>(*this);
  if (state == State::BUILDING_PLACED) return std::make_shared<MapBuildingPlacedState>();
  if (state == State::WAIT_TOUCH) return std::make_shared<MapWaitTouchState>(*this);
  return nullptr;
}

// ---- buildings ----

void MapTouchController::AddBuildingToMap(Building& building) {
  if (!GetBuildingByGameObject(building.GetObject())) _buildingList.emplace_back(&building);
}

void MapTouchController::RemoveBuildingFromMap(Building& building) {
  if (std::erase(_buildingList, Ref(&building)) > 0) std::erase(_selectedBuildings, Ref(&building));
}

Building* MapTouchController::GetBuildingByGameObject(const SceneObject* object) const {
  for (const Ref<Building>& building : _buildingList) {
    if (building && building->GetObject() == object) return building.Get();
  }
  return nullptr;
}

SceneObject* MapTouchController::GetControllerTransform(SceneObject& building) const {
  auto* organizer = Get<MapTouchOrganizer>();
  return organizer ? organizer->GetOrganizedParent(building) : GetObject();
}

// ---- the selection ----

Building* MapTouchController::GetBuildSelected() const {
  return _selectedBuildings.empty() ? nullptr : _selectedBuildings.front().Get();
}

bool MapTouchController::IsSelected(Building* building) const {
  return building && std::ranges::count(_selectedBuildings, Ref(building)) > 0;
}

void MapTouchController::SelectBuilding(Building* building) {
  ClearSelection();
  AddBuildingToSelectedList(building);
}

void MapTouchController::SelectBuildingForSelectedState(Building* building) {
  SelectBuilding(building);
  _stateMachine.ChangeToState(State::BUILDING_SELECTED);
}

void MapTouchController::AddBuildingToSelectedList(Building* building, bool raiseEvents) {
  if (!building) return;
  _selectedBuildings.emplace_back(building);
  if (raiseEvents) building->OnSelected();
  _stateMachine.ChangeToStateWithTransition(Transition::ON_BUILDING_SELECTED);
}

void MapTouchController::AddBuildingToSelectedListSelectAll(Building* building) {
  if (!building) return;
  if (!IsSelected(building)) _selectedBuildings.emplace_back(building);
  building->OnSelectedAll();
  _stateMachine.ChangeToStateWithTransition(Transition::ON_BUILDING_SELECTED);
}

void MapTouchController::ClearSelection() {
  // Emptied first, since a listener may clear the selection again.
  for (const Ref<Building>& building : std::exchange(_selectedBuildings, {})) {
    if (building) building->OnUnselected();
  }
}

void MapTouchController::Unselect() {
  ClearSelection();
  _stateMachine.ChangeToStateWithTransition(Transition::ON_UNSELECTED);
}

// ---- touches ----

MapStates::IMapState* MapTouchController::Accept(const TouchPoint& touch, SceneObject* touched) {
  if (_blockSelection || !touched || !_stateMachine.GetCurrentState()) return nullptr;
  SaveTouchInput(touch, touched);
  return _stateMachine.GetCurrentState();
}

void MapTouchController::SaveTouchInput(const TouchPoint& touch, SceneObject* touched) {
  _lastTouch = touch;
  _lastTouched = touched;
  _lastBuildingTouched = GetBuildingByGameObject(touched);
}

void MapTouchController::OnTouchDown(const TouchPoint& touch, SceneObject* touched) {
  MapStates::IMapState* state = Accept(touch, touched);
  if (!state) return;
  _lastGameObjectDownTouched = touched;
  state->OnTouchDown(touch, *touched);
}

void MapTouchController::OnTouchMove(const TouchPoint& touch, SceneObject* touched) {
  if (MapStates::IMapState* state = Accept(touch, touched)) state->OnTouchMoves(touch, *touched);
}

void MapTouchController::OnTouchUp(const TouchPoint& touch, SceneObject* touched) {
  MapStates::IMapState* state = Accept(touch, touched);
  if (!state) return;
  state->OnTouchUp(touch, *touched);
  _lastGameObjectDownTouched = nullptr;
}

void MapTouchController::TouchBuilding(int fingerId, Building* building) {
  if (building) building->OnTouched(fingerId);
}

bool MapTouchController::HasBegunElsewhere(const SceneObject& touched) const {
  return _lastGameObjectDownTouched && _lastGameObjectDownTouched.Get() != &touched;
}

Camera::ICameraController* MapTouchController::GetCameraController() const {
  return _cameraController ? _cameraController->Get<Camera::ICameraController>()
                           : Camera::CameraManager::GetEnabledCamera();
}

// ---- placing new buildings ----

void MapTouchController::CreateBuilding(Building& building) {
  ClearSelection();
  _buildCreated = &building;
  _stateMachine.ChangeToStateWithTransition(Transition::ON_CREATED);
}

void MapTouchController::PlacedBuilding(Building& building) {
  if (_buildCreated.Get() != &building) return;
  ForgetBuildCreated();
  SelectBuilding(&building);
}

}  // namespace Quarrow::TileMap::Services
