#include "framework/realtime/transport/LocalNetwork.h"

#include "framework/core/TimeUtils.h"
#include "framework/core/io/SystemBinaryReader.h"
#include "framework/core/io/SystemBinaryWriter.h"
#include "framework/core/math/RandomUtils.h"

namespace Quarrow::Network {

/// Goes from a client to the server, or without a sender from the server to its clients. Without a server it
/// goes nowhere.
class LocalNetworkMessage final : public INetworkMessage {
 public:
  LocalNetworkMessage(const NetworkMessageData& data, LocalNetworkServer* server, LocalNetworkClient* sender)
      : _data(data), _server(server), _sender(sender) {}

  IWriter& GetWriter() override { return _writer; }

  void Send() override {
    const IO::SystemBinaryWriter written = std::exchange(_writer, {});
    if (!_server) return;
    if (!_sender.WasSet()) {
      _server->Deliver(_data, written.GetBytes());
    } else if (_sender) {
      _server->Receive(*_sender, _data, written.GetBytes());
    }
  }

 private:
  NetworkMessageData _data;
  IO::SystemBinaryWriter _writer;
  Engine::Ref<LocalNetworkServer> _server;
  Engine::Ref<LocalNetworkClient> _sender;
};

LocalNetworkServer::LocalNetworkServer() : _id(Utils::RandomUtils::GetUuid()) {}

void LocalNetworkServer::Start() {
  if (_running) return;
  _running = true;
  _delegates.Call(&INetworkServerDelegate::OnServerStarted);
  for (const auto& client : GetClients()) {
    if (client) client->OnServerStarted();
  }
}

void LocalNetworkServer::Stop() {
  if (!_running) return;
  _running = false;
  _delegates.Call(&INetworkServerDelegate::OnServerStopped);
  for (const auto& client : GetClients()) {
    if (client) client->OnServerStopped();
  }
}

void LocalNetworkServer::Fail(const Base::Error& error) {
  for (const auto& client : GetClients()) {
    if (client) client->OnServerFailed(error);
  }
  Stop();
}

void LocalNetworkServer::AddDelegate(INetworkServerDelegate* delegate) {
  _delegates.Add(delegate);
  if (_running) Engine::Require(delegate)->OnServerStarted();
}

int LocalNetworkServer::GetTimestamp() const {
  return static_cast<int>(Utils::TimeUtils::GetTimestampMilliseconds());
}

std::vector<Engine::Ref<LocalNetworkClient>> LocalNetworkServer::GetClients() const {
  std::vector<Engine::Ref<LocalNetworkClient>> clients;
  for (const Registration& registration : _clients) clients.push_back(registration.Client);
  return clients;
}

std::uint8_t LocalNetworkServer::Register(LocalNetworkClient& client) {
  int id = 1;
  const auto isHeld = [&](const Registration& registration) { return registration.Id == id; };
  while (std::any_of(_clients.begin(), _clients.end(), isHeld)) ++id;
  if (id > kMaxClients) throw Engine::InvalidOperationError("Too many clients.");
  const auto present = std::find_if(_clients.begin(), _clients.end(), [&](const Registration& registration) {
    return registration.Client.Get() == &client;
  });
  const Registration registration{&client, static_cast<std::uint8_t>(id)};
  if (present == _clients.end()) {
    _clients.push_back(registration);
  } else {
    *present = registration;
  }
  return registration.Id;
}

void LocalNetworkServer::Forget(LocalNetworkClient& client, std::uint8_t id) {
  // A client that is being destroyed already reads as gone.
  const auto isForgotten = [&](const Registration& registration) {
    return !registration.Client || registration.Client.Get() == &client;
  };
  if (std::erase_if(_clients, isForgotten) > 0 && id != 0)
    _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, id);
}

void LocalNetworkServer::Receive(const LocalNetworkClient& sender, NetworkMessageData data,
                                 std::vector<std::uint8_t> body) {
  const auto found = std::find_if(_clients.begin(), _clients.end(), [&](const Registration& registration) {
    return registration.Client.Get() == &sender;
  });
  if (found == _clients.end()) return;
  data.ClientId = found->Id;
  if (_receiver) {
    IO::SystemBinaryReader reader(std::move(body));
    _receiver->OnMessageReceived(data, reader);
  }
  _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
}

std::unique_ptr<INetworkMessage> LocalNetworkServer::CreateMessage(const NetworkMessageData& data) {
  return std::make_unique<LocalNetworkMessage>(data, _running ? this : nullptr, nullptr);
}

void LocalNetworkServer::Deliver(const NetworkMessageData& data, std::vector<std::uint8_t> body) const {
  if (data.ClientId == 0) {
    for (const auto& client : GetClients()) {
      if (client) client->Receive(data, body);
    }
    return;
  }
  const auto found = std::find_if(_clients.begin(), _clients.end(), [&](const Registration& registration) {
    return registration.Id == data.ClientId;
  });
  if (found != _clients.end() && found->Client) found->Client->Receive(data, std::move(body));
}

LocalNetworkClient::~LocalNetworkClient() {
  if (_server) _server->Forget(*this, _connected ? _clientId : 0);
}

void LocalNetworkClient::Connect() {
  if (_connected || !_server) return;
  _clientId = _server->Register(*this);
  if (!_server->IsRunning()) return;
  _connected = true;
  _delegates.Call(&INetworkClientDelegate::OnClientConnected);
  if (_connected && _server) _server->_delegates.Call(&INetworkServerDelegate::OnClientConnected, _clientId);
}

void LocalNetworkClient::Disconnect() {
  if (!_connected) return;
  _connected = false;
  const std::uint8_t id = std::exchange(_clientId, std::uint8_t{0});
  if (_server) _server->Forget(*this, id);
  _delegates.Call(&INetworkClientDelegate::OnClientDisconnected);
}

void LocalNetworkClient::AddDelegate(INetworkClientDelegate* delegate) {
  _delegates.Add(delegate);
  if (_connected) Engine::Require(delegate)->OnClientConnected();
}

void LocalNetworkClient::OnServerFailed(const Base::Error& error) {
  _delegates.Call(&INetworkClientDelegate::OnNetworkError, error);
  Disconnect();
}

std::unique_ptr<INetworkMessage> LocalNetworkClient::CreateMessage(const NetworkMessageData& data) {
  return std::make_unique<LocalNetworkMessage>(data, _connected ? _server.Get() : nullptr, this);
}

void LocalNetworkClient::Receive(NetworkMessageData data, std::vector<std::uint8_t> body) {
  if (!_connected) return;
  const auto length = static_cast<std::int32_t>(body.size());
  if (_receiver) {
    IO::SystemBinaryReader reader(std::move(body));
    _receiver->OnMessageReceived(data, reader);
  }
  data.MessageLength = length;
  _delegates.Call(&INetworkClientDelegate::OnMessageReceived, data);
}

}  // namespace Quarrow::Network
