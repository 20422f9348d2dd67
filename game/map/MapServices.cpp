#include "game/map/MapServices.h"

#include "engine/scene/Layers.h"
#include "framework/map/MapHost.h"
#include "framework/map/touch/TouchDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/map/DeepLink.h"
#include "game/map/scene/BuildMapController.h"
#include "game/services/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/services/boot/GameManager.h"
#include "game/services/scenes/SceneTransitionManager.h"
#include "game/ui/common/root/GUIController.h"
#include "game/ui/common/tooltips/TooltipController.h"

namespace KT::BuildMap {
namespace {

bool IsOverHud(Vector2 position) {
  const auto gui = ServiceLocator::GetGUIController();
  return gui && gui->TouchHUD(position);
}

void CloseTooltips() {
  const TooltipController* host = TooltipController::GetInstance();
  if (host && (host->TooltipIsShown() || host->IsTooltipExteralShown())) Raise(TouchEvent());
}

}  // namespace

bool IsVisiting() {
  return GameManager::GetInstance()->IsVisitingOtherPlayers();
}

MapServices::MapServices() {
  auto& host = Quarrow::TileMap::MapHost::Get();
  host.IsOverHud = IsOverHud;
  host.IsVisiting = IsVisiting;
  host.TouchBegan = CloseTooltips;
  _touchDispatcher.Make(Engine::kEndless, Engine::Layers::MaskOf({"Tile", "Unit", "Building"})).TouchEnabled =
      [](Vector2 position) { return !IsOverHud(position); };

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
    if (link.CanExecuteDeepLink(false)) ServiceLocator::GetGUIController()->OpenView(link.GetViewDeepLink());
  });
}

void MapServices::InitAfterLogin() {
  DeepLink::GetInstance().ForceTouchReceivedEvent.Add(
      {this, [] { DeepLink::GetInstance().OpenAfterBackground(); }});
}

void MapServices::UpdateTouches() {
  _touchDispatcher->Update();
}

void MapServices::UpdateDetail() {}

void MapServices::LeaveMap() {}

}  // namespace KT::BuildMap
