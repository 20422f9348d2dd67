#pragma once

#include <deque>
#include <map>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "framework/core/DateTime.h"
#include "framework/realtime/lockstep/IMatchmakingServer.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "framework/realtime/lockstep/LockstepServer.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Lockstep {

/// The host of a match. It registers the players as they announce themselves, starts the match when all are
/// ready, sends them the turns, brings back those who dropped out, and ends the match with everybody's
/// results.
///
/// A player is known by a token, the secret that matchmaking gave to that player alone, and keeps a number
/// for the whole match. The token of a player whose connection is alive is refused to any other connection,
/// and so is a second token to one connection.
///
/// The program around it calls `Update`, says in `SetHasBattleEnded` and `SimulationEnded` when the battle is
/// over, and may correct the results in `MatchFinished`.
class LockstepNetworkServer final : public virtual IDisposable,
                                    public Network::INetworkServerDelegate,
                                    public Network::INetworkMessageReceiver,
                                    public Matchmaking::IMatchmakingServerDelegate,
                                    public ServerEvents::IServerEventTracker,
                                    public Engine::Watched {
 public:
  using Error = Base::Error;
  using AttrDic = Attributes::AttrDic;
  using NetworkMessageData = Network::NetworkMessageData;

  static constexpr int CommandFailedErrorCode = 300;
  static constexpr int MatchmakingErrorCode = 301;
  static constexpr int NetworkErrorCode = 302;
  static constexpr char MatchStartMetricName[] = "multiplayer.lockstep.match_start";
  static constexpr char MatchEndMetricName[] = "multiplayer.lockstep.match_end";
  static constexpr char MatchEndCorrectedMetricName[] = "multiplayer.lockstep.match_corrected";

  enum class ServerState : int { Started = 0, Running = 1 };
  /// A match goes through these once. Only a new start of the transport leads back to the first.
  enum class Phase : int { GatheringPlayers, AwaitingInfo, Running, Ended };
  /// What a host may want to know, but needn't act on.
  enum class CustomEvent : int {
    MissingPlayerToken = 0,
    TimedOutWithoutAllPlayers = 1,
    HasBattleEndedFuncIsNull = 2,
    PlayerSaidGameEnded = 3,
    TimedOutAfterPlayerSaidGameWasOver = 4,
    MatchHadNoClients = 5,
    BattleEndDataIsEmpty = 6
  };

  struct ClientData {
    /// That of the latest connection.
    std::uint8_t ClientId = 0;
    bool IsConnected = false;
    /// The others were told so, and hear when the player is back.
    bool HasLeft = false;
    /// Announced, and sent the turns.
    bool Ready = false;
    std::string PlayerToken;
    std::int64_t PlayerId = 0;
    std::uint8_t PlayerNumber = 0;
    std::string Version;
    int Connections = 0;
  };
  /// What each player reported, by player number.
  using Results = std::map<std::uint8_t, std::shared_ptr<Attr>>;

  /// Matchmaking may be absent. All three stay the caller's.
  LockstepNetworkServer(Network::INetworkServer& server, Matchmaking::IMatchmakingServer* matchmaking,
                        Utils::IUpdateScheduler* scheduler);
  ~LockstepNetworkServer() override;

  Engine::Event<> BeforeMatchStarts;
  Engine::Event<> OnDispose;
  /// The match information, as it came and as a tree.
  Engine::Event<const std::vector<std::uint8_t>&, const std::shared_ptr<AttrDic>&> MatchStarted;
  Engine::Event<const Error&> ErrorProduced;
  /// With the number of the player whose command it was.
  Engine::Event<const Error&, std::uint8_t> CommandFailed;
  /// Listeners may correct the results, and add what the backend is to know.
  Engine::Event<Results&, AttrDic&> MatchFinished;
  Engine::Event<std::uint8_t> OnClientConnectedEvent;
  Engine::Event<std::uint8_t> OnClientDisconnectedEvent;
  /// The data may be null.
  Engine::Event<CustomEvent, const std::shared_ptr<AttrDic>&> OnCustomEvent;

  /// Looks after the waits for players and results as well.
  void Update();
  void Update(int dt) { _serverLockstep.Update(dt); }
  /// The host's own simulation came to its end.
  void SimulationEnded();
  /// Tells whether it has. Without one it has not.
  void SetHasBattleEnded(Engine::Callback<bool()> value) { _hasBattleEnded = std::move(value); }
  void Stop();
  void Fail(const Error& error);
  void Dispose() override;
  /// Gets the messages that aren't handled here.
  void RegisterReceiver(INetworkMessageReceiver* receiver) { _receiver = receiver; }

  /// With one, a command that the players couldn't read is dropped before it enters a turn. It stays the
  /// caller's. A local client's factory serves as well.
  void SetCommandFactory(const LockstepCommandFactory* factory) { _commandFactory = factory; }

  // A player in the host's own process.
  void RegisterLocalClient(LockstepClient& client, const LockstepCommandFactory& factory);
  void UnregisterLocalClient();
  void LocalPlayerReady(const std::string& playerId = {});
  void LocalPlayerFinish(std::shared_ptr<Attr> result);
  void OnLocalClientTurnApplied(const ClientTurnData& turn, int processDuration = 0);
  void ReplayLocalClient();

  /// Confirms the whole match to a client.
  void Replay(LockstepClient& client, const LockstepCommandFactory& factory) const;
  std::vector<const ServerTurnData*> GetLockstepTurnsEnumerator() const {
    return _serverLockstep.GetTurnsEnumerator(0);
  }
  /// Writes the form in which matches are stored: each turn with commands, behind its number.
  void SerializeConfirmedTurns(const LockstepCommandFactory& factory, IO::IWriter& writer) const;

  // Null where there is none.
  const ClientData* FindClientByClientId(std::uint8_t clientId) const;
  const ClientData* FindClientByPlayerId(std::string_view playerId) const;
  const ClientData* FindClientByPlayerNumber(std::uint8_t playerNumber) const;
  /// Empty where there is none.
  std::string FindPlayerId(std::uint8_t playerNumber) const;
  /// Throws where there is none.
  std::uint8_t FindClientId(std::string_view playerId) const;
  bool IsPlayerNumber(std::uint8_t number) const { return FindClientByPlayerNumber(number) != nullptr; }
  bool IsLocalPlayerNumber(std::uint8_t number) const;
  bool HasClientFinished(const ClientData* client) const;
  /// A record that isn't registered yet.
  ClientData CreateClientData(std::string playerId) const;

  Phase GetPhase() const { return _phase; }
  LockstepServer& GetServerLockstep() { return _serverLockstep; }
  const LockstepConfig& GetConfig() const { return _serverLockstep.GetConfig(); }
  void SetConfig(const LockstepConfig& value) { _serverLockstep.SetConfig(value); }
  const LockstepGameParams& GetGameParams() const { return _serverLockstep.GetGameParams(); }
  const LockstepServerConfig& GetServerConfig() const { return _serverConfig; }
  void SetServerConfig(const LockstepServerConfig& value) { _serverConfig = value; }
  const std::string& GetEnvironmentUrl() const { return _environmentUrl; }
  void SetEnvironmentUrl(std::string value) { _environmentUrl = std::move(value); }
  Results& GetPlayerResults() { return _playerResults; }
  int GetClientCount() const { return _clientCount; }
  void SetClientCount(int value) { _clientCount = value; }
  int GetPlayerCount() const { return _clientCount; }
  int GetReadyPlayerCount() const;
  int GetFinishedPlayerCount() const;
  int GetMaxPlayers() const { return _serverConfig.MaxPlayers; }
  bool IsFull() const { return _clientCount >= GetMaxPlayers(); }
  bool IsRunning() const { return _server->IsRunning() && _serverLockstep.IsRunning(); }
  int GetUpdateTime() const { return _serverLockstep.GetUpdateTime(); }
  int GetCommandDeltaTime() const { return _serverLockstep.GetCommandDeltaTime(); }
  int GetCurrentTurnNumber() const { return _serverLockstep.GetCurrentTurnNumber(); }
  /// What the clients' clock shows now.
  int GetClientUpdateTime() const { return GetUpdateTime() - _serverConfig.ClientSimulationDelay; }
  /// 255 when all are taken.
  std::uint8_t GetFreePlayerNumber() const;
  /// The tokens, by player number.
  std::vector<std::string> GetPlayerIds() const;
  std::string GetMatchId() const { return _server->GetId(); }
  const std::string& GetLocalPlayerId() const { return _localClientData.PlayerToken; }
  std::uint8_t GetLocalPlayerNumber() const { return _localClientData.PlayerNumber; }

  void SetChangedState(Engine::Callback<void(ServerState)> value) { _changedState = std::move(value); }
  const ServerEvents::SendMetricDelegate& GetSendMetric() const override { return _sendMetric; }
  void SetSendMetric(ServerEvents::SendMetricDelegate value) override;
  /// For the program around the host.
  const ServerEvents::SendLogDelegate& GetSendLog() const override { return _sendLog; }
  void SetSendLog(ServerEvents::SendLogDelegate value) override { _sendLog = std::move(value); }
  const ServerEvents::TrackEventDelegate& GetSendTrack() const override { return _sendTrack; }
  void SetSendTrack(ServerEvents::TrackEventDelegate value) override { _sendTrack = std::move(value); }

  void OnServerStarted() override;
  void OnServerStopped() override { Stop(); }
  void OnClientConnected(std::uint8_t clientId) override;
  void OnClientDisconnected(std::uint8_t clientId) override;
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnNetworkError(const Error& error) override;
  void OnMessageReceived(const NetworkMessageData& data, IO::IReader& reader) override;

  void OnMatchInfoReceived(const std::vector<std::uint8_t>& matchInfo) override;
  void OnResultsReceived(const std::shared_ptr<AttrDic>& results) override;
  void OnError(const Error& error) override;

 private:
  using TimePoint = std::optional<Utils::DateTime>;

  /// Null when there are no numbers left.
  ClientData* FindOrRegister(const std::string& playerToken);
  bool IsSeatTaken(const ClientData* client, const std::string& playerToken, std::uint8_t clientId) const;

  // Messages
  void Send(std::uint8_t type, std::uint8_t clientId, const IO::INetworkShareable& body);
  void SendTurn(const ServerTurnData* turn, const ClientData& client);
  void SendStart(const ClientData& client);
  void SendClientStatusMessage(const ClientData& client, bool connected);
  void OnServerTurnReady(const ServerTurnData* turn);
  void OnServerEmptyTurnsReady(int emptyTurns);
  void ReceivePlayerReady(std::uint8_t clientId, IO::IReader& reader);
  void ReceiveCommand(std::uint8_t clientId, IO::IReader& reader);
  void ReceivePlayerFinish(std::uint8_t clientId, IO::IReader& reader);
  bool IsReadable(const ServerCommandData& command) const;
  void OnLocalClientCommandFailed(const Error& error, const ClientCommandData& command);

  // The course of the match
  bool HasBattleEnded() const { return _hasBattleEnded && _hasBattleEnded(); }
  void CheckAllPlayersReady();
  void CheckPlayersConnectedTimeout();
  void CheckAllPlayersEnded();
  void CheckBattleEndTimeout();
  void StartLockstep();
  void DoStartLockstep();
  void EndLockstep();
  std::shared_ptr<AttrDic> GetResultsByToken(const Results& results) const;
  void ReportEnd(bool isCorrected, const Results& reported, const std::shared_ptr<AttrDic>& results);
  void SendResults(const AttrDic& results);

  Engine::Ref<Network::INetworkServer> _server;
  Engine::Ref<Matchmaking::IMatchmakingServer> _matchmaking;
  LockstepServer _serverLockstep;
  LockstepServerConfig _serverConfig;
  Phase _phase = Phase::GatheringPlayers;
  const LockstepCommandFactory* _commandFactory = nullptr;
  std::string _environmentUrl;
  /// Records stay where they are when another one joins.
  std::deque<ClientData> _clients;
  int _clientCount = 0;
  Results _playerResults;
  Engine::Ref<INetworkMessageReceiver> _receiver;

  Engine::Ref<LockstepClient> _localClient;
  const LockstepCommandFactory* _localFactory = nullptr;
  /// Never among the others.
  ClientData _localClientData;
  /// Who sent a command that the local client hasn't applied yet.
  std::map<std::uint32_t, std::uint8_t> _commandSenders;

  TimePoint _battleEndTimeOut;
  TimePoint _playersConnectedTimeOut;
  bool _clientEndedBeforeSimulation = false;

  Engine::Callback<bool()> _hasBattleEnded;
  Engine::Callback<void(ServerState)> _changedState;
  ServerEvents::SendMetricDelegate _sendMetric;
  ServerEvents::SendLogDelegate _sendLog;
  ServerEvents::TrackEventDelegate _sendTrack;
};

}  // namespace Quarrow::Lockstep
