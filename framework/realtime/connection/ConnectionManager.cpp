#include "framework/realtime/connection/ConnectionManager.h"

#include <limits>

#include "engine/core/Console.h"
#include "engine/net/Uri.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/GenericData.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/Log.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/realtime/wamp/WAMPConnection.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/locale/Localization.h"

namespace Quarrow::Connection {

using Attributes::Attr;
using Attributes::AttrDic;

namespace {

constexpr char kNotificationTopicName[] = "notifications";
/// In seconds. The socket pings by itself where one isn't answered.
constexpr float kAwaitedPingInterval = 3;
/// In seconds. A gateway may keep the socket open, and answer its pings, for a router that isn't there.
constexpr float kLongestGreeting = 120;
/// Before everybody who may want to send something.
constexpr int kBackgroundPriority = std::numeric_limits<int>::max();

}  // namespace

ConnectionManager::ConnectionManager(Network::IWebSocketClient& client, const ConnectionManagerConfig& config)
    : _socket(client), _config(config) {
  // The manager hears of the socket before the session does.
  client.AddDelegate(this);
  _connection = std::make_unique<WAMP::WAMPConnection>(client);
  _connection->OnGoodbye.Add({this, &ConnectionManager::CloseSocket});
}

ConnectionManager::~ConnectionManager() = default;

void ConnectionManager::Dispose() {
  Disconnect();
  SetAppEvents(nullptr);
  if (_pingUpdate) _pingUpdate->Dispose();
  if (_reconnectUpdate) _reconnectUpdate->Dispose();
  _pingUpdate = _reconnectUpdate = nullptr;
}

// ---- settings ----

void ConnectionManager::SetConfig(const ConnectionManagerConfig* value) {
  if (!value) throw Engine::InvalidOperationError("ConnectionManager Config cannot be null");
  _config = *value;
  if (_active) SchedulePing();
}

void ConnectionManager::SetScheduler(Utils::IUpdateScheduler* value) {
  if (_scheduler) _scheduler->Remove(this);
  _scheduler = value;
  if (value) Utils::UpdateSchedulerExtension::Add(*value, this);
}

bool ConnectionManager::IsDebugEnabled() const {
  return _connection->IsDebug();
}

void ConnectionManager::SetDebugEnabled(bool value) {
  _connection->SetDebug(value);
}

void ConnectionManager::SetUrls(std::vector<std::string> urls) {
  _socket.SetUrls(std::move(urls));
  CloseSocket();
  if (_active) Reconnect();
}

void ConnectionManager::SetAppEvents(AppEvents::IAppEvents* value) {
  LeaveAppEvents();
  _appEvents = value;
  if (!value) return;
  value->GetGameWasLoaded().Add(0, {this, &ConnectionManager::OnGameWasLoaded});
  value->GetGameWillRestart().Add(0, {this, &ConnectionManager::Disconnect});
  value->GetWillGoBackground().Add(kBackgroundPriority, {this, &ConnectionManager::OnWillGoBackground});
  value->GetWasOnBackground().Add(kBackgroundPriority, {this, &ConnectionManager::OnWasOnBackground});
  value->WasCovered.Add({this, &ConnectionManager::OnWasOnBackground});
}

void ConnectionManager::LeaveAppEvents() {
  if (!_appEvents) return;
  using AppEvents::Action;
  _appEvents->GetGameWasLoaded().Remove(Action(this, &ConnectionManager::OnGameWasLoaded));
  _appEvents->GetGameWillRestart().Remove(Action(this, &ConnectionManager::Disconnect));
  _appEvents->GetWillGoBackground().Remove(Action(this, &ConnectionManager::OnWillGoBackground));
  _appEvents->GetWasOnBackground().Remove(Action(this, &ConnectionManager::OnWasOnBackground));
  _appEvents->WasCovered.Remove({this, &ConnectionManager::OnWasOnBackground});
}

void ConnectionManager::OnGameWasLoaded() {
  const auto data = _loginData ? _loginData->GetData() : nullptr;
  if (!data || !data->Social) return;
  // The game goes on without an address that can't be read, and without any, if need be.
  std::vector<std::string> urls = data->Social->WebSocketUrls;
  std::erase_if(urls, [](const std::string& url) {
    const bool isReadable = Engine::Uri::TryParse(url).has_value();
    if (!isReadable) LOG_E("The login named a WebSocket at \"" + url + "\", which is no address");
    return !isReadable;
  });
  if (!urls.empty() && urls != GetUrls()) SetUrls(std::move(urls));
}

// ---- the socket ----

std::shared_ptr<WAMP::StartRequest> ConnectionManager::Reconnect() {
  // The router's answer to a goodbye isn't waited for once a new session is wanted.
  if (!_active && _owesClosed) CloseSocket();
  if (IsSocketConnected() || IsSocketConnecting()) return nullptr;
  _active = _owesClosed = true;
  SchedulePing();
  return _connection->Start({this, &ConnectionManager::SendHello});
}

void ConnectionManager::Disconnect() {
  _active = false;
  // Those who waited for the answers go with the session.
  _pendingRequests.clear();
  UnschedulePing();
  if (std::exchange(_joined, false) && IsSocketConnected()) {
    _connection->Leave({}, "Disconnect requested");
  } else if (!_connection->AbortJoining() && _owesClosed) {
    CloseSocket();
  }
}

void ConnectionManager::SchedulePing() {
  if (!_scheduler) {
    LOG_E("Failed to schedule ping actions. Scheduler instance is not available.");
    return;
  }
  using Action = Engine::Callback<void()>;
  if (!_pingUpdate) {
    _pingUpdate =
        Engine::Make<Utils::ScheduledAction>(_scheduler.Get(), Action(this, &ConnectionManager::Ping));
    // An action that was stopped may still be ticked in the scheduler's present pass.
    _reconnectUpdate =
        Engine::Make<Utils::ScheduledAction>(_scheduler.Get(), Action(this, &ConnectionManager::Check));
  }
  _pingUpdate->Start(_isAwaited ? kAwaitedPingInterval : _config.PingInterval);
  _reconnectUpdate->Start(_config.ReconnectInterval);
}

void ConnectionManager::Check() {
  if (_active && IsSocketConnected() && !_joined) {
    _greetingTime += _config.ReconnectInterval;
    if (_greetingTime > kLongestGreeting) CloseSocket();
  }
  if (_active) Reconnect();
}

void ConnectionManager::SetIsAwaited(bool value) {
  if (std::exchange(_isAwaited, value) != value && _active) SchedulePing();
}

void ConnectionManager::UnschedulePing() {
  if (!_pingUpdate) return;
  _pingUpdate->Stop();
  _reconnectUpdate->Stop();
}

void ConnectionManager::Ping() {
  if (IsSocketConnected()) _socket.Ping();
}

void ConnectionManager::OnClientConnected() {
  _owesClosed = true;
  _greetingTime = 0;
  OnConnectionStablished();
}

void ConnectionManager::OnNetworkError(const Error& error) {
  // The session, which hears next, closes the socket and resets itself.
  _joined = false;
  Engine::Guarded("Realtime connection: reporting an error", [&] { OnError(error); });
  EndSession();
}

void ConnectionManager::CloseSocket() {
  _connection->Stop({});
  EndSession();
  // The socket may keep silent about an end that was asked for.
  _connection->ResetToInitialState();
}

void ConnectionManager::EndSession() {
  _joined = false;
  for (const std::int64_t id : std::exchange(_automaticSubscriptions, {}))
    _connection->GetSubscriber().ForgetSubscription(id);
  if (std::exchange(_owesClosed, false))
    Engine::Guarded("Realtime connection: closing", [this] { OnClosed(); });
}

// ---- joining ----

void ConnectionManager::SendHello() {
  if (!_active) return;
  const UserData user = _forcedUser
                            ? *_forcedUser
                            : UserData{Engine::Require(_loginData)->GetUserId(),
                                       _loginData->GetSecurityToken(), _loginData->GetPrivilegeToken()};
  const Hardware::IAppInfo* app = _deviceInfo ? _deviceInfo->GetAppInfo() : nullptr;
  _connection->Join("",
                    Attributes::MakeDic({{"user_id", static_cast<std::int64_t>(user.UserId)},
                                         {"security_token", user.SecurityToken},
                                         {"device_uid", _deviceInfo ? _deviceInfo->GetUid() : ""},
                                         {"country", app ? app->GetCountry() : ""},
                                         {"platform", _deviceInfo ? _deviceInfo->GetPlatform() : ""},
                                         {"language", _localization ? _localization->GetLanguage() : ""}}),
                    {this, &ConnectionManager::OnJoined});
}

void ConnectionManager::OnJoined(const Error& error, std::int64_t, const Kwargs& details) {
  // While the socket is open, the check wouldn't try again.
  if (error.Code == WAMP::ErrorCodes::SessionAborted) CloseSocket();
  if (error.HasError()) return;
  // Whatever a listener makes of the welcome, the session is joined.
  const Kwargs services = details->Get("services")->AsDic();
  if (services->ContainsKey(NotificationTopicType)) {
    const Kwargs notification = services->Get(NotificationTopicType)->AsDic();
    Engine::Guarded("Realtime connection: topics", [&] { ProcessNotificationTopics(*notification); });
    Engine::Guarded("Realtime connection: notifications",
                    [&] { ProcessPendingNotifications(*notification); });
  }
  Engine::Guarded("Realtime connection: services", [&] { OnProcessServices(services); });
  if (!_active || !IsSocketConnected()) return;
  _joined = true;
  OnConnected();
}

void ConnectionManager::ProcessNotificationTopics(const AttrDic& notification) {
  for (const auto& topic : notification.Get("topics")->AsList()->GetElements()) {
    AutosubscribeToTopic(NotificationTopicType,
                         {topic->AsDic()->Get<std::int64_t>("subscription_id"), kNotificationTopicName});
  }
}

void ConnectionManager::ProcessPendingNotifications(const AttrDic& notification) {
  for (const auto& entry : notification.Get("pending")->AsDic()->GetEntries()) {
    const Kwargs pending = entry.Node->AsDic();
    OnPendingNotification(pending->Get<int>("type"), NotificationTopicType, pending->Get("payload")->AsDic());
  }
}

void ConnectionManager::AutosubscribeToTopic(const std::string& topic,
                                             const WAMP::Subscription& subscription) {
  const WAMP::HandlerSubscription notify(this, [this, topic](const Args&, const Kwargs& kwargs) {
    if (kwargs) OnNotificationReceived(kwargs->Get<int>("type"), topic, kwargs);
  });
  _connection->GetSubscriber().AutoSubscribe(subscription, notify);
  _automaticSubscriptions.push_back(subscription.Id);
}

void ConnectionManager::ForgetSubscription(std::int64_t id) {
  if (std::erase(_automaticSubscriptions, id) > 0) _connection->GetSubscriber().ForgetSubscription(id);
}

// ---- requests ----

ConnectionManager::Kwargs ConnectionManager::GetResult(const Kwargs& reply) {
  return reply ? reply->Get("result")->AsDic() : Attr::InvalidDic();
}

std::shared_ptr<WAMP::CallRequest> ConnectionManager::Call(const std::string& procedure, const Args& args,
                                                           const Kwargs& kwargs, WAMP::HandlerCall onResult) {
  const WAMP::HandlerCall finished(this, [this, onResult = std::move(onResult)](
                                             const Error& error, const Args& results, const Kwargs& named) {
    if (error.HasError()) OnRPCError(error);
    onResult(error, results, named);
  });
  auto request = _connection->GetCaller().CreateCall(procedure, args, kwargs, finished);
  if (request) _pendingRequests.emplace_back(request);
  return request;
}

std::shared_ptr<WAMP::PublishRequest> ConnectionManager::Publish(const std::string& topic, const Args& args,
                                                                 const Kwargs& kwargs,
                                                                 WAMP::OnPublished onComplete) {
  const bool acknowledged = static_cast<bool>(onComplete);
  auto request =
      _connection->GetPublisher().CreatePublish(topic, args, kwargs, acknowledged, std::move(onComplete));
  if (request) _pendingRequests.emplace_back(request);
  return request;
}

void ConnectionManager::Update() {
  while (!_pendingRequests.empty() && _joined && IsSocketConnected() && !IsSocketInStandby()) {
    const PendingRequest request = std::move(_pendingRequests.front());
    _pendingRequests.pop_front();
    if (const auto* call = std::get_if<std::shared_ptr<WAMP::CallRequest>>(&request)) {
      _connection->GetCaller().SendCall(*call);
    } else {
      _connection->GetPublisher().SendPublish(std::get<std::shared_ptr<WAMP::PublishRequest>>(request));
    }
  }
}

}  // namespace Quarrow::Connection
