#include "server/books/Books.h"

#include "engine/core/Console.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/attributes/StreamReaderExtensions.h"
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
BOOST_DESCRIBE_STRUCT(Donation, (), (Donor, DonorName, Time, Card, RequestId, Number))
BOOST_DESCRIBE_STRUCT(Giving, (),
                      (Inbox, ExtraMana, NextCardRequest, NextManaRequest, Weight, WeightResetsAt,
                       CardRequests, ManaRequests))
BOOST_DESCRIBE_STRUCT(Gift, (), (GiftId, CreatedAt, Decays, IsClaimed, Params))
BOOST_DESCRIBE_STRUCT(Letter, (), (LetterId, Type, Origin, Params, IsDelivered))
BOOST_DESCRIBE_STRUCT(Duel, (), (MatchId, IsOver, Result))
BOOST_DESCRIBE_STRUCT(Player, (),
                      (Id, Name, Country, Account, Profile, Standing, Statistics, Treasury, TrainingWins,
                       OfflineBattle, HasOfflineBattleBegun, OfflineBattleLeftAt, LastDouble, LostBattle,
                       Duels, Orders, BoughtOffers, AllianceId, AllianceTier, Giving, Gifts, TakenGifts,
                       Bills, Letters, HasDeclinedInvitation, Pending, Reports, ReportedBy, BannedUntil))
BOOST_DESCRIBE_STRUCT(Member, (),
                      (Player, Role, JoinedAt, DailyFlags, WeeklyFlags, WeeklyCards, SeasonTrophies))
BOOST_DESCRIBE_STRUCT(Candidate, (), (Player, AppliedAt, Message, IsRejected))
BOOST_DESCRIBE_STRUCT(Share, (), (Donor, Amount))
BOOST_DESCRIBE_STRUCT(Request, (), (RequestId, Player, Card, MadeAt, AnsweredAt, Received, Size))
BOOST_DESCRIBE_STRUCT(Alliance, (),
                      (Id, Name, Description, Welcome, Location, Country, Type, Avatar, MinimumScore,
                       FoundedAt, Members, Candidates, Requests, History, ChestEnd, ChestFlags,
                       SeasonTrophies))
BOOST_DESCRIBE_STRUCT(Replay, (), (Id, MatchId, League, Time, Views, Left, Right, Turns, Course))
BOOST_DESCRIBE_STRUCT(Commons, (),
                      (Id, LastSerial, Configuration, Country, SeasonEnd, Day, LastPlayers, LastAlliances,
                       History))

/// In characters, of a player. A packet's take far fewer, so that the last packet can always come again.
constexpr std::int64_t kMostAnswers = 512 << 10;
/// What an answer takes besides its text and the command's id.
constexpr std::int64_t kRoomOfRow = 32;

template <class Record>
Shelf<Record>::Shelf(Database& database, std::string table) : _database(database), _table(std::move(table)) {
  _database.Run("CREATE TABLE IF NOT EXISTS " + _table + " (id INTEGER PRIMARY KEY, record TEXT NOT NULL)");
  for (const std::string& text : _database.Run("SELECT id FROM " + _table)) {
    const Id id = std::stoll(text);
    if (!Load(id)) _damaged.push_back(id);
  }
}

template <class Record>
bool Shelf<Record>::Load(Id id) {
  auto text = _database.Find("SELECT record FROM " + _table + " WHERE id = ?", {id});
  if (!text) _database.FailAsDamaged("a row of the " + _table + " can't be found");
  Record record;
  try {
    Quarrow::Attributes::JsonStreamReader reader(*std::move(text));
    reader.Read();
    Described::Read(ParseElement(reader), record);
    // The text was cut off, and what there was of it isn't the record.
    if (reader.GetToken() == Quarrow::Attributes::StreamToken::None) return false;
  } catch (const Engine::FormatError&) {
    return false;
  }
  if (record.Id != id) return false;
  _records[id] = std::move(record);
  return true;
}

template <class Record>
void Shelf<Record>::End() {
  // What was touched before this transaction began keeps its older state.
  _outer.back().merge(_before);
  _before = std::move(_outer.back());
  _outer.pop_back();
  if (_outer.empty()) _before.clear();
}

