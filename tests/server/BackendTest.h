#pragma once

#include <deque>

#include "engine/net/Uri.h"
#include "server/Backend.h"
#include "tests/server/support/Caller.h"

namespace Server::Testing {

inline constexpr Seconds kHour = 3600;

inline int ErrorOf(const Node& answer) {
  return At(answer, "error/code");
}

/// A backend with its books in memory or in a folder, on a clock that stands still.
class BackendTest : public testing::Test {
 protected:
  explicit BackendTest(std::filesystem::path folder = {}) : Folder(std::move(folder)) {}

  const std::filesystem::path Folder;
  std::chrono::milliseconds Now = std::chrono::seconds(1'800'000'000);
  /// What players were refused.
  std::vector<std::string> Refusals;
  Backend Server{{.DataFolder = Folder,
                  .Clock = [this] { return Quarrow::Utils::DateTime(Now); },
                  .Seed = 7,
                  .Witness =
                      [this](std::uint64_t, const std::string& name, const AttrDic& content) {
                        if (name == "refused") Refusals.push_back(content.Get<std::string>("why"));
                      }}};

  Seconds GetNow() const { return Now.count() / 1000; }
  void Wait(Seconds seconds) {
    Now += std::chrono::seconds(seconds);
    Server.Poll();
  }
  /// The made-up players take seconds to pass a day.
  void WaitForMorning() {
    for (int second = 0; second < 45; ++second) Wait(1);
  }

  /// Unknown to the backend.
  Caller& AddStranger(Id id) {
    return _callers.emplace_back(
        Engine::Uri(Server.GetUrl()).GetPort(), [this] { Server.Poll(); }, id);
  }

  /// Logged in, and greeted by the router.
  Caller& Add(Progress stage, const std::string& name = "Robin") {
    Caller& caller = AddStranger(std::ssize(_callers) + 1);
    Server.Prepare({static_cast<std::uint64_t>(caller.UserId), caller.Token, stage, name});
    caller.TryLogIn();
    caller.Greet();
    return caller;
  }

  /// Fights the computer, and gives the answer to the report.
  static Dic Fight(Caller& player, int flagsWon, int flagsLost) {
    const std::string battle = Text(player.Command("start_offline_match"), "battle_id");
    return player.Command("finish_offline_match", "{'battle_id': '" + battle +
                                                      "', 'flags_won': " + std::to_string(flagsWon) +
                                                      ", 'flags_lost': " + std::to_string(flagsLost) + "}");
  }

 private:
  std::deque<Caller> _callers;
};

}  // namespace Server::Testing
