#pragma once

#include "framework/core/scheduling/Timer.h"
#include "framework/map/tilemap/MapTouchController.h"

namespace Quarrow::TileMap::MapStates {

using Touches::TouchPoint;

/// A state of a touch controller, which owns it.
class MapState : public IMapState {
 public:
  explicit MapState(Services::MapTouchController& controller) : _controller(controller) {}

 protected:
  /// Seconds after a drag in which a lifted finger is no tap.
  static constexpr float kWaitAfterMovement = 0.128f;

  static bool IsBuilding(const Engine::SceneObject& object) { return object.Get<Building>() != nullptr; }
  /// Tells the building under the finger, if there is one.
  void NotifyTouched(const TouchPoint& touch) const;

  Services::MapTouchController& _controller;
};

/// Nothing is selected: a tap on a building selects it.
class MapIdleState : public MapState {
 public:
  using MapState::MapState;

  void OnTouchDown(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchMoves(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchUp(const TouchPoint& touch, Engine::SceneObject& touched) override;

 protected:
  /// The pixels that all fingers together may move during a tap.
  static constexpr float kTapThreshold = 12;

  void BeginTap() { _currentTouchDistance = 0; }
  bool IsTap() const { return _currentTouchDistance <= kTapThreshold; }
  void SelectTouchedBuilding(const Engine::SceneObject& touched) const;

 private:
  float _currentTouchDistance = 0;
};

/// A tap on another building moves the selection there; any other tap ends it.
class MapBuildingSelectedState : public MapState {
 public:
  using MapState::MapState;

  void OnStateLoad() override { _wasMoved = false; }
  void OnStateEnter() override { _lastBuildingTouchedFingerId = kNoFinger; }
  void OnTouchDown(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchMoves(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchUp(const TouchPoint& touch, Engine::SceneObject& touched) override;

 private:
  static constexpr int kNoFinger = -1;

  void UnselectCurrentBuilding() const;

  bool _wasMoved = false;
  Utils::Timer _waiter;
  int _lastBuildingTouchedFingerId = kNoFinger;
};

/// A new building waits to be dragged to its place; a tap elsewhere gives it up.
class MapBuildingCreatedState final : public MapState {
 public:
  using MapState::MapState;

  void OnTouchMoves(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchUp(const TouchPoint& touch, Engine::SceneObject& touched) override;

 private:
  Utils::Timer _waiter;
};

/// The camera rests while a new building is dragged.
class MapBuildingPlacedState final : public IMapState {
 public:
  void OnStateLoad() override;
  void OnStateExit() override;
};

/// Passes taps on to whoever waits for one.
class MapWaitTouchState final : public MapState {
 public:
  using MapState::MapState;

  void OnTouchMoves(const TouchPoint& touch, Engine::SceneObject& touched) override;
  void OnTouchUp(const TouchPoint& touch, Engine::SceneObject& touched) override;

 private:
  bool _wasMoved = false;
  Utils::Timer _waiter;
};

}  // namespace Quarrow::TileMap::MapStates
