#pragma once

#include <map>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/IDisposable.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/lockstep/LockstepClient.h"
#include "framework/realtime/lockstep/ServerMetrics.h"
#include "framework/realtime/lockstep/ServerTurnData.h"

namespace Quarrow::Lockstep {

/// Makes the turns of a match: gathers the commands of all players into the turn that is open, closes it when
/// its time is over, and keeps all of them. Turns count from 0; a client knows turn 0 as its turn 1.
///
/// A lockstep client in the same process may get the turns directly, and then runs on this clock.
class LockstepServer final : public Utils::IUpdateable, public virtual IDisposable, public Engine::Watched {
 public:
  static constexpr char TurnProcessingTimeMetricName[] = "multiplayer.lockstep.turn_processing_time";
  static constexpr char TurnProcessingTimeExceedMetricName[] =
      "multiplayer.lockstep.turn_processing_time_exceed";

  /// Without a scheduler the owner calls `Update`.
  explicit LockstepServer(Utils::IUpdateScheduler* updateScheduler) : _updateScheduler(updateScheduler) {}

  /// A closed turn; null for an empty one.
  Engine::Event<const ServerTurnData*> TurnReady;
  /// So many empty turns after the last one. Without a listener they come one by one.
  Engine::Event<int> EmptyTurnsReady;

  /// The match begins when the clock reaches 0; commands that come earlier are lost.
  void Start(int startTime);
  /// The turns stay.
  void Stop();
  void Dispose() override;
  void Update() override;
  void Update(int dt);

  /// Into the open turn. False where the command is lost, also because the turn is full.
  bool AddCommand(ServerCommandData command);
  /// The closed turns from that one on. Valid until the next command or start.
  std::vector<const ServerTurnData*> GetTurnsEnumerator(int afterTurnNumber) const;
  /// Sends out the empty turns that are held back for their number.
  void SendEmptyTurns();

  /// The client plays with the server's lengths and seed, and gets its turns once it has all that went
  /// before.
  void RegisterLocalClient(LockstepClient& client, const LockstepCommandFactory& factory);
  void UnregisterLocalClient();
  void AddPendingLocalClientCommand(const ClientCommandData& command);
  void OnLocalClientTurnApplied(const ClientTurnData& data, int processDuration);
  void SendAverageProcessingTime();

  bool IsRunning() const { return _running; }
  const LockstepConfig& GetConfig() const { return _config; }
  /// Throws for lengths with which no battle can run.
  void SetConfig(const LockstepConfig& value);
  const LockstepGameParams& GetGameParams() const { return _gameParams; }
  void SetGameParams(const LockstepGameParams& value) { _gameParams = value; }
  void SetSendMetric(ServerEvents::SendMetricDelegate value) { _sendMetric = std::move(value); }
  /// Milliseconds between two averages of the processing time.
  void SetMetricSendInterval(int value) { _metricSendInterval = value; }

  int GetUpdateTime() const { return _time; }
  int GetCommandDeltaTime() const { return _time - _lastCmdTime; }
  /// The open one.
  int GetCurrentTurnNumber() const { return _lastCmdTime / _config.CommandStepDuration; }

 private:
  void CloseTurn();
  void SendEmptyTurnsToClient(bool isForced);
  /// Whether the local client has exactly the turns that were sent out.
  bool IsLocalClientInStep() const;
  void ConfirmLocalClientTurn(const ServerTurnData& turn);

  Engine::Ref<Utils::IUpdateScheduler> _updateScheduler;
  LockstepConfig _config;
  LockstepGameParams _gameParams;
  ServerEvents::SendMetricDelegate _sendMetric;
  int _metricSendInterval = LockstepServerConfig::DefaultMetricSendInterval;
  int _timeSendMetric = 0;
  int _time = 0;
  std::int64_t _timestamp = 0;
  int _lastCmdTime = 0;
  /// Turns that were sent out.
  int _sentTurns = 0;
  int _pendingEmptyTurns = 0;
  bool _running = false;
  /// What comes while a turn is being sent belongs to the next one.
  bool _isClosing = false;
  /// Only those with commands.
  std::map<int, ServerTurnData> _turns;
  std::vector<int> _processingTimes;
  Engine::Ref<LockstepClient> _localClient;
  const LockstepCommandFactory* _localFactory = nullptr;
};

}  // namespace Quarrow::Lockstep
