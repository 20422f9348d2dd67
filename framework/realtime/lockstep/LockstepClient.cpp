/*
 * Runs the clock of a lockstep battle: each update adds scaled time to `_time`, then `RunDue`
 * works off simulation steps and turns until both lie in the future or something halts it.
 * Confirmed turns gather in `_confirmedTurns`, handed in by the owner or built from local commands
 * when nobody listens to `CommandAdded`, and `RunTurn` takes them out by number. The current turn
 * and step are derived from `_lastCmdTime` and `_lastSimTime`. Handlers may call back into the
 * client, which is why `_stops` is compared around them.
 */
#include "framework/realtime/lockstep/LockstepClient.h"

#include <limits>
#include <numeric>

#include "engine/core/Console.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/lockstep/LockstepMessages.h"

namespace Quarrow::Lockstep {
namespace {

int Scale(int time, float factor) {
  const float scaled = static_cast<float>(time) * factor;
  // Half the range, since the maximum of int would round up to 2^31 as a float, and converting
  // that back to int is undefined.
  constexpr auto kLimit = static_cast<float>(std::numeric_limits<int>::max() / 2);
  return static_cast<int>(std::clamp(scaled, -kLimit, kLimit));
}

}  // namespace

LockstepClient::LockstepClient(Utils::IUpdateScheduler* updateScheduler)
    : _updateScheduler(updateScheduler) {}

LockstepClient::~LockstepClient() = default;

void LockstepClient::SetConfig(const LockstepConfig& value) {
  if (!value.IsValid()) throw Engine::ArgumentError("No battle can run with " + value.ToString());
  _config = value;
}

void LockstepClient::SetExternalUpdate(bool value) {
  _externalUpdate = value;
  if (!_updateScheduler) return;
  if (value) {
    _updateScheduler->Remove(this);
  } else if (_running) {
    Utils::UpdateSchedulerExtension::Add(*_updateScheduler, this);
  }
}

void LockstepClient::Start(int startTime) {
  _running = true;
  _time = startTime;
  _timeBehind = 0;
  _simRecoveredCalled = false;
  _state = startTime > 0 ? State::Recovering : State::Normal;
  LockstepClientStarts(startTime > 0);
  // Taken after the event, so that time spent in its handlers isn't counted in the first frame.
  _timestamp = Utils::TimeUtils::GetTimestampMilliseconds();
  if (!_externalUpdate && _updateScheduler) Utils::UpdateSchedulerExtension::Add(*_updateScheduler, this);
}

void LockstepClient::Stop() {
  // `RunStep` and `RunTurn` compare this count to notice that a handler stopped the client, even
  // if it was started again at once.
  ++_stops;
  _lastSimTime = _lastCmdTime = 0;
  _simStartedCalled = false;
  _running = false;
  _state = State::Waiting;
  _rootRandom.reset();
  _confirmedTurns.clear();
  _pendingCommands.clear();
  _commandLogics.clear();
  _lastConfirmedTurnNumber = _turnBeingApplied = 0;
  _lastConfirmedTurnTime = 0;
  _turnReceptionDurations.clear();
  if (_updateScheduler) _updateScheduler->Remove(this);
}

void LockstepClient::Finish() {
  const auto kept = weak_from_this().lock();
  // A client that waits would apply nothing, and one that runs behind would leave out the end.
  _state = State::Recovering;
  // With 12 confirmed turns of 100 ms the clock moves to at least 1200, which makes turn 12 due.
  // It never moves back here.
  _time = std::max(_time, std::int64_t{_lastConfirmedTurnNumber} * _config.CommandStepDuration);
  Update(0);
  Stop();
}

void LockstepClient::Update() {
  const auto kept = weak_from_this().lock();
  const std::int64_t now = Utils::TimeUtils::GetTimestampMilliseconds();
  // The clock may have been set meanwhile.
  const std::int64_t elapsed = std::max<std::int64_t>(now - _timestamp, 0);
  Update(static_cast<int>(std::min<std::int64_t>(elapsed, _clientConfig.LongestFrame)));
  // The time from before the update, so what the update itself took counts in the next frame.
  _timestamp = now;
}

void LockstepClient::Update(int dt) {
  if (dt < 0 || !_running) return;
  const auto kept = weak_from_this().lock();
  const int elapsed = Scale(dt, _clientConfig.SpeedFactor);
  _time += elapsed;
  _timeBehind += dt - elapsed;
  if (!_simStartedCalled && _time >= 0) {
    _simStartedCalled = true;
    SimulationStarted();
  }
  if (_clientConfig.RecoverGracefully && _state == State::Waiting && !WillRecoverGracefully()) return;

  const bool wasWaiting = _state == State::Waiting;
  const bool mayRecover = !_simRecoveredCalled && _time >= 0;
  // Assumed until `RunDue` finds a turn missing or reaches the step limit. `ConnectionChanged`
  // then comes only when the outcome differs from the state before.
  _state = State::Normal;
  RunDue();
  if (mayRecover && _state == State::Normal) {
    _simRecoveredCalled = true;
    SimulationRecovered();
  }
  const bool isWaiting = _state == State::Waiting;
  if (isWaiting) _disconnectTime += elapsed;
  if (isWaiting == wasWaiting) return;
  if (isWaiting) ++_disconnects;
  ConnectionChanged();
}

void LockstepClient::RunDue() {
  int steps = 0;
  // Handlers may stop the client or change the lengths at any time.
  while (_running) {
    // Read anew on each pass. With steps of 30 and turns of 100, steps end at 30, 60 and 90, then
    // turn 1 is applied at 100, before the step that ends at 120.
    const std::int64_t nextTurn = _lastCmdTime + _config.CommandStepDuration;
    const std::int64_t nextStep = _lastSimTime + _config.SimulationStepDuration;
    if (nextStep <= nextTurn && nextStep <= _time) {
      if (!RunStep(nextStep, steps)) return;
    } else if (nextTurn > _time || !RunTurn(nextTurn)) {
      return;
    }
  }
}

bool LockstepClient::RunStep(std::int64_t end, int& steps) {
  const int stops = _stops;
  Simulate(_config.SimulationStepDuration);
  // After a stop the times are 0 for the next battle and must stay so.
  if (stops == _stops) _lastSimTime = end;
  ++steps;
  if (_clientConfig.MaxSimulationStepsPerFrame < 1 || steps <= _clientConfig.MaxSimulationStepsPerFrame)
    return true;
  if (_running) _state = State::Recovering;
  return false;
}

bool LockstepClient::RunTurn(std::int64_t end) {
  const int turnNumber = GetCurrentTurnNumber() + 1;
  ClientTurnData turn;
  if (turnNumber > _lastConfirmedTurnNumber) {
    if (CommandAdded.HasListeners()) {
      // The turn is held back either way; this only decides whether the client reports a wait.
      // With the default of 0, a missing turn 8 after a confirmed turn 7 gives 1 > 0, thus
      // waiting.
      if (turnNumber - _lastConfirmedTurnNumber > _config.MaxSkippedEmptyTurns) _state = State::Waiting;
      return false;
    }
  } else {
    _state = State::Normal;
    const auto confirmed = _confirmedTurns.find(turnNumber);
    // A confirmed turn without an entry is empty, since `AddConfirmedTurn` stores only turns with
    // commands. Moving it out keeps the commands alive if a handler stops the client, which clears
    // the table.
    if (confirmed != _confirmedTurns.end()) {
      turn = std::move(confirmed->second);
      _confirmedTurns.erase(confirmed);
    }
  }
  const int stops = _stops;
  _turnBeingApplied = turnNumber;
  const bool hasSucceeded = ProcessTurn(turn);
  _turnBeingApplied = 0;
  // A turn with a failed command counts as applied too: the failure only ends this update's run,
  // and the next update goes on with the following turn.
  if (stops == _stops && _state == State::Normal) _lastCmdTime = end;
  return hasSucceeded;
}

bool LockstepClient::ProcessTurn(const ClientTurnData& turn) {
  // An empty turn takes no time, and most are empty.
  const bool isTimed = turn.GetCommandCount() > 0 && TurnApplied.HasListeners();
  const std::int64_t start = isTimed ? Utils::TimeUtils::GetTimestampMilliseconds() : 0;
  bool hasSucceeded = true;
  for (const auto& entry : turn.GetCommands()) {
    if (!entry) continue;
    const auto command = FindCommand(entry);
    hasSucceeded &= ApplyCommand(*command);
    Engine::Guarded("Lockstep: finishing a command", [&command] { command->Finish(); });
  }
  const std::int64_t end = isTimed ? Utils::TimeUtils::GetTimestampMilliseconds() : 0;
  TurnApplied(turn, static_cast<int>(end - start));
  return hasSucceeded;
}

bool LockstepClient::ApplyCommand(const ClientCommandData& command) {
  try {
    // Logic may stop the client, which forgets all logic.
    for (std::size_t i = 0; i < _commandLogics.size(); ++i) {
      // The copy keeps the logic alive while it runs. If it throws, the logic registered after it
      // doesn't get this command.
      const Logic logic = _commandLogics[i];
      command.Apply(logic.Class, *logic.Apply);
    }
    return true;
  } catch (const std::exception& exception) {
    CommandFailed(Base::Error(exception.what(), Engine::Readable(typeid(exception).name())), command);
  } catch (...) {
    CommandFailed(Base::Error("A command failed"), command);
  }
  return false;
}

std::shared_ptr<const ClientCommandData> LockstepClient::FindCommand(
    const std::shared_ptr<const ClientCommandData>& command) {
  // A confirmed command that equals a local one is swapped for it, so that the finish logic
  // submitted with it runs. The oldest match is taken and erased, so equal commands are paired off
  // one by one.
  const auto found = std::find_if(_pendingCommands.begin(), _pendingCommands.end(),
                                  [&command](const auto& pending) { return *pending == *command; });
  if (found == _pendingCommands.end()) return command;
  auto pending = std::move(*found);
  _pendingCommands.erase(found);
  return pending;
}

void LockstepClient::RegisterCommandLogic(const CommandClass& commandClass,
                                          std::shared_ptr<ILockstepCommandLogic> logic) {
  Engine::Require(logic);
  for (Logic& present : _commandLogics) {
    if (present.Class == commandClass) {
      present.Apply = std::move(logic);
      return;
    }
  }
  _commandLogics.push_back({commandClass, std::move(logic)});
}

LockstepClient::Command LockstepClient::AddPendingCommand(std::shared_ptr<const ILockstepCommand> command,
                                                          std::shared_ptr<ILockstepCommandLogic> finish) {
  const auto data = std::make_shared<ClientCommandData>(std::move(command), std::move(finish), _playerNumber);
  if (_running && _time >= 0) {
    AddPendingCommand(data);
    return data;
  }
  data->Finish();
  return nullptr;
}

void LockstepClient::AddPendingCommand(const Command& command) {
  // Stored before it is announced, so that `FindCommand` can match it when its turn is applied.
  _pendingCommands.push_back(Engine::Require(command));
  if (CommandAdded.HasListeners()) {
    CommandAdded(*command);
  } else {
    AddConfirmedCommand(command);
  }
}

void LockstepClient::AddConfirmedCommand(std::shared_ptr<const ClientCommandData> command) {
  // With the last turn at 500, a delay of 1000 and turns of 100 this gives 1500 / 100 + 1, which
  // is turn 16.
  auto turnNumber =
      static_cast<int>((_lastCmdTime + _clientConfig.LocalSimulationDelay) / _config.CommandStepDuration + 1);
  // That turn has left the table already.
  if (_turnBeingApplied > 0) turnNumber = std::max(turnNumber, _turnBeingApplied + 1);
  const auto [turn, isNew] = _confirmedTurns.try_emplace(turnNumber);
  if (isNew) {
    AddConfirmedTurnDuration(turnNumber);
    _lastConfirmedTurnNumber = std::max(_lastConfirmedTurnNumber, turnNumber);
  }
  turn->second.AddCommand(std::move(command));
}

void LockstepClient::AddConfirmedTurn(ClientTurnData turn) {
  ++_lastConfirmedTurnNumber;
  _turnBuffers.Add(GetTurnBuffer());
  if (turn.GetCommandCount() > 0) _confirmedTurns.insert_or_assign(_lastConfirmedTurnNumber, std::move(turn));
  AddConfirmedTurnDuration(_lastConfirmedTurnNumber);
}

void LockstepClient::AddConfirmedEmptyTurns(const EmptyTurnsMessage& emptyTurns) {
  // Added one by one, so that each counts in the average: three turns after a gap of 300 ms record
  // 300, 0 and 0, which averages 100.
  for (int i = 0; i < emptyTurns.EmptyTurns; ++i) AddConfirmedTurn();
}

void LockstepClient::AddConfirmedTurnDuration(int turnNumber) {
  if (turnNumber < _lastConfirmedTurnNumber) return;
  if (_lastConfirmedTurnTime > 0) {
    _turnReceptionDurations.push_back(
        static_cast<int>((_time - _lastConfirmedTurnTime) / (turnNumber - _lastConfirmedTurnNumber + 1)));
    const auto limit = static_cast<std::size_t>(std::max(_clientConfig.TurnReceptionDurationAverageSize, 0));
    while (_turnReceptionDurations.size() > limit) _turnReceptionDurations.pop_front();
  }
  _lastConfirmedTurnTime = _time;
}

int LockstepClient::GetTurnReceptionDuration() const {
  if (_turnReceptionDurations.empty()) return 0;
  const auto sum =
      std::accumulate(_turnReceptionDurations.begin(), _turnReceptionDurations.end(), std::int64_t{0});
  return static_cast<int>(sum / static_cast<std::int64_t>(_turnReceptionDurations.size()));
}

bool LockstepClient::WillRecoverGracefully() const {
  // All turns up to the present have to be there: at 1250 with turns of 100, 12 aren't enough and
  // 13 are.
  if (std::int64_t{_lastConfirmedTurnNumber} * _config.CommandStepDuration < _time) return false;
  return static_cast<float>(GetTurnReceptionDuration()) / static_cast<float>(_config.CommandStepDuration) <=
         _clientConfig.GracefulTurnReceptionDurationFactor;
}

Utils::XRandom LockstepClient::CreateRandomGenerator() {
  // Created at the first call, so a seed set later has no effect until `Stop` drops the generator.
  // Each call draws once from it, which makes the order of calls matter.
  if (!_rootRandom) _rootRandom.emplace(_gameParams.RandomSeed);
  return Utils::XRandom(_rootRandom->Next());
}

}  // namespace Quarrow::Lockstep
