#pragma once

#include <vector>

#include "framework/core/IUpdateScheduler.h"
#include "framework/realtime/DelegateList.h"
#include "framework/realtime/INetworkClient.h"
#include "framework/realtime/INetworkServer.h"
#include "framework/realtime/Samples.h"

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

  std::unique_ptr<INetworkMessage> CreateCountedMessage(const NetworkMessageData& data);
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
class NetworkStatsClient final : public NetworkStatsBase,
                                 public INetworkClient,
                                 public INetworkClientDelegate {
 public:
  static constexpr int PingInterval = 10;

  /// The client stays the caller's.
  NetworkStatsClient(INetworkClient& client, Utils::IUpdateScheduler* scheduler);

  INetworkClient& GetClient() const { return _client; }
  // Milliseconds; -1 before the first sample.
  int GetLowestLatency() const { return _latencies.GetLowest(); }
  int GetHighestLatency() const { return _latencies.GetHighest(); }
  int GetAverageLatency() const { return _latencies.GetAverage(); }

  std::uint8_t GetClientId() const override { return _client.GetClientId(); }
  bool IsConnected() const override { return _client.IsConnected(); }
  void Connect() override { _client.Connect(); }
  void Disconnect() override { _client.Disconnect(); }
  void AddDelegate(INetworkClientDelegate* delegate) override;
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { SetReceiver(receiver); }
  int GetDelay(int networkTimestamp) const override { return _client.GetDelay(networkTimestamp); }
  bool IsLatencySupported() const override { return _client.IsLatencySupported(); }
  int GetLatency() const override { return _client.GetLatency(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return CreateCountedMessage(data);
  }

  void Update() override { _latencies.Add(_client.GetLatency()); }

  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnClientConnected() override { _delegates.Call(&INetworkClientDelegate::OnClientConnected); }
  void OnClientDisconnected() override { _delegates.Call(&INetworkClientDelegate::OnClientDisconnected); }
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkClientDelegate::OnNetworkError, error);
  }

 private:
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkClientDelegate::OnMessageReceived, data);
  }

  INetworkClient& _client;
  DelegateList<INetworkClientDelegate> _delegates;
  Samples _latencies;
};

/// A server that sends its clients latency messages where the transport itself measures none.
class NetworkStatsServer final : public NetworkStatsBase,
                                 public INetworkServer,
                                 public INetworkServerDelegate {
 public:
  static constexpr int DefaultSendStatusMessageInterval = 10;

  /// The server stays the caller's.
  NetworkStatsServer(INetworkServer& server, Utils::IUpdateScheduler* scheduler);

  /// In seconds; counts from the next start.
  int GetSendStatusMessageInterval() const { return _sendStatusMessageInterval; }
  void SetSendStatusMessageInterval(int value) { _sendStatusMessageInterval = value; }

  bool IsRunning() const override { return _server.IsRunning(); }
  std::string GetId() const override { return _server.GetId(); }
  void Start() override;
  void Stop() override;
  void Fail(const Base::Error& error) override { _server.Fail(error); }
  void AddDelegate(INetworkServerDelegate* delegate) override;
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { SetReceiver(receiver); }
  int GetTimestamp() const override { return _server.GetTimestamp(); }
  bool IsLatencySupported() const override { return _server.IsLatencySupported(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return CreateCountedMessage(data);
  }

  /// Sends a latency message to every client.
  void Update() override;

  using NetworkStatsBase::OnMessageReceived;
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnServerStarted() override { _delegates.Call(&INetworkServerDelegate::OnServerStarted); }
  void OnServerStopped() override { _delegates.Call(&INetworkServerDelegate::OnServerStopped); }
  void OnClientConnected(std::uint8_t clientId) override;
  void OnClientDisconnected(std::uint8_t clientId) override;
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkServerDelegate::OnNetworkError, error);
  }

 private:
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
  }

  INetworkServer& _server;
  DelegateList<INetworkServerDelegate> _delegates;
  std::vector<std::uint8_t> _clientIds;
  int _sendStatusMessageInterval = DefaultSendStatusMessageInterval;
};

}  // namespace Quarrow::Network
