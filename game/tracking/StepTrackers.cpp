#include "game/tracking/StepTrackers.h"

#include "framework/attributes/MakeDic.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/math/RandomUtils.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/tracking/IEventTracker.h"
#include "game/tracking/BattleIds.h"

namespace KT::Tracking {

using namespace Common::Events;
using Quarrow::Attributes::MakeDic;
using Quarrow::ScriptEvents::AddListener;
namespace TimeUtils = Quarrow::Utils::TimeUtils;

// ---- loading ----

LoadingStepsTracker::LoadingStepsTracker(IEventTracker& tracker, IEventDispatcher& dispatcher)
    : _tracker(tracker) {
  AddListener<TryLoginEvent>(dispatcher, {this, &LoadingStepsTracker::OnTryLogin});
  AddListener<StartParsingEvent>(dispatcher, {this, &LoadingStepsTracker::OnStartParsing});
  AddListener<EndParsingEvent>(dispatcher, {this, &LoadingStepsTracker::OnEndParsing});
  AddListener<PostFirstSceneLoadedEvent>(dispatcher, {this, &LoadingStepsTracker::OnFirstSceneLoaded});
  AddListener<MapStartPreloadAssetsEvent>(dispatcher, {this, &LoadingStepsTracker::OnStartPreload});
  AddListener<SceneLoadedEvent>(dispatcher, {this, &LoadingStepsTracker::OnSceneReady});
}

void LoadingStepsTracker::OnTryLogin(const TryLoginEvent&) {
  TakeLap();
  _loginDuration = _gameDataParsingDuration = _userDataParsingDuration = 0;
  _isInitialLoad = true;
}

void LoadingStepsTracker::OnStartParsing(const StartParsingEvent&) {
  const double lap = TakeLap();
  if (_loginDuration <= 0) _loginDuration = lap;
}

void LoadingStepsTracker::OnEndParsing(const EndParsingEvent& event) {
  using enum ParsingEvent::ParsedElement;
  const double lap = TakeLap();
  if (event.Element == UserDataAttr || event.Element == UserData) _userDataParsingDuration += lap;
  if (event.Element == GameData) _gameDataParsingDuration += lap;
}

void LoadingStepsTracker::OnFirstSceneLoaded(const PostFirstSceneLoadedEvent&) {
  if (!_isInitialLoad) return;
  TrackStep(100, "login", _loginDuration);
  TrackStep(200, "parsing", _gameDataParsingDuration);
  TrackStep(300, "parsing", _userDataParsingDuration);
  TrackStep(400, "load", TakeLap());
}

void LoadingStepsTracker::OnStartPreload(const MapStartPreloadAssetsEvent&) {
  if (_isInitialLoad) TrackStep(500, "load", TakeLap());
}

void LoadingStepsTracker::OnSceneReady(const SceneLoadedEvent&) {
  if (std::exchange(_isInitialLoad, false)) TrackStep(600, "preload", TakeLap());
}

double LoadingStepsTracker::TakeLap() {
  const double now = TimeUtils::GetTimestampDouble(TimeUtils::GetDeviceNow());
  return now - std::exchange(_lastStepTime, now);
}

void LoadingStepsTracker::TrackStep(int id, const char* type, double seconds) {
  _tracker.TrackEvent(
      "game.steps_load",
      MakeDic({{"step", MakeDic({{"id", id}, {"type", type}, {"time_between_steps", seconds}})}}));
}

// ---- a battle ----

BattleStepsTracker::BattleStepsTracker(IEventTracker& tracker, IEventDispatcher& dispatcher,
                                       IAppEvents& appEvents)
    : _tracker(tracker) {
  AddListener<Step>(dispatcher, {this, &BattleStepsTracker::TrackStep});
  appEvents.GetWillGoBackground().Add(0, {this, &BattleStepsTracker::OnWillGoBackground});
}

void BattleStepsTracker::TrackStep(const Step& step) {
  using std::chrono::milliseconds;
  const auto now = TimeUtils::GetNow();
  const std::int64_t elapsed = _lastStep ? duration_cast<milliseconds>(now - _lastStepTime).count() : 0;
  const std::string battleId = GetBattleUID();
  const auto battle =
      MakeDic({{"unique_id", battleId.empty() ? "-1" : battleId}, {"connect_id", GetConnectAttemptUID()}});
  _tracker.TrackSystemEvent(
      "battle.steps",
      MakeDic({{"battle", battle},
               {"step", MakeDic({{"id", step.Step}, {"name", step.Description}, {"elapsed", elapsed}})}}));
  _lastStep = step;
  _lastStepTime = now;
}

void BattleStepsTracker::OnWillGoBackground() {
  if (!_lastStep || GetConnectAttemptUID().empty()) return;
  TrackStep(Step(_lastStep->Step, _lastStep->Description + "_background"));
  _lastStep.reset();
}

// ---- the connection ----

WebsocketTracksController::WebsocketTracksController(IEventTracker& tracker, IAppEvents& appEvents,
                                                     Quarrow::Connection::ConnectionManager* connection)
    : _tracker(tracker) {
  appEvents.GetWillGoBackground().Add(0, {this, &WebsocketTracksController::OnWillGoBackground});
  appEvents.GetWasOnBackground().Add(0, {this, [this] { TrackSinceLast(1010, "went_to_foreground"); }});
  if (!connection) return;
  connection->OnConnectionStablished.Add({this, &WebsocketTracksController::OnConnectionStablished});
  connection->OnConnected.Add({this, &WebsocketTracksController::OnConnected});
  connection->OnClosed.Add({this, &WebsocketTracksController::OnClosed});
}

void WebsocketTracksController::OnWillGoBackground() {
  if (!_isTracking) return;
  _lastStepTime = TimeUtils::GetTimestampDouble();
  _currentWebsocketId = Quarrow::Utils::RandomUtils::GetUuid();
  TrackStep(1000, "went_to_background", 0);
}

void WebsocketTracksController::OnConnectionStablished() {
  _isConnected = true;
  TrackSinceLast(1015, "websocket_connection_stablished");
}

void WebsocketTracksController::OnConnected() {
  TrackSinceLast(1020, "websocket_connected");
  _isConnected = _isTracking = true;
}

void WebsocketTracksController::OnClosed() {
  // Each attempt to connect that fails ends here too.
  if (std::exchange(_isConnected, false)) TrackSinceLast(1030, "websocket_disconnected");
}

void WebsocketTracksController::TrackSinceLast(int id, const char* name) {
  // The time is noted even before the tracking begins, so that the first step isn't measured from 1970.
  const double now = TimeUtils::GetTimestampDouble();
  const double seconds = now - std::exchange(_lastStepTime, now);
  if (_isTracking) TrackStep(id, name, seconds);
}

void WebsocketTracksController::TrackStep(int id, const char* name, double seconds) {
  _tracker.TrackSystemEvent("websocket.steps",
                            MakeDic({{"step", MakeDic({{"id", id}, {"name", name}, {"duration", seconds}})},
                                     {"websocket", MakeDic({{"unique_id", _currentWebsocketId}})}}));
}

}  // namespace KT::Tracking
