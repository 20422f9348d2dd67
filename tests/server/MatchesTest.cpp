#include <signal.h>
#include <sys/resource.h>
#include <unistd.h>

#include "engine/core/Base64.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "framework/realtime/lockstep/LockstepMessages.h"
#include "game/battle/net/BattleCommands.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "server/matches/Referee.h"
#include "tests/server/BackendTest.h"
#include "tests/server/support/Fighter.h"

namespace Server::Testing {
namespace {

namespace Message = Quarrow::Lockstep::LockstepMsgType;
using Game::DeterministicBattle::Controller::TeamController;
using Game::Network::Commands::ActivateDefenseCommand;
using Game::Network::Commands::AddCardToMapCommand;
constexpr int kEndOfBattle = 123;
constexpr int kFailure = 199;

const GameData& GetGame() {
  static const Tables tables(Engine::Folders::Get().Assets / "practice");
  return tables.Game;
}

/// The banners that a listed battle ends with when it is played again.
ByTeam<int> Watch(Caller& viewer, const Node& entry) {
  const std::string matchId = Text(entry, "match_id");
  const std::string blob = Engine::FromBase64(
      Text(viewer.Command("match_replays.tv.view_replay", "{'match_id': '" + matchId + "'}"), "blob"));
  EXPECT_NE(blob, "");
  Referee referee(GetGame(), matchId,
                  {Find(entry, "left_player")->AsDic(), Find(entry, "right_player")->AsDic()}, blob);
  referee.PlayToEnd();
  return referee.GetFlags();
}

/// The battles of the first league, and how each went.
Node ListInFull(Caller& viewer) {
  return Find(viewer.Request("GET", "/query/match_replays.tv.list.full?channel=league_01").GetJson(), "list");
}

/// What the backend tells whoever was away when the duel ended.
Node HearOf(const std::string& duel, Caller& player) {
  return Find(player.Post("packet", R"({"pid": 1})").GetJson(), "push/commands/" + duel + "/args");
}

class Matches : public BackendTest {
 protected:
  using BackendTest::BackendTest;

  /// Gives the notifications of Ann and Bob.
  std::pair<Dic, Dic> Pair() {
    Ann.Call("matchmaking.match.start", "{'connect_id': 'first'}");
    Bob.Call("matchmaking.match.start");
    return {Ann.Take(502), Bob.Take(502)};
  }

  void Play(double seconds) {
    for (int frame = 0; frame < seconds * 10; ++frame) {
      _clock.Advance(0.1);
      Now += std::chrono::milliseconds(100);
      Server.Poll();
      World.RunFrame();
    }
  }

  /// Bob has the larger id, and so is team 0. He plays a dragon whenever he has the mana for one.
  void Storm(Fighter& bob, int seconds) {
    for (int second = 0; second < seconds && !bob.Result; ++second) {
      bob.Deploy(0, 1104, second % 4);
      Play(1);
    }
  }

