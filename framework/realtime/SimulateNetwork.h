#pragma once

#include <deque>

#include "framework/realtime/LocalNetwork.h"

namespace Quarrow::Network {

/// A link that can hold messages back, in either direction, and release them later: all at once, or one by
/// one. Wraps a client or a server; whoever uses the wrapper notices nothing.
class SimulateNetworkBase : public INetworkMessageReceiver, public Engine::Watched {
 public:
  bool IsReceptionBlocked() const { return _blockReception; }
  bool IsEmissionBlocked() const { return _blockEmission; }
  /// Unblocking releases everything that was held back, in its order.
  void SetBlockReception(bool value);
  void SetBlockEmission(bool value);

  /// Release the oldest message; false when there is none.
  bool ReceiveNextMessage();
  bool SendNextMessage();
  /// Drops all messages that are held back.
  void ClearSimulationData();

  void OnMessageReceived(const NetworkMessageData& data, IReader& reader) override;

 protected:
  explicit SimulateNetworkBase(INetworkMessageSender& inner) : _inner(inner) {}

  std::unique_ptr<INetworkMessage> CreateInnerMessage(const NetworkMessageData& data);
  void SetReceiver(INetworkMessageReceiver* receiver) { _receiver = receiver; }
  virtual void NotifyDelegates(const NetworkMessageData& data) = 0;

 private:
  class HeldMessage;
  struct MessageInfo {
    NetworkMessageData Data;
    std::vector<std::uint8_t> Body;
  };

  void Receive(const NetworkMessageData& data, IReader& reader);

  INetworkMessageSender& _inner;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  std::deque<MessageInfo> _received;
  std::deque<MessageInfo> _sent;
  bool _blockReception = false;
  bool _blockEmission = false;
};

class SimulateNetworkClient final : public SimulateNetworkBase,
                                    public INetworkClient,
                                    public INetworkClientDelegate {
 public:
  /// The client stays the caller's.
  explicit SimulateNetworkClient(INetworkClient& client);
  explicit SimulateNetworkClient(LocalNetworkServer* server);

  std::uint8_t GetClientId() const override { return _client.GetClientId(); }
  bool IsConnected() const override { return _client.IsConnected(); }
  void Connect() override;
  void Disconnect() override;
  void AddDelegate(INetworkClientDelegate* delegate) override;
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { SetReceiver(receiver); }
  int GetDelay(int networkTimestamp) const override { return _client.GetDelay(networkTimestamp); }
  bool IsLatencySupported() const override { return _client.IsLatencySupported(); }
  int GetLatency() const override { return _client.GetLatency(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return CreateInnerMessage(data);
  }

  using SimulateNetworkBase::OnMessageReceived;
  void OnClientConnected() override { _delegates.Call(&INetworkClientDelegate::OnClientConnected); }
  void OnClientDisconnected() override { _delegates.Call(&INetworkClientDelegate::OnClientDisconnected); }
  /// The wrapper's delegates hear of a message when it is released.
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkClientDelegate::OnNetworkError, error);
  }

 private:
  explicit SimulateNetworkClient(std::unique_ptr<INetworkClient> client);
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkClientDelegate::OnMessageReceived, data);
  }

  std::unique_ptr<INetworkClient> _owned;
  INetworkClient& _client;
  DelegateList<INetworkClientDelegate> _delegates;
};

class SimulateNetworkServer final : public SimulateNetworkBase,
                                    public INetworkServer,
                                    public INetworkServerDelegate {
 public:
  /// The server stays the caller's.
  explicit SimulateNetworkServer(INetworkServer& server);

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
    return CreateInnerMessage(data);
  }

  using SimulateNetworkBase::OnMessageReceived;
  void OnServerStarted() override { _delegates.Call(&INetworkServerDelegate::OnServerStarted); }
  void OnServerStopped() override { _delegates.Call(&INetworkServerDelegate::OnServerStopped); }
  void OnClientConnected(std::uint8_t clientId) override {
    _delegates.Call(&INetworkServerDelegate::OnClientConnected, clientId);
  }
  void OnClientDisconnected(std::uint8_t clientId) override {
    _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, clientId);
  }
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkServerDelegate::OnNetworkError, error);
  }

 private:
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
  }

  INetworkServer& _server;
  DelegateList<INetworkServerDelegate> _delegates;
};

}  // namespace Quarrow::Network
