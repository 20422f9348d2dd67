/*
 * Runs the client on a `ThreadedWebSocket`. The socket's callbacks raise no events themselves but
 * hand their news to `_dispatcher`, which also tells the socket through `IsBusy` when it is full.
 * Calls in the other direction go straight to the socket.
 */
#include "framework/realtime/websocket/WebSocketSharpClient.h"

#include "engine/net/websocket/ThreadedWebSocket.h"

namespace Quarrow::WebSockets {

using Engine::Require;
using Engine::ThreadedWebSocket;

WebSocketSharpClient::WebSocketSharpClient(std::vector<std::string> urls, std::vector<std::string> protocols,
                                           Utils::IUpdateScheduler* scheduler)
    : _dispatcher(*this, scheduler) {
  _protocols = std::move(protocols);
  SetUrls(std::move(urls));
}

WebSocketSharpClient::~WebSocketSharpClient() = default;

void WebSocketSharpClient::SetUrls(std::vector<std::string> urls) {
  // The handlers capture `this`, so the socket must not call them after the client is gone.
  ThreadedWebSocket::Handlers handlers{
      .OnOpen = [this] { _dispatcher.NotifyConnected(); },
      .OnClose = [this] { _dispatcher.NotifyDisconnected(); },
      .OnError = [this](const Engine::WebSocket::Error& error) { _dispatcher.NotifyError(Describe(error)); },
      .OnMessage = [this](std::string message) { _dispatcher.NotifyMessage(std::move(message)); },
      .IsBusy = [this] { return _dispatcher.IsFull(); }};
  // Only the first address is ever connected, though `GetUrls` returns them all. It is parsed
  // before the assignment, so a bad one throws and leaves the old socket in place.
  _socket =
      std::make_unique<ThreadedWebSocket>(ParseAddress(Engine::At(urls, 0)), _protocols, std::move(handlers));
  // A new socket knows nothing of a proxy set earlier.
  _socket->SetProxy(ParseProxy(_proxy));
  // What the old socket had to tell would pass for news of this one.
  _dispatcher.Clear();
  _urls = std::move(urls);
}

void WebSocketSharpClient::SetProxy(std::string proxy) {
  // With a socket, a bad proxy throws before it is stored; without one the text is stored
  // unparsed.
  if (_socket) _socket->SetProxy(ParseProxy(proxy));
  _proxy = std::move(proxy);
}

void WebSocketSharpClient::Connect() {
  Require(_socket)->Connect();
}

void WebSocketSharpClient::Disconnect() {
  if (_socket) _socket->Close();
}

void WebSocketSharpClient::Dispose() {
  _socket.reset();
}

bool WebSocketSharpClient::IsConnected() const {
  // After `Dispose` there is no socket, and the client counts as neither connected nor connecting.
  return _socket && _socket->GetReadyState() == ThreadedWebSocket::ReadyState::Open;
}

bool WebSocketSharpClient::IsConnecting() const {
  return _socket && _socket->GetReadyState() == ThreadedWebSocket::ReadyState::Connecting;
}

void WebSocketSharpClient::SendNetworkMessage(const Network::NetworkMessageData&, std::string text) {
  Require(_socket)->Send(std::move(text), false);
}

void WebSocketSharpClient::SendNetworkMessage(const Network::NetworkMessageData&,
                                              std::span<const std::uint8_t> bytes) {
  // The flag marks the data as binary, where the overload for text passes false. The bytes are
  // copied as a range, so a zero among them doesn't end the message.
  Require(_socket)->Send({bytes.begin(), bytes.end()}, true);
}

void WebSocketSharpClient::Ping() {
  Require(_socket)->Ping();
}

}  // namespace Quarrow::WebSockets
