#include "tests/walks/runner/Director.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <random>

#include "engine/core/Files.h"
#include "framework/core/TimeUtils.h"
#include "tests/walks/runner/Roamer.h"

namespace Walks {
namespace {

namespace fs = std::filesystem;
namespace TimeUtils = Quarrow::Utils::TimeUtils;

/// Every walk begins at noon of a Tuesday, 1 January 2030, so that it goes alike on every day.
constexpr double kFirstDate = 1'893'499'200;
/// In seconds. How long the walk waits for something to reach the backend.
constexpr double kBackendPatience = 15;
/// A long answer leaves the backend in so many pieces at most.
constexpr int kMostRounds = 16;
/// Enough to fill a leaderboard.
constexpr int kCrowd = 1000;

fs::path MakeStorage() {
  std::string directory = (fs::temp_directory_path() / "walk.XXXXXX").string();
  if (!mkdtemp(directory.data())) throw Failure("There is no room for the players' storage");
  return directory;
}

}  // namespace

Director::Process::~Process() {
  if (Id == 0) return;
  kill(Id, SIGKILL);
  waitpid(Id, nullptr, 0);
}

Director::Director(Setup setup)
    : _setup(std::move(setup)),
      _storage(MakeStorage()),
      _date(kFirstDate),
      _backend({.Clock = [this] { return TimeUtils::Epoch + TimeUtils::FromSeconds(_date); },
                .Seed = 1,
                .Witness = std::bind_front(&Director::Witness, this),
                .Country = "US"}) {}

Director::~Director() {
  _running.clear();
  std::error_code ignored;
  fs::remove_all(_storage, ignored);
}

void Director::Witness(std::uint64_t user, const std::string& name,
                       const Quarrow::Attributes::AttrDic& content) {
  _journal.Write(user, name, content);
  if (name != "refused") return;
  const std::string refusal =
      "The backend refused " + content.Get<std::string>("what") + ": " + content.Get<std::string>("why");
  const auto isAllowed = [&](const std::string& line) { return refusal.find(Act(line)[0]) != refusal.npos; };
  if (std::ranges::none_of(_allowances, isAllowed)) _refusals += refusal + "\n";
}

void Director::Play(const fs::path& file) {
  std::ifstream lines(file);
  if (!lines) throw Failure(file.string() + " can't be read");
  std::string line;
  for (int number = 1; std::getline(lines, line); number++) {
    try {
      std::fputs(Perform(line, file.parent_path()).c_str(), stdout);
    } catch (const Failure& failure) {
      throw Failure(file.string() + ":" + std::to_string(number) + ": " + line + "\n" + failure.what());
    }
  }
}

std::string Director::Perform(const std::string& line, const fs::path& directory) {
  const Act act(line);
  const std::string& verb = act.GetVerb();
  if (verb != "include" && verb != "roam" && verb != "list") _history += line + "\n";
  if (verb == "include") {
    Play(directory / act[0]);
  } else if (verb == "as") {
    _current = act[0];
  } else if (verb == "start") {
    Start(act);
  } else if (verb == "offline" || verb == "online") {
    _backend.SetIsReachable(verb == "online");
    _lines.SetAreOpen(verb == "online");
  } else if (verb == "line") {
    return ChangeLine(act);
  } else if (verb == "clock") {
    SetClock(act);
  } else if (verb == "backend") {
    if (act[0] == "heard" || act[0] == "told") {
      AwaitEntry(act);
    } else if (act[0] == "unheard") {
      if (_journal.Find(GetUserId(), act)) throw Failure("The player has asked for it already");
    } else {
      ChangeBackend(act[0]);
    }
  } else if (verb == "setting") {
    _backend.SetSetting(act[0], act[1]);
  } else if (verb == "trophies") {
    _backend.SetTrophies(GetUserId(), static_cast<int>(act.GetNumber(0)));
  } else if (verb == "dice") {
    _backend.SetSeed(static_cast<std::uint32_t>(act.GetNumber(0)));
  } else if (verb == "others") {
    _backend.LetOthers(GetUserId(), act[0]);
  } else if (verb == "letters") {
    const auto letters = Engine::ReadFile(directory / act[0]);
    if (!letters) throw Failure("There are no letters");
    _backend.SendMessages(GetUserId(), *letters);
  } else if (verb == "allow") {
    _allowances.push_back(line);
    for (const auto& [player, process] : _running) Order(player, {Message::Kind::Act, 0, line});
  } else if (verb.empty()) {
    return {};
  } else if (!_running.contains(_current)) {
    throw Failure("The client doesn't run: \"start\" it first");
  } else if (verb == "roam") {
    Roam(act);
  } else if (verb == "kill") {
    _running.erase(_current);
  } else if (verb == "quit") {
    Quit(_current);
  } else if (verb != "castle" ||
             !_backend.StrikeCastle(GetUserId(), act[0] == "own", static_cast<int>(act.GetNumber(1)))) {
    // Only in a duel it is the backend that strikes.
    return Order(_current, {Message::Kind::Act, 0, line});
  }
  return {};
}

void Director::Finish() {
  while (!_running.empty()) Quit(std::string(_running.begin()->first));
  // What the clients said last is answered as well, however slow their lines.
  for (const double end = _date + kBackendPatience; _date < end;) Advance(1, {});
  if (!_refusals.empty()) throw Failure(std::exchange(_refusals, {}));
}

void Director::Start(const Act& act) {
  if (_running.contains(_current)) throw Failure("The client runs already");
  int sockets[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) != 0)
    throw Failure("There are no sockets left");
  std::vector<std::string> arguments = {"walk",       "--player",
                                        "--date",     std::to_string(_date),
                                        "--size",     _setup.Size,
                                        "--storage",  _storage / _current,
                                        "--pictures", _setup.Pictures,
                                        "--failure",  GetFailureFile(".png"),
                                        "--clock",    std::to_string(_clockErrors[_current])};
  arguments.insert(arguments.end(),
                   {"--backend", _lines.GetUrl(_current), "--line", _lines.GetHost(_current)});
  if (act.GetCount() > 0) {
    const auto more = act[0] == "scene"    ? std::vector<std::string>{"--scene", act[1]}
                      : act[0] == "device" ? ShareAccount(act[1])
                                           : Prepare(act[0]);
    arguments.insert(arguments.end(), more.begin(), more.end());
  }

