#pragma once

#include <sys/types.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "server/Backend.h"
#include "tests/walks/runner/Act.h"
#include "tests/walks/runner/Channel.h"
#include "tests/walks/runner/Journal.h"
#include "tests/walks/runner/Lines.h"

namespace Walks {

/// Runs one walk. It keeps the date, the backend and the players' storage, starts and kills their processes,
/// and lets all of them take each frame together.
class Director {
 public:
  struct Setup {
    /// The walk's name, which a failure's picture gets.
    std::string Name;
    /// "1280x720".
    std::string Size;
    /// Where `picture` writes; empty for nowhere.
    std::filesystem::path Pictures;
  };

  explicit Director(Setup setup);
  ~Director();

  /// Performs the lines of a file. A `Failure` names the file and the line.
  void Play(const std::filesystem::path& file);
  /// Performs one line, and gives what there is to show. `include` looks in the directory.
  std::string Perform(const std::string& line, const std::filesystem::path& directory);
  /// Quits the clients that still run, which may fail as any act does.
  void Finish();

 private:
  struct Process {
    Process(pid_t id, int socket) : Id(id), Line(socket) {}
    /// Kills it.
    ~Process();
    pid_t Id;
    Channel Line;
  };

  /// What a player asks for or is told. Whatever the backend refuses has to be announced.
  void Witness(std::uint64_t user, const std::string& name, const Quarrow::Attributes::AttrDic& content);
  void Start(const Act& act);
  /// "roam ACTS [SEED] [lively]". What fails is left as a walk.
  void Roam(const Act& act);
  std::filesystem::path GetFailureFile(const char* ending) const;
  /// Puts a player into the books, and gives the arguments with which a client becomes that player.
  std::vector<std::string> Prepare(const std::string& stage);
  /// For another device of a prepared player.
  std::vector<std::string> ShareAccount(const std::string& player);
  /// Who the current player is at the backend.
  std::uint64_t GetUserId();
  /// "backend closed" and the like.
  void ChangeBackend(const std::string& state);
  /// "backend heard NAME [KEY=VALUE…]" and "backend told NUMBER [KEY=VALUE…]".
  void AwaitEntry(const Act& act);
  /// "line mobile" and the like.
  std::string ChangeLine(const Act& act);
  /// Whether the player's name service answers, which only that process can decide.
  void TellOfNames();
  /// "clock ahead 2m" and the like.
  void SetClock(const Act& act);
  void Quit(const std::string& player);
  /// Gives an order to a player, and serves it frames until it answers.
  std::string Order(const std::string& player, const Message& order);
  void Advance(double seconds, const std::string& askedBy);

  Setup _setup;
  std::filesystem::path _storage;
  /// Seconds since 1970.
  double _date;
  Journal _journal;
  Server::Backend _backend;
  Lines _lines{_backend.GetPort(), _backend.GetRoomPort()};
  bool _isBackendSilent = false;
  std::uint64_t _nextUserId = 1001;
  /// Of the players who were prepared, and of others once they were asked for.
  std::map<std::string, std::uint64_t> _userIds;
  /// How many seconds each device's clock is ahead.
  std::map<std::string, double> _clockErrors;
  std::string _current = "player";
  std::map<std::string, std::unique_ptr<Process>> _running;
  /// What `allow` has announced, which holds for every later start too.
  std::vector<std::string> _allowances;
  std::string _refusals;
  /// All lines so far.
  std::string _history;
};

}  // namespace Walks
