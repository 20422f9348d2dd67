#include "game/map/DeepLink.h"

#include "engine/scene/World.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/map/buildings/BuildingController.h"
#include "game/map/scene/BuildMapController.h"
#include "game/map/scene/MapScreens.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

Routine OpenAtEndOfFrame(DeepLink::GameView view) {
  co_yield EndOfFrame{};
  const auto map = ServiceLocator::GetBuildMapController();
  // What has waited for the map may have opened in this frame.
  if (!map || ServiceLocator::GetGUIController()->IsAnyViewOpen()) co_return;
  if (view == DeepLink::GameView::VUZAZOZUZAR) BuildMap::MapScreens::OpenCollection();
  if (view != DeepLink::GameView::CASTLE) co_return;
  if (BuildMap::TileMap::BuildingController* castle = map->GetHeadquarterController())
    castle->SelectAndPanZoom();
}

}  // namespace

DeepLink& DeepLink::GetInstance() {
  return Engine::World::Get().GetPart<DeepLink>();
}

void DeepLink::RegisterEventOpenedFromSource(Quarrow::AppEvents::IAppEvents& appEvents) {
  if (std::exchange(_isRegistered, true)) return;
  appEvents.OpenedFromSource.Add({this, &DeepLink::OnOpenedFromSource});
  if (const auto* source = appEvents.GetSource()) OnOpenedFromSource(*source);
}

void DeepLink::OnOpenedFromSource(const Quarrow::AppEvents::AppSource& source) {
  for (const auto& [name, value] : source.GetParameters()) {
    if (name == EVENT_TYPE) PrepareDeepLink(value);
  }
}

void DeepLink::PrepareDeepLink(std::string_view deepLink) {
  if (deepLink != VUZAZOZUZAR_ID && deepLink != TOWNHALL_ID) return;
  _deepLinkView = deepLink == TOWNHALL_ID ? GameView::CASTLE : GameView::VUZAZOZUZAR;
  ForceTouchReceivedEvent();
}

bool DeepLink::CanExecuteDeepLink(bool isComingFromBackground) const {
  if (!IsThereDeepLink() || IsTutorialRunning()) return false;
  if (!isComingFromBackground) return true;
  const auto map = ServiceLocator::GetBuildMapController();
  return map && map->IsMapStable() && !BuildMap::IsVisiting() &&
         !ServiceLocator::GetGUIController()->IsAnyViewOpen();
}

DeepLink::GameView DeepLink::GetViewDeepLink() {
  return CanExecuteDeepLink(false) ? std::exchange(_deepLinkView, GameView::NONE) : _deepLinkView;
}

void DeepLink::ForceExecuteDeepLink(bool isComingFromBackground) {
  if (CanExecuteDeepLink(isComingFromBackground)) OpenView(_deepLinkView);
  _deepLinkView = GameView::NONE;
}

void DeepLink::OpenView(GameView view) {
  ServiceLocator::GetGUIController()->Run(OpenAtEndOfFrame(view));
}

void DeepLink::OpenAfterBackground() {
  if (_hasBeenInBackground) ForceExecuteDeepLink(true);
}

void DeepLink::ShowNotificationWhenCityLoaded(std::string text) {
  // The listener holds its own guard, and is dropped once that is gone.
  const auto once = Make<Watched>();
  Listen<Events::IntroFinishedEvent>({once.get(), [once, text](const Events::IntroFinishedEvent&) {
                                        once->MarkGone();
                                        Notify(Localize(text));
                                      }});
}

}  // namespace KT
