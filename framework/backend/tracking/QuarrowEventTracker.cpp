#include "framework/backend/tracking/QuarrowEventTracker.h"

#include "engine/core/Console.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/AttrUtils.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/http/Secrets.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/scheduling/StepCallback.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/services/crash/IBreadcrumbManager.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "framework/sync/ICommandQueue.h"
#include "framework/sync/StandardCommands.h"

namespace Quarrow::ServerEvents {

using Attributes::MakeDic;
using Base::Error;
using Network::HttpRequest;
using Network::HttpResponse;
namespace TimeUtils = Utils::TimeUtils;

namespace {

/// Names the place in the log when a callback or a listener throws.
constexpr std::string_view kWhere = "the event tracker";
/// With the usual interval, the periodic send still comes once a minute.
constexpr int kLongestPause = 11;

/// Durations are measured by this clock, which a login doesn't move.
std::int64_t GetDeviceTimestamp() {
  return TimeUtils::GetTimestamp(TimeUtils::GetDeviceNow());
}

std::shared_ptr<AttrDic> OrNew(const std::shared_ptr<AttrDic>& data) {
  return data ? data : MakeDic();
}

/// What events say about the device and the app.
class DeviceFacts {
 public:
  explicit DeviceFacts(const Hardware::IDeviceInfo* device)
      : _device(device ? *device : _unknown),
        // NOLINTNEXTLINE(clang-analyzer-core.NullDereference): the unknown device has its facts, too.
        _app(_device.GetAppInfo() ? *_device.GetAppInfo() : *_unknown.GetAppInfo()) {}

  std::shared_ptr<AttrDic> DescribeMobile() const {
    return MakeDic({{"uid", _device.GetUid()},
                    {"device", _device.GetString()},
                    {"language", _app.GetLanguage()},
                    {"country", _app.GetCountry()},
                    {"adid", _device.GetAdvertisingId()},
                    {"adid_enabled", _device.IsAdvertisingIdEnabled()},
                    {"os", _device.GetPlatformVersion()}});
  }

  /// The head of a batch.
  std::shared_ptr<AttrDic> DescribeCommon() const {
    return MakeDic({{"plat", _device.GetPlatform()},
                    {"ver", _app.GetShortVersion() + '-' + _app.GetVersion()},
                    {"ts", TimeUtils::GetTimestamp()},
                    {"dts", TimeUtils::GetSecondsOffset()},
                    {"client", MakeDic({{"mobile", DescribeMobile()}})}});
  }

 private:
  const Hardware::EmptyDeviceInfo _unknown;
  const Hardware::IDeviceInfo& _device;
  const Hardware::IAppInfo& _app;
};

/// The backend's own error where the body of a failure holds one.
Error GetOutcome(const HttpResponse& response) {
  if (!response.HasError()) return response.GetError();
  try {
    const auto error =
        Attributes::AttrUtils::GetError(Attributes::JsonAttrParser().Parse(response.GetBodyBytes()));
    if (error && error->HasError()) return *error;
  } catch (const Engine::FormatError&) {
    // A proxy's page, say.
  }
  if (response.GetError().HasError()) return response.GetError();
  // A request that had no address is answered with a status alone.
  return {response.GetStatusCode(), "The request has failed."};
}

}  // namespace

QuarrowEventTracker::QuarrowEventTracker(Utils::IUpdateScheduler* scheduler, bool autoStart,
                                         const EventTrackerSettings& settings)
    : _settings(settings), _scheduler(scheduler), _currentTimeout(settings.Timeout) {
  if (autoStart) Start();
}

Utils::LocalDateTime QuarrowEventTracker::GetSyncTime() const {
  return TimeUtils::GetTime(static_cast<double>(_syncTimestamp));
}

// ---- starting and stopping ----

void QuarrowEventTracker::Start() {
  if (_running) return;
  _lastSendTimestamp = _syncTimestamp = GetDeviceTimestamp();
  _currentTimeout = _settings.Timeout;
  _synced = true;
  _sending = _sendPending = false;
  _pause = _pauseLeft = 0;
  if (_scheduler) {
    Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, _settings.SendInterval);
    _running = true;
  }
  if (!std::exchange(_gameStartTracked, true)) TrackSystemEvent("game.start");
}

