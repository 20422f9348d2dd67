#include <sqlite3.h>
#include <unistd.h>

#include <ctime>
#include <random>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "server/books/Books.h"
#include "tests/server/BackendTest.h"

namespace Server::Testing {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

constexpr Seconds kYear = 365 * kDay;

/// Books on the disk, which are opened by one backend after the other.
class BooksOnDisk : public testing::Test {
 protected:
  BooksOnDisk() { Engine::Console::SetIsPrinting(false); }
  ~BooksOnDisk() override {
    Engine::Console::SetIsPrinting(true);
    std::filesystem::remove_all(Folder);
  }

  std::unique_ptr<Backend> Start(const std::string& country = "") {
    return std::make_unique<Backend>(
        BackendOptions{.DataFolder = Folder,
                       .Clock = [this] { return Quarrow::Utils::DateTime(std::chrono::seconds(Now)); },
                       .Seed = 7,
                       .Country = country});
  }
  static Caller Call(Backend& backend, Id player) {
    Caller caller(
        Engine::Uri(backend.GetUrl()).GetPort(), [&backend] { backend.Poll(); }, player);
    caller.TryLogIn();
    return caller;
  }
  static void AddVeteran(Backend& backend, Id player) {
    backend.Prepare(
        {static_cast<std::uint64_t>(player), "token-" + std::to_string(player), Progress::Veteran});
  }

