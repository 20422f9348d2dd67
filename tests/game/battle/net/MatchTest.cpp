#include <gtest/gtest.h>

#include "tests/game/battle/net/ReplayHost.h"

namespace Game::Network {
namespace {

/// A match whose host simulates the battle as well, and has the last word on the result. The parameter
/// chooses the decks.
class WholeMatch : public testing::TestWithParam<int>, public Engine::Watched {
 protected:
  static constexpr int kFrame = 33;

  WholeMatch() {
    _match.Host.RegisterLocalClient(_referee.Lockstep(), _referee.Factory);
    _match.Host.SetHasBattleEnded({this, &WholeMatch::HasEnded});
    _match.Host.MatchFinished.Add({this, &WholeMatch::SetResults});
    _referee.Ended.Add({this, &WholeMatch::EndSimulation});
    for (Device* device :
         {static_cast<Device*>(&_match.Left), static_cast<Device*>(&_match.Right), &_referee})
      device->IsHashing = true;
  }

  /// Calls `disturb` with the time of each frame.
  template <class Disturb>
  void Play(Disturb disturb) {
    _match.Start();
    for (int time = -3000; time < 260000 && !_match.IsOver(); time += kFrame) {
      disturb(time);
      _match.Update(kFrame);
    }
    ASSERT_TRUE(_match.IsOver());
    ASSERT_TRUE(_referee.Battle->IsBattleEnded());
    EXPECT_GT(_match.Left.Deploys, 3);
    EXPECT_GT(_match.Right.Deploys, 3);
    EXPECT_GT(_referee.Hashes.size(), 100u);
    for (Player* player : {&_match.Left, &_match.Right}) {
      EXPECT_TRUE(player->Battle->IsBattleEnded());
      EXPECT_EQ(player->GetBanners(), _referee.GetBanners());
      EXPECT_EQ(player->Result->AsDic()->Get<int>("0"), _referee.GetBanners()[0]);
      EXPECT_EQ(player->Result->AsDic()->Get<int>("1"), _referee.GetBanners()[1]);
      EXPECT_EQ(player->Hashes, _referee.Hashes);
    }
  }

  Match _match{MakeBattle(GetParam())};
  Device _referee{_match.Battle};

 private:
  bool HasEnded() { return _referee.Battle->IsBattleEnded(); }
  void EndSimulation() { _match.Host.SimulationEnded(); }
  void SetResults(Quarrow::Lockstep::LockstepNetworkServer::Results& results, AttrDic&) {
    for (const std::uint8_t number : {0, 1}) {
      auto result = Engine::Make<AttrDic>();
      result->SetValue("0", _referee.GetBanners()[0]);
      result->SetValue("1", _referee.GetBanners()[1]);
      results[number] = result;
    }
  }
};

INSTANTIATE_TEST_SUITE_P(Decks, WholeMatch, testing::Range(0, 20, 4));

TEST_P(WholeMatch, IsOneBattleForAllAndForItsReplay) {
  Play([](int) {});

  ReplayHost host;
  DeterministicBattle::Battle::BattleSimulator replay(host);
  auto turns = DeterministicBattle::Model::ReadConfirmedTurns(_match.GetRecording());
  replay.SetupBattle(_match.Battle, std::move(turns), false, false);
  std::array<int, 2> banners{-1, -1};
  replay.PlayBattle({this, [&banners](int left, int right) { banners = {left, right}; }});
  EXPECT_EQ(banners, _referee.GetBanners());
  EXPECT_EQ(replay.GetMap()->GetElapsedTime(), _referee.Battle->GetElapsedTime());
  EXPECT_EQ(replay.GetMap()->GetHashCode(), _referee.Battle->GetHashCode());
}

TEST_P(WholeMatch, SurvivesALinkThatHoldsMessagesBack) {
  Play([this](int time) {
    auto& left = _match.Left.Link;
    auto& right = _match.Right.Link;
    // Everything comes late and at once; then commands do; then messages drip in one by one.
    left.SetBlockReception(time > 2000 && time < 6000);
    right.SetBlockEmission(time > 5000 && time < 9000);
    right.SetBlockReception(time > 10000 && time < 14000);
    if (time > 11500 && time % 66 == 0) right.ReceiveNextMessage();
  });
  EXPECT_GT(_match.Left.Lockstep().GetDisconnects(), 0);
  EXPECT_GT(_match.Right.Lockstep().GetDisconnects(), 0);
}

TEST_P(WholeMatch, TakesBackAPlayerWhoLeft) {
  Play([this](int time) {
    if (time / kFrame == 12000 / kFrame) _match.Right.Link.Disconnect();
    if (time / kFrame == 22000 / kFrame) _match.Right.Join();
    // Returns with turns that it has, but hasn't applied.
    if (time / kFrame == 30000 / kFrame) _match.Left.Link.Disconnect();
    if (time / kFrame == 30500 / kFrame) _match.Left.Join();
  });
}

}  // namespace
}  // namespace Game::Network
