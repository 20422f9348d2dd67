#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <csignal>

#include "tests/game/battle/net/live/LivePlayer.h"

namespace Game::Network {
namespace {

/// A player in a process of its own, which runs a frame whenever it is told to.
class PlayerProcess {
 public:
  struct Report {
    int Steps;
    std::uint32_t Hash;
    int CardsPlayed;
    char Result[64];
    char Log[256];
  };

  /// Without a match it searches for one.
  PlayerProcess(int id, const std::string& routerUrl, const std::string& match = {}) {
    int ends[2];
    socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends);
    _process = fork();
    _line = ends[_process == 0];
    close(ends[_process != 0]);
    if (_process == 0) Play(id, routerUrl, match);
  }
  ~PlayerProcess() {
    kill(_process, SIGKILL);
    waitpid(_process, nullptr, 0);
    close(_line);
  }

  void BeginFrame() const { send(_line, "f", 1, MSG_NOSIGNAL); }
  bool EndFrame() { return recv(_line, &Last, sizeof Last, 0) == sizeof Last; }

  Report Last{};

 private:
  [[noreturn]] void Play(int id, const std::string& routerUrl, const std::string& match) const noexcept {
    LivePlayer player(id, routerUrl);
    match.empty() ? player.Search() : player.ReturnTo(match);
    for (char order; recv(_line, &order, 1, 0) == 1;) {
      player.RunFrame();
      Report report{player.Steps, player.Hash, player.CardsPlayed};
      player.Result.copy(report.Result, sizeof report.Result - 1);
      player.Log.copy(report.Log, sizeof report.Log - 1);
      send(_line, &report, sizeof report, MSG_NOSIGNAL);
    }
    _exit(0);
  }

  pid_t _process;
  int _line;
};

TEST(TwoProcessesTest, PlayersComputeOneBattleOverABadLinkThroughAnOutageAndARestart) {
  GetPracticeData();
  MatchBackend backend(2);
  backend.Link.Is.Loss = 0.1;
  backend.Link.Is.Jitter = 0.25;
  std::optional<PlayerProcess> first(std::in_place, 1, backend.Router.GetUrl());
  PlayerProcess second(2, backend.Router.GetUrl());
  const auto runUntil = [&](int seconds, const std::function<bool()>& isDone) {
    for (int frame = 0; frame < seconds * 1000 / kFrameMillis && !isDone(); ++frame) {
      first->BeginFrame();
      second.BeginFrame();
      if (!first->EndFrame() || !second.EndFrame()) return false;
      backend.RunFrame();
    }
    return isDone();
  };
  const auto hasLogged = [](const PlayerProcess& player, std::string_view text) {
    return std::string_view(player.Last.Log).ends_with(text);
  };

  ASSERT_TRUE(runUntil(120, [&] { return first->Last.CardsPlayed >= 2; }));
  backend.Link.Is.Loss = 1;
  ASSERT_TRUE(runUntil(30, [&] { return hasLogged(*first, "lost;") && hasLogged(second, "lost;"); }));
  backend.Link.Is.Loss = 0.1;
  ASSERT_TRUE(runUntil(80, [&] { return hasLogged(*first, "back;") && hasLogged(second, "back;"); }))
      << first->Last.Log << " " << second.Last.Log;
  ASSERT_STREQ(first->Last.Result, "");
  first.emplace(1, backend.Router.GetUrl(), backend.DescribeMatch(1));
  ASSERT_TRUE(runUntil(400, [&] { return first->Last.Result[0] && second.Last.Result[0]; }))
      << first->Last.Log << " " << second.Last.Log;

  EXPECT_TRUE(hasLogged(*first, "back after login;")) << first->Last.Log;
  EXPECT_GT(first->Last.CardsPlayed, 2);
  EXPECT_EQ(first->Last.Steps, second.Last.Steps);
  EXPECT_EQ(first->Last.Hash, second.Last.Hash);
  EXPECT_STREQ(first->Last.Result, second.Last.Result);
}

}  // namespace
}  // namespace Game::Network
