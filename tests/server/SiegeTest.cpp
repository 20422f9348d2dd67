#include <fstream>

#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "tests/server/BackendTest.h"
#include "tests/server/support/Fighter.h"
#include "tests/server/support/Siege.h"

namespace Server::Testing {
namespace {

using testing::HasSubstr;

constexpr int kMostMegabytes = 200;

/// Since it was last forgotten.
int ReadMemoryPeak() {
  const std::string status = Engine::ReadFile("/proc/self/status").value();
  return std::stoi(status.substr(status.find("VmHWM:") + 6)) / 1024;
}

void ForgetMemoryPeak() {
  std::ofstream("/proc/self/clear_refs") << 5;
}

using BesiegedBackend = BackendTest;

TEST_F(BesiegedBackend, LetsTwoPlayersInWhoOpenAChestAndFightADuelAndKeepWhatTheyHave) {
  ForgetMemoryPeak();
  Caller& ann = Add(Progress::Veteran, "Ann");
  Caller& bob = Add(Progress::Trained, "Bob");
  Server.SendMessages(1, R"([{"type": "reward", "params": {"Subject": "Prize"}}])");
  const Node chests = Find(ann.LogIn(), "chests/treasure");
  const Siege siege(Server, ann);
  // Until it is at its full strength.
  const auto start = std::chrono::steady_clock::now();
  while (std::chrono::steady_clock::now() - start < std::chrono::seconds(2)) Server.Poll();

  for (Caller* player : {&ann, &bob}) {
    player->HangUp();
    EXPECT_EQ(player->TryLogIn().Status, 200);
    player->Greet();
    player->Call("matchmaking.match.start");
  }
  EXPECT_GT(At(ann.Command("open_treasure_chest", "{'slot': 1}"), "rewards/gold"), 0);

  Engine::ManualClock clock;
  Engine::World world(clock);
  Fighter forAnn(world, ann.Take(502));
  Fighter forBob(world, bob.Take(502));
  for (int frame = 0; frame < 2000 && !(forAnn.Result && forBob.Result); ++frame) {
    clock.Advance(0.2);
    Now += std::chrono::milliseconds(200);
    Server.Poll();
    world.RunFrame();
    // Bob has the larger id, and so is team 0.
    if (frame % 10 == 0) forBob.Deploy(0, 1104, frame / 10 % 4);
  }
  ASSERT_TRUE(forAnn.Result && forBob.Result);
  EXPECT_EQ(At(forBob.Result, "2/flags"), 3);
  EXPECT_EQ(At(forAnn.Result, "2/flags"), 3);
  EXPECT_EQ(At(bob.LogIn(), "trophies"), At(forBob.Result, "2/trophies"));

  const std::string kept = ToJson(*Find(ann.LogIn(), "chests/treasure"));
  for (const int other : {1, 2})
    EXPECT_THAT(kept, HasSubstr(Text(chests, std::to_string(other) + "/chest_id")));
  EXPECT_THAT(ToJson(*ann.Command("messages.get")), HasSubstr("Prize"));
#if !__has_feature(address_sanitizer)
  EXPECT_LT(ReadMemoryPeak(), kMostMegabytes);
#endif
}

}  // namespace
}  // namespace Server::Testing
