#include "framework/realtime/lockstep/LockstepNetworkServer.h"

#include "engine/core/Console.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/realtime/lockstep/LockstepMessages.h"

namespace Quarrow::Lockstep {
namespace {

using ClientData = LockstepNetworkServer::ClientData;

/// Null where there is none; as constant as the list is.
template <class Clients, class Condition>
auto* FindClient(Clients& clients, Condition condition) {
  const auto found = std::ranges::find_if(clients, condition);
  return found == clients.end() ? nullptr : &*found;
}

/// A transport may give the id of a connection that ended to a new one.
auto ConnectedAs(std::uint8_t clientId) {
  return [clientId](const ClientData& client) { return client.IsConnected && client.ClientId == clientId; };
}

auto WithToken(std::string_view token) {
  return [token](const ClientData& client) { return client.PlayerToken == token; };
}

}  // namespace

LockstepNetworkServer::LockstepNetworkServer(Network::INetworkServer& server,
                                             Matchmaking::IMatchmakingServer* matchmaking,
                                             Utils::IUpdateScheduler* scheduler)
    : _server(&server), _matchmaking(matchmaking), _serverLockstep(scheduler) {
  server.RegisterReceiver(this);
  server.AddDelegate(this);
  _serverLockstep.TurnReady.Add({this, &LockstepNetworkServer::OnServerTurnReady});
  _serverLockstep.EmptyTurnsReady.Add({this, &LockstepNetworkServer::OnServerEmptyTurnsReady});
  if (_matchmaking) _matchmaking->AddDelegate(this);
}

LockstepNetworkServer::~LockstepNetworkServer() = default;

void LockstepNetworkServer::Dispose() {
  OnDispose();
  Stop();
  if (_server) {
    _server->RegisterReceiver(nullptr);
    _server->RemoveDelegate(this);
  }
  _serverLockstep.TurnReady.Remove({this, &LockstepNetworkServer::OnServerTurnReady});
  _serverLockstep.EmptyTurnsReady.Remove({this, &LockstepNetworkServer::OnServerEmptyTurnsReady});
  if (_matchmaking) _matchmaking->RemoveDelegate(this);
  _serverLockstep.Dispose();
  UnregisterLocalClient();
}

void LockstepNetworkServer::SetSendMetric(ServerEvents::SendMetricDelegate value) {
  _serverLockstep.SetSendMetric(value);
  _sendMetric = std::move(value);
}

// ---- who plays ----

const LockstepNetworkServer::ClientData* LockstepNetworkServer::FindClientByClientId(
    std::uint8_t clientId) const {
  return FindClient(_clients, ConnectedAs(clientId));
}

const LockstepNetworkServer::ClientData* LockstepNetworkServer::FindClientByPlayerId(
    std::string_view playerId) const {
  return FindClient(_clients, WithToken(playerId));
}

const LockstepNetworkServer::ClientData* LockstepNetworkServer::FindClientByPlayerNumber(
    std::uint8_t playerNumber) const {
  return FindClient(_clients,
                    [playerNumber](const auto& client) { return client.PlayerNumber == playerNumber; });
}

std::string LockstepNetworkServer::FindPlayerId(std::uint8_t playerNumber) const {
  const ClientData* client = FindClientByPlayerNumber(playerNumber);
  return client ? client->PlayerToken : "";
}

std::uint8_t LockstepNetworkServer::FindClientId(std::string_view playerId) const {
  const ClientData* client = FindClientByPlayerId(playerId);
  if (!client) throw Engine::KeyNotFoundError("Client not found for playerId: " + std::string(playerId));
  return client->ClientId;
}

bool LockstepNetworkServer::IsLocalPlayerNumber(std::uint8_t number) const {
  return _localClientData.Ready && _localClientData.PlayerNumber == number;
}

bool LockstepNetworkServer::HasClientFinished(const ClientData* client) const {
  return client && !client->PlayerToken.empty() && _playerResults.contains(client->PlayerNumber);
}

int LockstepNetworkServer::GetReadyPlayerCount() const {
  const auto ready = std::count_if(_clients.begin(), _clients.end(), [](const auto& c) { return c.Ready; });
  return static_cast<int>(ready) + (_localClientData.Ready ? 1 : 0);
}

int LockstepNetworkServer::GetFinishedPlayerCount() const {
  const auto finished = std::count_if(_clients.begin(), _clients.end(),
                                      [this](const auto& client) { return HasClientFinished(&client); });
  return static_cast<int>(finished) + (HasClientFinished(&_localClientData) ? 1 : 0);
}

std::uint8_t LockstepNetworkServer::GetFreePlayerNumber() const {
  std::uint8_t number = 0;
  while (number < 255 && (IsPlayerNumber(number) || IsLocalPlayerNumber(number))) ++number;
  return number;
}

std::vector<std::string> LockstepNetworkServer::GetPlayerIds() const {
  std::map<std::uint8_t, std::string> tokens;
  for (const ClientData& client : _clients) tokens[client.PlayerNumber] = client.PlayerToken;
  if (_localClient && _localClientData.Ready)
    tokens[_localClientData.PlayerNumber] = _localClientData.PlayerToken;
  std::vector<std::string> ids;
  for (const auto& [number, token] : tokens) ids.push_back(token);
  return ids;
}

LockstepNetworkServer::ClientData LockstepNetworkServer::CreateClientData(std::string playerId) const {
  return {.PlayerToken = std::move(playerId), .PlayerNumber = GetFreePlayerNumber()};
}

LockstepNetworkServer::ClientData* LockstepNetworkServer::FindOrRegister(const std::string& playerToken) {
  if (ClientData* present = FindClient(_clients, WithToken(playerToken))) return present;
  ClientData client = CreateClientData(playerToken);
  if (client.PlayerNumber == 255) return nullptr;
  return &_clients.emplace_back(std::move(client));
}

// ---- connections ----

void LockstepNetworkServer::OnServerStarted() {
  _clients.clear();
  _playerResults.clear();
  if (_phase != Phase::Running) _phase = Phase::GatheringPlayers;
}

void LockstepNetworkServer::OnClientConnected(std::uint8_t clientId) {
  OnClientConnectedEvent(clientId);
  ++_clientCount;
  Send(LockstepMsgType::ClientSetup, clientId, ClientSetupMessage(GetConfig(), GetGameParams()));
}

void LockstepNetworkServer::OnClientDisconnected(std::uint8_t clientId) {
  OnClientDisconnectedEvent(clientId);
  --_clientCount;
  if (ClientData* client = FindClient(_clients, ConnectedAs(clientId))) {
    client->Ready = client->IsConnected = false;
    client->HasLeft = true;
    SendClientStatusMessage(*client, false);
  }
  // The others may play on without the one that left before the start.
  if (_serverConfig.AllowBattleStartWithOnePlayerReady && GetReadyPlayerCount() > 0 &&
      GetFinishedPlayerCount() == 0 && _hasBattleEnded && !HasBattleEnded())
    StartLockstep();
}

void LockstepNetworkServer::OnNetworkError(const Error& error) {
  ErrorProduced(Error(NetworkErrorCode, "Network: " + error.ToString()));
}

// ---- messages ----

void LockstepNetworkServer::Send(std::uint8_t type, std::uint8_t clientId,
                                 const IO::INetworkShareable& body) {
  // One player's connection must not keep a turn from the others.
  Engine::Guarded("Lockstep: sending to a player",
                  [&] { SendMessage(*_server, {.MessageType = type, .ClientId = clientId}, body); });
}

void LockstepNetworkServer::SendTurn(const ServerTurnData* turn, const ClientData& client) {
  if (ServerTurnData::IsNullOrEmpty(turn)) {
    Send(LockstepMsgType::EmptyTurns, client.ClientId, EmptyTurnsMessage(1));
  } else {
    Send(LockstepMsgType::Turn, client.ClientId, *turn);
  }
}

void LockstepNetworkServer::SendStart(const ClientData& client) {
  // Only the own id tells a client its number. With another one it could sit down in an absent player's seat.
  std::vector<std::string> ids = GetPlayerIds();
  for (std::string& id : ids) {
    if (id != client.PlayerToken) id.clear();
  }
  Send(LockstepMsgType::ClientStart, client.ClientId,
       ClientStartMessage(_server->GetTimestamp(), GetClientUpdateTime(), std::move(ids)));
}

void LockstepNetworkServer::SendClientStatusMessage(const ClientData& client, bool connected) {
  if (!IsRunning()) return;
  const ClientChangedConnectionStatusMessage message(client.ClientId, connected);
  for (std::size_t i = 0; i < _clients.size(); ++i) {
    if (_clients[i].Ready && &_clients[i] != &client)
      Send(LockstepMsgType::ClientConnectionStatus, _clients[i].ClientId, message);
  }
}

void LockstepNetworkServer::OnServerTurnReady(const ServerTurnData* turn) {
  for (std::size_t i = 0; i < _clients.size(); ++i) {
    if (_clients[i].Ready) SendTurn(turn, _clients[i]);
  }
}

void LockstepNetworkServer::OnServerEmptyTurnsReady(int emptyTurns) {
  // The count travels as one byte.
  for (int left = emptyTurns; left > 0; left -= 255) {
    const EmptyTurnsMessage message(std::min(left, 255));
    for (std::size_t i = 0; i < _clients.size(); ++i) {
      if (_clients[i].Ready) Send(LockstepMsgType::EmptyTurns, _clients[i].ClientId, message);
    }
  }
}

void LockstepNetworkServer::OnMessageReceived(const NetworkMessageData& data, IO::IReader& reader) {
  switch (data.MessageType) {
    case LockstepMsgType::PlayerReady:
      return ReceivePlayerReady(data.ClientId, reader);
    case LockstepMsgType::PlayerFinish:
      return ReceivePlayerFinish(data.ClientId, reader);
    case LockstepMsgType::Command:
      return ReceiveCommand(data.ClientId, reader);
    default:
      if (_receiver) _receiver->OnMessageReceived(data, reader);
  }
}

bool LockstepNetworkServer::IsSeatTaken(const ClientData* client, const std::string& playerToken,
                                        std::uint8_t clientId) const {
  if (client && client->IsConnected && client->ClientId != clientId) return true;
  if (_localClientData.Ready && _localClientData.PlayerToken == playerToken) return true;
  const ClientData* seated = FindClientByClientId(clientId);
  return seated && seated != client;
}

void LockstepNetworkServer::ReceivePlayerReady(std::uint8_t clientId, IO::IReader& reader) {
  const auto message = IO::Read<PlayerReadyMessage>(reader);
  const ClientData* present = FindClientByPlayerId(message.PlayerId);
  if (IsSeatTaken(present, message.PlayerId, clientId)) return;
  if (_phase == Phase::Ended) {
    if (!present || !present->Ready) Send(LockstepMsgType::MatchIsOver, clientId, AttrMessage());
    return;
  }
  ClientData* client = FindOrRegister(message.PlayerId);
  if (!client) return;
  if (present) ++client->Connections;
  // Whoever comes back repeats itself until the answer is there.
  if (std::exchange(client->HasLeft, false)) SendClientStatusMessage(*client, true);
  client->ClientId = clientId;
  client->IsConnected = true;
  client->Version = message.Version;
  if (client->Ready) return;
  if (HasBattleEnded()) Send(LockstepMsgType::MatchIsOver, clientId, AttrMessage());
  if (HasClientFinished(client)) return;
  const bool isRunning = IsRunning();
  // What is held back is part of what the player gets next.
  if (isRunning) _serverLockstep.SendEmptyTurns();
  client->Ready = true;
  if (!isRunning) return CheckAllPlayersReady();
  SendStart(*client);
  for (const ServerTurnData* turn : _serverLockstep.GetTurnsEnumerator(message.CurrentTurn))
    SendTurn(turn, *client);
}

void LockstepNetworkServer::ReceiveCommand(std::uint8_t clientId, IO::IReader& reader) {
  const ClientData* client = FindClientByClientId(clientId);
  if (!client || !client->Ready) return;
  auto command = IO::Read<ServerCommandData>(reader);
  command.SetPlayerNumber(client->PlayerNumber);
  if (!IsReadable(command)) return;
  const std::uint32_t id = command.GetId();
  if (_serverLockstep.AddCommand(std::move(command)) && _localClient)
    _commandSenders[id] = client->PlayerNumber;
}

bool LockstepNetworkServer::IsReadable(const ServerCommandData& command) const {
  const LockstepCommandFactory* factory = _commandFactory ? _commandFactory : _localFactory;
  if (!factory) return true;
  // Players read commands one behind the other: one whose length is wrong would spoil the next.
  try {
    return command.ToClient(*factory).ToServer(*factory).GetCommand() == command.GetCommand();
  } catch (const std::exception&) {
    return false;
  }
}

void LockstepNetworkServer::ReceivePlayerFinish(std::uint8_t clientId, IO::IReader& reader) {
  const ClientData* client = FindClientByClientId(clientId);
  if (!client || HasClientFinished(client)) return;
  _playerResults[client->PlayerNumber] = IO::Read<AttrMessage>(reader).Data;
  CheckAllPlayersEnded();
}

// ---- the local client and the match's history ----

void LockstepNetworkServer::RegisterLocalClient(LockstepClient& client,
                                                const LockstepCommandFactory& factory) {
  UnregisterLocalClient();
  _localClient = &client;
  _localFactory = &factory;
  client.CommandFailed.Add({this, &LockstepNetworkServer::OnLocalClientCommandFailed});
  client.TurnApplied.Add({this, &LockstepNetworkServer::OnLocalClientTurnApplied});
  _serverLockstep.RegisterLocalClient(client, factory);
}

void LockstepNetworkServer::UnregisterLocalClient() {
  _serverLockstep.UnregisterLocalClient();
  if (_localClient) {
    _localClient->CommandFailed.Remove({this, &LockstepNetworkServer::OnLocalClientCommandFailed});
    _localClient->TurnApplied.Remove({this, &LockstepNetworkServer::OnLocalClientTurnApplied});
  }
  _localClient = nullptr;
  _localFactory = nullptr;
  _localClientData.Ready = false;
  _commandSenders.clear();
}

void LockstepNetworkServer::LocalPlayerReady(const std::string& playerId) {
  if (!playerId.empty()) _localClientData.PlayerToken = playerId;
  const std::uint8_t number = GetFreePlayerNumber();
  _localClientData.Ready = true;
  if (!IsRunning()) {
    _localClientData.PlayerNumber = number;
    _localClient->SetPlayerNumber(number);
    return CheckAllPlayersReady();
  }
  _serverLockstep.SendEmptyTurns();
  // A client that was there from the start has all of them.
  for (const ServerTurnData* turn :
       _serverLockstep.GetTurnsEnumerator(_localClient->GetLastConfirmedTurnNumber()))
    _localClient->AddConfirmedTurn(turn->ToClient(*_localFactory));
  _localClient->Start(GetClientUpdateTime());
}

void LockstepNetworkServer::LocalPlayerFinish(std::shared_ptr<Attr> result) {
  _playerResults[_localClientData.PlayerNumber] = std::move(result);
}

void LockstepNetworkServer::OnLocalClientTurnApplied(const ClientTurnData& turn, int) {
  for (const auto& command : turn.GetCommands()) _commandSenders.erase(command->GetId());
}

void LockstepNetworkServer::OnLocalClientCommandFailed(const Error& error, const ClientCommandData& command) {
  const auto sender = _commandSenders.find(command.GetId());
  const std::uint8_t number = sender == _commandSenders.end() ? 0 : sender->second;
  const Error failure(CommandFailedErrorCode, "Command failed: " + error.Msg, error.Detail);
  if (CommandFailed.HasListeners()) {
    CommandFailed(failure, number);
  } else {
    Fail(failure);
  }
}

void LockstepNetworkServer::Replay(LockstepClient& client, const LockstepCommandFactory& factory) const {
  for (const ServerTurnData* turn : GetLockstepTurnsEnumerator())
    client.AddConfirmedTurn(turn->ToClient(factory));
}

void LockstepNetworkServer::ReplayLocalClient() {
  if (_localClient) Replay(*_localClient, *_localFactory);
}

void LockstepNetworkServer::SerializeConfirmedTurns(const LockstepCommandFactory& factory,
                                                    IO::IWriter& writer) const {
  std::int32_t number = 0;
  for (const ServerTurnData* turn : GetLockstepTurnsEnumerator()) {
    const ClientTurnData converted = turn->ToClient(factory);
    if (converted.GetCommandCount() > 0) {
      writer.Write(number);
      converted.Serialize(factory, writer);
    }
    ++number;
  }
}

}  // namespace Quarrow::Lockstep
