#pragma once

#include <vector>

#include "game/model/base/BaseModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game {

class GameData;

namespace Dragons {

/// What level-ups cost for one rarity. Both lists start at level 0, which no card has.
struct DragonCardModel : Base::BaseModel {
  DragonTypes::Rarity Rarity = DragonTypes::Rarity::None;
  /// Cards needed to leave each level.
  std::vector<int> Levels;
  std::vector<int> Gold;
};

/// The levelling table of cards of every kind.
class DragonCardModelDictionary : public Model::Base::OrderedMap<DragonTypes::Rarity, DragonCardModel> {
 public:
  /// Starts with an empty entry for each rarity from common to legendary.
  DragonCardModelDictionary();

  /// The place of the first 0 behind the card counts, or the length of the table.
  int GetMaxLevelGivenRarity(DragonTypes::Rarity rarity) const;
  /// A rarity without an entry has that of common cards.
  const DragonCardModel& FindByRarity(DragonTypes::Rarity rarity) const;
  // A level outside the table costs nothing and is reported.
  int FindNumCardsByRarityAndLevel(DragonTypes::Rarity rarity, int level) const;
  int FindCostLevelUpByRarityAndLevel(DragonTypes::Rarity rarity, int level) const;
};

namespace DragonModelUtils {

/// The level that tournaments give to every card of a rarity.
int GetTournamentCardLevel(const GameData& gameData, DragonTypes::Rarity rarity);
/// The sound of a card that is turned face up; empty where there is none.
std::string CardRarityFlipSound(DragonTypes::Rarity rarity);

}  // namespace DragonModelUtils
}  // namespace Dragons
}  // namespace KT::Model::Game
