#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "engine/net/websocket/WebSocket.h"

namespace Engine {

/// A `WebSocket` that a thread of its own keeps going, by the system's clock. Calls return at once.
class ThreadedWebSocket {
 public:
  enum class ReadyState : int { Connecting = 0, Open = 1, Closing = 2, Closed = 3 };

  /// Called on the socket's thread, and no more once the destructor has returned.
  struct Handlers {
    std::function<void()> OnOpen;
    /// After every end of a connection or of an attempt, also one that was asked for.
    std::function<void()> OnClose;
    std::function<void(const WebSocket::Error&)> OnError;
    std::function<void(std::string)> OnMessage;
    /// While this is true, messages stay with the socket, which then stops reading.
    std::function<bool()> IsBusy;
  };

  ThreadedWebSocket(WebSocket::Address address, const std::vector<std::string>& protocols, Handlers handlers);
  ~ThreadedWebSocket();

  ReadyState GetReadyState() const { return _state; }
  void SetProxy(WebSocket::Proxy proxy);
  void Connect();
  void Close();
  void Send(std::string message, bool isBinary);
  void Ping();

 private:
  void Run();
  void Step(double elapsed);

  Handlers _handlers;
  /// Guards the socket and the rest, and is held while a handler runs.
  std::mutex _guard;
  std::condition_variable _wake;
  WebSocket _socket;
  std::atomic<ReadyState> _state = ReadyState::Closed;
  bool _owesClose = false;
  bool _isEnding = false;
  std::thread _thread;
};

}  // namespace Engine
