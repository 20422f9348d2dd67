#include <cstdio>
#include <iostream>
#include <mutex>
#include <numeric>
#include <sstream>
#include <thread>

#include "framework/core/text/NumberText.h"
#include "tests/months/Life.h"

namespace {

using namespace Months;

constexpr const char* kHelp =
    "tools/months [PLAYER…] [--days N] [--lives N] [--cores N]\n"
    "  lets players live a month each, side by side, and tells how near the tables come to their targets:\n"
    "  \"casual\", \"even\", \"keen\" and \"random\", or all of them. Each battle is a matter of luck, too:\n"
    "  with more than one life each, their mean and range are shown.\n"
    "  Unless told otherwise they live 30 days, once, on all cores.\n";

/// Somebody who lives several times.
struct Player {
  Habits Ways;
  std::vector<Diary> Lives;
};

struct CommandLine {
  std::vector<Player> Players;
  int Days = 30;
  int Lives = 1;
  int Cores = static_cast<int>(std::thread::hardware_concurrency());
  /// Lives one month in this process, with its luck decided by this number.
  int Seed = 0;
};

CommandLine Parse(const std::vector<std::string>& words) {
  CommandLine line;
  const std::map<std::string, int*> numbers{
      {"--days", &line.Days}, {"--lives", &line.Lives}, {"--cores", &line.Cores}, {"--seed", &line.Seed}};
  for (std::size_t i = 0; i < words.size(); i++) {
    const auto number = numbers.find(words[i]);
    if (number == numbers.end()) {
      line.Players.push_back({FindPlayer(words[i]), {}});
      continue;
    }
    const std::string value = ++i < words.size() ? words[i] : "";
    *number->second = Quarrow::Utils::NumberText::ParseInteger<int>(value).value_or(0);
    if (*number->second < 1) throw std::invalid_argument(number->first + " needs a number from 1 on");
  }
  if (line.Players.empty()) {
    for (const Habits& player : GetPlayers()) line.Players.push_back({player, {}});
  }
  return line;
}

/// A client has its process to itself.
Diary LiveElsewhere(const std::string& program, const std::string& player, int seed, int days) {
  const std::string command =
      program + " " + player + " --seed " + std::to_string(seed) + " --days " + std::to_string(days);
  const std::unique_ptr<FILE, int (*)(FILE*)> process(popen(command.c_str(), "r"), pclose);
  if (!process) throw std::runtime_error("No other process can be started");
  Diary diary;
  char text[400];
  while (std::fgets(text, sizeof text, process.get())) std::istringstream(text) >> diary.emplace_back();
  if (std::ssize(diary) != days) throw std::runtime_error("A life of \"" + player + "\" ended early");
  return diary;
}

/// Lives them all, as many at once as there are cores, and shows each diary when it is full.
void Live(const std::string& program, CommandLine& line) {
  std::mutex mutex;
  int next = 0;
  std::exception_ptr failure;
  const auto work = [&] {
    std::unique_lock lock(mutex);
    while (next < std::ssize(line.Players) * line.Lives && !failure) {
      const int seed = next / static_cast<int>(line.Players.size()) + 1;
      Player& player = line.Players[static_cast<std::size_t>(next++) % line.Players.size()];
      lock.unlock();
      try {
        const Diary diary = LiveElsewhere(program, player.Ways.Name, seed, line.Days);
        lock.lock();
        player.Lives.push_back(diary);
        std::printf("\n%s, life %d\n%s", player.Ways.Name.c_str(), seed, GetHeading().c_str());
        for (int day = 0; day < line.Days; day++)
          std::fputs(Describe(diary[static_cast<std::size_t>(day)], day + 1).c_str(), stdout);
        std::fflush(stdout);
      } catch (...) {
        if (!lock.owns_lock()) lock.lock();
        failure = std::current_exception();
      }
    }
  };
  {
    std::vector<std::jthread> workers;
    for (int i = 0; i < line.Cores; i++) workers.emplace_back(work);
  }
  if (failure) std::rethrow_exception(failure);
}

struct Measure {
  std::string Name;
  int Decimals = 0;
  std::function<double(const Diary&)> Take;
  Bounds Target = {};
};

auto SumUp(int Day::*member) {
  return [member](const Diary& diary) {
    return std::accumulate(diary.begin(), diary.end(), 0,
                           [member](int sum, const Day& day) { return sum + day.*member; });
  };
}

template <class Number>
auto TakeLast(Number Day::*member) {
  return [member](const Diary& diary) { return diary.back().*member; };
}

const std::vector<Measure>& GetMeasures() {
  static const std::vector<Measure> measures{
      {"trophies", 0, TakeLast(&Day::Trophies)},
      {"island", 0, TakeLast(&Day::League)},
      {"battles won", 0, SumUp(&Day::Won)},
      {"battles lost", 0, SumUp(&Day::Lost)},
      {"won of the first ten from the second island on", 1, SumUp(&Day::EarlyWon)},
      {"victories that gave no chest", 0, SumUp(&Day::WonWithoutChest)},
      {"cards found", 0, TakeLast(&Day::Cards)},
      {"mean level of common cards", 1, TakeLast(&Day::CardLevel)},
      {"mean level of common towers", 1, TakeLast(&Day::TowerLevel)},
      {"gold at the end", 0, TakeLast(&Day::Gold)},
      {"chests opened", 0, SumUp(&Day::Chests)},
      {"evenings on which an upgrade waited, in per cent", 0, GetShortEvenings, {33, 67}},
      {"most idle gold, in weeks of income", 2, GetIdleWeeks, {0, 1}},
      {"levels by which towers were behind, at the most", 1, GetWidestGap, {.Most = 2}},
      {"days on which nothing became possible", 0, CountEmptyDays, {0, 0}},
      {"times the computer sat on a full bar", 0, SumUp(&Day::IdleBars), {.Most = 5}},
      {"spells that it threw at nobody, in per cent", 0, GetVainSpells, {.Most = 3}}};
  return measures;
}

double GetMean(const std::vector<double>& values) {
  return std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size());
}