  Engine::ManualClock _clock;
  Engine::World World{_clock};
  Caller& Ann = Add(Progress::Trained, "Ann");
  Caller& Bob = Add(Progress::Trained, "Bob");
};

TEST_F(Matches, ASearchThatFindsNobodyFallsBackToTheComputer) {
  EXPECT_EQ(Text(Ann.Call("matchmaking.match.start"), "result/status"), "waiting");
  Bob.Call("matchmaking.match.start", "{'room': 'elsewhere'}");
  EXPECT_TRUE(At<bool>(Bob.Call("matchmaking.match.stop"), "result/success"));
  Wait(9);
  EXPECT_FALSE(Ann.Take(503));
  Wait(1);
  EXPECT_TRUE(At<bool>(Ann.Take(503), "ai_fallback"));
  EXPECT_FALSE(Bob.Take(503));

  Ann.Call("matchmaking.match.start");
  Now -= std::chrono::hours(1);
  Server.Poll();
  Wait(10);
  EXPECT_TRUE(Ann.Take(503)) << "also when the clock is set back meanwhile";

  Ann.Call("matchmaking.match.start");
  Ann.HangUp();
  Server.Poll();
  Bob.Call("matchmaking.match.start");
  EXPECT_FALSE(Bob.Take(502)) << "she has left";
  Wait(3);
  EXPECT_TRUE(Bob.Take(503)) << "nobody else is there to wait for";
}

TEST_F(Matches, TheHostKnowsWhoWonWhateverThePlayersReport) {
  Ann.Command(
      "sync_battle_player",
      "{'name': 'Ann', 'user_level': 1, 'dragons': {'2002': 1, '1107': 2, '1101': 3, '1102': 1, '1103': 1},"
      " 'towers': [{'ID': 'Cannon', 'Level': 2}, {'ID': 'Archer', 'Level': 1}, {'ID': 'Catapult', 'Level': "
      "1}]}");
  const auto [forAnn, forBob] = Pair();
  EXPECT_EQ(At(forBob, "game_info/deck/cards/1/id"), 1107);
  EXPECT_EQ(Text(forBob, "game_info/towers/0/id"), "Cannon");
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  Play(5);

  ann.Deploy(0, 1101, 0);
  Play(1);
  EXPECT_EQ(bob.Heard[Message::Turn], 0) << "nobody plays for the other side";
  ann.Report(0, 3);
  Play(1);
  EXPECT_EQ(bob.Heard[kEndOfBattle], 1);
  EXPECT_FALSE(ann.Result);

  Storm(bob, 250);
  EXPECT_EQ(At(bob.Result, "2/flags"), 3);
  EXPECT_EQ(At(bob.Result, "2/trophies"), 30);
  EXPECT_EQ(At(bob.Result, "2/chest/slot"), 1);
  EXPECT_EQ(At(ann.Result, "1/trophies"), 0) << "she has none to lose";
  EXPECT_EQ(At(ann.Result, "1/rank"), 1);
  EXPECT_EQ(At(ann.Result, "2/flags"), 3);
  EXPECT_EQ(At(Bob.LogIn(), "trophies"), 30);

  const Node listed = Find(Ann.Query("match_replays.tv.list", "channel=league_01"), "list/0");
  EXPECT_EQ(Text(listed, "left_player/name"), "Bob") << "what others fought lies further back";
  EXPECT_EQ(Watch(Ann, listed), (ByTeam<int>{3, 0}));
  const Node course = Find(ListInFull(Ann), "0");
  EXPECT_GT(At(course, "duration"), 0);
  EXPECT_EQ(At(course, "duration"), At(course, "obtained_banners_time/0/2")) << "the last flag ended it";
}

TEST_F(Matches, ASeatNeedsItsTokenAndCanBeTakenAgainUntilTheEnd) {
  for (int i = 0; i < 4; ++i) Fight(Bob, 1, 0);
  const auto [forAnn, forBob] = Pair();
  Fighter bob(World, forBob);
  const Dic forged = forAnn->Clone();
  forged->SetValue("token", "guessed");
  Fighter thief(World, forged);
  Play(2);
  EXPECT_EQ(bob.Heard[Message::ClientStart], 0);
  thief.Leave();
  Play(1);

  Fighter ann(World, forAnn);
  Play(5);
  Storm(bob, 30);
  ann.Leave();
  bob.Leave();
  Play(1);

  const Dic active = Find(Ann.TryLogIn().GetJson(), "generic_data/active_match")->AsDic();
  EXPECT_EQ(Text(active, "connect_id"), "first");
  EXPECT_TRUE(At<bool>(Bob.Call("matchmaking.match.find_active_match"), "result/found"));
  EXPECT_EQ(Text(Bob.Take(502), "token"), Text(forBob, "token"));
  Fighter back(World, active);
  Play(1);
  EXPECT_GT(back.Heard[Message::Turn], 0) << "she gets what she missed";
  back.Leave();

  Wait(8 * kHour);
  Fighter late(World, forBob);
  Play(1);
  EXPECT_EQ(late.JoinError, Engine::RoomErrorCode::GameDoesNotExist);
  EXPECT_EQ(At(Bob.LogIn(), "league_step"), 2);
  EXPECT_GT(At(Bob.Command("open_league_ranking_chest"), "rewards/gold"), 0) << "he wasn't there to get it";
  Bob.LogIn();
  EXPECT_GT(At(Bob.Command("open_league_ranking_chest"), "rewards/gold"), 0) << "he didn't confirm it";
  EXPECT_EQ(At(Bob.Command("open_league_ranking_chest"), "rewards/gold"), 0);
}

TEST_F(Matches, ACheatKeepsNobodyOut) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  Play(5);
  bob.Leave();
  std::deque<Fighter> doubles;
  for (int i = 0; i < 300; ++i) doubles.emplace_back(World, forAnn);
  Play(1);
  Fighter back(World, forBob);
  Play(1);
  EXPECT_EQ(back.Heard[Message::ClientStart], 1);

