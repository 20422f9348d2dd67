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

/// Players who duel each other over the room service, on a clock of their own.
class Arena {
 public:
  using Choose = std::function<std::pair<int, int>(int player, int number)>;

  explicit Arena(int players)
      : _players(AddPlayers(_backend, players, Progress::Trained, [this] { _backend.Poll(); })) {}

  /// Each side plays a card every five seconds, which is chosen with its lane. Gives how many battles the
  /// backend can host at once: only the time inside it counts.
  double Play(const Choose& choose);
  Answer Get(const std::string& page) { return _players.front().Request("GET", page); }

 private:
  std::chrono::milliseconds _now = std::chrono::hours(500'000);
  Backend _backend{{.Clock = [this] { return Quarrow::Utils::DateTime(_now); }, .Seed = 1}};
  std::deque<Caller> _players;
};

double Arena::Play(const Choose& choose) {
  constexpr int kPollMilliseconds = 20;
  constexpr int kPollsToCard = 5000 / kPollMilliseconds;
  for (Caller& player : _players) {
    player.TryLogIn();
    player.Greet();
    player.Call("matchmaking.match.start");
  }

  Engine::ManualClock clock;
  Engine::World world(clock);
  std::deque<Fighter> fighters;
  for (Caller& player : _players) fighters.emplace_back(world, player.Take(502));

  double busy = 0;
  double hosted = 0;
  const int players = static_cast<int>(std::ssize(fighters));
  for (int poll = 0, playing = players; playing > 0; ++poll) {
    _now += std::chrono::milliseconds(kPollMilliseconds);
    clock.Advance(kPollMilliseconds / 1000.0);
    const auto start = RealClock::now();
    _backend.Poll();
    busy += GetSecondsSince(start);
    world.RunFrame();

    playing = 0;
    for (int i = 0; i < players; ++i) {
      Fighter& fighter = Engine::At(fighters, i);
      if (fighter.Result) continue;
      ++playing;
      if ((poll + i * 37) % kPollsToCard != 0) continue;
      // Of two who met, the later one has the larger id and is team 0.
      const auto [card, lane] = choose(i, (poll + i * 37) / kPollsToCard);
      fighter.Deploy(1 - i % 2, card, lane);
    }
    hosted += playing / 2.0 * kPollMilliseconds / 1000;
    if (clock.GetSeconds() > 600) throw std::runtime_error("A match never ended");
  }
  return hosted / busy;
}

double MeasureMatches() {
  // The room service takes no more than 85 from one address.
  Arena arena(80);
  return arena.Play(
      [](int player, int number) { return std::pair(1101 + number % 7, (number + player / 2) % 4); });
}

/// In milliseconds: a cheat's packet with as many commands as it may hold, each of which changes a record
/// that another player has filled with letters.
double MeasurePacket() {
  constexpr int kLetters = 50;
  constexpr int kCommands = 2000;
  Backend backend;
  std::deque<Caller> players = AddPlayers(backend, 2, Progress::Trained, [&] { backend.Poll(); });
  for (Caller& player : players) player.TryLogIn();
  std::string text;
  for (int i = 0; i < 500; ++i) text += "🐉";
  for (int i = 0; i < kLetters; ++i) {
    players[1].Command("messages.send",
                       "{'destination': '1', 'params': {'Subject': '" + text + "', 'Body': '" + text + "'}}");
  }

  const List commands = MakeList();
  for (int i = 0; i < kCommands; ++i)
    commands->Add(MakeDic({{"cid", std::to_string(i)}, {"cmd", "start_offline_match"}}));
  const std::string packet = ToJson(*MakeDic({{"pid", 1}, {"commands", commands}}));
  const auto start = RealClock::now();
  if (players[0].Post("packet", packet).Status != 200) throw std::runtime_error("The packet was refused");
  return 1000 * GetSecondsSince(start);
}

/// In milliseconds: battles that are played again for whoever asks, without a login. All play dragons that do
/// nothing but heal each other.
double MeasurePage() {
  static constexpr int kHealer = 1144;
  Arena arena(20);
  arena.Play([](int, int) { return std::pair(kHealer, 0); });
  const auto start = RealClock::now();
  const Answer page = arena.Get("/query/match_replays.tv.list.full?channel=league_01");
  const double seconds = GetSecondsSince(start);
  if (Count(page.GetJson(), "list") == 0) throw std::runtime_error("The battles aren't listed");
  return 1000 * seconds;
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
  Figures::Print("server.dearest_packet", MeasurePacket(), "ms");
  Figures::Print("server.dearest_page", MeasurePage(), "ms");
}

}  // namespace Server::Testing
