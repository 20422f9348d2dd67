#pragma once

#include "framework/map/tilemap/MapTouchController.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::MapTouchStates {

/// The touch controller of the home map. Only single fingers count, a drag of the camera is no tap, and a
/// building that cancels the finger when it hears of the tap isn't selected.
class KTMapTouchController final : public MapTouchController {
 public:
  struct KTState {
    /// The player is asked to pick a building.
    static constexpr Id BUILDING_SELECT = 100;
  };
  struct KTTransition {
    static constexpr Id ON_BUILDING_SELECT_START = 100, ON_BUILDING_SELECT_END = 101,
                        ON_BUILDING_SELECT_CANCEL = 102;
  };

  void ChangeToBuildingSelectState() { GetStateMachine().ChangeToState(KTState::BUILDING_SELECT); }
  /// Hears each building that is picked, and says whether that will do.
  void SetBuildingSelectCallback(Callback<bool(BuildingController&)> callback) {
    _picked = std::move(callback);
  }
  /// Whether one that will do ends the picking; true at first.
  void SetForceIdleAfterBuildingTouch(bool forceIdle) { _forceIdle = forceIdle; }
  void Pick(BuildingController& building) {
    if (_picked(building) && _forceIdle) ForceIdleState();
  }

 private:
  void InitStateMachine() override;
  std::shared_ptr<Quarrow::TileMap::MapStates::IMapState> CreateState(Id state) override;

  Callback<bool(BuildingController&)> _picked;
  bool _forceIdle = true;

  BOOST_DESCRIBE_CLASS(KTMapTouchController, (MapTouchController), (), (), ())
};

}  // namespace KT::BuildMap::MapTouchStates
