#pragma once

#include <memory>

#include "engine/core/Event.h"

namespace Quarrow::ScriptEvents {
class IEventDispatcher;
}
namespace Quarrow::ServerEvents {
struct FunnelOperation;
class IEventTracker;
}  // namespace Quarrow::ServerEvents

namespace KT {

/// The game's analytics. Nobody calls it to track something: it listens to the game's events, turns them into
/// those of the event tracker, and adds the player's level, league and purse to each.
class TrackingManager final : public Engine::Watched {
 public:
  TrackingManager();
  ~TrackingManager() override;

  /// Listens until the game restarts. `gameStateLoaded` is raised when the player's state has been read. The
  /// app's events, and the connection if there is one, are taken from the service locator.
  void Init(Engine::Event<>& gameStateLoaded, Quarrow::ScriptEvents::IEventDispatcher& eventDispatcher,
            Quarrow::ServerEvents::IEventTracker& eventTracker);
  void Deinit();

  /// Whether the step was tracked. Levels and tutorials share one count, which never goes back; steps of the
  /// type "initial" stand outside it.
  bool TrackFunnel(const Quarrow::ServerEvents::FunnelOperation& op);

 private:
  class Session;
  std::shared_ptr<Session> _session;
};

}  // namespace KT
