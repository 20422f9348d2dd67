#pragma once

#include <optional>

#include "framework/core/DateTime.h"
#include "framework/events/EventDispatcher.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/MapEvents.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Connection {
class ConnectionManager;
}
namespace Quarrow::ServerEvents {
class IEventTracker;
}

/// Each of these follows a sequence of steps and tracks how long they took. It listens for as long as it
/// lives.
namespace KT::Tracking {

using Quarrow::AppEvents::IAppEvents;
using Quarrow::ScriptEvents::IEventDispatcher;
using Quarrow::ServerEvents::IEventTracker;

/// "game.steps_load": from the attempt to log in until the first scene is ready.
class LoadingStepsTracker final : public Engine::Watched {
 public:
  LoadingStepsTracker(IEventTracker& tracker, IEventDispatcher& dispatcher);

 private:
  void OnTryLogin(const Common::Events::TryLoginEvent&);
  void OnStartParsing(const Common::Events::StartParsingEvent&);
  void OnEndParsing(const Common::Events::EndParsingEvent& event);
  void OnFirstSceneLoaded(const Common::Events::PostFirstSceneLoadedEvent&);
  void OnStartPreload(const Common::Events::MapStartPreloadAssetsEvent&);
  void OnSceneReady(const Common::Events::SceneLoadedEvent&);

  /// The seconds since the last call.
  double TakeLap();
  void TrackStep(int id, const char* type, double seconds);

  IEventTracker& _tracker;
  bool _isInitialLoad = false;
  /// By the device's clock, since the login moves the server's.
  double _lastStepTime = 0;
  double _loginDuration = 0;
  double _gameDataParsingDuration = 0;
  double _userDataParsingDuration = 0;
};

/// "battle.steps": from the battle button to the end of the battle. The step at which the player leaves the
/// app is tracked once more.
class BattleStepsTracker final : public Engine::Watched {
 public:
  BattleStepsTracker(IEventTracker& tracker, IEventDispatcher& dispatcher, IAppEvents& appEvents);

 private:
  using Step = Common::Events::MatckmakerStateChangedEvent;

  void TrackStep(const Step& step);
  void OnWillGoBackground();

  IEventTracker& _tracker;
  std::optional<Step> _lastStep;
  Quarrow::Utils::DateTime _lastStepTime;
};

/// "websocket.steps": the connection for chat and matchmaking across trips to the background. Nothing is
/// tracked until it has joined for the first time.
class WebsocketTracksController final : public Engine::Watched {
 public:
  WebsocketTracksController(IEventTracker& tracker, IAppEvents& appEvents,
                            Quarrow::Connection::ConnectionManager* connection);

 private:
  void OnWillGoBackground();
  void OnConnectionStablished();
  void OnConnected();
  void OnClosed();
  void TrackSinceLast(int id, const char* name);
  void TrackStep(int id, const char* name, double seconds);

  IEventTracker& _tracker;
  bool _isTracking = false;
  bool _isConnected = false;
  double _lastStepTime = 0;
  /// A new one for each trip to the background.
  std::string _currentWebsocketId;
};

}  // namespace KT::Tracking