  Play(13);
  EXPECT_EQ(doubles.back().Heard[kFailure], 1) << "it may be her other device";
  EXPECT_EQ(std::ranges::count_if(doubles, &Fighter::IsInRoom), 0);
  EXPECT_TRUE(ann.IsInRoom());
  EXPECT_TRUE(back.IsInRoom());
}

TEST_F(Matches, ACheatWhoEntersAgainAndAgainIsNoNewcomer) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  std::deque<Fighter> crowd;
  for (int i = 0; i < 199; ++i) crowd.emplace_back(World, forAnn, true);
  Play(1);
  // He is behind the same address.
  Fighter bob(World, forBob, true);
  Play(1);
  ASSERT_TRUE(bob.IsInRoom());
  for (int i = 0; i < 20; ++i) {
    for (Fighter& cheat : crowd) cheat.EnterAgain();
    Play(0.1);
    crowd.emplace_back(World, forAnn, true);
    Play(0.5);
  }
  bob.GetReady();
  Play(1);
  EXPECT_EQ(bob.Heard[Message::ClientStart], 1);
}

TEST_F(Matches, WhoeverLoadsForLongFindsTheOpponentWaiting) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob, true);
  Play(40);
  bob.GetReady();
  Play(1);
  EXPECT_EQ(ann.Heard[Message::ClientStart], 1);
  EXPECT_EQ(bob.Heard[Message::ClientStart], 1);
}

TEST_F(Matches, ACheatPlaysOnlyWhatTheSideCanPay) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  Play(5);
  for (int i = 0; i < 100; ++i) {
    for (int lane = 0; lane < 4; ++lane) {
      bob.Deploy(0, 1104, lane);
      ann.Report(0, 3);
    }
    Play(0.1);
  }
  EXPECT_EQ(ann.Heard[Message::Turn], 2);
  EXPECT_LT(bob.Heard[kEndOfBattle], 50) << "she can't keep his line busy either";
}

TEST_F(Matches, WhatADeadLineHeldBackCountsWhole) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  Play(5);
  for (int i = 0; i < 25; ++i) bob.ShowEmote(0);
  bob.Deploy(0, 1106, 0);
  Play(1);
  EXPECT_THAT(Refusals, testing::IsEmpty());
}