  std::vector<char*> pointers;
  for (std::string& argument : arguments) pointers.push_back(argument.data());
  pointers.push_back(nullptr);
  // The player's standard input is its line to the director. It gets none of our other files and sockets.
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, sockets[1], STDIN_FILENO);
  posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t id = 0;
  const int error = posix_spawn(&id, "/proc/self/exe", &files, nullptr, pointers.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  close(sockets[1]);
  auto process = std::make_unique<Process>(error ? 0 : id, sockets[0]);
  if (error) throw Failure(std::string("The client can't be started: ") + std::strerror(error));
  _running[_current] = std::move(process);

  for (const std::string& allowance : _allowances) Order(_current, {Message::Kind::Act, 0, allowance});
  TellOfNames();
  Order(_current, {Message::Kind::Act, 0, "wait 0.1s"});
}

void Director::Roam(const Act& act) {
  const unsigned seed = act.GetCount() > 1 ? static_cast<unsigned>(act.GetNumber(1)) : std::random_device()();
  const bool isLively = act.GetCount() > 2 && act[2] == "lively";
  Roamer roamer([this](const std::string& line) { return Perform(line, {}); }, seed, isLively);
  try {
    roamer.Roam(static_cast<int>(act.GetNumber(0)));
  } catch (const Failure& failure) {
    const fs::path walk = GetFailureFile("_roaming.walk");
    Engine::WriteFile(walk, _history);
    throw Failure(std::string(failure.what()) + "\nThe seed was " + std::to_string(seed) +
                  ". The acts as a walk: " + walk.string());
  }
}

fs::path Director::GetFailureFile(const char* ending) const {
  return Engine::Folders::Get().Assets.parent_path() / "failed_walks" / (_setup.Name + ending);
}

std::vector<std::string> Director::Prepare(const std::string& stage) {
  static const std::map<std::string, Server::Progress> kStages = {
      {"new", Server::Progress::New},         {"trained", Server::Progress::Trained},
      {"veteran", Server::Progress::Veteran}, {"mate", Server::Progress::Mate},
      {"loner", Server::Progress::Loner},     {"master", Server::Progress::Master}};
  if (!kStages.contains(stage))
    throw Failure(
        "A prepared player is \"new\", \"trained\", \"veteran\", \"mate\", \"loner\" or \"master\"");
  Server::PreparedPlayer player{
      .UserId = _nextUserId++, .SecurityToken = "token-of-" + _current, .Stage = kStages.at(stage)};
  _userIds[_current] = player.UserId;
  if (_current != "player") player.Name = _current;
  _backend.Prepare(player);
  fs::remove_all(_storage / _current);
  return {"--user", std::to_string(player.UserId), "--token", player.SecurityToken};
}

