#include <random>
#include <set>

#include "game/model/chests/ChestModelList.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/chests/ChestInstance.h"
#include "game/player/city/HammerModel.h"
#include "game/player/city/MapBuildings.h"
#include "game/player/inbox/InboxItemCollection.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/player/shop/ShopModel.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using Type = Resource::Type;

/// A player who does things at random and is saved and loaded after each of them, beside a ledger of what
/// they should own. The parameter is the seed.
class RandomLife : public PracticePlayer, public testing::WithParamInterface<unsigned> {
 protected:
  RandomLife() {
    Graduate();
    Player->GetShopDataModel().GetShopCardsModel().Reset("pool", Now, {{1101, 1}});
    _purse = {{Type::GOLD, Home().GetGold()}, {Type::GEMS, Home().GetGems()}, {Type::HAMMER, 0}};
    for (const auto& card : ListCards({.GetOwned = true})) _cards[card->UnitModel->Id] = {1, 0};
  }

  void DoSomething() {
    constexpr void (RandomLife::*kDeeds[])() = {
        &RandomLife::Earn,      &RandomLife::Spend, &RandomLife::BuyCards,    &RandomLife::LevelUpCard,
        &RandomLife::Donate,    &RandomLife::Build, &RandomLife::CollectGold, &RandomLife::WinBattle,
        &RandomLife::OpenChest, &RandomLife::Claim, &RandomLife::UseInbox,    &RandomLife::Wait};
    (this->*kDeeds[Draw(std::size(kDeeds))])();
    // A load puts what can be claimed first.
    Player->GetAchievementStates().Sort();
    Queue.Commands.clear();
  }

  void SaveAndLoad() {
    const std::string saved = Player->ToJson();
    Replace(Load(*Parse(saved)));
    Player->SetCurrentLeagueId(1);
    ASSERT_EQ(Player->ToJson(), saved);
  }

  void CompareWithLedger() {
    for (const auto& [type, amount] : _purse) ASSERT_EQ(Home().GetCurrentCapacityForResource(type), amount);
    ASSERT_GE(std::min({Home().GetGold(), Home().GetGems(), Home().GetHammer()}), 0);

    std::set<int> ids;
    for (const auto& [modelId, expected] : _cards) {
      const UnitBaseInstance* card = Player->FindUnitByModelId(modelId);
      ASSERT_TRUE(card);
      ASSERT_EQ(std::pair(card->Level, card->NumCards), std::pair(expected.Level, expected.Copies));
      ASSERT_TRUE(ids.insert(card->Id).second);
    }
    ASSERT_EQ(Player->GetTotalNumerOfUnitsDiscovered(), std::ssize(_cards));
  }

 private:
  struct Card {
    int Level = 1;
    int Copies = 0;
  };

  int Draw(std::size_t count) { return static_cast<int>(_random() % count); }
  Type DrawCurrency() { return std::array{Type::GOLD, Type::GEMS, Type::HAMMER}[Draw(3)]; }
  UserData::CardDataList ListCards(UserData::CardFilter filter) const {
    UserData::CardDataList cards;
    Player->GetUnitsCardData(cards, filter);
    return cards;
  }
  std::shared_ptr<UnitCardData> DrawCard(UserData::CardFilter filter) {
    const auto cards = ListCards(filter);
    return cards[Draw(cards.size())];
  }
  Buildings::BuildingInstance& DrawHabitat() { return Home().GetBuildings().Habitats[Draw(8)]; }

  void Earn() {
    const Type type = DrawCurrency();
    const int amount = Draw(3000);
    Home().AddResources(type, amount, {"Test"});
    _purse[type] += amount;
  }

  void Spend() {
    const Type type = DrawCurrency();
    const int price = Draw(1500);
    Home().PayEconomicResource(type, price, {"Test"});
    _purse[type] = std::max(_purse[type] - price, 0);
  }

  void BuyCards() {
    const UnitBaseModel& unit = *DrawCard({})->UnitModel;
    const int copies = 1 + Draw(20), price = copies * 5;
    if (_purse[Type::GOLD] < price) return;
    Player->DiscoverCardFromCardShop(unit.Type, copies, Type::GOLD, 1, price, {"CardShop"});
    _purse[Type::GOLD] -= price;
    _cards[unit.Id].Copies += copies;
  }

