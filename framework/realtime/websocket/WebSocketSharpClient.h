#pragma once

#include "framework/realtime/websocket/WebSocketsEventDispatcher.h"

namespace Engine {
class ThreadedWebSocket;
}

namespace Quarrow::WebSockets {

/// The other WebSocket client, whose socket runs on a thread. It uses only the first of its addresses,
/// delivers in each frame all that has arrived, and also reports a disconnection that was asked for.
class WebSocketSharpClient final : public WebSocketClientBase {
 public:
  WebSocketSharpClient(std::vector<std::string> urls, Utils::IUpdateScheduler* scheduler)
      : WebSocketSharpClient(std::move(urls), {}, scheduler) {}
  WebSocketSharpClient(std::vector<std::string> urls, std::vector<std::string> protocols,
                       Utils::IUpdateScheduler* scheduler);
  ~WebSocketSharpClient() override;

  void Connect() override;
  void Disconnect() override;
  void Dispose() override;

  bool IsConnected() const override;
  bool IsConnecting() const override;
  bool IsInStandby() const override { return false; }
  /// Whether it is connected or not.
  std::string GetConnectedUrl() const override { return _urls.front(); }
  void SetUrls(std::vector<std::string> urls) override;
  void SetProxy(std::string proxy) override;
  void SendNetworkMessage(const Network::NetworkMessageData& info, std::string text) override;
  void SendNetworkMessage(const Network::NetworkMessageData& info, std::span<const std::uint8_t> bytes);
  void Ping() override;
  void OnWillGoBackground() override {}
  void OnWasOnBackground() override {}

 private:
  WebSocketsEventDispatcher _dispatcher;
  /// Its thread calls the dispatcher, so it goes first.
  std::unique_ptr<Engine::ThreadedWebSocket> _socket;
};

}  // namespace Quarrow::WebSockets
