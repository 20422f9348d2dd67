#pragma once

#include <deque>
#include <mutex>

#include "engine/core/Ref.h"
#include "framework/core/scheduling/IUpdateScheduler.h"
#include "framework/realtime/websocket/WebSocketClientBase.h"

namespace Quarrow::WebSockets {

/// Takes what a socket's thread has to tell, and raises it on the main thread in each frame.
class WebSocketsEventDispatcher final : public Utils::IUpdateable,
                                        public virtual IDisposable,
                                        public Engine::Watched {
 public:
  /// The events stay the caller's.
  WebSocketsEventDispatcher(const WebSocketEvents& events, Utils::IUpdateScheduler* scheduler);

  // For any thread.
  void NotifyConnected() { Enqueue({EventType::Open}); }
  void NotifyDisconnected() { Enqueue({EventType::Close}); }
  void NotifyMessage(std::string message) { Enqueue({EventType::Message, std::move(message)}); }
  void NotifyError(std::string error) { Enqueue({EventType::Error, std::move(error)}); }
  /// The main thread has fallen so far behind that no more messages should be read.
  bool IsFull() const;

  /// Raises what was there when it began. What a listener throws leaves the rest for the next time.
  void Update() override;
  /// Drops what wasn't raised yet.
  void Clear();
  void Dispose() override;

 private:
  enum class EventType : int { Open = 0, Close = 1, Message = 2, Error = 3 };
  struct EventData {
    EventType Type;
    std::string Text;
  };

  void Enqueue(EventData event);
  std::optional<EventData> Dequeue();
  std::size_t Count() const;

  const WebSocketEvents& _events;
  Engine::Ref<Utils::IUpdateScheduler> _scheduler;
  mutable std::mutex _guard;
  std::deque<EventData> _pending;
  std::size_t _pendingBytes = 0;
};

}  // namespace Quarrow::WebSockets
