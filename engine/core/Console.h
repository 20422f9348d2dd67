#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/core/Event.h"

namespace Engine {

enum class LogKind : int { Error = 0, Assert = 1, Warning = 2, Message = 3, Exception = 4 };

struct LogLine {
  LogKind Kind = LogKind::Message;
  std::string Text;
  /// Where it happened, as far as that is known.
  std::string Stack;
};

/// The engine's log: the standard error stream, and an event for whoever keeps lines as well.
///
/// Lines may be written from any thread; the event is raised on the main thread, for lines of other threads
/// when the next frame begins. A line written by a listener is printed but raises nothing.
class Console {
 public:
  static void Write(LogKind kind, std::string_view text, std::string_view stack = {});
  /// Writes the exception that is being handled.
  static void WriteCaught(std::string_view where);

  static Event<const LogLine&>& OnLine();
  /// Raises the event for lines that other threads have written. The frame does this.
  static void Deliver();

  /// Lines that aren't printed still raise the event.
  static void SetIsPrinting(bool isPrinting);
};

/// Runs something that must not end its caller: what it throws is logged, and life goes on.
template <class F>
void Guarded(std::string_view where, F&& call) {
  try {
    call();
  } catch (...) {
    Console::WriteCaught(where);
  }
}

/// Raises an event so that a listener that throws keeps none of the others from hearing it.
template <class... A, class... Arguments>
void RaiseGuarded(std::string_view where, const Event<A...>& event, Arguments&&... arguments) {
  event.ForEach([&](const auto& listener) { Guarded(where, [&] { listener(arguments...); }); });
}

}  // namespace Engine
