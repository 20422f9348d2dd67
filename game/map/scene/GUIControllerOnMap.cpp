// The part of the interface root that needs the home map.

#include "framework/core/Log.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/MapTouchController.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/BuildMapStatesController.h"
#include "game/map/scene/MapScreens.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/root/GUIController.h"

namespace KT::BuildMap::Services {

bool GUIController::IsInputDisabled() const {
  return ServiceLocator::GetBuildMapController()->GetMapTouchController().IsBlockSelection();
}

void GUIController::ZoomMapOut() const {
  if (auto* states = ServiceLocator::GetBuildMapController()->GetBuildMapStatesController())
    states->GetStateMachine().ChangeToStateWithTransition(
        BuildMapStatesController::Transition::ON_MAP_ZOOM_START);
}

Vector3 GUIController::ConvertMapPointToViewportPoint(const Vector3& position) {
  return Engine::Require(CameraManager::GetCurrentCamera())->WorldToView(position);
}

void GUIController::OpenView(GameView view) {
  Run(DelayedOpenView(view));
}

Routine GUIController::DelayedOpenView(GameView view) {
  co_yield EndOfFrame{};
  const auto map = ServiceLocator::GetBuildMapController();
  // What has waited for the map may have opened in this frame.
  if (!map || IsAnyViewOpen()) co_return;
  switch (view) {
    case GameView::NONE:
      co_return;
    case GameView::CASTLE:
      if (BuildingController* castle = map->GetHeadquarterController()) castle->SelectAndPanZoom();
      co_return;
    case GameView::VUZAZOZUZAR:
      MapScreens::OpenCollection();
      co_return;
  }
  LOG_E("GameView type '" + std::to_string(static_cast<int>(view)) + "' not supported!");
}

}  // namespace KT::BuildMap::Services
