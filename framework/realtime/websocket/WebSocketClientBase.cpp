/*
 * Connects a client's events to its delegates and receivers, makes messages that send themselves
 * through the client, and turns addresses, proxies and errors into the forms that the sockets use.
 */
#include "framework/realtime/websocket/WebSocketClientBase.h"

#include "engine/net/Uri.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/websocket/WebSocketsText.h"

namespace Quarrow::WebSockets {

using namespace Network;

void WebSocketEvents::RaiseMessage(std::string text) const {
  // One reader on the stack serves all receivers, so none may keep a reference to it after the
  // call.
  WebSocketsTextReader reader(std::move(text));
  MessageReceived({}, reader);
  MessageWasReceived({});
}

void WebSocketClientBase::AddDelegate(INetworkClientDelegate* delegate) {
  ClientConnected.Add({delegate, &INetworkClientDelegate::OnClientConnected});
  ClientDisconnected.Add({delegate, &INetworkClientDelegate::OnClientDisconnected});
  MessageWasReceived.Add({delegate, &INetworkClientDelegate::OnMessageReceived});
  NetworkError.Add({delegate, &INetworkClientDelegate::OnNetworkError});
}

// Mirrors `AddDelegate` pair by pair; an event added only there would go on calling a delegate
// that was removed.
void WebSocketClientBase::RemoveDelegate(INetworkClientDelegate* delegate) {
  ClientConnected.Remove({delegate, &INetworkClientDelegate::OnClientConnected});
  ClientDisconnected.Remove({delegate, &INetworkClientDelegate::OnClientDisconnected});
  MessageWasReceived.Remove({delegate, &INetworkClientDelegate::OnMessageReceived});
  NetworkError.Remove({delegate, &INetworkClientDelegate::OnNetworkError});
}

void WebSocketClientBase::RegisterReceiver(INetworkMessageReceiver* receiver) {
  if (receiver) MessageReceived.Add({receiver, &INetworkMessageReceiver::OnMessageReceived});
}

std::unique_ptr<INetworkMessage> WebSocketClientBase::CreateMessage(const NetworkMessageData& data) {
  // The sender is bound to a virtual method, so the text goes out through the client class that
  // made the message.
  return std::make_unique<WebSocketNetworkMessage>(
      data, WebSocketNetworkMessage::Sender(this, &WebSocketClientBase::SendNetworkMessage));
}

Engine::WebSocket::Address ParseAddress(const std::string& url) {
  const Engine::Uri uri(url);
  return {uri.GetScheme(), uri.GetHost(), uri.GetPathAndQuery(), uri.GetPort()};
}

Engine::WebSocket::Proxy ParseProxy(const std::string& url) {
  // Tested first, since an empty text is no address and would not parse.
  if (url.empty()) return {};
  const Engine::Uri uri(url);
  // Only the host and the port count; the rest of the text is dropped.
  return {uri.GetHost(), uri.GetPort()};
}

std::string Describe(const Engine::WebSocket::Error& error) {
  // The text "Closed" with the cause "timeout" gives "Closed. Reason: timeout".
  return error.Cause.empty() ? error.Text : Utils::Format("{0}. Reason: {1}", error.Text, error.Cause);
}

}  // namespace Quarrow::WebSockets
