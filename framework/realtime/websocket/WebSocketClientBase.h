#pragma once

#include "engine/core/Event.h"
#include "engine/net/websocket/WebSocket.h"
#include "framework/realtime/websocket/IWebSocketClient.h"

namespace Quarrow::WebSockets {

/// What a WebSocket client tells its delegates and receivers.
struct WebSocketEvents {
  Engine::Event<> ClientConnected;
  Engine::Event<> ClientDisconnected;
  Engine::Event<const Network::NetworkMessageData&, IO::IReader&> MessageReceived;
  Engine::Event<const Network::NetworkMessageData&> MessageWasReceived;
  Engine::Event<const Base::Error&> NetworkError;

  /// To the receivers, then to the delegates.
  void RaiseMessage(std::string text) const;
};

/// What the two WebSocket clients have in common: everything but the socket.
class WebSocketClientBase : public Network::IWebSocketClient, public WebSocketEvents, public Engine::Watched {
 public:
  void AddDelegate(Network::INetworkClientDelegate* delegate) final;
  void RemoveDelegate(Network::INetworkClientDelegate* delegate) final;
  void RegisterReceiver(Network::INetworkMessageReceiver* receiver) final;
  std::unique_ptr<Network::INetworkMessage> CreateMessage(const Network::NetworkMessageData& data) final;
  /// Dropped unless the client is connected.
  virtual void SendNetworkMessage(const Network::NetworkMessageData& info, std::string text) = 0;

  std::uint8_t GetClientId() const final { return 0; }
  int GetDelay(int) const final { return 0; }
  bool IsLatencySupported() const final { return false; }
  int GetLatency() const final { return -1; }
  const std::vector<std::string>& GetUrls() const final { return _urls; }
  const std::string& GetProxy() const final { return _proxy; }

 protected:
  std::vector<std::string> _urls;
  std::vector<std::string> _protocols;
  std::string _proxy;
};

// These throw for a text that is no address.
Engine::WebSocket::Address ParseAddress(const std::string& url);
/// The empty text stands for no proxy.
Engine::WebSocket::Proxy ParseProxy(const std::string& url);

/// The error's text, with its cause where it has one.
std::string Describe(const Engine::WebSocket::Error& error);

}  // namespace Quarrow::WebSockets
