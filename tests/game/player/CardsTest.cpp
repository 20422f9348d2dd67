#include "game/events/AllianceGiftEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/MapEvents.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/UnitCardData.h"
#include "game/player/shop/ShopModel.h"
#include "tests/game/player/RecordingPrompts.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Model::User {
namespace {

using namespace Common::Events;
using testing::ElementsAre;
using testing::HasSubstr;
using State = UserData::ElementState;
using Type = Resource::Type;

class Cards : public PracticePlayer {
 protected:
  const UnitBaseModel& Unit(std::string_view type) const {
    return *Engine::Require(Config.FindUnitByNameId(type));
  }
  UnitBaseInstance& Owned(std::string_view type) const {
    return *Engine::Require(Player->FindUnitByModelId(Unit(type).Id));
  }
};

TEST_F(Cards, NewOnesGetIdsAboveAllThatWereEverUsed) {
  for (const auto& [lastId, nextId] : {std::pair(20, 21), std::pair(3, 9)}) {
    LogIn(R"({"TowerDefensesDeck": [], "LastDragonSequentialId": )" + std::to_string(lastId) + "}");
    Player->AddUnitCards("Rimekin", 1, {});
    EXPECT_EQ(Owned("Rimekin").Id, nextId);
  }
}

TEST_F(Cards, ADiscoveryIsAnnouncedMarkedAndSavedAfterTheTutorial) {
  Hear<CardsUpdateEvent, BuildingUpgradeEvent, CardDiscoveredEvent, DiscoverUnitEvent>();
  EXPECT_TRUE(Player->AddUnitCards("Thunderclap", 5, {"Chest"}));
  EXPECT_THAT(std::exchange(Heard, {}),
              ElementsAre("CardsUpdateEvent", "CardDiscoveredEvent", "DiscoverUnitEvent"));
  EXPECT_EQ(std::tuple(Owned("Thunderclap").IsNew, Saves), std::tuple(false, 0));

  Graduate();
  EXPECT_TRUE(Player->AddUnitCards("Rimekin", 5, {"Chest"}));
  EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("CardsUpdateEvent", "BuildingUpgradeEvent",
                                                    "CardDiscoveredEvent", "DiscoverUnitEvent"));
  EXPECT_FALSE(Player->AddUnitCards("Rimekin", 3, {"Chest"}));
  EXPECT_FALSE(Player->AddUnitCards("Unicorn", 3, {"Chest"}));
  EXPECT_FALSE(Player->DiscoverUnit(7, 1, {}, true, true));
  EXPECT_THAT(Heard, ElementsAre("CardsUpdateEvent"));
  EXPECT_EQ(std::tuple(Owned("Rimekin").IsNew, Owned("Rimekin").NumCards, Saves), std::tuple(true, 8, 1));
}

TEST_F(Cards, ALevelCostsCopiesAndGoldWhichMayBeBoughtOnTheWay) {
  RecordingPrompts prompts;
  const auto& changes = Record<CardsUpdateEvent>();
  const auto& gifts = Record<Game::AllianceGiftsEvents::AllianceGift_SpellEvolve>();
  UnitBaseInstance& spell = Owned("spell_02");
  const int copies = spell.GetCardsForNextLevel();
  spell.NumCards = copies + 1;
  spell.LevelUp.Add({this, [this](UnitBaseInstance&, const auto&) { Heard.push_back("level"); }});
  Home().InitResources(spell.GetCostLevelUp() - 1, 100, 0);

  const auto card = Player->GetUnitCardData(Unit("spell_02"));
  Player->TryBuyEvolve(card, {this, [this] { Heard.push_back("ok"); }},
                       {this, [this] { Heard.push_back("fail"); }});
  EXPECT_EQ(spell.Level, 1);
  prompts.Accept();

  EXPECT_THAT(Heard, ElementsAre("fail", "level", "ok"));
  EXPECT_EQ(std::tuple(spell.Level, card->Level, spell.NumCards, Home().GetGold()), std::tuple(2, 2, 1, 0));
  EXPECT_EQ(std::tuple(changes.at(0).OperationCategory, changes[0].OperationSubcategory,
                       changes[0].OperationAmount),
            std::tuple("LevelUpSpell", "2", -copies));
  EXPECT_EQ(gifts.at(0).Level, 2);
}

TEST_F(Cards, TheLastLevelCannotBeLeft) {
  UnitBaseInstance& dragon = Owned("Quillers");
  dragon.Level = Unit("Quillers").GetMaxLevel();
  dragon.NumCards = 1'000'000;
  EXPECT_FALSE(dragon.CanUpgrade());
  EXPECT_EQ(std::tuple(dragon.GetCardsForNextLevel(), dragon.GetCostLevelUp(), dragon.GetCardsToNextLevel()),
            std::tuple(1, 1, 1));
}

