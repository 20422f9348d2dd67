#pragma once

#include "engine/net/direct/DirectNetwork.h"
#include "framework/core/IDisposable.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/realtime/transport/INetworkServer.h"

/// The transport over a direct connection, to a host on the local network for example. Both ends hand a
/// message to their receiver first and then to their delegates.
namespace Quarrow::Network {

class CorenetNetworkServer final : public INetworkServer,
                                   public Utils::IUpdateable,
                                   public virtual IDisposable,
                                   public Engine::Watched {
 public:
  static constexpr int DefaultPort = 8888;

  explicit CorenetNetworkServer(Utils::IUpdateScheduler* updateScheduler, int port = DefaultPort,
                                const Engine::DirectTopology& topology = {});

  bool IsRunning() const override { return _server.GetHostId() >= 0; }
  std::string GetId() const override { return std::to_string(_server.GetHostId()); }
  /// Throws where it can't listen.
  void Start() override;
  void Stop() override;
  void Fail(const Base::Error& error) override;
  /// A delegate that comes late hears at once that the server has started.
  void AddDelegate(INetworkServerDelegate* delegate) override;
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetTimestamp() const override { return Engine::DirectServer::GetNetworkTimestamp(); }
  bool IsLatencySupported() const override { return false; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override;
  void Update() override { _server.Update(); }
  void Dispose() override;

 private:
  void Handle(int type, int connection, Engine::WireReader& reader);

  Engine::Ref<Utils::IUpdateScheduler> _updateScheduler;
  Engine::DirectServer _server;
  int _port;
  DelegateList<INetworkServerDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
};

class CorenetNetworkClient final : public INetworkClient, public virtual IDisposable, public Engine::Watched {
 public:
  static constexpr const char* DefaultServerAddr = "localhost";

  explicit CorenetNetworkClient(const std::string& serverAddr = {},
                                int serverPort = CorenetNetworkServer::DefaultPort,
                                const Engine::DirectTopology& topology = {});

  std::uint8_t GetClientId() const override { return static_cast<std::uint8_t>(_client.GetConnectionId()); }
  bool IsConnected() const override { return _client.IsConnected(); }
  void Connect() override { _client.Connect(_serverAddr, _serverPort); }
  void Disconnect() override { _client.Disconnect(); }
  /// A delegate that comes late hears at once that the client is connected.
  void AddDelegate(INetworkClientDelegate* delegate) override;
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { _receiver = receiver; }
  int GetDelay(int serverTimestamp) const override { return _client.GetRemoteDelay(serverTimestamp); }
  bool IsLatencySupported() const override { return false; }
  int GetLatency() const override { return -1; }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override;
  void Dispose() override;

 private:
  void Handle(int type, int connection, Engine::WireReader& reader);

  Engine::DirectClient _client;
  std::string _serverAddr;
  int _serverPort;
  DelegateList<INetworkClientDelegate> _delegates;
  Engine::Ref<INetworkMessageReceiver> _receiver;
};

}  // namespace Quarrow::Network