template <class Record>
void Shelf<Record>::Save() {
  for (const auto& [id, before] : _before) {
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
  for (auto& [id, before] : std::exchange(_before, {})) {
    if (before) {
      _records[id] = std::move(*before);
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
  SettleDamage();
  if (!_commons.Find(Commons::kId)) Transact([this] { _commons.Add({}); });
}

void Books::SettleDamage() {
  const auto demandNone = [this](const auto& shelf, const char* what) {
    if (!shelf._damaged.empty()) {
      _database.FailAsDamaged(what + (" " + std::to_string(shelf._damaged.front())) + " can't be read");
    }
  };
  demandNone(_commons, "record");
  demandNone(Alliances, "alliance");
  for (const Id id : Players._damaged) {
    // Only real players save games.
    const bool isReal = !_database.Run("SELECT 1 FROM saved WHERE player = ? LIMIT 1", {id}).empty();
    if (isReal) _database.FailAsDamaged("player " + std::to_string(id) + " can't be read");
  }
  for (const Alliance& alliance : Alliances.GetAll()) {
    const auto isKnown = [this](Id id) { return Players.Find(id) || std::ranges::count(GetLost(), id) > 0; };
    if (alliance.Members.empty() || !std::ranges::all_of(alliance.Members, isKnown, &Member::Player))
      _database.FailAsDamaged("the members of alliance " + std::to_string(alliance.Id) + " can't be read");
  }
  // The login would hand it to a client that can't read it either.
  for (const std::string& id : _database.Run("SELECT player FROM saved WHERE NOT json_valid(value) LIMIT 1"))
    _database.FailAsDamaged("the saved game of player " + id + " can't be read");
  for (const Id id : std::exchange(Replays._damaged, {})) {
    Engine::Console::Write(Engine::LogKind::Warning, "Backend: a damaged replay was left out");
    _database.Run("DELETE FROM replays WHERE id = ?", {id});
  }
}

template <class Act>
void Books::ForEachShelf(Act act) {
  act(Players);
  act(Alliances);
  act(Replays);
  act(_commons);
}

void Books::Transact(const std::function<void()>& work) {
  const auto leave = [this] { ForEachShelf([](auto& shelf) { shelf.End(); }); };
  if (!_commons._outer.empty()) _database.DemandTransaction();
  _database.Run("SAVEPOINT work");
  ForEachShelf([](auto& shelf) { shelf.Begin(); });
  try {
    work();
    _database.DemandTransaction();
    if (_commons._outer.size() == 1) ForEachShelf([](auto& shelf) { shelf.Save(); });
    _database.Run("RELEASE work");
  } catch (...) {
    ForEachShelf([](auto& shelf) { shelf.Restore(); });
    Engine::Guarded("Backend: undoing a transaction", [this] { RollBack(); });
    leave();
    throw;
  }
  leave();
}

void Books::RollBack() {
  if (!_database.IsInTransaction()) return;
  _database.Run("ROLLBACK TO work");
  _database.Run("RELEASE work");
}

std::optional<std::string> Books::FindSaved(Id player, std::string_view key) {
  return _database.Find("SELECT value FROM saved WHERE player = ? AND key = ?", {player, key});
}

void Books::SetSaved(Id player, std::string_view key, std::string_view json) {
  ++_savedGames;
  _database.Run("INSERT INTO saved VALUES (?, ?, ?) ON CONFLICT DO UPDATE SET value = excluded.value",
                {player, key, json});
}

std::optional<std::string> Books::FindAnswer(Id player, std::string_view commandId) {
  return _database.Find("SELECT answer FROM answers WHERE player = ? AND command = ?", {player, commandId});
}

void Books::SetAnswer(Id player, std::string_view commandId, std::string_view json, Seconds now) {
  // Alone it would outlast the packet that has failed, and answer the packet when it comes again.
  _database.DemandTransaction();
  _database.Run("INSERT INTO answers VALUES (?, ?, ?, ?)", {player, commandId, json, now});
  std::int64_t& added = _newAnswers[player];
  added += std::ssize(commandId) + std::ssize(json) + kRoomOfRow;
  if (added < kMostAnswers / 4) return;
  added = 0;
  _database.Run(
      "DELETE FROM answers WHERE player = ? AND command IN (SELECT command FROM (SELECT command, "
      "sum(length(command) + length(answer) + ?) OVER (ORDER BY time DESC) AS size FROM answers "
      "WHERE player = ?) WHERE size > ?)",
      {player, kRoomOfRow, player, kMostAnswers});
}

void Books::ForgetAnswers(Id player, Seconds before) {
  _database.Run("DELETE FROM answers WHERE player = ? AND time < ?", {player, before});
}

bool Books::HasRoomForNewcomer() {
  // Only real players save games.
  const std::string players = _database.Find("SELECT count(*) FROM saved", {}).value();
  return _database.GetFreeSpace() >> 20 >= std::stoull(players) * kMegabytesOfPlayer;
}

}  // namespace Server
