#include "engine/net/websocket/ThreadedWebSocket.h"

namespace Engine {

ThreadedWebSocket::ThreadedWebSocket(WebSocket::Address address, const std::vector<std::string>& protocols,
                                     Handlers handlers)
    : _handlers(std::move(handlers)) {
  _socket.AddUrl(std::move(address));
  for (const std::string& protocol : protocols) _socket.AddProtocol(protocol);
  _thread = std::thread(&ThreadedWebSocket::Run, this);
}

ThreadedWebSocket::~ThreadedWebSocket() {
  {
    const std::lock_guard lock(_guard);
    _isEnding = true;
  }
  _wake.notify_one();
  _thread.join();
}

void ThreadedWebSocket::SetProxy(WebSocket::Proxy proxy) {
  const std::lock_guard lock(_guard);
  _socket.SetProxy(std::move(proxy));
}

void ThreadedWebSocket::Connect() {
  const std::lock_guard lock(_guard);
  if (_state == ReadyState::Connecting || _state == ReadyState::Open) return;
  _state = ReadyState::Connecting;
  _socket.Connect();
  _wake.notify_one();
}

void ThreadedWebSocket::Close() {
  const std::lock_guard lock(_guard);
  if (_state == ReadyState::Closing || _state == ReadyState::Closed) return;
  _state = ReadyState::Closing;
  _owesClose = true;
  _socket.Disconnect();
  _wake.notify_one();
}

void ThreadedWebSocket::Send(std::string message, bool isBinary) {
  const std::lock_guard lock(_guard);
  _socket.Send(std::move(message), isBinary);
}

void ThreadedWebSocket::Ping() {
  const std::lock_guard lock(_guard);
  _socket.Ping();
}

void ThreadedWebSocket::Run() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds kPause(4);
  std::unique_lock lock(_guard);
  for (auto last = Clock::now(); !_isEnding;) {
    const auto now = Clock::now();
    Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
    if (_state == ReadyState::Closed) {
      _wake.wait(lock);
    } else {
      _wake.wait_for(lock, kPause);
    }
  }
}

void ThreadedWebSocket::Step(double elapsed) {
  if (std::exchange(_owesClose, false)) {
    if (_state == ReadyState::Closing) _state = ReadyState::Closed;
    _handlers.OnClose();
  }
  if (_state == ReadyState::Closed) return;
  _socket.Update(elapsed);
  if (_state == ReadyState::Connecting && _socket.GetState() == WebSocket::State::Open) {
    _state = ReadyState::Open;
    _handlers.OnOpen();
  }
  while (!_handlers.IsBusy()) {
    auto message = _socket.TakeMessage();
    if (!message) break;
    _handlers.OnMessage(std::move(*message));
  }
  if (_socket.GetState() != WebSocket::State::Closed) return;
  _state = ReadyState::Closed;
  const WebSocket::Error error = _socket.TakeError();
  if (error.Code != WebSocket::ErrorCode::None) _handlers.OnError(error);
  _handlers.OnClose();
}

}  // namespace Engine
