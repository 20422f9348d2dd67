#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>

namespace KT::Model::Chests {
class ChestModelList;
}
namespace KT::Model::Shop {
enum class EShopResourceType : int;
}

namespace KT::Model::Game {

/// An amount of something: what a card costs, what a chest grants, what a building asks for.
struct Resource {
  /// The names are what game data and stored rewards call the kinds.
  enum class Type : int {
    NONE,
    GOLD,
    GEMS,
    XP,
    /// `ChestName` tells which chest.
    CHEST,
    /// A requirement on the player's level.
    CASTLE,
    /// Cards of one unit; `CardId` tells which.
    CARD,
    HAMMER
  };
  BOOST_DESCRIBE_NESTED_ENUM(Type, NONE, GOLD, GEMS, XP, CHEST, CASTLE, CARD, HAMMER)

  enum class ImageType : int { SPRITE, TEXTURE };

  // Colour markup of labels.
  static constexpr char RedTextTag[] = "[FF0000FF]";
  static constexpr char GreenTextTag[] = "[00FF00FF]";
  static constexpr char ClosingTag[] = "[-]";

  Resource() = default;
  explicit Resource(Type type, std::int32_t amount = 0, std::string typeName = {})
      : ResourceType(type), TypeName(std::move(typeName)), Amount(amount) {}

  Type ResourceType = Type::NONE;
  /// A chest's name id.
  std::string ChestName;
  /// The text that the kind was read from, where the reader keeps it.
  std::string TypeName;
  std::string DragonCreatureType;
  std::int32_t Amount = 0;
  /// The share of a goal's reward that is given in per cent.
  float AmountPercent = 0;
  std::int32_t CardId = 0;

  /// Equal are amounts of the same thing, however large: of one kind, one chest, one card, one creature.
  friend bool operator==(const Resource& a, const Resource& b) {
    return a.ResourceType == b.ResourceType && a.CardId == b.CardId && a.ChestName == b.ChestName &&
           a.DragonCreatureType == b.DragonCreatureType;
  }

  std::int32_t GetResourceAmountByType(Type type) const { return type == ResourceType ? Amount : 0; }
  ImageType GetImageType() const {
    return ResourceType == Type::CHEST ? ImageType::TEXTURE : ImageType::SPRITE;
  }
  /// As for the kind, except that a chest, which must be in the list, shows its own thumbnail.
  std::string GetResourceTypeSprite(const Chests::ChestModelList& chests) const;
  /// The word for such an amount: "gem" or "gems".
  std::string GetLocalizedResourceType() const;
  /// "250 gold" in the player's language.
  std::string Describe() const;
  /// The current player's level for `CASTLE`; 0 for every other kind.
  std::int32_t GetAmountWeHave() const;
  std::string GetAmountWeHaveAndWeNeed() const { return GetAmountWeHaveAndWeNeed(GetAmountWeHave()); }
  /// The text of a cost, with what the player has in red where it is too little.
  std::string GetAmountWeHaveAndWeNeed(std::int32_t have) const;
  /// "250 gold"
  std::string ToString() const;

  static std::string GetResourceTypeSprite(Type type);
  static std::string GetCardThumbnailName(Type type);
  static std::string GetResourceTypeTesture(Type type);
  static std::string GetResourceButtonTypeSprite(Type type);

  static Shop::EShopResourceType ToShopResourceType(Type type);
  static Type FromShopResourceType(Shop::EShopResourceType type);

  /// "1 234 567"; nothing for 0 and less.
  static std::string ConvertQuantityWithSpaces(std::int32_t quantity);
};

/// A price or a gift in one currency.
struct ResourceAmount {
  Resource::Type Type = Resource::Type::NONE;
  std::int32_t Amount = 0;

  /// The larger amount if it is positive; gold where both are equal.
  static ResourceAmount CreateResourceAmount(std::int32_t goldAmount, std::int32_t gemsAmount);
  std::string ToString() const;
};

}  // namespace KT::Model::Game