/// The battle of a player whose clock is ahead: it has come as far as the turns allow.
struct BattleAhead {
  BattleAhead(Fighter& player, const Dic& forAnn, const Dic& forBob)
      : Seen(GetGame(), Text(forAnn, "match_id"),
             {Find(forAnn, "game_info")->AsDic(), Find(forBob, "game_info")->AsDic()}) {
    auto& client = Seen.GetClient();
    player.Battle = &client;
    // Whoever has a host waits for the turns.
    client.CommandAdded.Add({&client, [](const auto&) {}});
    client.TurnApplied.Add({&client, [this](const Quarrow::Lockstep::ClientTurnData& turn, int) {
                              for (const auto& data : turn.GetCommands()) {
                                const auto* command = data->GetCommand().get();
                                if (const auto* card = dynamic_cast<const AddCardToMapCommand*>(command))
                                  ++Applied[card->TeamIdx];
                                if (const auto* tower = dynamic_cast<const ActivateDefenseCommand*>(command))
                                  ++Applied[tower->TeamIdx];
                              }
                            }});
    client.Start(kHour * 1000);
  }
  const TeamController& GetSide(std::size_t team) {
    Seen.GetClient().Update(0);
    return *Seen.GetMap()->GetTeams()[team];
  }

  const Referee Seen;
  /// How many orders of each side have taken effect.
  ByTeam<int> Applied{};
};

TEST_F(Matches, APlayerWhoseClockIsAheadIsRefusedNothing) {
  for (Caller* player : {&Ann, &Bob}) {
    player->Command(
        "sync_battle_player",
        "{'name': 'Swift', 'user_level': 1, 'dragons': {'1104': 1}, 'towers': [{'ID': 'Mana', 'Level': "
        "1}, {'ID': 'Archer', 'Level': 1}, {'ID': 'Cannon', 'Level': 1}]}");
  }
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  BattleAhead battle(bob, forAnn, forBob);
  Play(5);
  ByTeam<int> given{};
  int towers = 0;
  for (int frame = 0; frame < 3000 && !battle.Seen.HasEnded(); ++frame) {
    Play(0.1);
    for (const int team : {0, 1}) {
      const auto index = static_cast<std::size_t>(team);
      const TeamController& side = battle.GetSide(index);
      const bool isTower = side.IsDefenseAvailable();
      // She only builds, and loses her flags.
      if (battle.Applied[index] < given[index] || side.GetModel()->GetMana() < 4 || (team == 1 && !isTower))
        continue;
      const int slot = side.GetActiveDefensesCount();
      if (isTower) {
        (team == 0 ? bob : ann).Order(ActivateDefenseCommand({team, slot, slot}));
      } else {
        bob.Deploy(team, 1104, frame % 4);
      }
      ++given[index];
      towers += isTower;
    }
    // What they have sent arrives before the backend's clock has moved on.
    World.RunFrame();
    Server.Poll();
  }
  EXPECT_TRUE(battle.Seen.HasEnded());
  EXPECT_EQ(towers, 4) << "one each, and one for each flag that she has lost";
  EXPECT_THAT(Refusals, testing::IsEmpty());
}

TEST_F(Matches, ACheatPaysTheWholePrice) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  BattleAhead battle(bob, forAnn, forBob);
  Play(5);
  int given = 0;
  int early = 0;
  for (int frame = 0; frame < 1000; ++frame) {
    Play(0.1);
    const TeamController& side = battle.GetSide(0);
    const int mana = side.GetModel()->GetMana();
    const bool isEarly = mana == 3 && side.GetMillisToMana() - side.GetMillisSinceLastMana() < 200;
    if (battle.Applied[0] < given || (mana < 4 && !isEarly)) continue;
    bob.Deploy(0, 1104, frame % 4);
    ++(isEarly ? early : given);
  }
  EXPECT_GT(early, 5);
  EXPECT_EQ(std::ssize(Refusals), early) << "he lacks a fraction of a point each time";
}

