#pragma once

#include "framework/events/EventDispatcher.h"
#include "game/utils/Service.h"

namespace KT::Common::Events {}

/// The game's events, on the dispatcher of the present start-up:
///
///     Raise(Events::PopupOpenedEvent());
///     Listen<Events::LevelUpEvent>({this, &Hud::OnLevelUp});
///
/// Between a clean-up and the next start-up there is no dispatcher, and these do nothing. A listener falls
/// silent with its receiver, so only one that outlives its interest has to stop listening.
namespace KT {

namespace Events = Common::Events;

inline void Raise(const Quarrow::ScriptEvents::AnyEvent& event) {
  if (const Service<Quarrow::ScriptEvents::EventDispatcher> dispatcher; dispatcher) dispatcher->Raise(event);
}

template <class T>
void Listen(Engine::Callback<void(const T&)> listener) {
  if (const Service<Quarrow::ScriptEvents::EventDispatcher> dispatcher; dispatcher)
    Quarrow::ScriptEvents::AddListener<T>(*dispatcher, std::move(listener));
}

template <class T>
void StopListening(Engine::Callback<void(const T&)> listener) {
  if (const Service<Quarrow::ScriptEvents::EventDispatcher> dispatcher; dispatcher)
    Quarrow::ScriptEvents::RemoveListener<T>(*dispatcher, std::move(listener));
}

}  // namespace KT
