#pragma once

#include <string>

/// Progress at home for which the members of the player's alliance get a gift. `Name` is the building's name
/// or the card's type, and `Level` is the level that was reached.
namespace KT::Model::Game::AllianceGiftsEvents {

struct AllianceGift_CastleUpgrade {
  int Level = 0;
};

struct AllianceGift_Upgrade {
  std::string Name;
  int Level = 0;
};
struct AllianceGift_HabitatUpgrade : AllianceGift_Upgrade {};
struct AllianceGift_DragonEvolve : AllianceGift_Upgrade {};
struct AllianceGift_DefenseEvolve : AllianceGift_Upgrade {};
struct AllianceGift_SpellEvolve : AllianceGift_Upgrade {};

}  // namespace KT::Model::Game::AllianceGiftsEvents