TEST_F(Matches, ACheatPlaysNothingThatNoClientLetsAPlayerDo) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  BattleAhead battle(bob, forAnn, forBob);
  Play(30);
  const auto count = [&](std::initializer_list<const Quarrow::Lockstep::ILockstepCommand*> commands) {
    const int before = battle.Applied[0];
    for (const auto* command : commands) bob.Order(*command);
    Play(0.5);
    battle.GetSide(0);
    return battle.Applied[0] - before;
  };
  const auto card = [](int column, int level) {
    return AddCardToMapCommand({.UnitModelID = 1101, .LaneID = 1, .Column = column, .UnitLevel = level});
  };
  const AddCardToMapCommand strong = card(4, 255), near = card(5, 5), fair = card(4, 5);
  const ActivateDefenseCommand tower({0, 0, 0}), second({0, 1, 1});
  EXPECT_EQ(count({&strong}), 0);
  EXPECT_EQ(count({&near}), 0) << "before the enemy's castle";
  EXPECT_EQ(count({&fair}), 1);
  EXPECT_EQ(count({&tower, &tower}), 1) << "nobody pays twice for one whose order came late";
  EXPECT_EQ(count({&tower}), 0);
  EXPECT_EQ(count({&second}), 0) << "while all flags stand";
  EXPECT_THAT(Refusals, testing::SizeIs(3)) << "an honest player hears nothing of it";
}

TEST_F(Matches, APlayerHasOneName) {
  const auto [forAnn, forBob] = Pair();
  Fighter ann(World, forAnn, true);
  Fighter bob(World, forBob);
  Play(1);
  ann.GetReadyAs("nobody");
  Play(1);
  EXPECT_EQ(bob.Heard[Message::ClientStart], 0) << "the duel's end would look for her in vain";
  ann.GetReady();
  Play(1);
  EXPECT_EQ(bob.Heard[Message::ClientStart], 1);
}

TEST_F(Matches, HowOneEndedIsToldUntilASavedGameKnows) {
  const auto [forAnn, forBob] = Pair();
  const std::string duel = Text(forBob, "match_id");
  const auto hear = [&](Caller& player) { return Find(HearOf(duel, player), "result"); };
  const auto save = [](Caller& player, const std::string& seen) {
    player.Command("sync", "{'key': 'data', 'value': {'City': {}, 'SeenDuels': [" + seen + "]}}");
  };
  {
    Fighter ann(World, forAnn);
    Fighter bob(World, forBob);
    Play(5);
    Storm(bob, 60);
  }
  Play(250);
  EXPECT_EQ(At(hear(Bob), "flags_won"), 3);
  EXPECT_EQ(At(hear(Bob), "trophies"), 30);
  EXPECT_NE(Text(hear(Bob), "chest"), "");
  EXPECT_EQ(At(hear(Ann), "flags_lost"), 3);
  EXPECT_EQ(Text(hear(Ann), "opponent/name"), "Bob");

  save(Bob, "");
  EXPECT_EQ(At(hear(Bob), "flags_won"), 3) << "he was killed before he saw it";
  save(Bob, "'" + duel + "'");
  EXPECT_EQ(At(hear(Bob), "flags_won"), 0);
  EXPECT_FALSE(GetDic(*Bob.LogIn(), "user")->ContainsKey("SeenDuels"));
  EXPECT_EQ(At(hear(Ann), "flags_lost"), 3);
}

TEST_F(Matches, OneThatNeverBeginsCountsForNothing) {
  Fighter ann(World, Pair().first);
  Play(50);
  EXPECT_FALSE(At<bool>(Ann.Call("matchmaking.match.find_active_match"), "result/found"));
  EXPECT_EQ(At(Ann.LogIn(), "trophies"), 0);
}

TEST_F(Matches, WhoeverStaysAwayKeepsNobodyWaitingForLong) {
  const auto search = [this](std::initializer_list<Caller*> players) {
    for (Caller* player : players) player->Call("matchmaking.match.start");
    Server.Poll();
  };
  Caller& cat = Add(Progress::Trained, "Cat");
  Fighter ann(World, Pair().first);
  Play(30);
  search({&Ann, &Bob});
  EXPECT_TRUE(Ann.Take(503) && Bob.Take(503)) << "both fight the computer at once";
  Wait(60);
  search({&Bob, &cat, &Ann});
  EXPECT_TRUE(Ann.Take(502) && cat.Take(502)) << "she came, and can be met again";
  EXPECT_TRUE(Bob.Take(503));

  Wait(50);
  Wait(kHour);
  search({&Ann, &Bob});
  EXPECT_TRUE(Ann.Take(502) && Bob.Take(502)) << "so can he";
}

