#pragma once

#include "framework/events/EventDispatcher.h"
#include "game/events/AppEvents.h"

namespace Quarrow::ServerEvents {
class IEventTracker;
}

namespace KT::Tracking {

/// Tracks the connection errors and the logged exceptions that happen between the battle button and the end
/// of the battle. It listens for as long as it lives.
class BattleErrorTracker final : public Engine::Watched {
 public:
  /// A longer detail is cut.
  static constexpr int MaxDetailLines = 5;

  BattleErrorTracker(Quarrow::ServerEvents::IEventTracker& tracker,
                     Quarrow::ScriptEvents::IEventDispatcher& dispatcher);

  /// A negative code is left out.
  void TrackError(const std::string& message, const std::string& detail, int code);
  void TrackException(const std::string& message, const std::string& detail);

 private:
  void OnConnectionError(const Common::Events::NetworkConnectionErrorEvent& event);
  void OnLog(const Common::Events::EventLog& event);

  Quarrow::ServerEvents::IEventTracker& _tracker;
};

}  // namespace KT::Tracking
