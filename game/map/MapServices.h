#pragma once

#include "game/map/Forward.h"
#include "game/utils/Service.h"

namespace KT {
class DragonLODManager;
}

namespace KT::BuildMap {

/// The services of the home map that outlast its scene, from one start-up to the next restart. It also
/// answers what the framework's map asks of the game, and opens deep links.
class MapServices final : public Watched {
 public:
  MapServices();
  ~MapServices() override;

  void InitAfterLogin();
  // The two steps of a frame.
  void UpdateTouches();
  void UpdateDetail();
  /// Ends the work of buildings and dragons, whose scene is about to be left.
  void LeaveMap();

 private:
  void ListenForDeepLinks();

  Owned<Quarrow::Touches::TouchDispatcher> _touchDispatcher;
  Owned<DragonManager> _dragonManager;
  Owned<BuildingManager> _buildingManager;
  /// Only where the device is to use levels of detail.
  std::unique_ptr<DragonLODManager> _dragonLODManager;
};

}  // namespace KT::BuildMap
