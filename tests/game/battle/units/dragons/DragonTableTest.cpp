#include "game/battle/units/dragons/BombBehaviours.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "tests/game/battle/BattleFixture.h"

namespace Game::DeterministicBattle::Controller {
namespace {

using DragonTable = BattleFixture;

TEST_F(DragonTable, ValuesGrowWithTheLevel) {
  AddDragonCard(1, "Knights", [](auto& row) {
    row.HP2 = 100;
    row.LevelMP = Fix64(3) / 2;
  });
  for (const auto& [level, armour] : {std::pair{1, 100}, {2, 150}, {3, 225}}) {
    BattleDragonController* dragon = Deploy(1, 0, 0, 3, level);
    Step();
    auto* behaviour = dragon->GetModel()->FindBehaviour<ArmourHealthBehaviourController>();
    ASSERT_NE(behaviour, nullptr);
    EXPECT_EQ(behaviour->GetArmoutHealthMax(), armour);
  }
}

TEST_F(DragonTable, BehavioursComeInTheirOrder) {
  AddDragonCard(1, "Waterlings", [](auto& row) {
    row.IgnoreNeighbours = true;
    row.Time1 = 300;
  });
  // Without a time to jump, the bomb alone is left.
  AddDragonCard(2, "Iceling", [](auto&) {});
  Deploy(1, 0, 0, 3);
  Deploy(2, 0, 0, 3);
  std::erase(Views.Announced, "BattleDragonController");
  EXPECT_EQ(Views.Announced,
            (std::vector<std::string>{"BombBehaviourController", "ExplodeAtTargetBehaviourController",
                                      "DragonBehaviourController", "BombBehaviourController"}));
}

}  // namespace
}  // namespace Game::DeterministicBattle::Controller
