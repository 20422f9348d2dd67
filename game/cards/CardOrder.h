#pragma once

#include "game/ui/cards/CardNames.h"

namespace KT {

/// The orders of the deck editor's grid. The player's choice is saved as `DeckFilter`.
enum class DeckSortType : int { Rarity, Cost, Defenses, Spells, Count };

/// Ids decide last, so that an order never depends on the one before.
namespace CardOrder {

void SortOwned(SharedCards& cards, DeckSortType order);
/// Dragons and spells by their league, then towers by their alliance tier.
void SortByUnlocking(SharedCards& cards, bool isComingSoonLast = false);

}  // namespace CardOrder
}  // namespace KT
