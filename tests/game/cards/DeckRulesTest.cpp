/*
 * Tests the rules for the deck editor on a player with a known set of five extra cards. List
 * flattens the collection into one string, so that order, padding and the caption are compared
 * together. The other test asks whether a card may enter a slot and then changes the row of
 * towers.
 */
#include "game/cards/CardOrder.h"
#include "game/cards/deck/DeckRules.h"
#include "tests/game/cards/CardsFixture.h"

namespace KT {
namespace {

using testing::ElementsAre;

class DeckEditor : public CardsFixture {
 protected:
  DeckEditor() {
    Graduate();
    for (const char* type : {"GraniteFist", "Rimekin", "Thunderclap", "SproutEgg", "Worker"})
      Player->AddUnitCards(type, 1, {});
  }

  const Model::User::UnitBaseModel& Unit(const char* type) const { return *Config.FindUnitByNameId(type); }

  /// Up to the first card that the player lacks; "-" for a free place and "?" for the caption.
  std::string List(int columns, const SharedCards& discovered = {}) const {
    // The list stops at the first unit card without an instance, so the expected strings don't
    // depend on the cards still to be found.
    std::string list;
    for (const SharedCard& card : DeckRules::GetCollectionOfCards(*Player, discovered, columns)) {
      if (card->UnitModel && !card->UnitInstance) break;
      list += card->UnitModel                         ? card->UnitModel->Type + " "
              : card->TypeCard == TypeCard::EmptyCard ? "-"
                                                      : "?";
    }
    return list;
  }
};

TEST_F(DeckEditor, ListsTheCardsOutsideTheDeckInThePlayersOrder) {
  // Rows are padded to the number of columns. With four columns, five cards leave three free
  // places in the second row, and the caption opens a row of its own with three more: "---?---".
  const std::pair<DeckSortType, const char*> cases[] = {
      {DeckSortType::Rarity, "Rimekin Thunderclap SproutEgg GraniteFist Worker ---?---"},
      {DeckSortType::Cost, "Rimekin Thunderclap SproutEgg GraniteFist Worker ---?---"},
      {DeckSortType::Defenses, "Worker Rimekin Thunderclap SproutEgg GraniteFist ---?---"},
      {DeckSortType::Spells, "Thunderclap SproutEgg Rimekin GraniteFist Worker ---?---"}};
  for (const auto& [order, expected] : cases) {
    Player->SetDeckFilter(static_cast<int>(order));
    EXPECT_EQ(List(4), expected);
  }
  // Newly discovered cards come first, the last one given leading: Worker and Rimekin are listed
  // as Rimekin, Worker. The rest keep the Spells order set last in the loop. Five cards fill a row
  // of five, so no blanks precede the caption.
  EXPECT_EQ(List(5, {Player->GetUnitCardData(Unit("Worker")), Player->GetUnitCardData(Unit("Rimekin"))}),
            "Rimekin Worker Thunderclap SproutEgg GraniteFist ?----");

  // Rarity and Cost order the first five cards alike; EmberRain is the card that tells them apart.
  Player->AddUnitCards("EmberRain", 1, {});
  Player->SetDeckFilter(static_cast<int>(DeckSortType::Rarity));
  EXPECT_EQ(List(3), "Rimekin Thunderclap EmberRain SproutEgg GraniteFist Worker ?--");
  Player->SetDeckFilter(static_cast<int>(DeckSortType::Cost));
  EXPECT_EQ(List(3), "Rimekin Thunderclap SproutEgg EmberRain GraniteFist Worker ?--");
}

TEST_F(DeckEditor, ACardGoesOnceIntoASlotOfItsKind) {
  EXPECT_TRUE(DeckRules::WeCanChangeDeck(*Player, Unit("Thunderclap"), DeckSlotType::Card));
  EXPECT_FALSE(DeckRules::WeCanChangeDeck(*Player, Unit("Thunderclap"), DeckSlotType::Defense));
  EXPECT_FALSE(DeckRules::WeCanChangeDeck(*Player, Unit("Worker"), DeckSlotType::Card));
  EXPECT_FALSE(DeckRules::WeCanChangeDeck(*Player, Unit("Worker"), DeckSlotType::None));
  EXPECT_FALSE(DeckRules::WeCanChangeDeck(*Player, Unit("Archer"), DeckSlotType::Defense));

  // A full row of cards doesn't make the towers' row full.
  Player->TowerDefensesDeck = {"Archer"};
  EXPECT_FALSE(DeckRules::IsFull(*Player, DeckSlotType::Defense));
  // Index 2 lies past the end of a row with one tower, so the new one is appended and lands at
  // index 1.
  DeckRules::ChangeDeck(*Player, Unit("Worker"), DeckSlotType::Defense, 2);
  EXPECT_THAT(Player->TowerDefensesDeck, ElementsAre("Archer", "Worker"));

  // A stored name that matches no card reads as an empty slot.
  Player->Deck[3] = "forgotten";
  EXPECT_EQ(DeckRules::GetSlotCard(*Player, DeckSlotType::Card, 3)->TypeCard, TypeCard::EmptyCard);
}

}  // namespace
}  // namespace KT