std::vector<double> Take(const Measure& measure, const Player& player) {
  std::vector<double> values;
  for (const Diary& diary : player.Lives) values.push_back(measure.Take(diary));
  return values;
}

/// The mean of a player's lives, their range, and a "*" where the mean misses its target.
std::string Describe(const Player& player, const Measure& measure, const Bounds& target) {
  const std::vector<double> values = Take(measure, player);
  const double mean = GetMean(values);
  char text[80];
  const int length = std::snprintf(text, sizeof text, "%.*f", measure.Decimals, mean);
  if (values.size() > 1) {
    const auto [least, most] = std::ranges::minmax(values);
    std::snprintf(text + length, sizeof text - static_cast<std::size_t>(length), " (%.*f-%.*f)",
                  measure.Decimals, least, measure.Decimals, most);
  }
  return std::string(text) + (mean < target.Least || mean > target.Most ? "*" : " ");
}

void Compare(const std::vector<Player>& players) {
  std::printf("\n%-50s", "");
  for (const Player& player : players) std::printf("%20s ", player.Ways.Name.c_str());
  std::puts("");
  const auto print = [&](const Measure& measure, auto getTarget) {
    std::printf("%-50s", measure.Name.c_str());
    for (const Player& player : players)
      std::printf("%21s", Describe(player, measure, getTarget(player)).c_str());
    std::puts("");
  };
  for (const Measure& measure : GetMeasures()) print(measure, [&](const Player&) { return measure.Target; });
  print({"won from the second island on, in per cent", 0, GetShareWon},
        [](const Player& player) { return player.Ways.ShareWon; });

  const auto find = [&](const char* name) {
    return std::ranges::find(players, name, [](const Player& player) { return player.Ways.Name; });
  };
  const auto casual = find("casual"), keen = find("keen");
  if (casual == players.end() || keen == players.end()) return;
  const Measure chests{"", 0, SumUp(&Day::Chests)};
  const double times = GetMean(Take(chests, *keen)) / GetMean(Take(chests, *casual));
  std::printf("\nFive times the battles brought %.1f times the chests%s\n", times, times < 2 ? "*" : "");
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    if (std::ranges::count(words, "--help") > 0) {
      std::fputs(kHelp, stdout);
      return 0;
    }
    CommandLine line = Parse(words);
    if (line.Seed > 0) {
      Life(line.Players.front().Ways, static_cast<unsigned>(line.Seed)).Live(line.Days, [](const Day& day) {
        std::cout << day << std::endl;
      });
    } else {
      Live(arguments[0], line);
      Compare(line.Players);
    }
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
