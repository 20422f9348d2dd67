#include <cstdio>
#include <iostream>
#include <sstream>

#include "tests/months/Life.h"

namespace {

using namespace Months;
using Skill = Habits::Skill;

constexpr const char* kHelp =
    "tools/months [PLAYER…] [--days N]\n"
    "  lets players live a month each, side by side, and tells how near the tables come to their targets:\n"
    "  \"casual\", \"even\", \"keen\" and \"random\", or all of them.\n";
/// What the line with a month's measures begins with.
constexpr char kMeasures[] = "= ";

const std::vector<Habits>& GetPlayers() {
  static const std::vector<Habits> players{{"casual", {0, 5, 12}, 1, Skill::Planned},
                                           {"even", {0, 4, 9, 13}, 2, Skill::Even},
                                           {"keen", {0, 3, 6, 10, 13}, 3, Skill::Planned},
                                           {"random", {0, 5, 12}, 1, Skill::Random}};
  return players;
}

struct CommandLine {
  std::vector<Habits> Players;
  int Days = 30;
  /// Lives the month in this process.
  bool IsAlone = false;
};

CommandLine Parse(const std::vector<std::string>& words) {
  CommandLine line;
  for (std::size_t i = 0; i < words.size(); i++) {
    const auto player = std::ranges::find(GetPlayers(), words[i], &Habits::Name);
    if (player != GetPlayers().end()) {
      line.Players.push_back(*player);
    } else if (words[i] == "--alone") {
      line.IsAlone = true;
    } else if (words[i] == "--days" && i + 1 < words.size()) {
      line.Days = std::atoi(words[++i].c_str());
    } else {
      throw std::invalid_argument(kHelp);
    }
  }
  if (line.Players.empty()) line.Players = GetPlayers();
  if (line.Days < 1) throw std::invalid_argument(kHelp);
  return line;
}

/// A client has its process to itself.
struct Process {
  Process(const char* program, const std::string& player, int days)
      : Output(popen(
            (std::string(program) + " --alone " + player + " --days " + std::to_string(days)).c_str(), "r")) {
    if (!Output) throw std::runtime_error("No other process can be started");
  }
  ~Process() {
    if (Output) pclose(Output);
  }
  Process(Process&& other) noexcept : Output(std::exchange(other.Output, nullptr)) {}

  FILE* Output;
};

/// Passes the diary on, and gives the measures at its end.
Month Follow(Process& process) {
  std::optional<Month> month;
  char text[400];
  while (std::fgets(text, sizeof text, process.Output)) {
    if (std::string_view(text).starts_with(kMeasures)) {
      std::istringstream(text + std::size(kMeasures) - 1) >> month.emplace();
    } else {
      std::fputs(text, stdout);
      std::fflush(stdout);
    }
  }
  if (!month) throw std::runtime_error("This life ended early");
  return *month;
}

/// One measure of all players, with the bounds that it shall keep.
class Row {
 public:
  explicit Row(const char* name) { std::printf("%-48s", name); }
  ~Row() { std::puts(_isMissed ? "  missed" : ""); }

  void Add(double value, double least, double most, const char* form) {
    std::printf(form, value);
    const bool isMissed = value < least || value > most;
    std::fputs(isMissed ? "*" : " ", stdout);
    _isMissed = _isMissed || isMissed;
  }

 private:
  bool _isMissed = false;
};

double GetPercent(int part, int rest) {
  return part + rest == 0 ? 0 : 100.0 * part / (part + rest);
}

void Compare(const std::vector<Habits>& players, const std::vector<Month>& months) {
  constexpr double kAny = 1e9;
  const auto print = [&](const char* name, const char* form, auto measure, double least, double most) {
    Row row(name);
    for (const Month& month : months) row.Add(measure(month), least, most, form);
  };
  std::printf("\n%-48s", "");
  for (const Habits& player : players) std::printf("%8s ", player.Name.c_str());
  std::puts("");
  const auto show = [&](const char* name, const char* form, auto measure) {
    print(name, form, measure, -kAny, kAny);
  };
  show("trophies", "%8.0f", [](const Month& month) { return month.Trophies; });
  show("island", "%8.0f", [](const Month& month) { return month.League; });
  show("battles won", "%8.0f", [](const Month& month) { return month.Won; });
  show("battles lost", "%8.0f", [](const Month& month) { return month.Lost; });
  show("cards found", "%8.0f", [](const Month& month) { return month.Cards; });
  show("mean level of common cards", "%8.1f", [](const Month& month) { return month.CardLevel; });
  show("mean level of common towers", "%8.1f", [](const Month& month) { return month.TowerLevel; });
  show("chests opened", "%8.0f", [](const Month& month) { return month.Chests; });
  print(
      "evenings on which an upgrade waited, in per cent", "%8.0f",
      [](const Month& month) { return GetPercent(month.ShortEvenings, month.Days - month.ShortEvenings); },
      33, 67);
  print(
      "most idle gold, in weeks of income", "%8.2f", [](const Month& month) { return month.IdleWeeks; }, 0,
      1);
  {
    Row row("won from the second island on, in per cent");
    for (std::size_t i = 0; i < months.size(); i++) {
      const double won = GetPercent(months[i].LaterWon, months[i].LaterLost);
      const bool isPlanned = players[i].Play == Skill::Planned;
      const double most = isPlanned ? 75 : players[i].Play == Skill::Random ? 50 : 100;
      row.Add(won, isPlanned ? 60 : 0, most, "%8.0f");
    }
  }
  print(
      "levels by which towers were behind, at the most", "%8.1f",
      [](const Month& month) { return month.WidestGap; }, -kAny, 2);
  print(
      "days on which nothing became possible", "%8.0f", [](const Month& month) { return month.EmptyDays; }, 0,
      0);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const CommandLine line = Parse({arguments + 1, arguments + count});
    if (line.IsAlone) {
      const Month month(Life(line.Players.front()).Live(line.Days));
      std::cout << kMeasures << month << std::endl;
      return 0;
    }
    std::vector<Process> processes;
    for (const Habits& player : line.Players) processes.emplace_back(arguments[0], player.Name, line.Days);
    std::vector<Month> months;
    for (std::size_t i = 0; i < processes.size(); i++) {
      std::printf("\n%s\n", line.Players[i].Name.c_str());
      months.push_back(Follow(processes[i]));
    }
    Compare(line.Players, months);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
