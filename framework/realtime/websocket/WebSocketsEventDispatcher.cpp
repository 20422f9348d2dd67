#include "framework/realtime/websocket/WebSocketsEventDispatcher.h"

namespace Quarrow::WebSockets {

WebSocketsEventDispatcher::WebSocketsEventDispatcher(const WebSocketEvents& events,
                                                     Utils::IUpdateScheduler* scheduler)
    : _events(events), _scheduler(scheduler) {
  if (scheduler) Utils::UpdateSchedulerExtension::Add(*scheduler, this);
}

void WebSocketsEventDispatcher::Dispose() {
  if (_scheduler) _scheduler->Remove(this);
  Clear();
}

void WebSocketsEventDispatcher::Clear() {
  const std::lock_guard lock(_guard);
  _pending.clear();
  _pendingBytes = 0;
}

void WebSocketsEventDispatcher::Enqueue(EventData event) {
  const std::lock_guard lock(_guard);
  _pendingBytes += event.Text.size();
  _pending.push_back(std::move(event));
}

std::optional<WebSocketsEventDispatcher::EventData> WebSocketsEventDispatcher::Dequeue() {
  const std::lock_guard lock(_guard);
  if (_pending.empty()) return {};
  EventData event = std::move(_pending.front());
  _pending.pop_front();
  _pendingBytes -= event.Text.size();
  return event;
}

std::size_t WebSocketsEventDispatcher::Count() const {
  const std::lock_guard lock(_guard);
  return _pending.size();
}

bool WebSocketsEventDispatcher::IsFull() const {
  constexpr std::size_t kMostEvents = 4096;
  const std::lock_guard lock(_guard);
  return _pending.size() >= kMostEvents || _pendingBytes >= Engine::WebSocket::kLargestMessage;
}

void WebSocketsEventDispatcher::Update() {
  for (std::size_t left = Count(); left > 0; --left) {
    std::optional<EventData> event = Dequeue();
    if (!event) return;
    switch (event->Type) {
      case EventType::Open:
        _events.ClientConnected();
        break;
      case EventType::Close:
        _events.ClientDisconnected();
        break;
      case EventType::Message:
        _events.RaiseMessage(std::move(event->Text));
        break;
      case EventType::Error:
        _events.NetworkError(Base::Error(std::move(event->Text)));
        break;
    }
  }
}

}  // namespace Quarrow::WebSockets