void QuarrowEventTracker::Stop() {
  if (_scheduler) _scheduler->Remove(this);
  _running = false;
}

void QuarrowEventTracker::Reset() {
  _nextEventNum = StartEventNum;
  for (const auto& event : GetPending(Road::Authorized)) event->Num = Event::NoNum;
  if (const auto connection = std::exchange(_httpConn, nullptr)) connection->Release();
}

void QuarrowEventTracker::Dispose() {
  Stop();
  Reset();
  SetAppEvents(nullptr);
}

// ---- tracking ----

QuarrowEventTracker::Road QuarrowEventTracker::GetRoad(const std::string& eventName) const {
  const auto matches = [&](const std::string& pattern) {
    return Utils::StringUtils::GlobMatch(pattern, eventName);
  };
  return std::ranges::any_of(UnauthorizedEvents, matches) ? Road::Unauthorized : Road::Authorized;
}

std::shared_ptr<AttrDic> QuarrowEventTracker::Complete(const std::shared_ptr<AttrDic>& data) const {
  auto completed = OrNew(data);
  Engine::RaiseGuarded(kWhere, DataSetup, *completed);
  return completed;
}

Event& QuarrowEventTracker::Enqueue(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                                    const ErrorDelegate& del) {
  return *GetPending(GetRoad(eventName))
              .emplace_back(std::make_shared<Event>(eventName, Complete(data), del));
}

void QuarrowEventTracker::TrackSystemEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                                           const ErrorDelegate& del) {
  Enqueue(eventName, data, del);
}

void QuarrowEventTracker::TrackUrgentSystemEvent(const std::string& eventName,
                                                 const std::shared_ptr<AttrDic>& data,
                                                 const ErrorDelegate& del) {
  Enqueue(eventName, data, del).Retries = 0;
  Send();
}

void QuarrowEventTracker::TrackEvent(const std::string& eventName, const std::shared_ptr<AttrDic>& data,
                                     const ErrorDelegate& del) {
  if (_services.BreadcrumbManager) _services.BreadcrumbManager->Log(eventName);
  if (!_services.CommandQueue || GetRoad(eventName) == Road::Unauthorized)
    return TrackSystemEvent(eventName, data, del);

  // A packet has no head that would name the device, so each event does.
  const auto completed = Complete(data);
  const auto client = Engine::Require(completed->Get("client"))->AsDic();
  client->Set("mobile", DeviceFacts(_services.DeviceInfo.Get()).DescribeMobile());
  completed->Set("client", client);

  ServerSync::CommandCallback onReply;
  if (del)
    onReply = {this, [del](const std::shared_ptr<Attributes::Attr>&, const Error& error) { del(error); }};
  _services.CommandQueue->Add(ServerSync::EventCommand(eventName, completed), std::move(onReply));
}

void QuarrowEventTracker::TrackFunnel(const FunnelOperation& op) {
  const auto data = OrNew(op.AdditionalData);
  data->Set("funnel", MakeDic({{"step", op.Step}, {"type", op.Type}, {"auto_completed", op.AutoCompleted}}));
  if (op.System) {
    TrackSystemEvent("game.funnel", data);
  } else {
    TrackEvent("game.funnel", data);
  }
}

void QuarrowEventTracker::TrackLevelUp(int lvl, const std::shared_ptr<AttrDic>& data) {
  const auto event = OrNew(data);
  event->Set("game", MakeDic({{"basic", MakeDic({{"level", lvl}})}}));
  TrackEvent("game.level_up", event);
}

