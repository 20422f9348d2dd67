/*
 * Waits for the container to resolve a manager, then connects it to the event tracker and the
 * app's events.
 */
#include "framework/services/crosspromotion/CrossPromotionInstaller.h"

#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crosspromotion/CrossPromotionManager.h"

namespace Quarrow::CrossPromotion {

void CrossPromotionInstaller::InstallBindings() {
  Listen<CrossPromotionManager>(GetContainer()).WhenResolved({this, &CrossPromotionInstaller::SetupManager});
}

void CrossPromotionInstaller::SetupManager(CrossPromotionManager* manager) {
  using ServerEvents::IEventTracker;
  // Resolved here rather than in InstallBindings, so a tracker that is bound after this installer
  // has run is still found.
  auto* tracker = Resolve<IEventTracker>(GetContainer());
  Engine::Require(manager)->TrackSystemEvent = {tracker, &IEventTracker::TrackSystemEvent};
  manager->TrackUrgentSystemEvent = {tracker, &IEventTracker::TrackUrgentSystemEvent};
  manager->SetAppEvents(Resolve<AppEvents::IAppEvents>(GetContainer()));
}

}  // namespace Quarrow::CrossPromotion
