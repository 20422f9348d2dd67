#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"

namespace KT::Model::Shop {

/// A bundle that the backend offers to one player for a time. Every list of offers that arrives replaces all
/// of these objects: keep an offer's id to find it again.
struct OfferPackModel {
  /// Calendar offers have a button on the map; shop offers stand among the shop's items.
  enum class TypeOfferEnum : int { CALENDAR, SHOP_OFFER };
  BOOST_DESCRIBE_NESTED_ENUM(TypeOfferEnum, CALENDAR, SHOP_OFFER)

  enum class TypeOfferRewardEnum : int { DISCOVER_CARD, BUY_CARDS, GEMS, GOLD, CHEST };
  BOOST_DESCRIBE_NESTED_ENUM(TypeOfferRewardEnum, DISCOVER_CARD, BUY_CARDS, GEMS, GOLD, CHEST)

  struct OfferPackResourceModel {
    TypeOfferRewardEnum TypeOfferReward = TypeOfferRewardEnum::GOLD;
    Game::Resource Resource;
  };

  std::string IdOffer;
  /// The row of the catalogue that has the price.
  int ShopItemId = 0;
  TypeOfferEnum TypeOffer = TypeOfferEnum::CALENDAR;
  /// The smallest comes first.
  int Priority = 0;
  std::vector<OfferPackResourceModel> ResourcesModelToBuy;
  /// It names a card, a chest or a row that the configuration lacks, or copies of a card that the player
  /// doesn't have.
  bool InvalidOffer = false;
  bool HasBought = false;

  /// Unix seconds; negative for an offer that never ends.
  std::int64_t ExpirationTime = 0;
  /// Set while the store is asked for the money, so that the offer doesn't expire meanwhile.
  bool TimerStopped = false;

  // Localisation keys: of the map's button, of the popup, and of the shop's cell, where empty ones stand for
  // those of the catalogue's row.
  std::string HudDescription;
  std::string TitleGroupOffers;
  std::string DescriptionGroupOffers;
  std::string TitleOffer;
  std::string SubtitleOffer;
  /// The thumbnail on the map's button.
  std::string HudRewardIcon;

  /// Reads an offer as the backend sends it, and returns its id. What the player owns decides whether a card
  /// is a new one.
  const std::string& ParseOffer(const Quarrow::Attributes::AttrDic& offerDic, const User::UserData& userData);
  void BuyOffer() { HasBought = true; }

  /// A calendar offer stays in sight after it is bought.
  bool ShowOfferPack() const { return TypeOffer == TypeOfferEnum::CALENDAR || !HasBought; }
  bool IsPermanentOffer() const { return ExpirationTime < 0; }
  /// Whether it is counting down.
  bool IsValidExpirationTime() const { return !IsPermanentOffer() && !TimerStopped; }
  /// The seconds that are left; negative once the end has passed.
  std::int64_t GetDeltaTimeExpiration() const;
  std::vector<Game::Resource> GetResourcesToBuy() const;
};

/// The buy button of an offer was pressed.
struct OfferEventArgs {
  std::shared_ptr<Shop::OfferPackModel> OfferPackModel;
};

}  // namespace KT::Model::Shop
