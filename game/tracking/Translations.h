#pragma once

#include "framework/events/EventDispatcher.h"
#include "game/model/resources/Resource.h"

namespace Quarrow::ServerEvents {
class IEventTracker;
}
namespace KT::Common::Events {
struct CardsUpdateEvent;
}

/// The game events that become analytics events just as they are, whatever happened before.
namespace KT::Tracking {

using Quarrow::ServerEvents::IEventTracker;

/// Listens to all of them for as long as `guard` lives, which the tracker outlives.
void AddTranslations(Quarrow::ScriptEvents::IEventDispatcher& dispatcher, IEventTracker& tracker,
                     Engine::Watched& guard);

void TrackCardsUpdate(IEventTracker& tracker, const Common::Events::CardsUpdateEvent& event);

/// "gold", "cash", "xp" or "hammers"; empty for any other resource.
const char* GetResourceToAttrKey(Model::Game::Resource::Type type);

}  // namespace KT::Tracking
