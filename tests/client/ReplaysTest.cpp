#include "game/events/BattleEvents.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

using Replays = RunningClient;

TEST_F(Replays, EndWithTheRecordedBannersAtEverySpeed) {
  Start(Server::Progress::Veteran);
  const auto& ends = Record<Events::SimulationEndedEvent>();
  Press("DovuzoVABtn");
  for (const char* speed : {"x1", "x2", "x4"}) {
    Press("buttonWatch");
    See("slot4/Card", 30);
    PressUntil("Speed", [&] { return Read("Speed") == speed; });
    See("BattleResult/OK", 300);
    Press("BattleResult/OK");
    See("labelResult", 30);
    EXPECT_EQ(Read("labelResult"), std::to_string(ends.back().Player0Banners) + " - " +
                                       std::to_string(ends.back().Player1Banners));
    Press("Next");
    See("buttonWatch");
  }
  EXPECT_EQ(ends.size(), 3u);
}

}  // namespace
}  // namespace KT
