#pragma once

#include "framework/realtime/transport/DelegateList.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/realtime/transport/INetworkServer.h"

namespace Quarrow::Network {

/// A client around another one, which stays the caller's: it passes on what it is asked and what it hears.
/// Its base, `Link`, handles the messages on their way.
template <class Link>
class ClientWrapper : public Link, public INetworkClient, public INetworkClientDelegate {
 public:
  std::uint8_t GetClientId() const override { return _client.GetClientId(); }
  bool IsConnected() const override { return _client.IsConnected(); }
  void Connect() override { _client.Connect(); }
  void Disconnect() override { _client.Disconnect(); }
  void AddDelegate(INetworkClientDelegate* delegate) override {
    _delegates.Add(delegate);
    if (IsConnected()) Engine::Require(delegate)->OnClientConnected();
  }
  void RemoveDelegate(INetworkClientDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { this->SetReceiver(receiver); }
  int GetDelay(int networkTimestamp) const override { return _client.GetDelay(networkTimestamp); }
  bool IsLatencySupported() const override { return _client.IsLatencySupported(); }
  int GetLatency() const override { return _client.GetLatency(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return this->CreateOutgoing(data);
  }

  using Link::OnMessageReceived;
  /// The link tells the wrapper's delegates of a message.
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnClientConnected() override { _delegates.Call(&INetworkClientDelegate::OnClientConnected); }
  void OnClientDisconnected() override { _delegates.Call(&INetworkClientDelegate::OnClientDisconnected); }
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkClientDelegate::OnNetworkError, error);
  }

 protected:
  template <class... Arguments>
  explicit ClientWrapper(INetworkClient& client, Arguments... arguments)
      : Link(client, arguments...), _client(client) {
    _client.RegisterReceiver(this);
    _client.AddDelegate(this);
  }

  INetworkClient& _client;

 private:
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkClientDelegate::OnMessageReceived, data);
  }

  DelegateList<INetworkClientDelegate> _delegates;
};

/// The same for a server.
template <class Link>
class ServerWrapper : public Link, public INetworkServer, public INetworkServerDelegate {
 public:
  bool IsRunning() const override { return _server.IsRunning(); }
  std::string GetId() const override { return _server.GetId(); }
  void Start() override { _server.Start(); }
  void Stop() override { _server.Stop(); }
  void Fail(const Base::Error& error) override { _server.Fail(error); }
  void AddDelegate(INetworkServerDelegate* delegate) override {
    _delegates.Add(delegate);
    if (IsRunning()) Engine::Require(delegate)->OnServerStarted();
  }
  void RemoveDelegate(INetworkServerDelegate* delegate) override { _delegates.Remove(delegate); }
  void RegisterReceiver(INetworkMessageReceiver* receiver) override { this->SetReceiver(receiver); }
  int GetTimestamp() const override { return _server.GetTimestamp(); }
  bool IsLatencySupported() const override { return _server.IsLatencySupported(); }
  std::unique_ptr<INetworkMessage> CreateMessage(const NetworkMessageData& data) override {
    return this->CreateOutgoing(data);
  }

  using Link::OnMessageReceived;
  void OnMessageReceived(const NetworkMessageData&) override {}
  void OnServerStarted() override { _delegates.Call(&INetworkServerDelegate::OnServerStarted); }
  void OnServerStopped() override { _delegates.Call(&INetworkServerDelegate::OnServerStopped); }
  void OnClientConnected(std::uint8_t clientId) override {
    _delegates.Call(&INetworkServerDelegate::OnClientConnected, clientId);
  }
  void OnClientDisconnected(std::uint8_t clientId) override {
    _delegates.Call(&INetworkServerDelegate::OnClientDisconnected, clientId);
  }
  void OnNetworkError(const Base::Error& error) override {
    _delegates.Call(&INetworkServerDelegate::OnNetworkError, error);
  }

 protected:
  template <class... Arguments>
  explicit ServerWrapper(INetworkServer& server, Arguments... arguments)
      : Link(server, arguments...), _server(server) {
    _server.RegisterReceiver(this);
    _server.AddDelegate(this);
  }

  INetworkServer& _server;

 private:
  void NotifyDelegates(const NetworkMessageData& data) override {
    _delegates.Call(&INetworkServerDelegate::OnMessageReceived, data);
  }

  DelegateList<INetworkServerDelegate> _delegates;
};

}  // namespace Quarrow::Network
