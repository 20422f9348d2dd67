#include "game/rewards/opening/ChestOpening.h"

#include "framework/attributes/JsonAttrSerializer.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/player/chests/ChestInstance.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

class ChestOpening : public PracticePlayer {
 protected:
  ChestUtils::Rewards Read(std::string json) const {
    return ChestUtils::ParseRewards(Config, *Parse(std::move(json))->AsDic());
  }
};

TEST_F(ChestOpening, AFreeChestComesBackAndASecondOneMayHaveWaited) {
  Graduate();
  const auto* model = Config.GetChests().FindByNameId("chest_mystery");
  const std::int64_t coolDown = Engine::Require(model)->CoolDown;
  const struct {
    const char* When;
    std::int64_t Ready, LastOpened;
    std::int64_t NextReady, NextLastOpened;
  } cases[] = {
      {"never opened", -1, -1, Now + coolDown, Now},
      {"not ready", Now + 50, Now - 10, Now + 50, Now - 10},
      {"one has waited", Now - 100, Now - 100 - coolDown, Now - 100 + coolDown, Now},
      {"two have waited", Now - coolDown, Now - 2 * coolDown, Now - coolDown, Now},
  };
  for (const auto& c : cases) {
    const auto chest = Engine::Make<Chests::ChestInstance>(model);
    chest->OpensAtTS = c.Ready;
    chest->LastChestOpenedTS = c.LastOpened;
    Player->GetChests().clear();
    Player->GetChests().push_back(chest);

    const auto next = ChestUtils::PrepareNewSpecialChest(chest, *Player);
    EXPECT_EQ(std::pair(next->OpensAtTS, next->LastChestOpenedTS), std::pair(c.NextReady, c.NextLastOpened))
        << c.When;
    EXPECT_NE(next, chest);
    EXPECT_THAT(Player->GetChests(), testing::ElementsAre(next));
  }
}

TEST_F(ChestOpening, RewardsAreWrittenAsTheyAreReadWithEachResourceSummed) {
  const std::string card = std::to_string(Config.FindUnitByNameId("Quillers")->Id);
  auto rewards = Read(R"({"gold": 100, "gems": 0, "cards": {")" + card + R"(": 2}})");
  rewards.push_back(Read(R"({"gold": 50})").at(0));
  EXPECT_EQ(
      Quarrow::Attributes::JsonAttrSerializer().SerializeString(*ChestUtils::RewardsToAttr(Config, rewards)),
      R"({"gold":150,"cards":{")" + card + R"(":2}})");
}

TEST_F(ChestOpening, AChestOfATrainingBattleAnnouncesWhatThatBattleGives) {
  const auto& training = *Config.GetLeagues().GetTrainingLeagueModel();
  for (const auto& battle : training.Battles) {
    SCOPED_TRACE(battle.Id);
    const auto* model = Config.GetChests().FindByNameId(battle.ChestType);
    const auto chest = Engine::Make<Chests::ChestInstance>(model, 1, training.LeagueID);
    const auto getGoldAndCards = [&] {
      const auto contents = ChestUtils::GetContents(*chest, training.LeagueID);
      return std::array{contents.Gold, contents.Commons, contents.Rares, contents.Epics};
    };
    const std::string& league = training.LeagueID;
    EXPECT_EQ(getGoldAndCards(), (std::array{model->MinGold(league), model->CommonCardsAmount(league),
                                             model->RareCardsAmount(league), model->EpicCardsAmount(league)}))
        << "an ordinary chest";

    chest->TutorialChestId = battle.Id;
    int gold = 0, cards = 0;
    for (const auto& reward : battle.ForceRewards) {
      const auto* resource = reward.GetFirstResource();
      (resource ? gold : cards) +=
          resource ? resource->GetResourceAmountByType(Resource::Type::GOLD) : reward.CardsAmount;
    }
    const bool hasEgg = battle.Id == 3;
    EXPECT_EQ(getGoldAndCards(), (std::array{gold, cards, 0, int{hasEgg}}));
  }
}

TEST_F(ChestOpening, OnlyTheFirstCopiesOfACardAreADiscovery) {
  Graduate();
  const int unowned = Config.FindUnitByNameId("WinterQueen")->Id;
  const std::string contents = R"({"gold": 40, "cards": {")" + std::to_string(unowned) + R"(": 2}})";
  const int gold = Home().GetGold();

  auto first = Read(contents), second = Read(contents);
  Saves = 0;
  ChestUtils::SaveRewards(*Player, first, nullptr, true);
  EXPECT_EQ(Saves, 1) << "half a chest must not be saved";
  ChestUtils::SaveRewards(*Player, second, nullptr, false);
  EXPECT_EQ(std::tuple(first.back().IsDiscovered, second.back().IsDiscovered, Home().GetGold()),
            std::tuple(true, false, gold + 80));
}

}  // namespace
}  // namespace KT::Model::User
