#include "game/battle/units/towers/SniperDefenseController.h"

#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

class Sniper : public BattleFixture {
 protected:
  /// Reaches up to 620.
  SniperDefenseController* Raise(int chargeTime) {
    AddTowerCard(1, "Sniper", [&](auto& row, auto&) {
      row.AttackDistanceMax = 500;
      row.ChargeTime = chargeTime;
    });
    return dynamic_cast<SniperDefenseController*>(Build(1, 0));
  }
};

TEST_F(Sniper, ChargesAfreshOnEachTarget) {
  SetGlobal("DefenseDeployTime", 99);
  SniperDefenseController* sniper = Raise(330);
  int step = 0;
  std::vector<int> shots;
  std::vector<SniperState> states;
  sniper->OnShoot.Add({&Guard, [&] { shots.push_back(step); }});
  sniper->OnStateWillChange.Add({&Guard, [&](SniperState next) { states.push_back(next); }});
  const auto run = [&](int last) {
    while (step < last) {
      ++step;
      Step();
    }
  };
  BattleDragonController* deploying = Place(1, 1, 200, {.Range = 1});
  deploying->GetModel()->SetDeployTime(60000);
  BattleDragonController* first = Place(1, 0, 300, {.Range = 1});
  BattleDragonController* second = Place(1, 0, 400, {.Range = 1});
  // Deployed in the fourth step, it looks around in the fifth, and then charges for ten.
  run(30);
  EXPECT_TRUE(sniper->IsTargetting());
  first->GetModel()->SetPosition({621, 50, 0});
  run(45);
  EXPECT_EQ(shots, (std::vector{15, 25, 41}));
  EXPECT_EQ(Health(first), 800);
  EXPECT_EQ(Health(second), 900);
  second->GetModel()->SetPosition({621, 50, 0});
  run(46);
  EXPECT_FALSE(sniper->IsTargetting());
  EXPECT_EQ(Health(deploying), 1000);

  Map().FinishBattle();
  for (int i = 0; i < 2; ++i) sniper->Update(kStep);
  EXPECT_EQ(states,
            (std::vector{SniperState::Idle, SniperState::Attacking, SniperState::Idle, SniperState::End}));
}

TEST_F(Sniper, StopsItsDeployClockOnceItStands) {
  SetGlobal("DefenseDeployTime", 99);
  SniperDefenseController* sniper = Raise(330);
  Step(20);
  EXPECT_EQ(sniper->GetRemainingDeployMillis(), -kStep) << "the clock is part of the hash";
}

TEST_F(Sniper, ChargesFasterInARage) {
  SniperDefenseController* sniper = Raise(2000);
  int shots = 0;
  sniper->OnShoot.Add({&Guard, [&] { ++shots; }});
  sniper->GetModel()->SetAttackSpeedRageFactor(50);
  Place(1, 0, 300, {.Range = 1});
  Step(2);
  EXPECT_EQ(StepUntil([&] { return shots == 1; }), 41);
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