void QuarrowEventTracker::TrackResource(const ResourceOperation& op) {
  const auto size = [](std::int64_t amount) { return std::abs(amount); };
  const auto data = OrNew(op.AdditionalData);
  const auto operation = Engine::Require(data->Get("operation"))->AsDic();
  SetAll(*operation, {{"category", op.Category},
                      {"subcategory", op.Subcategory},
                      {"amount", size(op.Amount)},
                      {"potential_amount", size(op.GetPotentialAmount())},
                      {"lost_amount", size(op.GetLostAmount())},
                      {"type", op.ResourceName}});
  const auto material = MakeDic({{"name", op.ResourceTrackName},
                                 {"id", op.ResourceId},
                                 {"rarity_name", op.ResourceRarityName},
                                 {"rarity_id", op.ResourceRarityId}});
  SetAll(*data, {{"operation", operation},
                 {"material", material},
                 {"rune", MakeDic({{"name", op.ResourceTrackName}, {"id", op.ResourceId}})},
                 {"item", MakeDic({{"reference", op.ItemId}})}});
  TrackEvent("economy." + op.ResourceName + (op.Amount < 0 ? "_spending" : "_earning"), data);
}

// ---- sending ----

void QuarrowEventTracker::Update() {
  if (_pauseLeft > 0) {
    _pauseLeft--;
  } else {
    Send();
  }
}

bool QuarrowEventTracker::Send() {
  if (_sending) {
    _sendPending = true;
    return false;
  }
  _sending = true;
  Utils::StepCallbackBuilder roads({this, &QuarrowEventTracker::OnSent});
  SendBatch(Road::Unauthorized, roads.Add());
  SendBatch(Road::Authorized, roads.Add());
  roads.Ready();
  return true;
}

void QuarrowEventTracker::OnSent() {
  _sending = false;
  _pauseLeft = _pause = _synced ? 0 : std::min(2 * _pause + 1, kLongestPause);
  if (std::exchange(_sendPending, false)) Send();
}

QuarrowEventTracker::Batch QuarrowEventTracker::TakeBatch(Road road) {
  for (const auto& event : GetPending(road)) {
    if (road == Road::Authorized && event->Num == Event::NoNum) event->Num = _nextEventNum++;
    event->OnStart();
  }
  return GetPending(road);
}

void QuarrowEventTracker::SendBatch(Road road, Action done) {
  const Batch batch = TakeBatch(road);
  const bool isAuthorized = road == Road::Authorized;
  const bool hasSession = _services.LoginData && !_services.LoginData->GetSessionId().empty();
  if (batch.empty() || (isAuthorized && !hasSession)) return done();

  const auto events = Engine::Make<Attributes::AttrList>();
  for (const auto& event : batch) events->Add(event->ToAttr());
  const auto document =
      MakeDic({{"common", DeviceFacts(_services.DeviceInfo.Get()).DescribeCommon()}, {"events", events}});

  HttpRequest request;
  request.AddHeader(HttpRequest::ContentTypeHeader, HttpRequest::ContentTypeJson);
  request.SetCompressBody(true);
  try {
    request.SetBody(Attributes::JsonAttrSerializer().SerializeString(*document));
    _services.LoginData->SetupHttpRequest(request,
                                          isAuthorized ? TrackingAuthorizedUri : TrackingUnautorizedUri);
  } catch (const std::exception& exception) {
    LOG_X(exception);
    ReportError(EventTrackerErrorType::Exception, Error(exception.what()));
  }
  if (request.GetTimeout() == 0) request.SetTimeout(_currentTimeout);

  _lastSendTimestamp = GetDeviceTimestamp();
  const auto onResponse = [this, road, batch, done](const HttpResponse& response) {
    OnResponse(Network::FromBackend(response), road, batch);
    done();
  };
  const auto connection = _services.HttpClient->Send(std::move(request), {this, onResponse});
  _httpConn = isAuthorized ? connection : nullptr;
}

