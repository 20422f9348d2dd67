#include "framework/realtime/direct/CorenetNetwork.h"

#include "framework/realtime/direct/CorenetNetworkMessage.h"

namespace Quarrow::Network {
namespace {

namespace Type = Engine::DirectMessageType;

void HandleAll(Engine::DirectEndpoint& endpoint, const Engine::DirectEndpoint::Handler& handler) {
  for (int type = Type::Connect; type <= CorenetMsgType::Last; ++type)
    endpoint.RegisterHandler(type, handler);
}

Base::Error ReadError(Engine::WireReader& reader) {
  const auto error = reader.Read<Engine::DirectError>();
  return {static_cast<int>(error), ToString(error)};
}

template <class Delegate>
void Deliver(int type, std::uint8_t clientId, Engine::WireReader& values, INetworkMessageReceiver* receiver,
             DelegateList<Delegate>& delegates) {
  const NetworkMessageData data{.MessageType = CorenetMsgType::ConvertType(type), .ClientId = clientId};
  CorenetNetworkReader reader(values);
  if (receiver) receiver->OnMessageReceived(data, reader);
  delegates.Call(&Delegate::OnMessageReceived, data);
}

}  // namespace

// ---- the server ----

CorenetNetworkServer::CorenetNetworkServer(Utils::IUpdateScheduler* updateScheduler, int port,
                                           const Engine::DirectTopology& topology)
    : _updateScheduler(updateScheduler), _port(port) {
  _server.Configure(topology);
  HandleAll(_server, {this, &CorenetNetworkServer::Handle});
  if (updateScheduler) Utils::UpdateSchedulerExtension::Add(*updateScheduler, this);
}

void CorenetNetworkServer::Start() {
  if (IsRunning()) return;
  if (!_server.Listen(_port)) throw Engine::InvalidOperationError("Failed to start.");
  _delegates.Call(&INetworkServerDelegate::OnServerStarted);
}

void CorenetNetworkServer::Stop() {
  if (!IsRunning()) return;
  _server.Stop();
  _delegates.Call(&INetworkServerDelegate::OnServerStopped);
}

void CorenetNetworkServer::Dispose() {
  Stop();
  HandleAll(_server, {});
  if (_updateScheduler) _updateScheduler->Remove(this);
}

void CorenetNetworkServer::Fail(const Base::Error& error) {
  const auto message = Engine::StartDirectMessage(CorenetMsgType::Fail).WriteText(error.ToString());
  for (const int connection : _server.GetConnections())
    _server.Send(connection, Engine::UdpHost::kReliable, message);
}

void CorenetNetworkServer::AddDelegate(INetworkServerDelegate* delegate) {
  _delegates.Add(delegate);
  if (IsRunning()) delegate->OnServerStarted();
}

std::unique_ptr<INetworkMessage> CorenetNetworkServer::CreateMessage(const NetworkMessageData& data) {
  const std::vector<int> targets =
      data.ClientId == 0 ? _server.GetConnections() : std::vector<int>{data.ClientId};
  const CorenetNetworkMessage::Sender send(this,
                                           [this, targets](int channel, const Engine::WireWriter& message) {
                                             for (const int connection : targets)
                                               _server.Send(connection, channel, message);
                                           });
  return std::make_unique<CorenetNetworkMessage>(data, send);
}

void CorenetNetworkServer::Handle(int type, int connection, Engine::WireReader& reader) {
  const auto clientId = static_cast<std::uint8_t>(connection);
  if (type == Type::Connect) _delegates.Call(&INetworkServerDelegate::OnClientConnected, clientId);
  if (type == Type::Disconnect) _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, clientId);
  if (type == Type::Error) _delegates.Call(&INetworkServerDelegate::OnNetworkError, ReadError(reader));
  if (type >= CorenetMsgType::First) Deliver(type, clientId, reader, _receiver.Get(), _delegates);
}

// ---- the client ----

CorenetNetworkClient::CorenetNetworkClient(const std::string& serverAddr, int serverPort,
                                           const Engine::DirectTopology& topology)
    : _serverAddr(serverAddr.empty() ? DefaultServerAddr : serverAddr), _serverPort(serverPort) {
  _client.Configure(topology);
  HandleAll(_client, {this, &CorenetNetworkClient::Handle});
}

void CorenetNetworkClient::Dispose() {
  Disconnect();
  HandleAll(_client, {});
}

void CorenetNetworkClient::AddDelegate(INetworkClientDelegate* delegate) {
  _delegates.Add(delegate);
  if (IsConnected()) delegate->OnClientConnected();
}

std::unique_ptr<INetworkMessage> CorenetNetworkClient::CreateMessage(const NetworkMessageData& data) {
  return std::make_unique<CorenetNetworkMessage>(
      data, CorenetNetworkMessage::Sender(&_client, &Engine::DirectClient::Send));
}

void CorenetNetworkClient::Handle(int type, int, Engine::WireReader& reader) {
  if (type == Type::Connect) _delegates.Call(&INetworkClientDelegate::OnClientConnected);
  if (type == Type::Disconnect) _delegates.Call(&INetworkClientDelegate::OnClientDisconnected);
  if (type == Type::Error) _delegates.Call(&INetworkClientDelegate::OnNetworkError, ReadError(reader));
  if (type >= CorenetMsgType::First) Deliver(type, 0, reader, _receiver.Get(), _delegates);
  if (type != CorenetMsgType::Fail) return;
  _delegates.Call(&INetworkClientDelegate::OnNetworkError, Base::Error::FromString(reader.ReadText()));
  Disconnect();
}

}  // namespace Quarrow::Network
