/*
 * Turns a text into a notification event and raises it for whoever listens.
 */
#include "game/ui/common/notifications/Notify.h"

#include "game/events/ScreenEvents.h"
#include "game/services/Dispatch.h"

namespace KT {

void Notify(std::string text) {
  Raise(Events::NotificationEvent::Create(std::move(text)));
}

}  // namespace KT
