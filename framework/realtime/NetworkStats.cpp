/*
 * Measures the traffic and delay of a client or server by standing between it and its users. Both
 * wrappers register themselves as receiver and delegate of the wrapped object, count the bytes
 * that arrive, and pass the messages on to their own receiver and delegates. Outgoing messages are
 * counted as they are sent. For the delay, the server can send its timestamp to the connected
 * clients, and the client notes the difference on arrival.
 */
#include "framework/realtime/NetworkStats.h"

#include "framework/core/io/SystemBinaryWriter.h"

namespace Quarrow::Network {

class NetworkStatsBase::CountedMessage final : public INetworkMessage {
 public:
  CountedMessage(NetworkStatsBase& stats, const NetworkMessageData& data) : _stats(&stats), _data(data) {}

  IWriter& GetWriter() override { return _writer; }
  void Send() override {
    // Emptying the writer first lets the message be filled and sent again without repeating the
    // old bytes.
    const IO::SystemBinaryWriter written = std::exchange(_writer, {});
    // The message may outlive its stats object; then it is dropped unsent.
    if (!_stats) return;
    _stats->_uploadBandwith += static_cast<int>(written.GetBytes().size());
    SendMessage(_stats->_inner, _data, written.GetBytes());
  }

 private:
  Engine::Ref<NetworkStatsBase> _stats;
  NetworkMessageData _data;
  IO::SystemBinaryWriter _writer;
};

std::unique_ptr<INetworkMessage> NetworkStatsBase::CreateCountedMessage(const NetworkMessageData& data) {
  return std::make_unique<CountedMessage>(*this, data);
}

void NetworkStatsBase::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  _downloadBandwith += data.MessageLength;
  if (_receiver) _receiver->OnMessageReceived(data, reader);
  NotifyDelegates(data);
}

NetworkStatsClient::NetworkStatsClient(INetworkClient& client, Utils::IUpdateScheduler* scheduler)
    : NetworkStatsBase(client, scheduler), _client(client) {
  _client.RegisterReceiver(this);
  _client.AddDelegate(this);
  if (_scheduler && _client.IsLatencySupported())
    Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, PingInterval);
}

void NetworkStatsClient::AddDelegate(INetworkClientDelegate* delegate) {
  _delegates.Add(delegate);
  // A delegate that is added after the connection would otherwise miss the event.
  if (IsConnected()) Engine::Require(delegate)->OnClientConnected();
}

void NetworkStatsClient::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  if (data.MessageType == NetworkLatencyMessage::MessageType)
    _latencies.Add(_client.GetDelay(IO::Read<NetworkLatencyMessage>(reader).Timestamp));
  NetworkStatsBase::OnMessageReceived(data, reader);
}

NetworkStatsServer::NetworkStatsServer(INetworkServer& server, Utils::IUpdateScheduler* scheduler)
    : NetworkStatsBase(server, scheduler), _server(server) {
  _server.RegisterReceiver(this);
  _server.AddDelegate(this);
}

void NetworkStatsServer::Start() {
  // Timestamps are sent only where the transport doesn't support latency itself; the client's
  // constructor tests for the opposite.
  if (_scheduler && !_server.IsLatencySupported())
    Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, _sendStatusMessageInterval);
  _server.Start();
}

void NetworkStatsServer::Stop() {
  if (_scheduler) _scheduler->Remove(this);
  _server.Stop();
}

void NetworkStatsServer::AddDelegate(INetworkServerDelegate* delegate) {
  _delegates.Add(delegate);
  if (IsRunning()) Engine::Require(delegate)->OnServerStarted();
}

void NetworkStatsServer::Update() {
  // A copy, because a client that drops out during a send is erased from _clientIds, which would
  // upset a loop over the list itself.
  const std::vector<std::uint8_t> clientIds = _clientIds;
  for (const std::uint8_t id : clientIds) {
    // Goes straight to the wrapped server, past CountedMessage, and so isn't added to the upload
    // count there.
    SendMessage(_server, {.MessageType = NetworkLatencyMessage::MessageType, .ClientId = id},
                NetworkLatencyMessage(_server.GetTimestamp()));
  }
}

void NetworkStatsServer::OnClientConnected(std::uint8_t clientId) {
  _clientIds.push_back(clientId);
  _delegates.Call(&INetworkServerDelegate::OnClientConnected, clientId);
}

void NetworkStatsServer::OnClientDisconnected(std::uint8_t clientId) {
  std::erase(_clientIds, clientId);
  _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, clientId);
}

}  // namespace Quarrow::Network
