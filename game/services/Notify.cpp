#include "game/services/Notify.h"

#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"

namespace KT {

void Notify(std::string text) {
  Raise(Events::NotificationEvent::Create(std::move(text)));
}

}  // namespace KT
