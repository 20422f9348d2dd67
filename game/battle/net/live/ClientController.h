#pragma once

#include "framework/core/scheduling/ScheduledAction.h"
#include "framework/realtime/lockstep/LockstepNetworkClient.h"
#include "framework/realtime/matchmaking/MatchmakingClientDelegates.h"
#include "game/battle/net/live/BattleManager.h"
#include "game/battle/net/live/ConnectionErrors.h"

namespace Game::DeterministicBattle::Utils {
class BattleLogger;
}
namespace Quarrow::Network {
class NetworkStatsClient;
}

namespace Game::Network::Controllers {

/// What a battle's client tells its owner.
struct ClientControllerEvents {
  /// With the seconds that the search is expected to take.
  Engine::Event<int> OnEstimatedTimeReceived;
  Engine::Event<bool> OnMatchmakingStopped;
  /// The search has failed. True asks for a battle against the computer instead.
  Engine::Event<bool> OnTimeOut;
  Engine::Event<> OnMatchFound;
  /// With a `ClientConnectionStep`.
  Engine::Event<int> OnChangedStep;
  /// With the player's token, to be kept for a return after a restart.
  Engine::Event<const std::string&> OnSaveCliendId;
  Engine::Event<> OnMatchStart;
  Engine::Event<bool> OnEnemyStatusChanged;
  /// False while the battle waits for a turn.
  Engine::Event<bool> OnConnectionStatusChanged;
  /// The room was lost, and is worth another try.
  Engine::Event<> OnDisconnectedByClientTimeout;
  /// There is no way back into the match.
  Engine::Event<> OnReconnectionFailed;
  Engine::Event<const Quarrow::Base::Error&> OnServerError;
  /// This player's results were sent.
  Engine::Event<> OnBattleFinished;
};

/// Carries one battle against a player from the search to the results: it enters the match's room, goes
/// through the set-up with a time-out on every wait, lets lockstep drive the map, and sorts out what goes
/// wrong.
///
/// Its owner may dispose it from any of its events, and then keeps it until the frame is over.
class ClientController final : public ClientControllerEvents,
                               public Quarrow::Network::INetworkMessageReceiver,
                               public Quarrow::Network::INetworkClientDelegate,
                               public Quarrow::Matchmaking::IMatchmakingClientDelegate,
                               public virtual Quarrow::IDisposable,
                               public Engine::Watched {
 public:
  using Error = Quarrow::Base::Error;
  using NetworkMessageData = Quarrow::Network::NetworkMessageData;
  using PlayerInfo = DeterministicBattle::Info::PlayerInfo;

  enum class ClientConnectionStep : int {
    Initializing = 0,
    PreloadingAssets = 1,
    SendingPlayerReady = 2,
    StartingBattle = 3,
    BattleStarted = 4
  };
  static constexpr int ProgressMax = 2;

  /// The factory and the state are the owner's. The state becomes `Connected` when the battle has caught up.
  ClientController(std::shared_ptr<Quarrow::Lockstep::LockstepClient> lockstep,
                   Quarrow::Utils::IUpdateScheduler& updateScheduler,
                   const Quarrow::Lockstep::LockstepCommandFactory& commandFactory, ConnectionState& state);

  /// Once. The client wraps a `PhotonNetworkClient`; both arguments stay the caller's.
  void Start(Quarrow::Network::NetworkStatsClient& client,
             Quarrow::Matchmaking::IMatchmakingClient& matchmaking);
  void StopMatchmaking();
  /// Enters the match's room, for the first time or again.
  void ConnectClient();
  /// The scene is ready to hear who the opponent is.
  void OnEnemyInfoReceived(const PlayerInfo& enemyInfo);
  void Dispose() override;

  /// For a stored match that comes without a token.
  void SetPlayerToken(std::string value) { _playerToken = std::move(value); }
  const std::string& GetPlayerToken() const { return _playerToken; }
  const BattleManager& GetMatch() const { return _match; }
  const PlayerInfo& GetEnemyInfo() const { return _enemyInfo; }
  int GetCurrentSimulationStep() const { return _lockstep->GetCurrentSimulationStep(); }
  /// The length of a step, in milliseconds.
  int GetTurnTime() const { return _lockstep->GetConfig().SimulationStepDuration; }
  /// The player's number in the room.
  std::uint8_t GetPlayerID() const { return _client ? _client->GetClientId() : 0; }
  bool IsClientConnected() const { return _isClientConnected; }
  /// The player was in the room before. The host may have started the battle since then.
  bool IsReturning() const { return _isReturning; }
  /// The host has told how the battle ended.
  bool HasResult() const { return _hasResult; }
  /// The host has said when the battle starts.
  bool IsBattleReady() const { return _isBattleReady; }
  void SetIsBattleReady(bool value) { _isBattleReady = value; }
  bool IsClientLagging() const;
  bool IsDisconnecting() const;

  void OnWaiting(int waitTime) override { OnEstimatedTimeReceived(waitTime); }
  void OnMatched(const Quarrow::Matchmaking::Match& match) override;
  void OnStopped(bool successful) override { OnMatchmakingStopped(successful); }
  void OnError(const Error& error) override;

  void OnClientConnected() override;
  void OnClientDisconnected() override;
  void OnMessageReceived(const NetworkMessageData& data) override;
  void OnMessageReceived(const NetworkMessageData& data, Quarrow::IO::IReader& reader) override;
  void OnNetworkError(const Error& error) override;

 private:
  using Timer = std::shared_ptr<Quarrow::Utils::ScheduledAction>;

  /// In milliseconds.
  struct Limits {
    int ConnectToRoom;
    int StartBattle;
    int Return;
    int BattleEnd;
    int CardDeploymentLag;
  };

  void SetStep(ClientConnectionStep step);
  void DisposeMatchmaking();
  void JoinMatch();
  void OnMatchIsReady();
  void TrySendPlayerIsReady();
  void OnStartScheduled(int startTime);
  void OnStartBattle();
  void OnSimulationStarted();
  void OnSimulationRecovered();
  void OnSimulate(int milliseconds);
  void OnConnectionChanged();
  void ShowIsLate(bool isLate);
  void OnCommandFailed(const Error& error, const Quarrow::Lockstep::ClientCommandData&) {
    OnServerError(error);
  }
  void OnBattleEnded(const BattleManager::Results& results);
  void OnEndReceived(const std::shared_ptr<Quarrow::Attributes::Attr>& result);
  void AwaitEnd();
  void StartEndTimeout(Timer& timer, int milliseconds);
  /// The time-out ends, in place of what the timer did before, as that error of the network.
  void StartTimeout(Timer& timer, int milliseconds, Error error);
  void StartTimer(Timer& timer, int milliseconds, Engine::Callback<void()> action);
  /// Calls `act` with each event of the lockstep client and its handler.
  template <class Act>
  void ForEachLockstepHandler(Act act);

  std::shared_ptr<Quarrow::Lockstep::LockstepClient> _lockstep;
  Engine::Ref<Quarrow::Utils::IUpdateScheduler> _updateScheduler;
  const Quarrow::Lockstep::LockstepCommandFactory& _commandFactory;
  ConnectionState& _state;
  BattleManager _match;
  Limits _limits;

  // From `Start` to `Dispose`.
  Engine::Ref<Quarrow::Network::INetworkClient> _client;
  Engine::Ref<Quarrow::Network::PhotonNetworkClient> _photonNetworkClient;
  std::shared_ptr<Quarrow::Lockstep::LockstepNetworkClient> _clientLockstep;
  std::vector<std::shared_ptr<Quarrow::Matchmaking::MatchDelegate>> _matchDelegates;
  /// Until the search is over.
  Engine::Ref<Quarrow::Matchmaking::IMatchmakingClient> _matchmaking;

  Timer _connectionTimeout;
  /// For the start of the battle, and later for its end.
  Timer _answerTimeout;
  Timer _playerReadyRepetition;
  /// For a result that is still awaited when the connection is lost.
  Timer _resultTimeout;
  /// Since the last late turn.
  Timer _steadiness;

  std::string _roomName;
  std::string _playerToken;
  PlayerInfo _enemyInfo;
  ClientConnectionStep _currentStep = ClientConnectionStep::Initializing;
  bool _isClientConnected = false;
  bool _isBattleReady = false;
  bool _preloadIsDone = false;
  /// On the present connection.
  bool _sentPlayerReady = false;
  /// The match is a stored one.
  bool _shouldReconnect = false;
  /// The host may know this player under another connection.
  bool _isReturning = false;
  bool _shouldRetryConnection = false;
  /// The player sees that the battle waits for a turn.
  bool _isLate = false;
  bool _hasOpponentEnded = false;
  bool _awaitsResult = false;
  bool _hasResult = false;

  std::shared_ptr<DeterministicBattle::Utils::BattleLogger> _battleLogger;
  /// For the log: 1 where the opponent's user id isn't the smaller one.
  int _playerID = 0;
  int _lastTurnNumber = 0;
};

}  // namespace Game::Network::Controllers
