#include "game/ui/popups/base/MapBehind.h"

#include "framework/map/tilemap/MapTouchController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/common/root/GUIController.h"

namespace KT::MapBehind {

void Rest() {
  const auto gui = ServiceLocator::GetGUIController();
  gui->IgnoreBuildmapInput(true);
  gui->ShowHUD(true);
  gui->HideXP(TypeTransition::CHANGE_LAYER_PANEL);
  if (const auto map = ServiceLocator::GetBuildMapController()) map->GetMapTouchController().Unselect();
}

void Wake() {
  const auto gui = ServiceLocator::GetGUIController();
  // A restart has taken the interface away.
  if (!gui) return;
  gui->ShowHUD(true);
  gui->ShowRightElements();
  gui->ShowBottomHUD();
  gui->IgnoreBuildmapInput(false);
}

void WakeUnlessCovered() {
  GUIController& gui = *ServiceLocator::GetGUIController();
  // The last view that closes gives the map its touches back.
  if (gui.IsAnyViewOpen()) return gui.IgnoreBuildmapInput(false);
  Wake();
  gui.ShowXP(TypeTransition::CHANGE_LAYER_PANEL);
}

}  // namespace KT::MapBehind
