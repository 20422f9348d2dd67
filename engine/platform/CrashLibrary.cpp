#include <execinfo.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <ctime>
#include <deque>
#include <filesystem>

#include "engine/platform/StandIn.h"

/// The library that writes down crashes, and what the client did before them.
///
/// While a handler is enabled, a fatal signal leaves the stack in a crash file, the trail of breadcrumbs in a
/// log beside it and in the dump file, and then takes its usual course. What runs then allocates nothing: the
/// heap may be what is broken.
namespace Engine {
namespace {

constexpr int kFatalSignals[] = {SIGSEGV, SIGABRT, SIGBUS, SIGFPE, SIGILL};

/// Where crashes are written: the folder, the time, and one of the two endings.
struct Handler {
  std::string Folder;
  std::string CrashEnding;
  std::string LogEnding;
};

struct Library {
  std::deque<Handler> Handlers;  // by their handles, from 1
  const Handler* Enabled = nullptr;
  struct sigaction Previous[std::size(kFatalSignals)];

  std::deque<std::string> Trail;
  std::size_t MostLines = 200;
  std::string DumpFile;
} library;

// ---- inside the signal handler ----

void Write(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    if (written <= 0) return;
    text.remove_prefix(static_cast<std::size_t>(written));
  }
}

/// A number's digits, without the heap.
class Digits {
 public:
  explicit Digits(std::int64_t number) : _end(std::to_chars(_text, std::end(_text), number).ptr) {}
  operator std::string_view() const { return {_text, _end}; }

 private:
  char _text[24];
  const char* _end;
};

/// Opens an empty file whose path is these pieces, and has `fill` write it.
template <class Fill>
void WritePlainly(std::initializer_list<std::string_view> pieces, const Fill& fill) {
  char path[4096];
  std::size_t length = 0;
  for (const std::string_view piece : pieces) length += piece.copy(path + length, sizeof path - 1 - length);
  path[length] = '\0';
  const int file = open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, S_IRUSR | S_IWUSR);
  if (file < 0) return;
  fill(file);
  close(file);
}

void WriteTrail(int file) {
  for (const std::string& line : library.Trail) {
    Write(file, line);
    Write(file, "\n");
  }
}

/// Whether a line can be written there. The game would never end where nobody empties the terminal's pipe.
bool HasRoom(int file) {
  constexpr int kPatienceMillis = 500;
  pollfd target{.fd = file, .events = POLLOUT, .revents = 0};
  return poll(&target, 1, kPatienceMillis) == 1 && target.revents == POLLOUT;
}

void WriteStack(int file, int signal) {
  void* frames[64];
  const int depth = backtrace(frames, std::size(frames));
  if (!HasRoom(file)) return;
  Write(file, "signal ");
  Write(file, Digits(signal));
  Write(file, "\n");
  for (int i = 0; i < depth && HasRoom(file); i++) backtrace_symbols_fd(&frames[i], 1, file);
}

void StopCatching() {
  if (!std::exchange(library.Enabled, nullptr)) return;
  for (std::size_t i = 0; i < std::size(kFatalSignals); i++)
    sigaction(kFatalSignals[i], &library.Previous[i], nullptr);
}

void OnFatalSignal(int signal) {
  const Handler* handler = library.Enabled;
  StopCatching();
  if (handler) {
    const Digits now(std::time(nullptr));
    const auto writeStack = [signal](int file) { WriteStack(file, signal); };
    WritePlainly({handler->Folder, now, handler->CrashEnding}, writeStack);
    WritePlainly({handler->Folder, now, handler->LogEnding}, WriteTrail);
    WritePlainly({library.DumpFile}, WriteTrail);
    // For whoever looks at the terminal.
    WriteStack(STDERR_FILENO, signal);
  }
  raise(signal);
}

// ---- the library's functions ----

void StartCatching() {
  // The first walk of a stack loads a library, which the signal handler couldn't.
  void* frame;
  backtrace(&frame, 1);
  // A stack of its own, for when the crash is that the usual one is used up.
  if (stack_t present; sigaltstack(nullptr, &present) == 0 && (present.ss_flags & SS_DISABLE)) {
    static char memory[1 << 16];
    const stack_t spare{.ss_sp = memory, .ss_flags = 0, .ss_size = sizeof memory};
    sigaltstack(&spare, nullptr);
  }
  struct sigaction action {};
  action.sa_handler = OnFatalSignal;
  action.sa_flags = SA_ONSTACK;
  for (std::size_t i = 0; i < std::size(kFatalSignals); i++)
    sigaction(kFatalSignals[i], &action, &library.Previous[i]);
}

void MakeFolder(const std::string& folder) {
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
}

const Handler& TakeHandler(const PlatformArguments& arguments) {
  return At(library.Handlers, Take<std::int64_t>(arguments, 0) - 1);
}

/// Takes the folder, the app's version, a separator and the extensions of crash and log.
PlatformValue Create(const PlatformArguments& arguments) {
  const auto text = [&arguments](std::size_t index) { return Take<std::string>(arguments, index); };
  MakeFolder(text(0));
  library.Handlers.push_back({text(0) + '/', text(2) + text(1) + text(3), text(2) + text(1) + text(4)});
  return static_cast<std::int64_t>(library.Handlers.size());
}

PlatformValue Enable(const PlatformArguments& arguments) {
  if (!std::exchange(library.Enabled, &TakeHandler(arguments))) StartCatching();
  return {};
}

PlatformValue Disable(const PlatformArguments& arguments) {
  if (library.Enabled == &TakeHandler(arguments)) StopCatching();
  return {};
}

PlatformValue ForceCrash(const PlatformArguments&) {
  raise(SIGSEGV);
  return {};
}

PlatformValue SetMostLines(const PlatformArguments& arguments) {
  library.MostLines = static_cast<std::size_t>(std::max(0, Take<std::int32_t>(arguments, 0)));
  return {};
}

PlatformValue SetDumpFile(const PlatformArguments& arguments) {
  const auto folder = Take<std::string>(arguments, 0);
  MakeFolder(folder);
  library.DumpFile = std::filesystem::path(folder) / Take<std::string>(arguments, 1);
  return {};
}

PlatformValue Log(const PlatformArguments& arguments) {
  library.Trail.push_back(Take<std::string>(arguments, 0));
  while (library.Trail.size() > library.MostLines) library.Trail.pop_front();
  return {};
}

PlatformValue Dump(const PlatformArguments&) {
  WritePlainly({library.DumpFile}, WriteTrail);
  return {};
}

PlatformValue Clear(const PlatformArguments&) {
  library.Trail.clear();
  return {};
}

const struct LibraryClass {
  LibraryClass() {
    RegisterPlatformClass("qw_engine_crash_reporter",
                          {nullptr, StandIn::Make({{"QWEngineCrashReporterCreate", Create},
                                                   {"QWEngineCrashReporterEnable", Enable},
                                                   {"QWEngineCrashReporterDisable", Disable},
                                                   {"QWEngineCrashReporterDestroy", Disable},
                                                   {"QWEngineCrashReporterForceCrash", ForceCrash},
                                                   {"QWEngineBreadcrumbManager_SetMaxLogs", SetMostLines},
                                                   {"QWEngineBreadcrumbManager_SetDumpFilePath", SetDumpFile},
                                                   {"QWEngineBreadcrumbManager_Log", Log},
                                                   {"QWEngineBreadcrumbManager_DumpToFile", Dump},
                                                   {"QWEngineBreadcrumbManager_Clear", Clear}})});
  }
  // The handlers go with the library.
  ~LibraryClass() { StopCatching(); }
} libraryClass;

}  // namespace
}  // namespace Engine
