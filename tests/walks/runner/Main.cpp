#include <unistd.h>

#include <cstdio>
#include <iostream>

#include "client/Options.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/render/Screen.h"
#include "tests/walks/runner/Director.h"
#include "tests/walks/runner/Names.h"
#include "tests/walks/runner/Player.h"

namespace {

using namespace Walks;

constexpr const char* kHelp =
    "tools/walk FILE… [--pictures DIRECTORY] [--size WxH]\n"
    "  plays walks; \"-\" reads lines from standard input and answers each. See tests/walks/README.md.\n";

struct CommandLine {
  bool IsPlayer = false;
  std::vector<std::string> Files;
  std::map<std::string, std::string> Values{{"--size", "1280x720"}};
};

CommandLine Parse(const std::vector<std::string>& words) {
  CommandLine line;
  for (std::size_t i = 0; i < words.size(); i++) {
    if (words[i] == "--player") {
      line.IsPlayer = true;
    } else if (!words[i].starts_with("--")) {
      line.Files.push_back(words[i]);
    } else if (i + 1 < words.size()) {
      line.Values[words[i]] = words[i + 1];
      i++;
    } else {
      throw std::invalid_argument(kHelp);
    }
  }
  if (!line.IsPlayer && line.Files.empty()) throw std::invalid_argument(kHelp);
  return line;
}

/// The director starts this program again for each client.
void RunPlayer(std::map<std::string, std::string>& values) {
  // The software renderer's threads now and then use a lock that it has freed already, which breaks the heap:
  // a thread that the busy system interrupts there is enough. So it draws without threads of its own.
  setenv("LP_NUM_THREADS", "0", true);
  const Options size = Options::Parse({"--size", values["--size"]});
  Engine::Screen::SetSize(size.Width, size.Height);
  Engine::Folders::SetBelow(values["--storage"]);
  Engine::Console::SetIsPrinting(std::getenv("WALK_LOG") != nullptr);
  Names::SetAddress(values["--line"]);
  if (const char* locale = std::getenv("WALK_LOCALE")) Engine::Device::Get().SetLocale(locale);
  const char* openings = std::getenv("WALK_OPENINGS");
  Player::Setup setup{.Date = std::stod(values["--date"]),
                      .ClockError = std::stod(values["--clock"]),
                      .Pictures = values["--pictures"],
                      .FailurePicture = values["--failure"],
                      .Openings = openings ? openings : ""};
  setup.Game.BackendUrl = values["--backend"];
  setup.UserId = values["--user"];
  setup.SecurityToken = values["--token"];
  if (values.contains("--scene")) setup.Game.Scene = values["--scene"];
  const Channel director(STDIN_FILENO);
  Player(director, std::move(setup)).Serve();
}

/// Goes on after a failed line, as someone who plays by hand would.
void Converse(Director& director) {
  for (std::string line; std::getline(std::cin, line);) {
    try {
      const std::string shown = director.Perform(line, "tests/walks");
      std::cout << shown << "ok: " << line << std::endl;
    } catch (const Failure& failure) {
      std::cout << failure.what() << "\nfailed: " << line << std::endl;
    }
  }
}

bool Walk(const std::filesystem::path& file, std::map<std::string, std::string>& values) {
  const bool isByHand = file == "-";
  try {
    Director director({isByHand ? "by_hand" : file.stem().string(), values["--size"], values["--pictures"]});
    if (isByHand) {
      Converse(director);
    } else {
      director.Play(file);
    }
    director.Finish();
    return true;
  } catch (const Failure& failure) {
    std::cout << failure.what() << std::endl;
    return false;
  }
}

}  // namespace

int main(int count, char** arguments) {
  try {
    CommandLine line = Parse({arguments + 1, arguments + count});
    if (line.IsPlayer) {
      RunPlayer(line.Values);
      return 0;
    }
    const auto passed =
        std::ranges::count_if(line.Files, [&](const auto& file) { return Walk(file, line.Values); });
    std::cout << "walks: " << passed << " passed, " << std::ssize(line.Files) - passed << " failed\n";
    return passed == std::ssize(line.Files) ? 0 : 1;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
  }
}
