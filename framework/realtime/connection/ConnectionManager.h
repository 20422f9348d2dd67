#pragma once

#include <deque>
#include <optional>
#include <variant>
#include <vector>

#include "engine/core/Event.h"
#include "framework/core/scheduling/ScheduledAction.h"
#include "framework/realtime/connection/ConnectionManagerConfig.h"
#include "framework/realtime/wamp/WAMPRequest.h"
#include "framework/realtime/websocket/IWebSocketClient.h"

namespace Quarrow::AppEvents {
class IAppEvents;
}
namespace Quarrow::Hardware {
struct IDeviceInfo;
}
namespace Quarrow::Locale {
class Localization;
}
namespace Quarrow::Login {
class ILoginData;
}
namespace Quarrow::Social {
struct IPlayerData;
}
namespace Quarrow::WAMP {
class WAMPConnection;
}

namespace Quarrow::Connection {

/// The game's one WAMP session, which carries matchmaking, alliances, donations, gifts and chat. Once it is
/// connected it stays so: it pings, notices a loss and joins again, until `Disconnect`.
///
/// Calls and publications wait in a queue for the next frame in which the session is joined. Without a
/// session id, that is before the first join and after a goodbye, they fail at once with
/// `ErrorCodes::NoSession`.
class ConnectionManager final : public Network::INetworkClientDelegate,
                                public Utils::IUpdateable,
                                public virtual IDisposable,
                                public Engine::Watched {
 public:
  using Error = Base::Error;
  using Args = WAMP::Args;
  using Kwargs = WAMP::Kwargs;
  /// Takes one of `NotificationType`, the topic and the content.
  using NotificationReceivedDelegate = Engine::Event<int, const std::string&, const Kwargs&>;

  /// Who the session says it is.
  struct UserData {
    std::uint64_t UserId = 0;
    std::string SecurityToken;
    std::string PrivilegeToken;
  };

  /// The topic with which the player's own notifications arrive.
  static constexpr char NotificationTopicType[] = "notification";

  /// The socket must outlive the manager.
  explicit ConnectionManager(Network::IWebSocketClient& client, const ConnectionManagerConfig& config = {});
  ~ConnectionManager() override;

  /// The socket is open; the session isn't joined yet.
  Engine::Event<> OnConnectionStablished;
  /// The "services" of the router's welcome, just before `OnConnected`.
  Engine::Event<const Kwargs&> OnProcessServices;
  Engine::Event<> OnConnected;
  Engine::Event<> OnClosed;
  Engine::Event<const Error&> OnError;
  Engine::Event<const Error&> OnRPCError;
  NotificationReceivedDelegate OnNotificationReceived;
  /// What the backend kept while the player was away, at each join.
  NotificationReceivedDelegate OnPendingNotification;

  /// Null where the socket is connected or connecting already.
  std::shared_ptr<WAMP::StartRequest> Connect() { return Reconnect(); }
  std::shared_ptr<WAMP::StartRequest> Reconnect();
  void Disconnect();
  void Dispose() override;
  /// While somebody waits for the backend to speak first, a dead connection is noticed sooner.
  void SetIsAwaited(bool value);

  /// Null where the request was refused. Arguments and handler may be null.
  std::shared_ptr<WAMP::CallRequest> Call(const std::string& procedure, const Args& args,
                                          const Kwargs& kwargs, WAMP::HandlerCall onResult);
  /// Asks for an acknowledgement where there is a handler.
  std::shared_ptr<WAMP::PublishRequest> Publish(const std::string& topic, const Args& args,
                                                const Kwargs& kwargs, WAMP::OnPublished onComplete);
  /// Passes the events of a subscription that the router made by itself to `OnNotificationReceived`, until
  /// the session ends.
  void AutosubscribeToTopic(const std::string& topic, const WAMP::Subscription& subscription);
  /// Before the session ends. The router isn't told.
  void ForgetSubscription(std::int64_t id);
  /// What the game's procedures answer with stands under "result"; empty where a reply has none.
  static Kwargs GetResult(const Kwargs& reply);

  /// Whether the session is joined.
  bool IsConnected() const { return _joined; }
  bool IsSocketConnected() const { return _socket.IsConnected(); }
  bool IsSocketConnecting() const { return _socket.IsConnecting(); }
  bool IsSocketInStandby() const { return _socket.IsInStandby(); }
  const std::vector<std::string>& GetUrls() const { return _socket.GetUrls(); }
  /// Ends the present session; one that is wanted is joined again at the new addresses.
  void SetUrls(std::vector<std::string> urls);
  std::string GetConnectedUrl() const { return _socket.GetConnectedUrl(); }
  /// Seconds for which a caller might wait. Nothing here ends a call after them.
  float GetRPCTimeout() const { return _config.RPCTimeout * static_cast<float>(_config.RPCRetries + 1); }

  const ConnectionManagerConfig& GetConfig() const { return _config; }
  /// Throws for null.
  void SetConfig(const ConnectionManagerConfig* value);
  void SetAppEvents(AppEvents::IAppEvents* value);
  void SetScheduler(Utils::IUpdateScheduler* value);
  bool IsDebugEnabled() const;
  void SetDebugEnabled(bool value);
  // These stay their owners', who withdraw one that goes before the manager.
  Login::ILoginData* GetLoginData() const { return _loginData; }
  void SetLoginData(Login::ILoginData* value) { _loginData = value; }
  Locale::Localization* GetLocalization() const { return _localization; }
  void SetLocalization(Locale::Localization* value) { _localization = value; }
  Hardware::IDeviceInfo* GetDeviceInfo() const { return _deviceInfo; }
  void SetDeviceInfo(Hardware::IDeviceInfo* value) { _deviceInfo = value; }
  /// The local player, for the chat rooms.
  Social::IPlayerData* GetPlayerData() const { return _playerData.Get(); }
  void SetPlayerData(Engine::Ref<Social::IPlayerData> value) { _playerData = std::move(value); }
  /// Greets in place of the player who is logged in.
  const std::optional<UserData>& GetForcedUser() const { return _forcedUser; }
  void SetForcedUser(std::optional<UserData> value) { _forcedUser = std::move(value); }

  void Update() override;

  void OnClientConnected() override;
  void OnClientDisconnected() override { EndSession(); }
  void OnMessageReceived(const Network::NetworkMessageData&) override {}
  void OnNetworkError(const Error& error) override;

 private:
  using PendingRequest =
      std::variant<std::shared_ptr<WAMP::PublishRequest>, std::shared_ptr<WAMP::CallRequest>>;

  void SchedulePing();
  void UnschedulePing();
  /// Connects again where the connection is lost, or nobody answers the greeting.
  void Check();
  void Ping();
  void SendHello();
  void OnJoined(const Error& error, std::int64_t sessionId, const Kwargs& details);
  void ProcessNotificationTopics(const WAMP::AttrDic& notification);
  void ProcessPendingNotifications(const WAMP::AttrDic& notification);
  void CloseSocket();
  void EndSession();
  void OnGameWasLoaded();
  void OnWillGoBackground() { _socket.OnWillGoBackground(); }
  void OnWasOnBackground() { _socket.OnWasOnBackground(); }
  void LeaveAppEvents();

  Network::IWebSocketClient& _socket;
  std::unique_ptr<WAMP::WAMPConnection> _connection;
  ConnectionManagerConfig _config;
  Engine::Ref<AppEvents::IAppEvents> _appEvents;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  Login::ILoginData* _loginData = nullptr;
  Locale::Localization* _localization = nullptr;
  Hardware::IDeviceInfo* _deviceInfo = nullptr;
  Engine::Ref<Social::IPlayerData> _playerData;
  std::optional<UserData> _forcedUser;
  std::shared_ptr<Utils::ScheduledAction> _pingUpdate;
  std::shared_ptr<Utils::ScheduledAction> _reconnectUpdate;
  std::deque<PendingRequest> _pendingRequests;
  std::vector<std::int64_t> _automaticSubscriptions;
  /// The connection is wanted.
  bool _active = false;
  bool _isAwaited = false;
  bool _joined = false;
  /// Seconds for which the socket has been open without a session.
  float _greetingTime = 0;
  /// The socket was asked to connect, and `OnClosed` hasn't been raised since.
  bool _owesClosed = false;
};

}  // namespace Quarrow::Connection