/// While it exists, no file takes another byte.
class FullDisk {
 public:
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &_before);
    const rlimit none{0, _before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    Engine::Console::SetIsPrinting(false);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &_before);
    signal(SIGXFSZ, _handler);
    Engine::Console::SetIsPrinting(true);
  }

 private:
  rlimit _before{};
  sighandler_t _handler = signal(SIGXFSZ, SIG_IGN);
};

class MatchesOnDisk : public Matches {
 protected:
  MatchesOnDisk()
      : Matches(std::filesystem::path(testing::TempDir()) / ("duels-" + std::to_string(getpid()))) {}
  ~MatchesOnDisk() override { std::filesystem::remove_all(Folder); }
};

TEST_F(MatchesOnDisk, ADuelOutlivesAFullDisk) {
  Caller& mate = Add(Progress::Trained);
  const std::string alliance = Text(Bob.Call("alliance.create", "{'name': 'Gulls'}"), "result/id");
  mate.Call("alliance.join", "{'alliance_id': '" + alliance + "'}");
  const auto [forAnn, forBob] = Pair();
  const std::string duel = Text(forBob, "match_id");
  Fighter ann(World, forAnn);
  Fighter bob(World, forBob);
  {
    const FullDisk disk;
    Play(5);
  }
  EXPECT_EQ(bob.Heard[Message::ClientStart], 1);
  Play(1);
  {
    // The backend dies, and the next one finds its books.
    const std::filesystem::path copy = Folder / "copy";
    std::filesystem::create_directory(copy);
    for (const char* file : {"books.sqlite", "books.sqlite-wal"})
      std::filesystem::copy_file(Folder / file, copy / file);
    Backend next({.DataFolder = copy});
    Caller later(
        next.GetPort(), [&next] { next.Poll(); }, Bob.UserId);
    later.TryLogIn();
    EXPECT_EQ(Text(HearOf(duel, later), "match_id"), duel) << "he hears that it was broken off";
  }

  {
    const FullDisk disk;
    Storm(bob, 60);
    Play(250);
  }
  Play(1);
  EXPECT_EQ(At(HearOf(duel, Bob), "result/flags_won"), 3);
  EXPECT_EQ(At(Bob.LogIn(), "trophies"), 30);
  mate.Call("alliance.id");
  EXPECT_TRUE(mate.Take(421) && mate.Take(403)) << "the attempts have used up nothing";
}

TEST_F(Matches, MadeUpBattlesEndAsTheyAreListed) {
  for (const std::string league : {"league_01", "league_legendary"}) {
    const Node list = Find(Ann.Query("match_replays.tv.list", "channel=" + league), "list");
    ASSERT_EQ(Count(list, ""), 3);
    const Node entry = Find(list, "0");
    EXPECT_EQ(Watch(Ann, entry),
              (ByTeam<int>{At(entry, "left_player/flags_won"), At(entry, "right_player/flags_won")}));
  }
  EXPECT_EQ(At(Ann.Query("match_replays.tv.list", "channel=league_01"), "list/0/views"), 1);

  const Node full = Find(ListInFull(Ann), "0");
  const auto times = Find(full, "obtained_banners_time/0")->AsList()->ToList<int>();
  EXPECT_EQ(std::ranges::count(times, -1), 3 - At(full, "left_player/flags_won"));
  EXPECT_GE(At(full, "duration"), std::ranges::max(times));

  Wait(kDay);
  const Node later = Find(Ann.Query("match_replays.tv.list", "channel=league_01"), "list");
  EXPECT_EQ(Count(later, ""), 6) << "there are new ones every day";
}

}  // namespace
}  // namespace Server::Testing
