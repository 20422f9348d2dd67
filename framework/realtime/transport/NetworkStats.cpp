#include "framework/realtime/transport/NetworkStats.h"

#include "framework/core/io/SystemBinaryWriter.h"

namespace Quarrow::Network {

class NetworkStatsBase::CountedMessage final : public INetworkMessage {
 public:
  CountedMessage(NetworkStatsBase& stats, const NetworkMessageData& data) : _stats(&stats), _data(data) {}

  IWriter& GetWriter() override { return _writer; }
  void Send() override {
    const IO::SystemBinaryWriter written = std::exchange(_writer, {});
    if (!_stats) return;
    _stats->_uploadBandwith += static_cast<int>(written.GetBytes().size());
    SendMessage(_stats->_inner, _data, written.GetBytes());
  }

 private:
  Engine::Ref<NetworkStatsBase> _stats;
  NetworkMessageData _data;
  IO::SystemBinaryWriter _writer;
};

std::unique_ptr<INetworkMessage> NetworkStatsBase::CreateOutgoing(const NetworkMessageData& data) {
  return std::make_unique<CountedMessage>(*this, data);
}

void NetworkStatsBase::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  _downloadBandwith += data.MessageLength;
  if (_receiver) _receiver->OnMessageReceived(data, reader);
  NotifyDelegates(data);
}

NetworkStatsClient::NetworkStatsClient(INetworkClient& client, Utils::IUpdateScheduler* scheduler)
    : ClientWrapper(client, scheduler) {
  if (_scheduler && _client.IsLatencySupported())
    Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, PingInterval);
}

void NetworkStatsClient::OnMessageReceived(const NetworkMessageData& data, IReader& reader) {
  if (data.MessageType == NetworkLatencyMessage::MessageType)
    _latencies.Add(_client.GetDelay(IO::Read<NetworkLatencyMessage>(reader).Timestamp));
  NetworkStatsBase::OnMessageReceived(data, reader);
}

NetworkStatsServer::NetworkStatsServer(INetworkServer& server, Utils::IUpdateScheduler* scheduler)
    : ServerWrapper(server, scheduler) {}

void NetworkStatsServer::Start() {
  if (_scheduler && !_server.IsLatencySupported())
    Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, _sendStatusMessageInterval);
  _server.Start();
}

void NetworkStatsServer::Stop() {
  if (_scheduler) _scheduler->Remove(this);
  _server.Stop();
}

void NetworkStatsServer::Update() {
  const std::vector<std::uint8_t> clientIds = _clientIds;
  for (const std::uint8_t id : clientIds) {
    SendMessage(_server, {.MessageType = NetworkLatencyMessage::MessageType, .ClientId = id},
                NetworkLatencyMessage(_server.GetTimestamp()));
  }
}

void NetworkStatsServer::OnClientConnected(std::uint8_t clientId) {
  _clientIds.push_back(clientId);
  ServerWrapper::OnClientConnected(clientId);
}

void NetworkStatsServer::OnClientDisconnected(std::uint8_t clientId) {
  std::erase(_clientIds, clientId);
  ServerWrapper::OnClientDisconnected(clientId);
}

}  // namespace Quarrow::Network
