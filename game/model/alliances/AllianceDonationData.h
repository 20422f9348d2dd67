#pragma once

#include <cstdint>
#include <string>

#include "game/model/GlobalsModel.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game::AllianceData {

namespace DragonTypes = Dragons::DragonTypes;

/// What members of an alliance may ask of each other and give, in one league. Where only common and rare
/// cards are told apart, every other rarity counts as rare, except for experience, where it counts as common.
struct AllianceDonationData {
  using Rarity = DragonTypes::Rarity;

  std::string LeagueId;
  /// Cards that one member may give to one request.
  int CommonCardDonation = 0;
  int RareDonation = 0;
  /// Cards that one request collects.
  int CommonCardRequest = 0;
  int RareCardRequest = 0;
  /// Gold for each card given.
  int CommonReward = 0;
  int RareReward = 0;
  /// What giving mana costs, and earns, in gold.
  int ManaGoldSpend = 0;
  int ManaReward = 0;
  /// Seconds that a request stays open, and until the next one.
  std::int64_t CardRequestCooldown = 0;
  std::int64_t ManaRequestCooldown = 0;
  /// Mana that one request collects.
  int ManaRequest = 0;
  /// How often one member may give mana to one request; 0 sets no limit.
  int ManaDonation = 0;
  /// What a member may give in a day, counted in the weights of the rarities.
  int MaxCardsDonation = 0;
  /// Experience for each card, and for each gift of mana.
  int CommonXP = 0;
  int RareXP = 0;
  int ManaXP = 0;
  /// Settings for this league alone; no sheet has any.
  Common::Services::GlobalsModel Globals;

  static bool CanBeAskedFor(Rarity rarity) { return rarity != Rarity::Epic && rarity != Rarity::Legendary; }
  int GetRewardByRarity(Rarity rarity) const { return rarity == Rarity::Common ? CommonReward : RareReward; }
  int GetXPByRarity(Rarity rarity) const { return rarity == Rarity::Rare ? RareXP : CommonXP; }
  int GetRequestByRarity(Rarity rarity) const {
    return rarity == Rarity::Common ? CommonCardRequest : RareCardRequest;
  }
  int GetDonationByRarity(Rarity rarity) const {
    return rarity == Rarity::Common ? CommonCardDonation : RareDonation;
  }
};

/// How much one card given counts against what a member may give in a day.
struct DonationWeight {
  DragonTypes::Rarity Rarity = DragonTypes::Rarity::None;
  int Weight = 0;
};

}  // namespace KT::Model::Game::AllianceData
