/*
 * Decides what the deck editor lists and what may go into the deck. `GetCollectionOfCards` builds
 * the grid's list: owned cards, then a heading, then those not yet discovered, each part but the
 * last padded to whole lines. The other functions deal with two rows of slots, one for towers and
 * one for all other cards. A row holds names, which are turned into models through the game's
 * data.
 */
#include "game/cards/deck/DeckRules.h"

#include "game/cards/CardGrid.h"
#include "game/cards/CardOrder.h"
#include "game/events/CardEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/player/UserData.h"
#include "game/services/audio/AudioManager.h"
#include "game/utils/texts/Localize.h"

namespace KT::DeckRules {
namespace {

SharedCard MakeFiller(TypeCard type, std::string text = {}) {
  const auto filler = Make<ExtraCardData>();
  filler->TypeCard = type;
  filler->Text = std::move(text);
  return filler;
}

// In 6 columns, 14 entries get 4 fillers, while 12 or none stay as they are. `columns` must not be
// 0.
void CompleteLine(SharedCards& entries, int columns) {
  while (std::ssize(entries) % columns != 0) entries.push_back(MakeFiller(TypeCard::EmptyCard));
}

const std::vector<std::string>& GetRow(const UserData& player, DeckSlotType slotType) {
  return slotType == DeckSlotType::Defense ? player.TowerDefensesDeck : player.Deck;
}

}  // namespace

SharedCards GetCollectionOfCards(const UserData& player, const SharedCards& discovered, int columns) {
  SharedCards entries;
  player.GetUnitsCardData(entries, {.GetOwned = true, .GetNotInDeck = true});
  CardOrder::SortOwned(entries, static_cast<DeckSortType>(player.GetDeckFilter()));
  for (const SharedCard& card : discovered) {
    const auto index = CardGrid::FindIndex(entries, card->UnitModel);
    // Moves the card to the front and shifts those before it by one: with index 3, a b c d e
    // becomes d a b c e. The index is looked up anew for each card because of these shifts, and
    // the last card discovered ends up first.
    if (index && player.IsBattleTrainingFinished())
      std::rotate(entries.begin(), entries.begin() + *index, entries.begin() + *index + 1);
  }
  // Fills the last line of owned cards, so that the heading starts a new one.
  CompleteLine(entries, columns);

  SharedCards missing;
  player.GetUnitsCardData(missing, {.GetNotOwned = true, .GetNotInDeck = true});
  CardOrder::SortByUnlocking(missing, player.GetGameDataRef().GetGlobals().GetBool(
                                          Common::Services::GlobalsModel::kGlobalEnableComingSoon, false));
  if (!missing.empty()) {
    const int count = static_cast<int>(missing.size());
    entries.push_back(
        MakeFiller(TypeCard::MoreCards, Localize(Keys::HUD_DECK_CARDS_NOT_DISCOVERED_KEY, count)));
    // The heading takes a whole line: in 6 columns it is followed by 5 fillers.
    CompleteLine(entries, columns);
    entries.insert(entries.end(), missing.begin(), missing.end());
  }
  // Done at the end and with fillers included, so that an index matches a cell of the grid.
  CardGrid::NumberEntries(entries);
  return entries;
}

SharedCard GetSlotCard(const UserData& player, DeckSlotType slotType, int index) {
  const auto& row = GetRow(player, slotType);
  const UnitBaseModel* model =
      index < std::ssize(row) ? player.GetGameDataRef().FindUnitByNameId(row[static_cast<std::size_t>(index)])
                              : nullptr;
  SharedCard card = model ? player.GetUnitCardData(*model) : nullptr;
  // A name without a model, or a card that the player has no instance of, shows as an empty slot
  // too.
  if (!card || !card->UnitInstance) card = MakeFiller(TypeCard::EmptyCard);
  // Here the number is that of the slot, not a place in the grid's list.
  card->IndexInList = index;
  return card;
}

bool WeCanChangeDeck(const UserData& player, const UnitBaseModel& model, DeckSlotType slotType) {
  const bool isDefense = UnitCardUtils::GetTypeCardByModel(&model) == TypeCard::TowerDefenseCard;
  // The card must suit the row, and one that is already in the deck can't take a second slot.
  return slotType == (isDefense ? DeckSlotType::Defense : DeckSlotType::Card) && !player.UnitIsInDeck(model);
}

bool IsFull(const UserData& player, DeckSlotType slotType) {
  const int limit = slotType == DeckSlotType::Defense ? UserData::mTowersLimit : UserData::mDeckLimit;
  // A row beyond the limit counts as full as well.
  return std::ssize(GetRow(player, slotType)) >= limit;
}

// Makes no check of its own; whether the card suits the slot is what `WeCanChangeDeck` tells. The
// sound and the tap event come before the change to the deck.
void ChangeDeck(UserData& player, const UnitBaseModel& model, DeckSlotType slotType, int index) {
  RaiseSound("ChangeDragonCard");
  if (slotType == DeckSlotType::Defense) {
    Raise(Events::DeckTapTowerDefense());
    player.SetTowerDefenseInDeck(index, model.Type);
  } else {
    Raise(Events::DeckTapDragon());
    player.SetCardInDeck(index, model.Type);
  }
}

}  // namespace KT::DeckRules
