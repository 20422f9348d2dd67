#include <unistd.h>

#include <deque>
#include <thread>

#include "benchmarks/Figures.h"
#include "engine/net/Compression.h"
#include "engine/net/Uri.h"
#include "engine/scene/World.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "server/Backend.h"
#include "tests/server/support/Caller.h"
#include "tests/server/support/Fighter.h"
#include "tests/server/support/Siege.h"

namespace Server::Testing {
namespace {

using RealClock = std::chrono::steady_clock;

double GetSecondsSince(RealClock::time_point start) {
  return std::chrono::duration<double>(RealClock::now() - start).count();
}

std::deque<Caller> AddPlayers(Backend& backend, int count, Progress stage, const Pump& pump) {
  std::deque<Caller> players;
  for (int id = 1; id <= count; ++id) {
    const Caller& player = players.emplace_back(Engine::Uri(backend.GetUrl()).GetPort(), pump, id);
    backend.Prepare({static_cast<std::uint64_t>(id), player.Token, stage});
  }
  return players;
}

/// Each client saves a veteran's game as soon as its last save was answered. The books are on the disk.
double MeasurePackets(const std::filesystem::path& folder) {
  constexpr int kClients = 100;
  constexpr int kRounds = 30;
  Backend backend({.DataFolder = folder});
  std::deque<Caller> players = AddPlayers(backend, kClients, Progress::Veteran, {});
  const std::jthread thread([&](std::stop_token stop) { backend.Run(stop); });

  Dic game;
  for (Caller& player : players) game = GetDic(*player.LogIn(), "user");
  std::vector<std::string> packets;
  for (int round = 0; round < kRounds; ++round) {
    game->SetValue("RateAppCounter", round);
    const std::string packet =
        players.front().MakePacket("sync", MakeDic({{"key", "data"}, {"value", game}}));
    packets.push_back(Engine::Compress(packet, Engine::Compression::Gzip));
  }

  const auto start = RealClock::now();
  for (const std::string& packet : packets) {
    for (Caller& player : players)
      player.Send("POST", player.GetTarget("packet"), packet, "Content-Encoding: gzip\r\n");
    for (Caller& player : players) {
      if (player.Receive().Status != 200) throw std::runtime_error("A packet was refused");
    }
  }
  return kClients * kRounds / GetSecondsSince(start);
}

/// Whole matches over the room service, in which each side plays a card every five seconds. Only the time
/// inside the backend counts.
double MeasureMatches() {
  // The room service takes no more than 85 from one address.
  constexpr int kPlayers = 80;
  constexpr int kPollMilliseconds = 20;
  constexpr int kPollsToCard = 5000 / kPollMilliseconds;
  std::chrono::milliseconds now = std::chrono::hours(500'000);
  Backend backend({.Clock = [&] { return Quarrow::Utils::DateTime(now); }, .Seed = 1});
  std::deque<Caller> players = AddPlayers(backend, kPlayers, Progress::Trained, [&] { backend.Poll(); });
  for (Caller& player : players) {
    player.TryLogIn();
    player.Greet();
    player.Call("matchmaking.match.start");
  }

  Engine::ManualClock clock;
  Engine::World world(clock);
  std::deque<Fighter> fighters;
  for (Caller& player : players) fighters.emplace_back(world, player.Take(502));

  double busy = 0;
  double hosted = 0;
  for (int poll = 0, playing = kPlayers; playing > 0; ++poll) {
    now += std::chrono::milliseconds(kPollMilliseconds);
    clock.Advance(kPollMilliseconds / 1000.0);
    const auto start = RealClock::now();
    backend.Poll();
    busy += GetSecondsSince(start);
    world.RunFrame();

    playing = 0;
    for (int i = 0; i < kPlayers; ++i) {
      Fighter& fighter = Engine::At(fighters, i);
      if (fighter.Result) continue;
      ++playing;
      // Of two who met, the later one has the larger id and is team 0.
      const int card = (poll + i * 37) / kPollsToCard;
      if ((poll + i * 37) % kPollsToCard == 0) fighter.Deploy(1 - i % 2, 1101 + card % 7, (card + i / 2) % 4);
    }
    hosted += playing / 2.0 * kPollMilliseconds / 1000;
    if (clock.GetSeconds() > 600) throw std::runtime_error("A match never ended");
  }
  return hosted / busy;
}

/// The longest that a player waited for an answer, and the latest turn of a duel, both in milliseconds.
struct Waits {
  double Answer = 0;
  double Turn = 0;
};

Waits MeasureWaits(bool isBesieged) {
  constexpr double kSeconds = 10;
  Backend backend;
  std::deque<Caller> players = AddPlayers(backend, 3, Progress::Veteran, [&] { backend.Poll(); });
  for (Caller& player : players) {
    player.TryLogIn();
    player.Greet();
  }
  std::optional<Siege> siege;
  if (isBesieged) siege.emplace(backend, players[2]);
  for (const auto start = RealClock::now(); GetSecondsSince(start) < 2;) backend.Poll();

  Engine::SystemClock clock;
  Engine::World world(clock);
  std::deque<Fighter> fighters;
  for (const int i : {0, 1}) Engine::At(players, i).Call("matchmaking.match.start");
  for (const int i : {0, 1}) fighters.emplace_back(world, Engine::At(players, i).Take(502));
  const std::jthread thread([&](std::stop_token stop) { backend.Run(stop); });

  Waits waits;
  const std::jthread caller([&](std::stop_token stop) {
    Caller player(Engine::Uri(backend.GetUrl()).GetPort(), {}, 3);
    while (!stop.stop_requested()) {
      const auto start = RealClock::now();
      player.TryLogIn();
      player.Command("offers.get");
      waits.Answer = std::max(waits.Answer, 1000 * GetSecondsSince(start));
      player.HangUp();
    }
  });
  namespace Message = Quarrow::Lockstep::LockstepMsgType;
  int turns = 0;
  const auto start = RealClock::now();
  for (auto turn = start; GetSecondsSince(start) < kSeconds;) {
    world.RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    const int heard = fighters[0].Heard[Message::Turn] + fighters[0].Heard[Message::EmptyTurns];
    if (std::exchange(turns, heard) == heard) continue;
    // The first one begins the battle.
    if (turns > 1) waits.Turn = std::max(waits.Turn, 1000 * GetSecondsSince(turn));
    turn = RealClock::now();
  }
  if (turns == 0) throw std::runtime_error("The duel never began");
  return waits;
}

}  // namespace

FIGURES(siege) {
  for (const bool isBesieged : {false, true}) {
    const std::string name = isBesieged ? "siege." : "siege.peace.";
    const Waits waits = MeasureWaits(isBesieged);
    Figures::Print(name + "longest_answer", waits.Answer, "ms");
    Figures::Print(name + "latest_turn", waits.Turn, "ms");
  }
}

FIGURES(server) {
  const auto folder = std::filesystem::temp_directory_path() / ("bench-books-" + std::to_string(getpid()));
  Figures::Print("server.packets", MeasurePackets(folder), "/s");
  std::filesystem::remove_all(folder);
  Figures::Print("server.matches", MeasureMatches(), "matches");
}

}  // namespace Server::Testing
