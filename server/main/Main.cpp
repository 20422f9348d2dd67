#include <signal.h>

#include <cstdio>
#include <thread>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "server/Backend.h"

namespace {

constexpr char kHelp[] =
    "./serve [options]   runs the practice backend alone, so that several people can play on it\n"
    "  --listen ADDRESS   host or host:port; 127.0.0.1:7340 unless told otherwise, 0.0.0.0:7340 for "
    "everybody\n"
    "  --data FOLDER      where the books are kept\n";

/// No value for arguments that aren't understood.
std::optional<Server::BackendOptions> Parse(const std::vector<std::string>& arguments) {
  Server::BackendOptions options{.Listen = "127.0.0.1:7340",
                                 .DataFolder = Engine::Folders::Get().Persistent / "serve"};
  for (std::size_t i = 0; i < arguments.size(); i += 2) {
    if (i + 1 == arguments.size()) return std::nullopt;
    if (arguments[i] == "--listen") {
      options.Listen = arguments[i + 1];
    } else if (arguments[i] == "--data") {
      options.DataFolder = arguments[i + 1];
    } else {
      return std::nullopt;
    }
  }
  return options;
}

void Serve(const Server::BackendOptions& options) {
  // Blocked before there is a second thread, so that they reach this one only.
  sigset_t endings;
  sigemptyset(&endings);
  sigaddset(&endings, SIGINT);
  sigaddset(&endings, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &endings, nullptr);

  Server::Backend backend(options);
  std::printf("./run --backend %s\nThe books are in %s.\n", backend.GetUrl().c_str(),
              options.DataFolder.c_str());
  if (options.Listen.starts_with("0.0.0.0"))
    std::puts("On other machines, put this one's name in place of 0.0.0.0.");
  std::fflush(stdout);

  const std::jthread thread([&](std::stop_token stop) { backend.Run(stop); });
  // The log keeps what another thread writes until this one has seen it.
  const timespec second{.tv_sec = 1, .tv_nsec = 0};
  while (sigtimedwait(&endings, nullptr, &second) < 0) Engine::Console::Deliver();
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const auto options = Parse(words);
    if (!options) {
      std::fputs(kHelp, stdout);
      return words.front() == "--help" ? 0 : 2;
    }
    Serve(*options);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
