/*
 * Runs the match on a millisecond clock that Update moves forward. Commands land in _turns under
 * the number of the open turn, and CloseTurn sends that turn out once its step is over. Empty
 * turns are only counted, and go out together when enough have gathered or a turn with commands
 * follows. A local client is updated from here, its commands come back through AddCommand, and it
 * is given turns only while its confirmed count equals _sentTurns.
 */
#include "framework/realtime/lockstep/LockstepServer.h"

#include <numeric>

#include "engine/core/Console.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/lockstep/LockstepMessages.h"

namespace Quarrow::Lockstep {

using ServerEvents::MetricType;
using Utils::TimeUtils::GetTimestampMilliseconds;

void LockstepServer::SetConfig(const LockstepConfig& value) {
  // The step has to stay the same during a match, since the open turn's number is _lastCmdTime
  // divided by it: at 1000 ms, going from 100 to 200 would make turn 10 turn 5.
  if (!value.IsValid()) throw Engine::ArgumentError("No battle can run with " + value.ToString());
  _config = value;
}

void LockstepServer::Start(int startTime) {
  _running = true;
  _time = startTime;
  _lastCmdTime = 0;
  _sentTurns = 0;
  _pendingEmptyTurns = 0;
  _timestamp = GetTimestampMilliseconds();
  _turns.clear();
  if (_localClient) _localClient->SetExternalUpdate(true);
  if (_updateScheduler) Utils::UpdateSchedulerExtension::Add(*_updateScheduler, this);
}

void LockstepServer::Stop() {
  if (!_running) return;
  _running = false;
  if (_localClient) {
    _localClient->SetExternalUpdate(false);
    _localClient->Stop();
  }
  if (_updateScheduler) _updateScheduler->Remove(this);
}

void LockstepServer::Dispose() {
  // Has to come before the local client is unregistered, because Stop also stops that client.
  Stop();
  _turns.clear();
  TurnReady.Clear();
  UnregisterLocalClient();
}

void LockstepServer::Update() {
  const std::int64_t now = GetTimestampMilliseconds();
  Update(static_cast<int>(now - _timestamp));
  _timestamp = now;
}

// Closes as many turns as the clock has passed. With steps of 100 ms, _lastCmdTime at 200 and the
// clock moved to 450, turns 2 and 3 close and turn 4 stays open.
void LockstepServer::Update(int dt) {
  if (dt < 0 || !_running) return;
  // Comes before the closing of turns, so that commands the client adds here still reach the open
  // turn.
  if (_localClient) _localClient->Update(dt);
  _time += dt;
  _timeSendMetric += dt;
  if (_timeSendMetric > _metricSendInterval) {
    // Carries the excess over: with an interval of 1000, a sum of 1016 leaves 16.
    _timeSendMetric -= _metricSendInterval;
    SendAverageProcessingTime();
  }
  // The local client or a player may have ended the match.
  while (_running && _time >= _lastCmdTime + _config.CommandStepDuration) CloseTurn();
}

// _lastCmdTime moves on only at the end, so listeners still see the number of the closing turn.
// _isClosing makes AddCommand use the next number meanwhile, which keeps the turn being sent
// unchanged.
void LockstepServer::CloseTurn() {
  _isClosing = true;
  const auto turn = _turns.find(GetCurrentTurnNumber());
  if (turn == _turns.end()) {
    ++_pendingEmptyTurns;
    SendEmptyTurnsToClient(false);
  } else {
    // Earlier empty turns have to go out first, or the receivers would count this turn too low.
    SendEmptyTurnsToClient(true);
    TurnReady(&turn->second);
    if (IsLocalClientInStep()) ConfirmLocalClientTurn(turn->second);
    ++_sentTurns;
  }
  _isClosing = false;
  _lastCmdTime += _config.CommandStepDuration;
}

bool LockstepServer::IsLocalClientInStep() const {
  return _localClient && _localClient->GetLastConfirmedTurnNumber() == _sentTurns;
}

void LockstepServer::ConfirmLocalClientTurn(const ServerTurnData& turn) {
  ClientTurnData converted;
  // A turn that can't be read is an empty one for every player.
  Engine::Guarded("Lockstep: reading a turn", [&] { converted = turn.ToClient(*_localFactory); });
  _localClient->AddConfirmedTurn(std::move(converted));
}

void LockstepServer::SendEmptyTurns() {
  SendEmptyTurnsToClient(true);
}

// With MaxSkippedEmptyTurns at 5, four empty turns are held back and the fifth sends all five;
// isForced sends whatever is there.
void LockstepServer::SendEmptyTurnsToClient(bool isForced) {
  const int count = _pendingEmptyTurns;
  if (count == 0 || (!isForced && count < _config.MaxSkippedEmptyTurns)) return;
  if (EmptyTurnsReady.HasListeners()) {
    EmptyTurnsReady(count);
  } else {
    for (int i = 0; i < count; ++i) TurnReady(nullptr);
  }
  // Compared before _sentTurns grows: a client at 7 with 7 sent gets 3 empty turns, and both stand
  // at 10.
  if (IsLocalClientInStep()) _localClient->AddConfirmedEmptyTurns(EmptyTurnsMessage(count));
  _sentTurns += count;
  _pendingEmptyTurns = 0;
}

bool LockstepServer::AddCommand(ServerCommandData command) {
  if (!_running || _time < 0) return false;
  ServerTurnData& turn = _turns[GetCurrentTurnNumber() + (_isClosing ? 1 : 0)];
  if (turn.GetCommandCount() >= ServerTurnData::kMaxCommands) return false;
  turn.AddCommand(std::move(command));
  return true;
}

// Gaps come back as the shared empty turn, and the open turn is left out: from 2 with turn 5 open,
// the list holds turns 2, 3 and 4.
std::vector<const ServerTurnData*> LockstepServer::GetTurnsEnumerator(int afterTurnNumber) const {
  std::vector<const ServerTurnData*> turns;
  for (int number = std::max(afterTurnNumber, 0); number < GetCurrentTurnNumber(); ++number) {
    const auto found = _turns.find(number);
    turns.push_back(found == _turns.end() ? &ServerTurnData::Empty : &found->second);
  }
  return turns;
}

void LockstepServer::RegisterLocalClient(LockstepClient& client, const LockstepCommandFactory& factory) {
  UnregisterLocalClient();
  _localClient = &client;
  _localFactory = &factory;
  client.SetConfig(_config);
  client.SetGameParams(_gameParams);
  // Does for a client that joins during a match what Start does for one registered before it.
  if (_running) client.SetExternalUpdate(true);
  client.CommandAdded.Add({this, &LockstepServer::AddPendingLocalClientCommand});
  client.TurnApplied.Add({this, &LockstepServer::OnLocalClientTurnApplied});
}

void LockstepServer::UnregisterLocalClient() {
  if (_localClient) {
    _localClient->CommandAdded.Remove({this, &LockstepServer::AddPendingLocalClientCommand});
    _localClient->TurnApplied.Remove({this, &LockstepServer::OnLocalClientTurnApplied});
  }
  _localClient = nullptr;
  _localFactory = nullptr;
}

void LockstepServer::AddPendingLocalClientCommand(const ClientCommandData& command) {
  AddCommand(command.ToServer(*Engine::Require(_localFactory)));
}

void LockstepServer::OnLocalClientTurnApplied(const ClientTurnData&, int processDuration) {
  // Without a receiver nothing is collected, as only SendAverageProcessingTime empties the list.
  if (!_sendMetric) return;
  if (processDuration >= _config.CommandStepDuration)
    _sendMetric({.Type = MetricType::Counter, .Stat = TurnProcessingTimeExceedMetricName, .Value = 1});
  _processingTimes.push_back(processDuration);
}

void LockstepServer::SendAverageProcessingTime() {
  if (!_sendMetric) return;
  const int sum = std::accumulate(_processingTimes.begin(), _processingTimes.end(), 0);
  // The test for the sum also avoids dividing by zero when no turn was applied. Times of 10, 20
  // and 25 give 18.
  const int average = sum < 1 ? 0 : sum / static_cast<int>(_processingTimes.size());
  _processingTimes.clear();
  _sendMetric({.Type = MetricType::Gauge, .Stat = TurnProcessingTimeMetricName, .Value = average});
}

}  // namespace Quarrow::Lockstep
