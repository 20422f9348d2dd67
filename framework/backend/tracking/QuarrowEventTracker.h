#pragma once

#include <array>
#include <vector>

#include "engine/core/Ref.h"
#include "framework/core/DateTime.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/tracking/Event.h"
#include "framework/tracking/IEventTracker.h"

namespace Quarrow::AppEvents {
class AppSource;
class IAppEvents;
}  // namespace Quarrow::AppEvents
namespace Quarrow::Crash {
class IBreadcrumbManager;
}
namespace Quarrow::Hardware {
struct IDeviceInfo;
}
namespace Quarrow::Login {
class ILoginData;
}
namespace Quarrow::Network {
class HttpResponse;
class IHttpClient;
class IHttpConnection;
}  // namespace Quarrow::Network
namespace Quarrow::ServerSync {
class ICommandQueue;
}

namespace Quarrow::ServerEvents {

/// Times are in seconds.
struct EventTrackerSettings {
  /// How long the backend may stay out of reach before that is an error; 0 for ever.
  int MaxOutOfSyncInterval = 0;
  int SendInterval = 5;
  /// For requests to which the login gives none.
  float Timeout = 30;
  float BackoffMultiplier = 1.1f;
};
BOOST_DESCRIBE_STRUCT(EventTrackerSettings, (),
                      (MaxOutOfSyncInterval, SendInterval, Timeout, BackoffMultiplier))

/// Delivers the player's events as commands, and all others in batches of their own.
///
/// A send posts up to two batches: the events that need no session, and the numbered ones that do. Events
/// stay until the backend has answered for them; while it is out of reach, they are sent less and less often.
/// The tracker also notes the app's own moments, such as "game.start".
class QuarrowEventTracker final : public IEventTracker, public Utils::IUpdateable, public Engine::Watched {
 public:
  static constexpr const char* TrackingAuthorizedUri = "track";
  static constexpr const char* TrackingUnautorizedUri = "unauthorized/track";
  static constexpr int SessionLostErrorStatusCode = 482;
  static constexpr int StartEventNum = 1;

  /// Any of them may be absent, except the HTTP client once there is something to send.
  struct Services {
    Engine::Ref<Network::IHttpClient> HttpClient;
    Engine::Ref<Login::ILoginData> LoginData;
    Engine::Ref<Hardware::IDeviceInfo> DeviceInfo;
    Engine::Ref<ServerSync::ICommandQueue> CommandQueue;
    Engine::Ref<Crash::IBreadcrumbManager> BreadcrumbManager;
  };

  /// Without a scheduler it sends on demand only.
  QuarrowEventTracker(Utils::IUpdateScheduler* scheduler, bool autoStart,
                      const EventTrackerSettings& settings = {});

  /// Patterns for the names of the events that are sent without a session.
  std::vector<std::string> UnauthorizedEvents = {"game.start",   "game.open",   "game.background",
                                                 "game.loading", "game.loaded", "game.restart",
                                                 "errors.*"};
  /// The backend has gone out of reach, or come back.
  Engine::Event<> SyncChange;

  void SetServices(Services services) { _services = std::move(services); }
  /// The tracker starts when the game has loaded, and sends before a pause and before a restart.
  void SetAppEvents(AppEvents::IAppEvents* appEvents);
  /// Of the last `SyncChange`, by the device's clock.
  std::int64_t GetSyncTimestamp() const { return _syncTimestamp; }
  Utils::LocalDateTime GetSyncTime() const;

  void Start() override;
  void Stop() override;
  void Reset() override;
  void Dispose() override;
  bool Send() override;
  /// The periodic send.
  void Update() override;

  void TrackSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                        const ErrorDelegate& del = {}) override;
  void TrackUrgentSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                              const ErrorDelegate& del = {}) override;
  void TrackEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data = {},
                  const ErrorDelegate& del = {}) override;
  void TrackFunnel(const FunnelOperation& op) override;
  void TrackLevelUp(int lvl, const std::shared_ptr<AttrDic>& data = {}) override;
  void TrackResource(const ResourceOperation& op) override;

 private:
  enum class Road : int { Unauthorized, Authorized };
  using Batch = std::vector<std::shared_ptr<Event>>;
  using Action = Engine::Callback<void()>;

  Road GetRoad(const std::string& eventName) const;
  Batch& GetPending(Road road) { return _pendingEvents[static_cast<std::size_t>(road)]; }
  Event& Enqueue(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                 const ErrorDelegate& del);
  std::shared_ptr<AttrDic> Complete(const std::shared_ptr<AttrDic>& data) const;

  Batch TakeBatch(Road road);
  void SendBatch(Road road, Action done);
  void OnResponse(const Network::HttpResponse& response, Road road, const Batch& batch);
  bool CheckSync(const Network::HttpResponse& response);
  void OnSent();
  void ReportError(EventTrackerErrorType type, const Base::Error& error) const;

  void OnOpenedFromSource(const AppEvents::AppSource& source);
  void TrackBackground() { TrackSystemEvent("game.background"); }
  void SendBeforePause() { Send(); }
  void OnGameWasLoaded();
  void TrackRestart() { TrackSystemEvent("game.restart"); }
  void SendBeforeRestart();

  EventTrackerSettings _settings;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Services _services;

  /// By the road that they take.
  std::array<Batch, 2> _pendingEvents;
  int _nextEventNum = StartEventNum;
  bool _gameStartTracked = false;
  bool _gameLoadedTracked = false;

  bool _running = false;
  bool _sending = false;
  bool _sendPending = false;
  /// How many periodic sends are left out after each one, and how many of these are still to come.
  int _pause = 0;
  int _pauseLeft = 0;
  /// Of the last authorized batch.
  std::shared_ptr<Network::IHttpConnection> _httpConn;
  float _currentTimeout;

  bool _synced = true;
  std::int64_t _syncTimestamp = 0;
  std::int64_t _lastSendTimestamp = 0;
};

}  // namespace Quarrow::ServerEvents