TEST_F(Cards, ASlotOfTheShopSellsOutAndEachPurchaseIsSaved) {
  Player->GetShopDataModel().GetShopCardsModel().Reset("pool", Now, {{Unit("Quillers").Id, 4}});
  Saves = 0;
  EXPECT_FALSE(Player->BuyCard(Owned("Quillers"), 4, 10, Type::GOLD, 2, 3));
  EXPECT_TRUE(Player->BuyCard(Owned("Quillers"), 4, 20, Type::GOLD, 1, 3));
  EXPECT_FALSE(Player->DiscoverCardFromCardShop("Unicorn", 1, Type::GOLD, 4, 50, {}));
  EXPECT_EQ(std::tuple(Owned("Quillers").NumCards, Home().GetGold(), Saves), std::tuple(3, 270, 2));

  auto& shop = Player->GetShopDataModel().GetShopCardsModel();
  shop.Reset("pool", Now, {{Unit("Rimekin").Id, 5}});
  Player->DiscoverCardFromCardShop("Rimekin", 1, Type::GOLD, 5, 50, {});
  EXPECT_TRUE(shop.AreBoughtAllCards(5, 1)) << "a new card's first copy counts, too";
}

TEST_F(Cards, ADeckFillsUpBeforeItsCardsAreReplaced) {
  Player->SetDeck({}, std::nullopt);
  EXPECT_EQ(Player->GetAverageCostDeck(), 0);
  Player->SetCardInDeck(5, "Quillers");
  Player->SetCardInDeck(0, "Unicorn");
  EXPECT_THAT(Player->Deck, ElementsAre("Quillers", "Unicorn"));
  EXPECT_EQ(Player->GetAverageCostDeck(), static_cast<float>(Unit("Quillers").ManaCost) / 2);

  Player->SetTowerDefenseInDeck(1, "Mana");
  EXPECT_THAT(Player->TowerDefensesDeck, ElementsAre("Archer", "Mana", "Catapult"));
}

TEST_F(Cards, ThoseNotOwnedAreLockedByLeagueOrAllianceTier) {
  const auto states = [this] {
    return std::tuple(Player->GetUnitState(Unit("Quillers")), Player->GetUnitState(Unit("Rimekin")),
                      Player->GetUnitState(Unit("Mana")));
  };
  Graduate(1);
  EXPECT_EQ(states(), std::tuple(State::Owned, State::Locked, State::Locked));
  Graduate(2);
  const FirstTierAlliance alliance;
  EXPECT_EQ(states(), std::tuple(State::Owned, State::NotDiscovered, State::NotDiscovered));

  Player->AddUnitCards("Rimekin", 1, {});
  UserData::CardDataList spare;
  Player->GetUnitsCardData(spare, {.GetOwned = true, .GetNotInDeck = true});
  ASSERT_EQ(spare.size(), 1u);
  EXPECT_EQ(spare[0]->UnitInstance.get(), &Owned("Rimekin"));
  // Of two opposite wishes, the first one counts.
  EXPECT_FALSE(Player->GetUnitCardDataFromUnit(&Unit("Mana"), {.GetOwned = true, .GetNotOwned = true}));
}

TEST_F(Cards, TheBattleProfileIsThePlayersOwnAlsoDuringAVisit) {
  const Action sent(this, [this] { Heard.push_back("sent"); });
  Player->SendPlayerBattleData(sent);
  EXPECT_EQ(Heard.size(), 1u);
  EXPECT_EQ(Queue.Commands.size(), 0u) << "during the training";

  Graduate();
  Player->SetName("Ann");
  const auto host = Load(*NewPlayer(R"({"Name": "Host", "TutorialBattlesPlayed": 99, "Deck": []})"));
  const Provided<UserData> visit(host.get());
  Player->SendPlayerBattleData(sent);
  Player->SendPlayerBattleData(sent);
  EXPECT_THAT(Queue.Describe().at(0), AllOf(HasSubstr("Ann"), HasSubstr("1102"), HasSubstr("Cannon")));
  Queue.Answer(0, "{}", Quarrow::Base::Error(1));
  Queue.Answer(1, "{}");
  EXPECT_EQ(Heard.size(), 2u);
}

TEST_F(Cards, TheFavouriteIsTheFirstOfThoseUsedMost) {
  EXPECT_EQ(Player->GetFavoriteCard(), -1);
  for (const int id : {5, 9, 7, 7, 9}) Player->AddFavoriteCard(id);
  EXPECT_EQ(Player->GetFavoriteCard(), 9);
}

}  // namespace
}  // namespace KT::Model::User
