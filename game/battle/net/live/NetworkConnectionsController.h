#pragma once

#include <optional>

#include "framework/core/DateTime.h"
#include "framework/core/scheduling/ScheduledAction.h"
#include "framework/realtime/lockstep/LockstepCommandFactory.h"
#include "game/battle/net/LockstepCommandsController.h"
#include "game/battle/net/live/ConnectionErrors.h"
#include "game/tracking/BattleIds.h"

namespace Quarrow::Matchmaking {
class IMatchmakingClient;
}
namespace Quarrow::Network {
class NetworkStatsClient;
class PhotonNetworkClient;
}  // namespace Quarrow::Network
namespace KT::Common::Events {
struct BattleSceneIsReadyEvent;
}

namespace Game::Network::Controllers {

class ClientController;

/// The owner of all that a battle needs of the network, from one start-up to the next restart. It starts the
/// search for an opponent or the return to an unfinished match, enters a lost room again, and tells the
/// player when that fails. It also holds the lockstep client of a battle against the computer.
class NetworkConnectionsController final : public Commands::IBattleCommandTarget,
                                           public KT::Tracking::IConnectAttempt,
                                           public virtual Quarrow::IDisposable,
                                           public Engine::Watched {
 public:
  using AttrDic = Quarrow::Attributes::AttrDic;
  using MapController = DeterministicBattle::Controller::MapController;

  /// Who hears how a search goes. Any of them may be absent.
  struct SearchCallbacks {
    Engine::Callback<void()> MatchFound;
    /// False where it was too late to stop.
    Engine::Callback<void(bool)> MatchmakingStopped;
    /// True asks for a battle against the computer instead.
    Engine::Callback<void(bool)> Timeout;
    /// In seconds.
    Engine::Callback<void(int)> EstimatedTime;
  };

  static constexpr char kConnectIdStorageKey[] = "ConnectID";
  static constexpr char kMMPlayerIDKey[] = "MMPlayerID";
  static constexpr char kMMLastRoomNameKey[] = "RTMPRoomName";

  /// Needs the registry's update runner and app events.
  NetworkConnectionsController();
  ~NetworkConnectionsController() override;
  /// A restart does this by itself. The second time it does nothing.
  void Dispose() override;
  void Reset() { Dispose(); }

  // ---- a battle against a player ----
  /// Searches for an opponent.
  void StartClient(const SearchCallbacks& callbacks, const std::string& roomName = {});
  /// Returns to the unfinished match that a login told of.
  void Reconnect(const std::shared_ptr<AttrDic>& matchData);
  void StopMatchmaking();
  void StopClient();
  /// The host has closed the match. Who has just started the game has seen nothing of it; others are told
  /// before the game restarts, or returns to the leagues where nobody has fought yet.
  void ReturnToMap();

  // ---- a battle against the computer ----
  void StartLocalMode() { _isSinglePlayerMode = true; }
  void StopLocalMode();
  void SinglePlayerBattleStarted();
  void SinglePlayerBattleEnded() { _lockstepCommandsController.StopLockstepClient(); }
  bool IsSinglePlayerMode() const { return _isSinglePlayerMode; }
  void SetIsSinglePlayerMode(bool value) { _isSinglePlayerMode = value; }

  // ---- what outlasts a restart ----
  /// Names the present attempt at a battle, for the backend and for analytics. May be empty.
  std::string GetConnectAttemptUID() const override;
  void SetConnectAttemptUID(std::string value) { _connectAttemptUID = std::move(value); }
  void GenerateConnectID();
  void ClearConnectID();
  /// The player's token in the running match, or nothing.
  std::string GetPlayerID() const;
  void SaveClientID(const std::string& clientId);
  void ClearClientID();

  // ---- how things stand ----
  /// That of the battle against a player, which its scene shares; otherwise null.
  std::shared_ptr<MapController> GetNetworkMap() const;
  const std::shared_ptr<Quarrow::Lockstep::LockstepClient>& GetLockstepClient() const {
    return _lockstepCommandsController.GetLockstepClient();
  }
  int GetCurrentSimulationStep() const;
  /// The length of a step against a player, in milliseconds. Throws where there is no such battle.
  int GetTurnTime() const;
  ConnectionState GetClientConnectionState() const { return _state; }
  bool IsConnecting() const { return _client != nullptr; }
  bool IsClientConnected() const;
  bool IsClientReadyToConnect() const;
  bool IsBattleStarted() const { return _isSinglePlayerMode || IsClientReadyToConnect(); }
  bool IsReconnectingFromLogin() const override { return _state == ConnectionState::ReconnectingFromLogin; }
  bool IsReconnectingWithoutReset() const { return _state == ConnectionState::ReconnectingWithoutReset; }
  /// The login has told of an unfinished match.
  bool ShouldReconnect() const;
  /// Also switches the connection indicator when the answer changes.
  bool IsClientLagging();
  /// Switches the indicator off once a lag is over, though nobody asks `IsClientLagging` meanwhile.
  void RecheckLag();
  /// An error was shown before the battle's scene was there, which must then not set itself up.
  bool NeedsReset() const { return _needsReset; }

  /// The scene's map, or without a scene that of the battle against a player.
  MapController* GetMap() override;
  Quarrow::ScriptEvents::IEventDispatcher& GetEventDispatcher() override;
  void ChargeDeployment(int teamIdx, int cost, bool isPending) override;

 private:
  /// How far the return to a lost room has come.
  enum class Attempt : int { None, Checking, Succeeded };

  void Start(const SearchCallbacks& callbacks, const std::string& roomName,
             const std::shared_ptr<AttrDic>& matchData);
  void InitClient(const SearchCallbacks& callbacks);
  void CreateSearch(const std::string& roomName);
  void DropClient();
  void ForgetMatch();
  /// Ahead of the restart's actions, whatever their priority.
  void OnGameWillRestart(int) { Dispose(); }
  void LoadedBattleMap(const KT::Common::Events::BattleSceneIsReadyEvent&);
  void OnMatchFound();
  void OnMatchStart();
  void BattleEnd();
  void CheckArrival();
  /// The match hasn't begun, and won't.
  void CancelBattle(const std::string& titleKey, const std::string& textKey);
  /// Whoever has been in the room and lost it can't know: the battle may go on without them.
  bool HasNotBegun() const;

  void DisconnectedByTimeout();
  void RetryConnection();
  bool IsOutOfTime() const;
  void FinishedTryingToReconnect();
  void OnMatchConnectionSuccess();
  void OnConnectionError(const Quarrow::Base::Error& error);

  Engine::Ref<Quarrow::Utils::IUpdateScheduler> _updateScheduler;
  Quarrow::Lockstep::LockstepCommandFactory _commandFactory;
  DeterministicBattle::Commands::LockstepCommandsController _lockstepCommandsController{*this};
  /// A component of the object "PhotonClient"; null once this object is disposed.
  Engine::Ref<Quarrow::Network::PhotonNetworkClient> _photonClient;
  std::shared_ptr<Quarrow::Network::NetworkStatsClient> _networkClient;
  std::shared_ptr<Quarrow::Matchmaking::IMatchmakingClient> _matchmaking;
  std::shared_ptr<ClientController> _client;

  ConnectionState _state = ConnectionState::Disconnected;
  Quarrow::Utils::ScheduledAction _retries;
  Quarrow::Utils::ScheduledAction _arrival;
  Attempt _attempt = Attempt::None;
  std::optional<Quarrow::Utils::DateTime> _disconnectedAt;
  /// In seconds.
  int _maximumReconnectionTimeout = 80;
  bool _matchStarted = false;
  bool _isSinglePlayerMode = false;
  bool _wasLagging = false;
  bool _needsReset = false;
  /// Empty where the stored one counts.
  std::string _connectAttemptUID;
  KT::Provided<KT::Tracking::IConnectAttempt> _providedAttempt{this};
};

}  // namespace Game::Network::Controllers
