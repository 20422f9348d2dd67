#pragma once

#include <vector>

#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/transport/NetworkWrappers.h"
#include "framework/realtime/transport/Samples.h"

namespace Quarrow::Network {

/// A timestamp of the host, by which a client measures its latency.
struct NetworkLatencyMessage final : INetworkShareable {
  static constexpr std::uint8_t MessageType = 99;

  NetworkLatencyMessage() = default;
  explicit NetworkLatencyMessage(std::int32_t timestamp) : Timestamp(timestamp) {}
  void Deserialize(IReader& reader) override { Timestamp = reader.ReadInt32(); }
  void Serialize(IWriter& writer) const override { writer.Write(Timestamp); }

  std::int32_t Timestamp = 0;
};

/// Counts the bytes of the bodies that pass through a client or a server.
class NetworkStatsBase : public INetworkMessageReceiver, public Utils::IUpdateable, public Engine::Watched {
 public:
  int GetUploadBandwith() const { return _uploadBandwith; }
  int GetDownloadBandwith() const { return _downloadBandwith; }

  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;

 protected:
  NetworkStatsBase(INetworkMessageSender& inner, Utils::IUpdateScheduler* scheduler)
      : _scheduler(scheduler), _inner(inner) {}

  std::unique_ptr<INetworkMessage> CreateOutgoing(const NetworkMessageData& data);
  void SetReceiver(INetworkMessageReceiver* receiver) { _receiver = receiver; }
  virtual void NotifyDelegates(const NetworkMessageData& data) = 0;

  Engine::Ref<Utils::IUpdateScheduler> _scheduler;

 private:
  class CountedMessage;

  INetworkMessageSender& _inner;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  int _uploadBandwith = 0;
  int _downloadBandwith = 0;
};

/// A client that measures its latency as well: by the transport itself every ten seconds, or by the host's
/// latency messages.
class NetworkStatsClient final : public ClientWrapper<NetworkStatsBase> {
 public:
  static constexpr int PingInterval = 10;

  /// The client stays the caller's.
  NetworkStatsClient(INetworkClient& client, Utils::IUpdateScheduler* scheduler);

  INetworkClient& GetClient() const { return _client; }
  // Milliseconds; -1 before the first sample.
  int GetLowestLatency() const { return _latencies.GetLowest(); }
  int GetHighestLatency() const { return _latencies.GetHighest(); }
  int GetAverageLatency() const { return _latencies.GetAverage(); }

  /// There is none to measure between two connections.
  void Update() override {
    if (_client.IsConnected()) _latencies.Add(_client.GetLatency());
  }

  using ClientWrapper::OnMessageReceived;
  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;

 private:
  Samples _latencies;
};

/// A server that sends its clients latency messages where the transport itself measures none.
class NetworkStatsServer final : public ServerWrapper<NetworkStatsBase> {
 public:
  static constexpr int DefaultSendStatusMessageInterval = 10;

  /// The server stays the caller's.
  NetworkStatsServer(INetworkServer& server, Utils::IUpdateScheduler* scheduler);

  /// In seconds; counts from the next start.
  int GetSendStatusMessageInterval() const { return _sendStatusMessageInterval; }
  void SetSendStatusMessageInterval(int value) { _sendStatusMessageInterval = value; }

  void Start() override;
  void Stop() override;

  /// Sends a latency message to every client.
  void Update() override;

  void OnClientConnected(std::uint8_t clientId) override;
  void OnClientDisconnected(std::uint8_t clientId) override;

 private:
  std::vector<std::uint8_t> _clientIds;
  int _sendStatusMessageInterval = DefaultSendStatusMessageInterval;
};

}  // namespace Quarrow::Network
