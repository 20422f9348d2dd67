#include "game/map/scene/MapScreens.h"

#include "game/events/AppEvents.h"
#include "game/services/Dispatch.h"
#include "game/services/ServiceLocator.h"

namespace KT::BuildMap::MapScreens {

void ShowAfterIntro() {
  // Without social accounts there is no switch between them to settle.
  if (!ServiceLocator::GetSocialManager()) Raise(Events::IntroFinishedEvent());
}

bool IsAccountSettled() {
  return true;
}

void OpenCollection() {}

}  // namespace KT::BuildMap::MapScreens