  /// As somebody would with another program.
  void Change(const std::string& sql) const {
    sqlite3* books = nullptr;
    ASSERT_EQ(sqlite3_open(File.c_str(), &books), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(books, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK)
        << sqlite3_errmsg(books);
    EXPECT_GT(sqlite3_changes(books), 0);
    sqlite3_close(books);
  }

  const std::filesystem::path Folder =
      std::filesystem::path(testing::TempDir()) / ("damaged-books-" + std::to_string(getpid()));
  const std::string File = Folder / "books.sqlite";
  Seconds Now = 1'800'000'000;
};

TEST_F(BooksOnDisk, WhatNobodyMissesIsLeftOutWhereItIsDamaged) {
  int players = 0;
  {
    const auto backend = Start();
    AddVeteran(*backend, 1);
    players = Count(Call(*backend, 1).Query("leaderboard"), "players");
  }
  Change("UPDATE players SET record = substr(record, 1, 40) WHERE id >= 1000000000");
  Change("INSERT INTO replays VALUES (77, '{\"Id\": 77, \"Turns\"')");
  Change("UPDATE players SET record = replace(record, 'Params', 'Parans')");

  const auto backend = Start();
  Caller player = Call(*backend, 1);
  EXPECT_EQ(Count(player.Query("leaderboard"), "players"), players);
  player.Greet();
  const Node alliance = player.Call("alliance.search");
  EXPECT_GT(Count(alliance, "result/search"), 1) << "the alliances of those who were lost are there still";
  for (const Node& found : Find(alliance, "result/search")->AsList()->GetElements()) {
    const Dic info = player.Call("alliance.info", "{'alliance_id': '" + Text(found, "id") + "'}");
    EXPECT_EQ(ErrorOf(info), 0);
  }
}

TEST_F(BooksOnDisk, GetThePlayersWhomTheTablesHaveGotSinceThen) {
  const auto countPlayers = [this] {
    const auto backend = Start();
    return Count(Call(*backend, 1).Query("leaderboard"), "top");
  };
  const int players = countPlayers();
  Change("DELETE FROM players WHERE id = (SELECT max(id) FROM players)");
  EXPECT_EQ(countPlayers(), players);
}

TEST_F(BooksOnDisk, BeginInTheCountryOfTheirDeviceAndStayThere) {
  for (const auto& [device, home] : {std::pair("AT", "AT"), {"nowhere", "INT"}, {"", "INT"}}) {
    std::filesystem::remove_all(Folder);
    Start(device);
    const auto backend = Start("FR");
    const Node board = Call(*backend, 1).Query("leaderboard.local", "country_code=" + std::string(home));
    EXPECT_EQ(Text(board, "user/country_code"), home) << device;
    EXPECT_GT(Count(board, "top"), 10) << device << ": a player has rivals there";
  }
}

TEST_F(BooksOnDisk, ALargeWorldPassesADayInPartsAndARestartChangesNothing) {
  const auto getScores = [](Backend& backend) {
    std::map<std::string, int> scores;
    for (const Node& row : Find(Call(backend, 1).Query("leaderboard"), "top")->AsList()->GetElements())
      scores[Text(row, "id")] = At(row, "score");
    return scores;
  };
  std::map<std::string, int> evening;
  {
    const auto backend = Start();
    backend->AddCrowd(400);
    evening = getScores(*backend);
  }
  const auto countChanged = [&](const std::map<std::string, int>& scores) {
    return std::ranges::count_if(scores,
                                 [&](const auto& row) { return evening.at(row.first) != row.second; });
  };
  const std::string books = Engine::ReadFile(File).value();

  std::map<std::string, int> mornings[2];
  for (const bool isRestarted : {false, true}) {
    Engine::WriteFile(File, books);
    Now += kDay;
    auto backend = Start();
    EXPECT_LT(countChanged(getScores(*backend)), 250) << "who asks in the first second doesn't wait for all";
    for (int second = 1; second < 150; ++second) {
      ++Now;
      if (isRestarted && second == 5) {
        backend.reset();
        backend = Start();
      }
      backend->Poll();
    }
    mornings[isRestarted] = getScores(*backend);
    Now -= kDay + 149;
  }
  EXPECT_GT(countChanged(mornings[0]), 400);
  EXPECT_EQ(mornings[0], mornings[1]);
}

TEST_F(BooksOnDisk, APlayerInALeagueThatThereNeverWasIsPutWhereTheTrophiesLead) {
  const auto getLeague = [](Backend& backend) { return Text(Call(backend, 1).LogIn(), "league"); };
  std::string league;
  {
    const auto backend = Start();
    AddVeteran(*backend, 1);
    league = getLeague(*backend);
  }
  Change("UPDATE players SET record = replace(record, '" + league + "', 'league_0x') WHERE id = 1");
  EXPECT_EQ(getLeague(*Start()), league);
}

TEST_F(BooksOnDisk, TheRestIsNamedWithWhatHelps) {
  const auto start = [this] { Start(); };
  {
    const auto backend = Start();
    AddVeteran(*backend, 1);
  }
  const std::string sound = Engine::ReadFile(File).value();
  const std::pair<const char*, const char*> cases[] = {
      {"UPDATE players SET record = '{' WHERE id = 1", "player 1"},
      {"UPDATE players SET record = '{\"Id\": 2}' WHERE id = 1", "player 1"},
      {"UPDATE saved SET value = substr(value, 1, 900)", "saved game of player 1"},
      {"UPDATE alliances SET record = '' WHERE id = (SELECT max(id) FROM alliances)", "alliance"},
      {"UPDATE alliances SET record = replace(record, 'Members', 'Membars')", "members of alliance"}};
  for (const auto& [sql, what] : cases) {
    Engine::WriteFile(File, sound);
    Change(sql);
    EXPECT_THAT(start, ThrowsMessage<std::exception>(
                           AllOf(HasSubstr(File), HasSubstr(what), HasSubstr("To begin a new game, move"))));
  }
  Engine::WriteFile(File, "This is no database." + std::string(5000, 'x'));
  EXPECT_THAT(start, ThrowsMessage<std::exception>(AllOf(HasSubstr(File), HasSubstr("damaged"))));
  std::filesystem::remove_all(Folder);
  Engine::WriteFile(Folder, "a file where the folder should be");
  EXPECT_THAT(start, ThrowsMessage<std::exception>(AllOf(HasSubstr(File), HasSubstr("can't be written"))));
}

TEST_F(BooksOnDisk, AClockThatWasAheadOnceKeepsNothingWaiting) {
  Now += kYear;
  {
    const auto backend = Start();
    AddVeteran(*backend, 1);
    Caller player = Call(*backend, 1);
    player.Command("open_chest", "{'chest_type': 'mystery_chest'}");
    player.Command("unlock_treasure_chest", "{'slot': 2}");
    player.Greet();
    player.Call("donation.card.request", "{'card_id': 1101}");
  }
  Now -= kYear;
  const auto backend = Start();
  Caller player = Call(*backend, 1);
  const Dic login = player.LogIn();
  player.Greet();
  const Dic chest = player.Call("alliance_chest.info");
  for (const Seconds moment :
       {At<Seconds>(login, "chests/mystery/ready_ts"), At<Seconds>(login, "chests/treasure/1/ready_ts"),
        At<Seconds>(chest, "result/finish_time"), At<Seconds>(login, "donations/cards/request_reset_ts")}) {
    EXPECT_GT(moment, 0);
    EXPECT_LE(moment, Now + 2 * kDay);
  }
  EXPECT_LE(At<Seconds>(login, "season/end"), Now + 60 * kDay);

  // The clock is put right while the backend runs.
  Now += kYear;
  player.Command("open_chest", "{'chest_type': 'mystery_chest'}");
  const auto write = [&] { return ErrorOf(player.Publish("chat.public", "{'type': 100}")); };
  while (write() == 0) continue;
  Now -= kYear;
  backend->Poll();
  EXPECT_EQ(write(), 0) << "the lines of next year are no flood";
  EXPECT_LE(At<Seconds>(player.LogIn(), "chests/mystery/ready_ts"), Now + 2 * kDay);
}

TEST_F(BooksOnDisk, WhatATransactionUndoesIsGoneAndAllElseIsKept) {
  using Names = std::map<Id, std::string>;
  const auto read = [](const Books& books) {
    Names names;
    for (const Player& player : books.Players.GetAll()) names[player.Id] = player.Name;
    return names;
  };
  std::mt19937 random(7);
  // What the books should hold.
  Names names;
  const std::function<void(Books&, int)> work = [&](Books& books, int depth) {
    for (int act = 0; act < 8; ++act) {
      const Id id = random() % 9;
      const std::string name = std::to_string(random());
      if (random() % 2 == 0 && depth < 4) {
        const Names before = names;
        try {
          books.Transact([&] {
            work(books, depth + 1);
            Demand(random() % 2 == 0, Refusal::kConflict, "This one fails.");
          });
        } catch (const Refusal&) {
          names = before;
        }
        ASSERT_EQ(read(books), names);
      } else if (depth > 0 && names.contains(id)) {
        if (random() % 3 == 0) {
          books.Players.Remove(id);
          names.erase(id);
        } else {
          books.Players.Edit(id).Name = names[id] = name;
        }
      } else if (depth > 0) {
        books.Players.Add({.Id = id, .Name = names[id] = name});
      }
    }
  };
  for (int start = 0; start < 20; ++start) {
    Books books(Folder);
    ASSERT_EQ(read(books), names);
    work(books, 0);
  }
}

TEST(Transactions, KeepNothingWhereTheDatabaseHasFailedInTheirMidst) {
  Books books("");
  const auto saveAll = [&](Id failing) {
    for (Id id = 1; id <= 3; ++id) {
      const auto save = [&] {
        books.SetSaved(id, "data", "{}");
        books.SetAnswer(id, "a", "{}", 0);
        // A command has one answer.
        if (id == failing) books.SetAnswer(id, "a", "{}", 0);
      };
      try {
        books.Transact(save);
      } catch (const Database::Failure&) {
        // The backend, too, goes on with the next request.
      }
    }
  };
  const auto saveAndAnswer = [&] {
    saveAll(2);
    books.SetAnswer(1, "b", "{}", 0);
  };
  EXPECT_THROW(books.Transact(saveAndAnswer), Database::Failure);
  for (Id id = 1; id <= 3; ++id) EXPECT_FALSE(books.FindSaved(id, "data"));
  EXPECT_FALSE(books.FindAnswer(1, "b"));
  books.Transact([&] { saveAll(0); });
  for (Id id = 1; id <= 3; ++id) EXPECT_TRUE(books.FindSaved(id, "data"));
}

TEST(Transactions, CostNothingForWhatOthersInThePacketHaveTouched) {
  constexpr Id kPlayers = 1000;
  Books books("");
  books.Transact([&] {
    for (Id id = 1; id <= kPlayers; ++id) books.Players.Add({.Id = id});
  });
  const std::clock_t start = std::clock();
  books.Transact([&] {
    for (Id id = 1; id <= kPlayers; ++id) {
      const auto edit = [&] {
        books.Players.Edit(id).TrainingWins = 1;
        Demand(id % 2 == 0, Refusal::kConflict, "This one fails.");
      };
      try {
        books.Transact(edit);
      } catch (const Refusal&) {
      }
    }
  });
  // Where each writes or reads all of them, it takes minutes.
  EXPECT_LT(std::clock() - start, 5 * CLOCKS_PER_SEC);
}

TEST(Listening, AnAddressWithoutAPortSaysWhatIsWrong) {
  for (const char* address :
       {"127.0.0.1:99999", "127.0.0.1:abc", "127.0.0.1:", "127.0.0.1:-1", "127.0.0.1:80x"})
    EXPECT_THAT([&] { Backend({.Listen = address}); },
                ThrowsMessage<std::exception>(AllOf(HasSubstr(address), HasSubstr("a number up to 65535"))));

  EXPECT_THAT([] { Backend({.Listen = "[::]:7340"}); }, ThrowsMessage<std::exception>(HasSubstr("IPv4")));

  const Backend first;
  const std::string taken = "127.0.0.1:" + std::to_string(first.GetPort());
  EXPECT_THAT(
      [&] { Backend({.Listen = taken}); },
      ThrowsMessage<std::exception>("The backend can't listen on " + taken + " (Address already in use)"));
}

}  // namespace
}  // namespace Server::Testing
