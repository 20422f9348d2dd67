#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <ranges>
#include <set>

#include "server/books/Alliance.h"
#include "server/books/Database.h"
#include "server/books/Player.h"

namespace Server {

/// A battle that can be watched.
struct Replay {
  Server::Id Id = 0;
  std::string MatchId;
  std::string League;
  Seconds Time = 0;
  int Views = 0;
  /// The two players as they are listed.
  Dic Left;
  Dic Right;
  /// The turns, in Base64.
  std::string Turns;
  /// How it went; null in old books.
  Dic Course;
};

/// What belongs to everybody. There is one such record.
struct Commons {
  static constexpr Server::Id kId = 1;

  Server::Id Id = kId;
  Server::Id LastSerial = 0;
  /// The digest of what the clients have loaded.
  std::string Configuration;
  /// Where players are from. Empty where they are international, as in all old books.
  std::string Country;
  Seconds SeasonEnd = 0;
  /// The latest one that all made-up players have passed, counted from 1970.
  std::int64_t Day = 0;
  /// The best rows of the last season's boards.
  std::vector<Dic> LastPlayers;
  std::vector<Dic> LastAlliances;
  /// The latest lines of the public chat.
  std::vector<Dic> History;
};

/// The records of one kind: all of them in memory, and each as a JSON text in a table. A record stays at its
/// address for as long as it exists.
template <class Record>
class Shelf {
 public:
  Shelf(Database& database, std::string table);

  const Record* Find(Id id) const {
    const auto found = _records.find(id);
    return found == _records.end() ? nullptr : &found->second;
  }
  /// Refuses an unknown id.
  const Record& Get(Id id) const {
    const Record* record = Find(id);
    if (!record) throw Refusal(Refusal::kUnknown, "This id is not among the " + _table + ".");
    return *record;
  }
  /// By rising id.
  auto GetAll() const { return std::views::values(_records); }

  // Only inside a transaction. The end of the outermost one saves the record as it is then. Whoever changes
  // it after another transaction has begun or ended asks for it again. The dictionaries in a record are
  // replaced, never changed: the copy to which a transaction falls back shares them.
  Record& Edit(Id id) {
    Record& record = const_cast<Record&>(Get(id));
    Touch(id);
    return record;
  }
  Record& Edit(const Record& record) { return Edit(record.Id); }
  Record& Add(Record record) {
    const Id id = record.Id;
    Touch(id);
    return _records[id] = std::move(record);
  }
  void Remove(Id id) {
    Touch(id);
    _records.erase(id);
  }

 private:
  friend class Books;

  /// Records as they were; none of one that wasn't there.
  using States = std::map<Id, std::optional<Record>>;

  void Touch(Id id) {
    ++_edits;
    if (_before.contains(id)) return;
    const Record* record = Find(id);
    _before.emplace(id, record ? std::optional(*record) : std::nullopt);
  }
  /// A transaction, which may be inside another.
  void Begin() { _outer.push_back(std::exchange(_before, {})); }
  void End();
  /// Writes all that the transaction has touched.
  void Save();
  void Restore();
  /// False for one that nobody can read.
  bool Load(Id id);

  Database& _database;
  std::string _table;
  std::map<Id, Record> _records;
  /// What the present transaction has touched, those inside it included. It is kept in memory, since a packet
  /// may hold thousands of them, and writing a record takes a hundred times as long as copying it.
  States _before;
  /// The same of those around it, the outermost first.
  std::vector<States> _outer;
  std::int64_t _edits = 0;
  /// In the table, and not to be read.
  std::vector<Id> _damaged;
};

/// Everything that the backend remembers.
class Books {
  // First: the shelves are filled from it.
  Database _database;

 public:
  /// Without a folder they are held in memory. Throws where somebody's progress can't be read.
  explicit Books(const std::filesystem::path& folder);

  Shelf<Player> Players;
  Shelf<Alliance> Alliances;
  Shelf<Replay> Replays;

  const Commons& GetCommons() const { return _commons.Get(Commons::kId); }
  Commons& EditCommons() { return _commons.Edit(Commons::kId); }
  /// The ids of made-up players whose records were damaged. Others may still speak of them.
  const std::vector<Id>& GetLost() const { return Players._damaged; }
  /// A number that these books have never given before.
  Id DrawSerial() { return ++EditCommons().LastSerial; }

  /// Does all of the work or, where it throws, none. When the outermost transaction returns, its changes are
  /// on the disk. An inner one can fail by itself.
  void Transact(const std::function<void()>& work);

  /// Rises whenever something is opened to be changed: work that leaves it alone has only read.
  std::int64_t CountEdits() const {
    return _savedGames + Players._edits + Alliances._edits + Replays._edits + _commons._edits;
  }

  /// A document that the client saves, as JSON.
  std::optional<std::string> FindSaved(Id player, std::string_view key);
  void SetSaved(Id player, std::string_view key, std::string_view json);

  /// What a command was answered, as JSON.
  std::optional<std::string> FindAnswer(Id player, std::string_view commandId);
  /// A player's latest answers are kept, of which there are more than a long day of play brings.
  void SetAnswer(Id player, std::string_view commandId, std::string_view json, Seconds now);
  void ForgetAnswers(Id player, Seconds before);

  /// One player who fills everything that has a limit takes 2 MB: with a saved game, answers, orders, an
  /// inbox, and an alliance with its chat. The rest is for SQLite's journal.
  static constexpr int kMegabytesOfPlayer = 3;
  /// Whether the disk has as much left for each player that there is, so that a newcomer takes nobody's room.
  bool HasRoomForNewcomer();

 private:
  template <class Act>
  void ForEachShelf(Act act);
  void RollBack();
  void SettleDamage();

  Shelf<Commons> _commons;
  std::int64_t _savedGames = 0;
  /// How many characters each player's answers have got since the oldest were last looked for.
  std::map<Id, std::int64_t> _newAnswers;
};

}  // namespace Server
