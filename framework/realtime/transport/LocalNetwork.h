#pragma once

#include <vector>

#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Network {

class LocalNetworkClient;

/// A host within this process. A message is handled before `Send` returns.
class LocalNetworkServer final : public INetworkServer, public Engine::Watched {
 public:
  static constexpr int kMaxClients = 254;

  LocalNetworkServer();

  bool IsRunning() const override { return _running; }
  std::string GetId() const override { return _id; }
  /// Connects the clients that wait for it.
  void Start() override;
  void Stop() override;
  void Fail(const Base::Error& error) override;
  /// Tells the delegate at once when the server runs.
  void AddDelegate(INetworkServerDelegate* delegate) override;
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetTimestamp() const override;
  bool IsLatencySupported() const override { return false; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override;

 private:
  friend class LocalNetworkClient;
  friend class LocalNetworkMessage;
  struct Registration {
    Engine::Ref<LocalNetworkClient> Client;
    std::uint8_t Id;
  };

  std::uint8_t Register(LocalNetworkClient& client);
  void Forget(LocalNetworkClient& client, std::uint8_t id);
  void Receive(const LocalNetworkClient& sender, NetworkMessageData data, std::vector<std::uint8_t> body);
  /// To the clients that the data names.
  void Deliver(const NetworkMessageData& data, std::vector<std::uint8_t> body) const;
  std::vector<Engine::Ref<LocalNetworkClient>> GetClients() const;

  std::vector<Registration> _clients;
  DelegateList<INetworkServerDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  std::string _id;
  bool _running = false;
};

/// A client of a host within this process. One that connects too early is connected when the host starts.
class LocalNetworkClient final : public INetworkClient, public Engine::Watched {
 public:
  explicit LocalNetworkClient(LocalNetworkServer* server) : _server(server) {}
  ~LocalNetworkClient() override;

  std::uint8_t GetClientId() const override { return _clientId; }
  bool IsConnected() const override { return _connected; }
  /// Throws where the host has 254 clients.
  void Connect() override;
  void Disconnect() override;
  /// Tells the delegate at once when the client is connected.
  void AddDelegate(INetworkClientDelegate* delegate) override;
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetDelay(int) const override { return 0; }
  bool IsLatencySupported() const override { return false; }
  int GetLatency() const override { return -1; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override;

  void OnServerStarted() { Connect(); }
  void OnServerStopped() { Disconnect(); }
  void OnServerFailed(const Base::Error& error);

 private:
  friend class LocalNetworkServer;

  void Receive(NetworkMessageData data, std::vector<std::uint8_t> body);

  Engine::Ref<LocalNetworkServer> _server;
  DelegateList<INetworkClientDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
  std::uint8_t _clientId = 0;
  bool _connected = false;
};

}  // namespace Quarrow::Network
