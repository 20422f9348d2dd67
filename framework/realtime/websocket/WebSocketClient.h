#pragma once

#include "engine/core/Ref.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/websocket/WebSocketClientBase.h"

namespace Quarrow::WebSockets {

class WebSocket;

/// The usual WebSocket client. It is polled once a frame from `Connect` to `Disconnect`, and delivers at most
/// one message each time. Nobody hears of a disconnection that was asked for.
class WebSocketClient final : public WebSocketClientBase, public Utils::IDeltaUpdateable {
 public:
  WebSocketClient(std::vector<std::string> urls, Utils::IUpdateScheduler* scheduler)
      : WebSocketClient(std::move(urls), {}, scheduler) {}
  WebSocketClient(std::vector<std::string> urls, std::vector<std::string> protocols,
                  Utils::IUpdateScheduler* scheduler);

  void Connect() override;
  void Disconnect() override;
  /// Afterwards the client counts as disconnected, and what needs a socket throws.
  void Dispose() override;
  void Update(float elapsed) override;

  bool IsConnected() const override;
  bool IsConnecting() const override;
  bool IsInStandby() const override;
  std::string GetConnectedUrl() const override;
  void SetUrls(std::vector<std::string> urls) override;
  void SetProxy(std::string proxy) override;
  void SendNetworkMessage(const Network::NetworkMessageData& info, std::string text) override;
  void Ping() override;
  void OnWillGoBackground() override;
  void OnWasOnBackground() override;

 private:
  void DestroySocket();
  void OnSocketStateChanged(bool connected);
  void OnSocketMessage(const std::string& text) { RaiseMessage(text); }
  void OnSocketError(const Base::Error& error) { NetworkError(error); }
  /// The socket lives to the end of the caller's statement, even if a listener replaces it.
  std::shared_ptr<WebSocket> GetSocket() const;

  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  std::shared_ptr<WebSocket> _socket;
  bool _isPolled = false;
};

}  // namespace Quarrow::WebSockets
