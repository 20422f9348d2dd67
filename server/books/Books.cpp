#include "server/books/Books.h"

#include "engine/core/Console.h"
#include "server/base/Described.h"

namespace Server {

// What is kept, under which name.
BOOST_DESCRIBE_STRUCT(Link, (), (Provider, ExternalId, TokenDigest))
BOOST_DESCRIBE_STRUCT(Account, (),
                      (Devices, SessionDigest, Host, Links, Disputed, DisputeDigest, AppRequests))
BOOST_DESCRIBE_STRUCT(CardLevel, (), (Card, Level))
BOOST_DESCRIBE_STRUCT(TowerLevel, (), (Type, Level))
BOOST_DESCRIBE_STRUCT(BattleProfile, (), (Level, Deck, Towers, FavoriteCard, CardsFound, DefensesUnlocked))
BOOST_DESCRIBE_STRUCT(Standing, (), (Trophies, League, Step))
BOOST_DESCRIBE_STRUCT(Statistics, (),
                      (Battles, Wins, ThreeFlagWins, MostTrophies, HighestLeague, LastDayWithWin,
                       CardsDonated, ManaDonated, AllianceFlags, AllianceChests))
BOOST_DESCRIBE_STRUCT(CardAmount, (), (Card, Amount))
BOOST_DESCRIBE_STRUCT(Rewards, (), (Gold, Gems, Cards))
BOOST_DESCRIBE_STRUCT(SlotChest, (), (ChestId, NameId, League, Slot, OpenTime, ReadyAt))
BOOST_DESCRIBE_STRUCT(FreeChest, (), (ReadyAt, OpenedAt, OpenTime))
BOOST_DESCRIBE_STRUCT(OpenedChest, (), (Chest, Free, ForStep))
BOOST_DESCRIBE_STRUCT(Treasury, (),
                      (Slots, Opened, ChestsWon, Mystery, Dragon, DragonPoints, PromisedForStep, WonForStep))
BOOST_DESCRIBE_STRUCT(Order, (), (OrderId, Product, IsDelivered))
BOOST_DESCRIBE_STRUCT(Donation, (), (Donor, DonorName, Time, Card, RequestId))
BOOST_DESCRIBE_STRUCT(Giving, (),
                      (Inbox, ExtraMana, NextCardRequest, NextManaRequest, Weight, WeightResetsAt,
                       CardRequests, ManaRequests))
BOOST_DESCRIBE_STRUCT(Gift, (), (GiftId, CreatedAt, Decays, IsClaimed, Params))
BOOST_DESCRIBE_STRUCT(Letter, (), (LetterId, Type, Origin, Params, IsDelivered))
BOOST_DESCRIBE_STRUCT(Player, (),
                      (Id, Name, Country, Account, Profile, Standing, Statistics, Treasury, TrainingWins,
                       OfflineBattle, HasOfflineBattleBegun, OfflineBattleLeftAt, LostBattle, Orders,
                       BoughtOffers, AllianceId, AllianceTier, Giving, Gifts, TakenGifts, Letters, Pending,
                       Reports, ReportedBy, BannedUntil))
BOOST_DESCRIBE_STRUCT(Member, (),
                      (Player, Role, JoinedAt, DailyFlags, WeeklyFlags, WeeklyCards, SeasonTrophies))
BOOST_DESCRIBE_STRUCT(Candidate, (), (Player, AppliedAt, Message, IsRejected))
BOOST_DESCRIBE_STRUCT(Share, (), (Donor, Amount))
BOOST_DESCRIBE_STRUCT(Request, (), (RequestId, Player, Card, MadeAt, AnsweredAt, Received, Size))
BOOST_DESCRIBE_STRUCT(Alliance, (),
                      (Id, Name, Description, Welcome, Location, Country, Type, Avatar, MinimumScore,
                       FoundedAt, Members, Candidates, Requests, History, ChestEnd, ChestFlags,
                       SeasonTrophies))
BOOST_DESCRIBE_STRUCT(Replay, (), (Id, MatchId, League, Time, Views, Left, Right, Turns))
BOOST_DESCRIBE_STRUCT(Commons, (),
                      (Id, LastSerial, Configuration, SeasonEnd, LastPlayers, LastAlliances, History))

template <class Record>
Shelf<Record>::Shelf(Database& database, std::string table) : _database(database), _table(std::move(table)) {
  _database.Run("CREATE TABLE IF NOT EXISTS " + _table + " (id INTEGER PRIMARY KEY, record TEXT NOT NULL)");
  for (std::string& json : _database.Run("SELECT record FROM " + _table)) Load(std::move(json));
}

template <class Record>
void Shelf<Record>::Load(std::string json) {
  Record record;
  Described::Read(ParseJson(std::move(json)), record);
  const Id id = record.Id;
  _records[id] = std::move(record);
}

template <class Record>
void Shelf<Record>::Save() {
  for (const Id id : _touched) {
    if (const Record* record = Find(id)) {
      _database.Run("INSERT OR REPLACE INTO " + _table + " VALUES (?, ?)",
                    {id, ToJson(*Described::Write(*record))});
    } else {
      _database.Run("DELETE FROM " + _table + " WHERE id = ?", {id});
    }
  }
}

template <class Record>
void Shelf<Record>::Restore() {
  for (const Id id : _touched) {
    if (auto json = _database.Find("SELECT record FROM " + _table + " WHERE id = ?", {id})) {
      Load(std::move(*json));
    } else {
      _records.erase(id);
    }
  }
}

Books::Books(const std::filesystem::path& folder)
    : _database(folder.empty() ? folder : folder / "books.sqlite"),
      Players(_database, "players"),
      Alliances(_database, "alliances"),
      Replays(_database, "replays"),
      _commons(_database, "commons") {
  _database.Run(
      "CREATE TABLE IF NOT EXISTS saved (player INTEGER, key TEXT, value TEXT, PRIMARY KEY (player, key))");
  _database.Run(
      "CREATE TABLE IF NOT EXISTS answers (player INTEGER, command TEXT, answer TEXT, time INTEGER, "
      "PRIMARY KEY (player, command)) WITHOUT ROWID");
  if (!_commons.Find(Commons::kId)) Transact([this] { _commons.Add({}); });
}

template <class Act>
void Books::ForEachShelf(Act act) {
  act(Players);
  act(Alliances);
  act(Replays);
  act(_commons);
}

void Books::Transact(const std::function<void()>& work) {
  const auto save = [this] { ForEachShelf([](auto& shelf) { shelf.Save(); }); };
  const auto leave = [this] {
    if (--_depth == 0) ForEachShelf([](auto& shelf) { shelf._touched.clear(); });
  };

  // What an outer transaction has done so far is what an inner one falls back to.
  save();
  _database.Run("SAVEPOINT work");
  ++_depth;
  try {
    work();
    save();
    _database.Run("RELEASE work");
  } catch (...) {
    Engine::Guarded("Backend: undoing a transaction", [this] { RollBack(); });
    leave();
    throw;
  }
  leave();
}

void Books::RollBack() {
  if (_database.IsInTransaction()) {
    _database.Run("ROLLBACK TO work");
    _database.Run("RELEASE work");
  }
  ForEachShelf([](auto& shelf) { shelf.Restore(); });
}

std::optional<std::string> Books::FindSaved(Id player, std::string_view key) {
  return _database.Find("SELECT value FROM saved WHERE player = ? AND key = ?", {player, key});
}

void Books::SetSaved(Id player, std::string_view key, std::string_view json) {
  _database.Run("INSERT INTO saved VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value",
                {player, key, json});
}

std::optional<std::string> Books::FindAnswer(Id player, std::string_view commandId) {
  return _database.Find("SELECT answer FROM answers WHERE player = ? AND command = ?", {player, commandId});
}

void Books::SetAnswer(Id player, std::string_view commandId, std::string_view json, Seconds now) {
  _database.Run("INSERT INTO answers VALUES (?, ?, ?, ?)", {player, commandId, json, now});
}

void Books::ForgetAnswers(Id player, Seconds before) {
  _database.Run("DELETE FROM answers WHERE player = ? AND time < ?", {player, before});
}

}  // namespace Server
