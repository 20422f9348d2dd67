#include "game/map/MapServices.h"

#include "engine/scene/Layers.h"
#include "engine/ui/Pointer.h"
#include "framework/map/MapHost.h"
#include "framework/map/touch/TouchDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/map/DeepLink.h"
#include "game/map/buildings/BuildingManager.h"
#include "game/map/dragons/DragonManager.h"
#include "game/map/scene/BuildMapController.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/services/KTPerformanceSettingsManager.h"
#include "game/services/ServiceLocator.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/ui/follow/UIFollowTarget.h"
#include "game/ui/loading/SceneTransitionManager.h"
#include "game/ui/root/GUIController.h"
#include "game/ui/tooltips/TooltipController.h"

namespace KT::BuildMap {
namespace {

/// An alert may lie over everything else, where the loading screen is.
const SceneObject* FindInterfaceAt(Vector2 position) {
  const auto gui = ServiceLocator::GetGUIController();
  const unsigned layers = GUIController::GetHudMask() | Engine::Layers::MaskOf({"LoadingHUD"});
  return gui ? gui->TouchHUDObject(position, layers) : nullptr;
}

/// Bubbles and signs move with the map, so a finger that crosses one must not stop the camera.
bool IsOverHud(Vector2 position) {
  const SceneObject* touched = FindInterfaceAt(position);
  // The shop or the chat may lie in front of the bubble.
  if (touched && touched->FindAbove<UIFollowTarget>()) touched = Engine::Pointer::Get().Find(position);
  return touched && !touched->FindAbove<UIFollowTarget>();
}

void CloseTooltips() {
  const TooltipController* host = TooltipController::GetInstance();
  if (host && (host->TooltipIsShown() || host->IsTooltipExteralShown())) Raise(TouchEvent());
}

}  // namespace

bool IsVisiting() {
  return IsVisitingOtherPlayers();
}

MapServices::MapServices() {
  auto& host = Quarrow::TileMap::MapHost::Get();
  host.IsOverHud = IsOverHud;
  host.IsVisiting = IsVisiting;
  host.TouchBegan = CloseTooltips;
  _touchDispatcher.Make(Engine::kEndless, Engine::Layers::MaskOf({"Tile", "Unit", "Building"})).TouchEnabled =
      [](Vector2 position) { return !FindInterfaceAt(position); };
  _dragonManager.Make();
  _buildingManager.Make();

  BuildMapController::BuildmapIntroMode = BuildMapController::EBuildmapIntroMode::Normal;
  SceneTransitionManager::GetInstance().ReturningToBuildmap.Add({this, &MapServices::LeaveMap});
  ListenForDeepLinks();
}

MapServices::~MapServices() = default;

void MapServices::ListenForDeepLinks() {
  DeepLink::GetInstance().RegisterEventOpenedFromSource(*ServiceLocator::GetAppEvents());
  Listen<Events::AppSuspended>([](const Events::AppSuspended&) { DeepLink::GetInstance().NoteBackground(); });
  Listen<Events::AppResumed>(
      [](const Events::AppResumed&) { DeepLink::GetInstance().OpenAfterBackground(); });
  Listen<Events::IntroFinishedEvent>([](const Events::IntroFinishedEvent&) {
    DeepLink& link = DeepLink::GetInstance();
    if (link.CanExecuteDeepLink(false)) link.OpenView(link.GetViewDeepLink());
  });
}

void MapServices::InitAfterLogin() {
  if (ServiceLocator::GetPerformanceSettingsManager()->GetSettings().ApplyLod) {
    _dragonLODManager = std::make_unique<DragonLODManager>(
        ServiceLocator::GetGameData()->GetGlobals().GetInt("MaxDragonsBeforeCull", 15));
  }
  DeepLink::GetInstance().ForceTouchReceivedEvent.Add(
      {this, [] { DeepLink::GetInstance().OpenAfterBackground(); }});
}

void MapServices::UpdateTouches() {
  _touchDispatcher->Update();
}

void MapServices::UpdateDetail() {
  if (_dragonLODManager && ServiceLocator::GetBuildMapController())
    _dragonLODManager->Update(*_dragonManager);
}

void MapServices::LeaveMap() {
  _buildingManager->Uninitialize();
  _dragonManager->Uninitialize();
}

}  // namespace KT::BuildMap
