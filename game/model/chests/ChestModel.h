#pragma once

#include <algorithm>
#include <boost/describe.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/BaseModel.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game {
struct ICurrentPlayer;
}

namespace KT::Model::Chests {

/// What a chest's contents depend on: the player's league or the alliance's tier.
enum class TypeProgression : int { NONE, LEAGUE, ALLIANCE_TIER };
BOOST_DESCRIBE_ENUM(TypeProgression, NONE, LEAGUE, ALLIANCE_TIER)

/// The contents of a chest, and its price, in one league or alliance tier.
struct ChestProgressionInfo {
  /// The league's id, or the tier as a decimal number.
  std::string Id;
  int gemsCost = 0;
  int minGems = 0;
  int maxGems = 0;
  int minGold = 0;
  int maxGold = 0;
  // Cards by rarity.
  int amountCommon = 0;
  int amountRare = 0;
  int amountEpic = 0;
  int amountLegendary = 0;
};

/// A kind of chest.
struct ChestModel : Game::Base::BaseModel {
  enum class ChestModelType : int {
    /// Won in battle, kept in a numbered slot.
    Treasure,
    Mystery,
    /// Filled by dragon points.
    Dragon,
    Alliance
  };
  BOOST_DESCRIBE_NESTED_ENUM(ChestModelType, Treasure, Mystery, Dragon, Alliance)

  /// The kinds of cards that a chest can hold.
  enum class ChestRewardType : int { Dragons, Spells, Defenses };
  BOOST_DESCRIBE_NESTED_ENUM(ChestRewardType, Dragons, Spells, Defenses)

  /// What the backend, the shop and rewards call the chest.
  std::string NameId;
  /// Localisation key.
  std::string NameKey;
  ChestModelType ChestType = ChestModelType::Treasure;
  Chests::TypeProgression TypeProgression = Chests::TypeProgression::NONE;
  std::vector<ChestRewardType> RewardTypes;
  std::string ThumbName;
  std::string PrefabName;
  std::string SpawnSound;
  std::string OpenSound;
  /// Seconds until the next free chest of this kind is ready.
  int CoolDown = 0;
  /// Seconds that the chest takes to unlock.
  int OpenTime = 0;
  /// Contents by league or tier.
  Base::OrderedMap<std::string, ChestProgressionInfo> ProgressionInfo;

  std::string GetName() const;
  std::string GetSpawnSound() const { return SpawnSound.empty() ? "ChestAppear" : SpawnSound; }
  std::string GetOpenSound() const { return OpenSound.empty() ? "ChestOpen" : OpenSound; }
  bool Holds(ChestRewardType kind) const { return std::ranges::count(RewardTypes, kind) > 0; }
  bool IsEggChest() const { return NameId.find("egg") != std::string::npos; }

  /// The league or tier that decides what the chest holds for a player.
  std::string GetProgressId(const Game::ICurrentPlayer& player) const;
  /// That of the current player; empty where there is none.
  std::string GetProgressId() const;

  // -1 where the chest has no contents for that league or tier. An empty id means the current player's.
  int GemsCost(std::string_view id = {}) const { return Amount(id, &ChestProgressionInfo::gemsCost); }
  int MinGems(std::string_view id = {}) const { return Amount(id, &ChestProgressionInfo::minGems); }
  int MaxGems(std::string_view id = {}) const { return Amount(id, &ChestProgressionInfo::maxGems); }
  int MinGold(std::string_view id = {}) const { return Amount(id, &ChestProgressionInfo::minGold); }
  int MaxGold(std::string_view id = {}) const { return Amount(id, &ChestProgressionInfo::maxGold); }
  int CommonCardsAmount(std::string_view id = {}) const {
    return Amount(id, &ChestProgressionInfo::amountCommon);
  }
  int RareCardsAmount(std::string_view id = {}) const {
    return Amount(id, &ChestProgressionInfo::amountRare);
  }
  int EpicCardsAmount(std::string_view id = {}) const {
    return Amount(id, &ChestProgressionInfo::amountEpic);
  }
  int LegendaryCardsAmount(std::string_view id = {}) const {
    return Amount(id, &ChestProgressionInfo::amountLegendary);
  }
  int CardsAmount(Game::Dragons::DragonTypes::Rarity rarity, std::string_view id = {}) const;

 private:
  int Amount(std::string_view id, int ChestProgressionInfo::*amount) const;
};

}  // namespace KT::Model::Chests
