/*
 * Turns the engine's polled socket into events. `Update` drives the native socket, then raises
 * what it finds, and looks again whether the socket still exists after listeners have run.
 */
#include "framework/realtime/websocket/WebSocket.h"

#include "framework/realtime/websocket/WebSocketClientBase.h"

namespace Quarrow::WebSockets {
namespace {

Engine::WebSocket::Proxy s_proxy;

}  // namespace

WebSocket::WebSocket(std::vector<std::string> urls, const std::vector<std::string>& protocols)
    : _urls(std::move(urls)) {
  // Added in the order of `_urls`, so that the native index of the connected address also fits
  // this list.
  for (const std::string& url : _urls) _nativeSocket->AddUrl(ParseAddress(url));
  for (const std::string& protocol : protocols) _nativeSocket->AddProtocol(protocol);
}

void WebSocket::SetProxy(const std::string& url) {
  s_proxy = ParseProxy(url);
}

Engine::WebSocket& WebSocket::GetNative() const {
  if (!_nativeSocket) throw Engine::NullReferenceError("Native object reference not set or already disposed");
  return *_nativeSocket;
}

void WebSocket::Connect() {
  // The shared proxy is read here, so a change reaches a socket at its next `Connect`.
  GetNative().SetProxy(s_proxy);
  GetNative().Connect();
}

void WebSocket::Update(float elapsed) {
  GetNative().Update(elapsed);
  const auto message = GetNative().TakeMessage();
  if (message && !message->empty()) MessageReceived(*message);
  // Each listener may have disposed the socket.
  if (IsValidInstance()) CheckState();
  if (!IsValidInstance() || GetErrorCode() == WebSocketError::None) return;
  const Base::Error error = GetError();
  // Taken before the event, so that each error is raised once.
  GetNative().TakeError();
  ConnectionError(error);
}

void WebSocket::CheckState() {
  const WebSocketState state = GetState();
  // Stored before the event is raised. Closed, Connecting, Closed raises a single false, although
  // the socket never opened.
  if (std::exchange(_lastState, state) == state) return;
  if (state == WebSocketState::Open || state == WebSocketState::Closed)
    ConnectionStateChanged(state == WebSocketState::Open);
}

std::string WebSocket::GetConnectedUrl() const {
  const int index = GetNative().GetConnectedUrlIndex();
  return index < 0 ? "" : Engine::At(_urls, index);
}

std::string WebSocket::GetErrorMessage() const {
  return Describe(GetNative().GetError());
}

}  // namespace Quarrow::WebSockets
