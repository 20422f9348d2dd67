#pragma once

#include "game/ui/cards/CardNames.h"

/// What the deck editor lists, and which card may go where.
namespace KT::DeckRules {

using Model::User::UnitBaseModel;
using Model::User::UserData;

/// The owned cards outside the deck in the player's order, with the discovered ones first; then, on lines of
/// their own, a caption and the cards that are still missing.
SharedCards GetCollectionOfCards(const UserData& player, const SharedCards& discovered, int columns);
/// A free place where the deck is shorter, or names a card that the player doesn't have.
SharedCard GetSlotCard(const UserData& player, DeckSlotType slotType, int index);

/// Towers go into the towers' slots and all others into those of the cards, each only once.
bool WeCanChangeDeck(const UserData& player, const UnitBaseModel& model, DeckSlotType slotType);
/// While a row of slots isn't full, a card takes its first free place and replaces none.
bool IsFull(const UserData& player, DeckSlotType slotType);
void ChangeDeck(UserData& player, const UnitBaseModel& model, DeckSlotType slotType, int index);

}  // namespace KT::DeckRules