  void LevelUpCard() {
    const auto card = DrawCard({.GetOwned = true});
    const UnitBaseInstance& owned = *card->UnitInstance;
    if (!owned.CanUpgrade() || _purse[Type::GOLD] < owned.GetCostLevelUp()) return;
    _purse[Type::GOLD] -= owned.GetCostLevelUp();
    _cards[card->UnitModel->Id] = {owned.Level + 1, owned.NumCards - owned.GetCardsForNextLevel()};
    Player->TryBuyEvolve(card, {}, {});
  }

  void Donate() {
    const UnitBaseModel& unit = *DrawCard({.GetOwned = true})->UnitModel;
    Player->DonateCard(unit, Draw(200), 5, "request");
    // The experience bar does this, one level at a time.
    while (Player->CheckLevelUp()) {
    }
    _purse[Type::GOLD] += 5;
    _cards[unit.Id].Copies = std::max(_cards[unit.Id].Copies - 1, 0);
  }

  void Build() {
    Buildings::BuildingInstance& habitat = DrawHabitat();
    if (!habitat.IsUpgrading()) {
      if (!habitat.ModelRef->UpgradesTo || !Home().HasFreeWorkers()) return;
      habitat.UpgradeStartTS = Now;
      Home().StartWork(habitat);
    } else if (habitat.IsUpgradeTimeFinished()) {
      Home().FinishWork(habitat);
      habitat.UpgradeStartTS = 0;
      habitat.UpgradeToNextLevel();
    }
  }

  void CollectGold() {
    Buildings::BuildingInstance& habitat = DrawHabitat();
    const int gold = Draw(100);
    habitat.SetCurrentGold(static_cast<float>(gold));
    habitat.Collect();
    _purse[Type::GOLD] += gold;
  }

  void WinBattle() {
    Player->AddFavoriteCard(DrawCard({.GetInDeck = true})->UnitModel->Id);
    if (Player->GetHammers().AddHammers(2, 3, 86400, "battle")) _purse[Type::HAMMER] += 2;
  }

  void OpenChest() {
    auto& pending = Player->GetChestsPendingShop();
    if (Draw(2) == 0 || pending.empty()) {
      const ChestModel& model = Config.GetChests()[Draw(Config.GetChests().GetCount())];
      pending.push_back(
          Engine::Make<Chests::ChestInstance>(&model, Chests::ChestInstance::kSlotForShop, "league_01"));
      return;
    }
    Player->ConsumeChest(pending.front(), "Test");
    pending.erase(pending.begin());
    const UnitBaseModel& unit = *DrawCard({})->UnitModel;
    Player->AddUnitCards(unit.Type, 7, {"Chest"});
    _cards[unit.Id].Copies += 7;
  }

  void Claim() {
    auto& states = Player->GetAchievementStates();
    Achievements::AchievementStateModel& state = *states[Draw(states.size())];
    state.AddValue(Draw(50));
    const int gems = std::max(state.Claim(), 0);
    Home().AddResources(Type::GEMS, gems, {"CompleteAchievement"});
    _purse[Type::GEMS] += gems;
  }

  void UseInbox() {
    Inbox::InboxItemCollection& inbox = Home().GetInboxItems();
    if (Draw(3) == 0 || inbox.IsEmpty()) {
      RewardModel reward;
      reward.RewardType = Game::Rewards::RewardType::Resource;
      reward.Resources =
          ResourceList({Resource(Type::GOLD, 1 + Draw(99)), Resource(Type::GEMS, 1 + Draw(9))});
      inbox.AddEntryToInbox(reward, {"Test"});
      _waiting.insert(_waiting.end(), reward.Resources->begin(), reward.Resources->end());
      return;
    }
    Player->AddResource(*inbox[0].Reward->GetFirstResource(), {"Inbox"});
    inbox.RemoveAt(0);
    _purse[_waiting.front().ResourceType] += _waiting.front().Amount;
    _waiting.erase(_waiting.begin());
  }

  void Wait() { Now += Draw(40'000); }

  std::minstd_rand _random{GetParam()};
  std::map<Type, int> _purse;
  std::map<int, Card> _cards;
  std::vector<Resource> _waiting;
};

TEST_P(RandomLife, LosesNothing) {
  for (int deed = 0; deed < 500; deed++) {
    SCOPED_TRACE(deed);
    DoSomething();
    ASSERT_NO_FATAL_FAILURE(SaveAndLoad());
    ASSERT_NO_FATAL_FAILURE(CompareWithLedger());
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomLife, testing::Range(1u, 5u));

}  // namespace
}  // namespace KT::Model::User
