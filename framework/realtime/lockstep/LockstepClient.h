#pragma once

#include <deque>
#include <optional>
#include <unordered_map>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"
#include "framework/core/math/XRandom.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/lockstep/ClientTurnData.h"
#include "framework/realtime/lockstep/LockstepConfig.h"
#include "framework/realtime/transport/Samples.h"

namespace Quarrow::Lockstep {

struct EmptyTurnsMessage;

/// The clock of a battle in lockstep. It turns the time that passes into fixed simulation steps and turns,
/// and applies the commands of each turn at its end; where a step and a turn fall on the same moment, the
/// step comes first. Turns count from 1.
///
/// While somebody listens to `CommandAdded`, the battle has a host: local commands go out by that event and
/// come back in confirmed turns, and the clock waits for a turn that is missing. Without a listener a command
/// goes straight into a turn to come, and what wasn't confirmed is an empty turn.
///
/// The owner may release the client from any of its callbacks when it is held by a shared pointer.
class LockstepClient final : public Utils::IUpdateable,
                             public virtual IDisposable,
                             public Engine::Watched,
                             public std::enable_shared_from_this<LockstepClient> {
 public:
  enum class State : int { Normal = 0, Waiting = 1, Recovering = 2 };
  using ConfirmedTurns = std::unordered_map<int, ClientTurnData>;

  /// Without a scheduler the owner drives the client.
  explicit LockstepClient(Utils::IUpdateScheduler* updateScheduler);
  ~LockstepClient() override;

  Engine::Event<const ClientCommandData&> CommandAdded;
  /// With the milliseconds that it took. Comes for empty turns too, before `GetCurrentTurnNumber` counts it.
  Engine::Event<const ClientTurnData&, int> TurnApplied;
  /// The clock reached 0.
  Engine::Event<> SimulationStarted;
  /// Everything due was applied for the first time since the start.
  Engine::Event<> SimulationRecovered;
  Engine::Event<> ConnectionChanged;
  /// One step, with its length: simulate the battle.
  Engine::Event<int> Simulate;
  /// The other commands of the turn are applied all the same.
  Engine::Event<const Base::Error&, const ClientCommandData&> CommandFailed;
  /// True for a battle that runs already.
  Engine::Event<bool> LockstepClientStarts;

  void Init(const LockstepConfig& config) { SetConfig(config); }
  const LockstepConfig& GetConfig() const { return _config; }
  /// May change in the middle of a battle. Throws for lengths with which none can run.
  void SetConfig(const LockstepConfig& value);
  const LockstepGameParams& GetGameParams() const { return _gameParams; }
  void SetGameParams(const LockstepGameParams& value) { _gameParams = value; }
  LockstepClientConfig& GetClientConfig() { return _clientConfig; }
  void SetClientConfig(const LockstepClientConfig& value) { _clientConfig = value; }
  /// The owner calls `Update(dt)`, and the scheduler doesn't.
  void SetExternalUpdate(bool value);
  std::uint8_t GetPlayerNumber() const { return _playerNumber; }
  void SetPlayerNumber(std::uint8_t value) { _playerNumber = value; }

  /// Before 0 the clock counts down. A second start continues the battle at the turn that it reached.
  void Start(int startTime);
  /// Forgets the battle, and with it the command logic.
  void Stop();
  /// Applies all confirmed turns, also those that aren't due yet, then stops.
  void Finish();
  void Dispose() override { Stop(); }

  void Update() override;
  void Update(int dt);

  /// Every logic whose class matches gets the command, in the order of registration. A class that is
  /// registered again keeps its place.
  void RegisterCommandLogic(const CommandClass& commandClass, std::shared_ptr<ILockstepCommandLogic> logic);
  template <class T>
  void RegisterCommandLogic(std::shared_ptr<ILockstepCommandLogicOf<T>> logic) {
    RegisterCommandLogic(CommandClass::Of<T>(), std::make_shared<LockstepCommandLogic<T>>(std::move(logic)));
  }
  template <class T>
  void RegisterCommandLogic(Engine::Callback<void()> apply) {
    RegisterAction<T>(std::move(apply));
  }
  template <class T>
  void RegisterCommandLogic(Engine::Callback<void(const T&)> apply) {
    RegisterAction<T>(std::move(apply));
  }
  template <class T>
  void RegisterCommandLogic(Engine::Callback<void(const T&, std::uint8_t)> apply) {
    RegisterAction<T>(std::move(apply));
  }

  using Command = std::shared_ptr<ClientCommandData>;
  /// Submits a command of the local player. `finish` runs when it was applied, or at once when the battle
  /// doesn't run: then the result is null.
  Command AddPendingCommand(std::shared_ptr<const ILockstepCommand> command,
                            std::shared_ptr<ILockstepCommandLogic> finish = nullptr);
  template <class T>
  Command AddPendingCommand(std::shared_ptr<const T> command, Engine::Callback<void()> finish) {
    return AddPendingCommand(std::move(command), MakeLogic<T>(std::move(finish)));
  }
  template <class T>
  Command AddPendingCommand(std::shared_ptr<const T> command, Engine::Callback<void(const T&)> finish) {
    return AddPendingCommand(std::move(command), MakeLogic<T>(std::move(finish)));
  }
  template <class T>
  Command AddPendingCommand(std::shared_ptr<const T> command,
                            Engine::Callback<void(const T&, std::uint8_t)> finish) {
    return AddPendingCommand(std::move(command), MakeLogic<T>(std::move(finish)));
  }
  void AddPendingCommand(const Command& command);

  /// Places a command into a turn to come.
  void AddConfirmedCommand(std::shared_ptr<const ClientCommandData> command);
  /// The next turn, as the host or a recording has it.
  void AddConfirmedTurn(ClientTurnData turn = {});
  void AddConfirmedEmptyTurns(const EmptyTurnsMessage& emptyTurns);
  /// Those that hold commands and weren't applied yet.
  const ConfirmedTurns& GetConfirmedTurns() const { return _confirmedTurns; }
  int GetLastConfirmedTurnNumber() const { return _lastConfirmedTurnNumber; }

  bool IsRunning() const { return _running; }
  /// False while the clock waits for a turn, and when it doesn't run.
  bool IsConnected() const { return _state != State::Waiting; }
  bool IsRecovering() const { return _state == State::Recovering; }
  int GetUpdateTime() const { return static_cast<int>(_time); }
  /// How much later it would be, had the clock run at its full speed since the start.
  int GetTimeBehind() const { return static_cast<int>(_timeBehind); }
  /// The last turn that was applied.
  int GetCurrentTurnNumber() const { return static_cast<int>(_lastCmdTime / _config.CommandStepDuration); }
  int GetCurrentSimulationStep() const {
    return static_cast<int>(_lastSimTime / _config.SimulationStepDuration);
  }
  int GetSimulationDeltaTime() const { return static_cast<int>(_time - _lastSimTime); }
  int GetCommandDeltaTime() const { return static_cast<int>(_time - _lastCmdTime); }
  /// How often and how long the clock had to wait.
  int GetDisconnects() const { return _disconnects; }
  int GetDisconnectTime() const { return _disconnectTime; }

  /// How many confirmed turns lie ahead; the others tell how many there were whenever a turn was confirmed.
  int GetTurnBuffer() const { return std::max(_lastConfirmedTurnNumber - GetCurrentTurnNumber(), 0); }
  int GetLowestTurnBuffer() const { return _turnBuffers.GetLowest(); }
  int GetHighestTurnBuffer() const { return _turnBuffers.GetHighest(); }
  int GetAverageTurnBuffer() const { return _turnBuffers.GetAverage(); }
  /// The average time between the latest turns.
  int GetTurnReceptionDuration() const;
  bool WillRecoverGracefully() const;

  /// The same generators in the same order for everybody in the match.
  Utils::XRandom CreateRandomGenerator();

 private:
  struct Logic {
    CommandClass Class;
    std::shared_ptr<ILockstepCommandLogic> Apply;
  };

  template <class T, class Action>
  static std::shared_ptr<ILockstepCommandLogic> MakeLogic(Action action) {
    return std::make_shared<LockstepCommandLogic<T>>(std::move(action));
  }
  template <class T, class Action>
  void RegisterAction(Action action) {
    RegisterCommandLogic(CommandClass::Of<T>(), MakeLogic<T>(std::move(action)));
  }

  void RunDue();
  bool RunStep(std::int64_t end, int& steps);
  /// False where the turn is missing or one of its commands failed.
  bool RunTurn(std::int64_t end);
  bool ProcessTurn(const ClientTurnData& turn);
  bool ApplyCommand(const ClientCommandData& command);
  std::shared_ptr<const ClientCommandData> FindCommand(
      const std::shared_ptr<const ClientCommandData>& command);
  void AddConfirmedTurnDuration(int turnNumber);

  Engine::Ref<Utils::IUpdateScheduler> _updateScheduler;
  LockstepConfig _config;
  LockstepGameParams _gameParams;
  LockstepClientConfig _clientConfig;
  std::int64_t _timestamp = 0;
  // More than 32 bits, since the start time comes from outside.
  std::int64_t _time = 0;
  std::int64_t _timeBehind = 0;
  std::int64_t _lastSimTime = 0;
  std::int64_t _lastCmdTime = 0;
  std::int64_t _lastConfirmedTurnTime = 0;
  int _lastConfirmedTurnNumber = 0;
  /// 0 between turns.
  int _turnBeingApplied = 0;
  /// Counts the stops: what was under way belongs to the battle before.
  int _stops = 0;
  int _disconnects = 0;
  int _disconnectTime = 0;
  State _state = State::Waiting;
  std::uint8_t _playerNumber = 0;
  bool _running = false;
  bool _externalUpdate = false;
  bool _simStartedCalled = false;
  bool _simRecoveredCalled = false;
  std::optional<Utils::XRandom> _rootRandom;
  std::deque<int> _turnReceptionDurations;
  Network::Samples _turnBuffers;
  std::vector<Logic> _commandLogics;
  std::vector<std::shared_ptr<const ClientCommandData>> _pendingCommands;
  ConfirmedTurns _confirmedTurns;
};

}  // namespace Quarrow::Lockstep
