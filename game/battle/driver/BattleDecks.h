#pragma once

#include "game/battle/driver/BattleCards.h"

/// What both sides bring to a battle. Usually that is the player's deck and the opponent that matchmaking has
/// found; preferences put other decks in their place, for debugging.
namespace KT::BattleDecks {

// The values of the preferences "ForcedPlayerDeckState", "ForcedAIDeckState" and "ForcedAIDefensesState".
enum class PlayerDeckState : int { Built, LoadDeck, Random };
enum class AIDeckState : int { LoadDeck, FindOpponent, Mirror, Random, Built };
enum class AIDefensesState : int { FindOpponent, Mirror, Random, Built };

struct Deck {
  UnitCards Cards;
  TowerCards Towers;
};

/// Copies of the player's own cards.
Deck FillPlayerDecks();
/// Writes a forced deck into the opponent's record.
void FillEnemyCards(const UnitCards& playerCards);
/// Leaves the computer with at most three towers in its record.
void FillEnemyDefenses(const TowerCards& playerTowers, bool atTournamentLevels);
void BalanceCardsForTournament(const Deck& deck);

// Of a training battle, from the names of their types.
/// The player's cards have the level that they are owned at, all others the first.
std::vector<BattleCards::Card> GetCardsForStrings(const std::vector<std::string>& cards, bool isPlayer);
/// Those that the player owns.
std::vector<BattleCards::Defense> GetDefensesForStrings(const std::vector<std::string>& defenses);

}  // namespace KT::BattleDecks