std::vector<std::string> Director::ShareAccount(const std::string& player) {
  if (!_userIds.contains(player)) throw Failure("Nobody of this name was prepared");
  _userIds[_current] = _userIds[player];
  fs::remove_all(_storage / _current);
  return {"--user", std::to_string(_userIds[player]), "--token", "token-of-" + player};
}

std::uint64_t Director::GetUserId() {
  if (!_userIds.contains(_current)) {
    if (!_running.contains(_current)) throw Failure("The backend doesn't know this player");
    _userIds[_current] = std::stoull(Order(_current, {Message::Kind::Act, 0, "who"}));
  }
  return _userIds[_current];
}

void Director::ChangeBackend(const std::string& state) {
  if (state == "crowded") return _backend.AddCrowd(kCrowd);
  if (state == "lonely") return _backend.CloseAlliances();
  if (state == "changed") return _backend.EndSessions();
  if (state != "closed" && state != "newer" && state != "silent" && state != "well")
    throw Failure(
        "The backend is \"closed\", \"newer\", \"silent\", \"well\", \"changed\", \"crowded\" or "
        "\"lonely\"");
  _backend.SetIsUnderMaintenance(state == "closed");
  _backend.SetOldestClient(state == "newer" ? "999.0" : "");
  _isBackendSilent = state == "silent";
}

std::string Director::ChangeLine(const Act& act) {
  const std::string traffic = _lines.Change(_current, act, _date);
  if (_running.contains(_current)) TellOfNames();
  return traffic;
}

void Director::TellOfNames() {
  const bool areSilent = _lines.AreNamesSilent(_current);
  Order(_current, {Message::Kind::Act, 0, areSilent ? "names silent" : "names answered"});
}

void Director::SetClock(const Act& act) {
  if (act[0] != "ahead" && act[0] != "behind") throw Failure("The clock is \"ahead\" or \"behind\"");
  double& error = _clockErrors[_current];
  error = act[0] == "ahead" ? act.GetSeconds(1) : -act.GetSeconds(1);
  if (_running.contains(_current)) Order(_current, {Message::Kind::Act, 0, "clock " + std::to_string(error)});
}

void Director::AwaitEntry(const Act& act) {
  const std::uint64_t user = GetUserId();
  for (const double end = _date + kBackendPatience; !_journal.Find(user, act);) {
    if (_date >= end || !_running.contains(_current))
      throw Failure("There was nothing of the kind, but:\n" + _journal.List(user));
    Order(_current, {Message::Kind::Act, 0, "wait 0.1s"});
  }
}

void Director::Quit(const std::string& player) {
  Order(player, {Message::Kind::Act, 0, "quit"});
  int status = 0;
  waitpid(std::exchange(_running.at(player)->Id, 0), &status, 0);
  _running.erase(player);
  if (status != 0) throw Failure("The client ended with the status " + std::to_string(status));
}

std::string Director::Order(const std::string& player, const Message& order) {
  const Channel& line = _running.at(player)->Line;
  line.Send(order);
  while (const std::optional<Message> answer = line.Receive()) {
    if (answer->Is == Message::Kind::Done) return answer->Text;
    if (answer->Is == Message::Kind::Failed) throw Failure(answer->Text);
    Advance(answer->Seconds, player);
    // The act fails there, with what is on the screen.
    line.Send({Message::Kind::Frame, _date, std::exchange(_refusals, {})});
  }
  throw Failure("The client of \"" + player + "\" has crashed");
}

void Director::Advance(double seconds, const std::string& askedBy) {
  _date += seconds;
  // What the clients have sent is answered before their next frame, however fast the clock runs.
  _lines.Poll(_date);
  for (int round = 0; round < kMostRounds; round++) {
    if (!_isBackendSilent) _backend.Poll();
    if (!_lines.Poll(_date)) break;
  }
  for (const auto& [player, process] : _running) {
    if (player != askedBy) Order(player, {Message::Kind::Frame, _date});
  }
}

}  // namespace Walks
