#pragma once

#include "engine/core/Event.h"
#include "engine/net/websocket/WebSocket.h"
#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::WebSockets {

/// The engine's WebSocket with events for what each `Update` finds. After `Dispose` its operations throw.
class WebSocket final : public virtual IDisposable {
 public:
  using WebSocketState = Engine::WebSocket::State;
  using WebSocketError = Engine::WebSocket::ErrorCode;

  /// Throws for a text that is no address.
  WebSocket(std::vector<std::string> urls, const std::vector<std::string>& protocols);

  /// True for a socket that has opened, false for one that has closed.
  Engine::Event<bool> ConnectionStateChanged;
  Engine::Event<const std::string&> MessageReceived;
  /// Its code is a `WebSocketError`.
  Engine::Event<const Base::Error&> ConnectionError;

  static constexpr bool IsSupported() { return true; }
  // These two hold for all sockets.
  static void SetProxy(const std::string& url);
  static void SetVerbose(bool value) { Engine::WebSocket::SetVerbose(value); }

  void Connect();
  void Disconnect() { GetNative().Disconnect(); }
  void Ping() { GetNative().Ping(); }
  void Send(std::string message) { GetNative().Send(std::move(message)); }
  /// Raises at most one message, then a change of the state, then an error. `elapsed` is in seconds.
  void Update(float elapsed);
  // The engine's socket has no standby: it stays as it is in the background.
  void OnWillGoBackground() { CheckState(); }
  void OnWasOnBackground() { CheckState(); }
  bool IsInStandby() const { return false; }
  void Dispose() override { _nativeSocket.reset(); }

  bool IsValidInstance() const { return _nativeSocket != nullptr; }
  WebSocketState GetState() const { return GetNative().GetState(); }
  bool IsConnected() const { return GetState() == WebSocketState::Open; }
  bool IsConnecting() const { return GetState() == WebSocketState::Connecting; }
  /// As it was given; empty where there is none.
  std::string GetConnectedUrl() const;
  // Of the error that the next `Update` raises.
  WebSocketError GetErrorCode() const { return GetNative().GetError().Code; }
  std::string GetErrorMessage() const;
  Base::Error GetError() const { return {static_cast<int>(GetErrorCode()), GetErrorMessage()}; }

 private:
  Engine::WebSocket& GetNative() const;
  void CheckState();

  WebSocketState _lastState = WebSocketState::Closed;
  std::vector<std::string> _urls;
  std::unique_ptr<Engine::WebSocket> _nativeSocket = std::make_unique<Engine::WebSocket>();
};

}  // namespace Quarrow::WebSockets