void QuarrowEventTracker::OnResponse(const HttpResponse& response, Road road, const Batch& batch) {
  const bool hasArrived = CheckSync(response);
  const auto duration = static_cast<float>(GetDeviceTimestamp() - _lastSendTimestamp);
  _currentTimeout =
      hasArrived ? std::max(duration, _settings.Timeout) : _currentTimeout * _settings.BackoffMultiplier;

  const Error outcome = GetOutcome(response);
  for (const auto& event : batch) {
    if (!hasArrived && event->CanRetry()) continue;
    // A new start sends again what is still on its way, and the first answer counts.
    if (std::erase(GetPending(road), event) > 0)
      Engine::Guarded(kWhere, [&] { event->ResponseDelegate(outcome); });
  }
  if (hasArrived && outcome.HasError()) {
    ReportError(outcome.Code == SessionLostErrorStatusCode ? EventTrackerErrorType::SessionLost
                                                           : EventTrackerErrorType::HttpResponse,
                outcome);
  }
}

bool QuarrowEventTracker::CheckSync(const HttpResponse& response) {
  const std::int64_t now = GetDeviceTimestamp();
  const bool synced = !response.HasRecoverableError();
  if (std::exchange(_synced, synced) != synced) {
    _syncTimestamp = now;
    Engine::RaiseGuarded(kWhere, SyncChange);
  }
  if (!synced && _settings.MaxOutOfSyncInterval > 0 &&
      now > _syncTimestamp + _settings.MaxOutOfSyncInterval) {
    ReportError(EventTrackerErrorType::OutOfSync, Error("Too much time passed without sync."));
  }
  return synced;
}

void QuarrowEventTracker::ReportError(EventTrackerErrorType type, const Error& error) const {
  Engine::RaiseGuarded(kWhere, GeneralError, type, error);
}

// ---- the app ----

void QuarrowEventTracker::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  using Self = QuarrowEventTracker;
  if (_appEvents) {
    _appEvents->OpenedFromSource.Remove({this, &Self::OnOpenedFromSource});
    _appEvents->GetWillGoBackground().Remove(Action(this, &Self::TrackBackground));
    _appEvents->GetWillGoBackground().Remove(Action(this, &Self::SendBeforePause));
    _appEvents->GetGameWasLoaded().Remove(Action(this, &Self::OnGameWasLoaded));
    _appEvents->GetGameWillRestart().Remove(Action(this, &Self::TrackRestart));
    _appEvents->GetGameWillRestart().Remove(Action(this, &Self::SendBeforeRestart));
  }
  _appEvents = appEvents;
  if (!appEvents) return;
  // The sends come after those who track something at the same moment.
  appEvents->OpenedFromSource.Add({this, &Self::OnOpenedFromSource});
  appEvents->GetWillGoBackground().Add(0, {this, &Self::TrackBackground});
  appEvents->GetWillGoBackground().Add(-100, {this, &Self::SendBeforePause});
  appEvents->GetGameWasLoaded().Add(0, {this, &Self::OnGameWasLoaded});
  appEvents->GetGameWillRestart().Add(0, {this, &Self::TrackRestart});
  appEvents->GetGameWillRestart().Add(-100, {this, &Self::SendBeforeRestart});
}

void QuarrowEventTracker::OnOpenedFromSource(const AppEvents::AppSource& source) {
  // A link from support holds the token that opens a player's account.
  namespace Secrets = Network::Secrets;
  std::string origin = "app";
  std::string detail;
  if (source.IsCustomScheme() && !source.IsOpenFromIcon()) {
    origin = source.GetScheme();
    detail = Secrets::BlankQuery(source.GetQuery());
  } else if (!source.IsEmpty()) {
    origin = "url";
    if (const auto link = Engine::Uri::TryParse(source.ToString())) detail = Secrets::Blank(*link);
  }
  TrackSystemEvent("game.open", MakeDic({{"origin", MakeDic({{"source", origin}, {"detail", detail}})}}));
}

void QuarrowEventTracker::OnGameWasLoaded() {
  Start();
  if (!std::exchange(_gameLoadedTracked, true)) TrackSystemEvent("game.loaded");
}

void QuarrowEventTracker::SendBeforeRestart() {
  if (!_running) return;
  Send();
  Stop();
  Reset();
}

}  // namespace Quarrow::ServerEvents
