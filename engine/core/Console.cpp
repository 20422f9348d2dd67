#include "engine/core/Console.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <thread>

namespace Engine {
namespace {

const std::thread::id kMainThread = std::this_thread::get_id();

std::atomic<bool> isPrinting = true;
bool isRaising = false;
std::mutex waitingGuard;
std::vector<LogLine> waiting;

const char* Prefix(LogKind kind) {
  switch (kind) {
    case LogKind::Error:
      return "error: ";
    case LogKind::Assert:
      return "assertion: ";
    case LogKind::Warning:
      return "warning: ";
    case LogKind::Exception:
      return "exception: ";
    case LogKind::Message:
      break;
  }
  return "";
}

void Raise(const LogLine& line) {
  if (isRaising) return;
  isRaising = true;
  try {
    Console::OnLine()(line);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "exception: %s (listening to the log)\n", error.what());
  }
  isRaising = false;
}

}  // namespace

void Console::Write(LogKind kind, std::string_view text, std::string_view stack) {
  if (isPrinting) {
    std::fprintf(stderr, "%s%.*s%s%.*s%s\n", Prefix(kind), static_cast<int>(text.size()), text.data(),
                 stack.empty() ? "" : " (", static_cast<int>(stack.size()), stack.data(),
                 stack.empty() ? "" : ")");
  }
  LogLine line{kind, std::string(text), std::string(stack)};
  if (std::this_thread::get_id() == kMainThread) {
    Raise(line);
  } else {
    const std::lock_guard lock(waitingGuard);
    waiting.push_back(std::move(line));
  }
}

void Console::WriteCaught(std::string_view where) {
  try {
    throw;
  } catch (const std::exception& error) {
    Write(LogKind::Exception, Readable(typeid(error).name()) + ": " + error.what(), where);
  } catch (...) {
    Write(LogKind::Exception, "something that is no exception was thrown", where);
  }
}

Event<const LogLine&>& Console::OnLine() {
  static Event<const LogLine&> event;
  return event;
}

void Console::Deliver() {
  std::vector<LogLine> lines;
  {
    const std::lock_guard lock(waitingGuard);
    lines.swap(waiting);
  }
  for (const LogLine& line : lines) Raise(line);
}

void Console::SetIsPrinting(bool value) {
  isPrinting = value;
}

}  // namespace Engine
