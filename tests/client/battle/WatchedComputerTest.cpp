#include "game/battle/ai/AIBattleTeamController.h"
#include "game/battle/driver/BattleCards.h"
#include "game/battle/sim/MapController.h"
#include "tests/battles/ComputerBattles.h"
#include "tests/client/battle/RunningBattle.h"
#include "tests/months/ComputerWatcher.h"

namespace KT {
namespace {

using ::Game::DeterministicBattle::Scripted::ComputerBattles;
using ::Game::DeterministicBattle::Scripted::Findings;

class WatchedComputer : public RunningBattle {
 protected:
  static constexpr int kSecond = 30;

  WatchedComputer() {
    Start(Server::Progress::Trained);
    Fight(Kind::TrainingCamp);
    GetBattle().PauseGame();
    _watcher.emplace(GetBattle());
  }

  void PlaySteps(int count) {
    for (; count > 0; count--) {
      GetBattle().GetMap()->Update(33);
      _watcher->Look();
    }
  }
  static void Throw(const std::string& type, int x) {
    GetBattle().GetMap()->DeploySpellCard({.UnitModelID = BattleCards::FindModel(type)->Id,
                                           .PosX = x,
                                           .PosY = 150,
                                           .TeamIdx = 1,
                                           .UnitLevel = 1});
  }

  std::optional<Months::ComputerWatcher> _watcher;
};

TEST_F(WatchedComputer, IsNamedOnceForEachTimeThatItsBarStaysFull) {
  auto& computer = *GetBattle().GetAITeam().GetTeamController().GetModel();
  for (const int seconds : {4, 12, 12}) {
    computer.SetMana(computer.GetMaxMana());
    PlaySteps(seconds * kSecond);
    computer.SetMana(0);
    PlaySteps(1);
  }
  EXPECT_THAT(_watcher->GetIdleBars(), testing::ElementsAre(121 + 152, 121 + 361 + 152));
}

TEST_F(WatchedComputer, IsNamedForSpellsThatNobodyIsThereFor) {
  GetBattle().GetMap()->DeployCard(
      {.UnitModelID = BattleCards::FindModel("Marshguard")->Id, .LaneID = 1, .Column = 2, .UnitLevel = 1});
  PlaySteps(2 * kSecond);
  Throw("EmberRain", 300);
  PlaySteps(1);
  Throw("EmberRain", 850);
  Throw("WarDrums", 300);
  Throw("SproutEgg", 850);
  PlaySteps(12 * kSecond);
  EXPECT_EQ(_watcher->GetSpells(), 4);
  std::vector<std::pair<std::string, int>> vain;
  for (const auto& spell : _watcher->GetVainSpells()) vain.emplace_back(spell.Type, spell.Step);
  EXPECT_THAT(vain, testing::UnorderedElementsAre(std::pair("EmberRain", 62), std::pair("WarDrums", 62)));
}

TEST_F(WatchedComputer, IsNotNamedForSpellsThatComeAMomentTooLateOrMakeRoom) {
  GetBattle().GetMap()->DeployCard(
      {.UnitModelID = BattleCards::FindModel("Marshguard")->Id, .LaneID = 1, .Column = 2, .UnitLevel = 1});
  PlaySteps(2 * kSecond);
  const auto& dragons = GetBattle().GetMap()->GetLanes()[1]->GetDragons();
  auto& dragon = *Engine::At(dragons, 0);
  const int x(dragon.GetPosition().x);
  dragon.Hit({dragon.GetModel()->GetCurrentHealth(), -1, dragon.GetPosition()});
  PlaySteps(kSecond);
  ASSERT_TRUE(dragons.empty());
  for (const int vain : {0, 1}) {
    Throw("EmberRain", x);
    PlaySteps(12 * kSecond);
    EXPECT_EQ(std::ssize(_watcher->GetVainSpells()), vain);
  }
  // Nor for one that makes room for another card: whoever has a dragon in the hand plays that.
  auto& computer = GetBattle().GetAITeam().GetTeamController();
  for (const char* card : {"Marshguard", "EmberRain"}) {
    computer.SetDeck({4, {BattleCards::FindModel(card)->Id, 1}});
    computer.GetModel()->SetMana(computer.GetModel()->GetMaxMana());
    PlaySteps(1);
    Throw("EmberRain", x);
    PlaySteps(12 * kSecond);
    EXPECT_EQ(_watcher->GetVainSpells().size(), 2) << card;
  }
}

// `tools/battles watch` plays some of these, and `tools/battles show` one once more.
TEST(ComputerBattles, GoAlikeWhateverWasPlayedBefore) {
  constexpr int kSeed = ComputerBattles::kFirstSeed + 1;
  ComputerBattles battles;
  const std::string text = battles.Describe(kSeed, 2000);
  EXPECT_THAT(text, testing::HasSubstr("Dragon 0,Team: 1"));
  Findings findings;
  battles.Watch(kSeed + 1, findings);
  EXPECT_EQ(battles.Describe(kSeed, 2000), text);
}

}  // namespace
}  // namespace KT
