#include "framework/map/tilemap/MapStates.h"

#include <cmath>

#include "framework/map/camera/CameraManager.h"

namespace Quarrow::TileMap::MapStates {
namespace {

using Engine::SceneObject;
using Services::MapTouchController;

void PauseCamera(bool isPaused) {
  if (auto* camera = Camera::CameraManager::GetEnabledCamera()) camera->Pause(isPaused);
}

}  // namespace

void MapState::NotifyTouched(const TouchPoint& touch) const {
  MapTouchController::TouchBuilding(touch.fingerId, _controller.GetLastBuildingTouched());
}

// ---- idle ----

void MapIdleState::OnTouchDown(const TouchPoint& touch, SceneObject&) {
  BeginTap();
  NotifyTouched(touch);
}

void MapIdleState::OnTouchMoves(const TouchPoint& touch, SceneObject&) {
  _currentTouchDistance += std::abs(touch.deltaPosition.X) + std::abs(touch.deltaPosition.Y);
}

void MapIdleState::OnTouchUp(const TouchPoint&, SceneObject& touched) {
  if (IsTap()) SelectTouchedBuilding(touched);
}

void MapIdleState::SelectTouchedBuilding(const SceneObject& touched) const {
  Building* building = _controller.GetLastBuildingTouched();
  if (building && !_controller.HasBegunElsewhere(touched)) _controller.SelectBuilding(building);
}

// ---- a building is selected ----

void MapBuildingSelectedState::OnTouchDown(const TouchPoint& touch, SceneObject& touched) {
  if (!IsBuilding(touched)) return;
  _lastBuildingTouchedFingerId = touch.fingerId;
  NotifyTouched(touch);
}

void MapBuildingSelectedState::OnTouchMoves(const TouchPoint& touch, SceneObject& touched) {
  if (_controller.HasBegunElsewhere(touched)) return;
  Building* building = _controller.GetLastBuildingTouched();
  if (!building) {
    _wasMoved = true;
    _waiter.Wait(kWaitAfterMovement);
  } else if (_controller.IsSelected(building) && _lastBuildingTouchedFingerId == touch.fingerId) {
    _controller.CurrentTouchFingerId = touch.fingerId;
  }
}

void MapBuildingSelectedState::OnTouchUp(const TouchPoint&, SceneObject& touched) {
  _lastBuildingTouchedFingerId = kNoFinger;
  if (std::exchange(_wasMoved, false) || _waiter.IsWaiting() || _controller.HasBegunElsewhere(touched))
    return;

  Building* tapped = touched.Get<Building>();
  Building* selected = _controller.GetBuildSelected();
  if (!tapped || tapped == selected) return UnselectCurrentBuilding();
  if (!selected) {
    // Somebody has cleared the selection and left the state as it was.
    _controller.SetLastBuildingTouched(tapped);
    tapped->OnUnselected();
    _controller.SelectBuilding(tapped);
  } else if (_controller.GetLastBuildingTouched()) {
    selected->OnUnselected();
    _controller.SelectBuilding(tapped);
  }
}

void MapBuildingSelectedState::UnselectCurrentBuilding() const {
  _controller.Unselect();
  _controller.SetLastBuildingTouched(nullptr);
}

// ---- placing new buildings and units ----

void MapBuildingCreatedState::OnTouchMoves(const TouchPoint&, SceneObject&) {
  if (!_controller.GetBuildCreated()) return;
  _waiter.Wait(kWaitAfterMovement);
  if (_controller.GetBuildCreated() == _controller.GetLastBuildingTouched())
    _controller.GetStateMachine().ChangeToState(MapTouchController::State::BUILDING_PLACED);
}

void MapBuildingCreatedState::OnTouchUp(const TouchPoint&, SceneObject&) {
  const Building* created = _controller.GetBuildCreated();
  Building* tapped = _controller.GetLastBuildingTouched();
  if (_waiter.IsWaiting() || !created || tapped == created) return;
  _controller.ForgetBuildCreated();
  if (tapped) _controller.SelectBuilding(tapped);
}

void MapBuildingPlacedState::OnStateLoad() {
  PauseCamera(true);
}

void MapBuildingPlacedState::OnStateExit() {
  PauseCamera(false);
}

void MapWaitTouchState::OnTouchMoves(const TouchPoint&, SceneObject&) {
  _wasMoved = true;
  _waiter.Wait(kWaitAfterMovement);
}

void MapWaitTouchState::OnTouchUp(const TouchPoint& touch, SceneObject& touched) {
  if (!std::exchange(_wasMoved, false) && !_waiter.IsWaiting()) _controller.TouchWaitEvent(touch, touched);
}

}  // namespace Quarrow::TileMap::MapStates
