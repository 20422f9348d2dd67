/*
 * Sorts cards by a tuple made for each one, in which an earlier field outweighs all later ones.
 * Every entry needs a model, because the keys read it without a check for null; fillers must be
 * added after sorting.
 */
#include "game/cards/CardOrder.h"

#include <algorithm>

#include "game/model/cards/UnitBaseModel.h"

namespace KT::CardOrder {
namespace {

// Lower groups come first. `Spells` gives spells 0, dragons 1 and towers 2, while `Defenses` gives
// towers 0 and the rest 1.
int GetGroup(const UnitCardData& card, DeckSortType order) {
  if (order == DeckSortType::Defenses) return card.IsDefenseCard() ? 0 : 1;
  if (card.IsDefenseCard()) return 2;
  return order == DeckSortType::Spells && card.IsSpellCard() ? 0 : 1;
}

}  // namespace

void SortOwned(SharedCards& cards, DeckSortType order) {
  const bool isByCost = order == DeckSortType::Cost || order == DeckSortType::Spells;
  std::ranges::sort(cards, {}, [=](const SharedCard& card) {
    const auto& model = *card->UnitModel;
    // Where cost doesn't lead, the constant 0 makes this field a tie and rarity decides.
    return std::tuple(GetGroup(*card, order), isByCost ? model.ManaCost : 0, model.Rarity, model.ManaCost,
                      model.Id);
  });
}

void SortByUnlocking(SharedCards& cards, bool isComingSoonLast) {
  std::ranges::sort(cards, {}, [=](const SharedCard& card) {
    const auto& model = *card->UnitModel;
    // False sorts before true, so towers follow the rest, and a tier is never compared with a
    // league.
    return std::tuple(isComingSoonLast && model.IsComingSoon, card->IsDefenseCard(),
                      card->IsDefenseCard() ? model.AllianceTier : model.LeagueIndex, model.Rarity,
                      model.ManaCost, model.Id);
  });
}

}  // namespace KT::CardOrder
