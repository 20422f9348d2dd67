#pragma once

#include <memory>

#include "engine/net/websocket/WebSocket.h"

namespace Engine {

/// One attempt to reach one address, and the connection that comes of it. Only `WebSocket` uses it.
class WebSocketLink {
 public:
  enum class Phase : int { Opening, Open, Ended };

  /// What the links of one socket share: the queue of their completions, and the trusted certificates.
  class Context {
   public:
    static std::unique_ptr<Context> Create();
    virtual ~Context() = default;
    virtual std::shared_ptr<WebSocketLink> Open(const WebSocket::Address& address,
                                                const std::vector<std::string>& protocols,
                                                const WebSocket::Proxy& proxy) = 0;
    /// Runs what has completed.
    virtual void Poll() = 0;
  };

  virtual ~WebSocketLink() = default;
  virtual Phase GetPhase() const = 0;
  /// Has no code after an end that both sides agreed on, or where a new connection may well do.
  virtual const WebSocket::Error& GetError() const = 0;

  virtual void StartReading() = 0;
  virtual bool HasMessages() const = 0;
  virtual std::optional<std::string> TakeMessage() = 0;
  virtual void Send(std::string message, bool isBinary) = 0;
  virtual bool IsSending() const = 0;
  virtual void Ping() = 0;
  /// Where a message or a ping was sent and nothing was heard since, seconds count: the link then pings by
  /// itself, and ends without an answer.
  virtual void PassTime(double seconds) = 0;
  /// Tells the other side of the end, as far as that needs no waiting.
  virtual void SayGoodbye() = 0;
  /// The first end counts.
  virtual void End(WebSocket::Error error) = 0;
};

}  // namespace Engine
