#include "game/model/resources/Resource.h"

#include "engine/core/Enums.h"
#include "framework/core/text/Format.h"
#include "game/model/CurrentPlayer.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/shop/ShopEnums.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game {

using namespace Quarrow::Locale::LocalizationUtils;
using Shop::EShopResourceType;

namespace {

struct Names {
  const char* Word;
  const char* Sprite;
  const char* Key;
  const char* Thumbnail = "ic-gems";
  const char* Texture = "res_gold_01_thumb";
  const char* Button = "bt-green";
  EShopResourceType ShopType = EShopResourceType::Cash;
};

const Names& NamesOf(Resource::Type type) {
  static constexpr Names gold{"gold",
                              "ic-gold",
                              "HUD_RESOURCE_GOLD_KEY",
                              "ic-goldcoins",
                              "res_gold_01_thumb",
                              "bt-green",
                              EShopResourceType::Gold};
  static constexpr Names gems{"gems",
                              "ic-gem",
                              "HUD_RESOURCE_GEMS_FORMS_KEY",
                              "ic-gems",
                              "res_cash_01_thumb",
                              "bt-blue",
                              EShopResourceType::Gems};
  static constexpr Names xp{"xp", "ic-experience", "HUD_RESOURCE_XP_KEY"};
  static constexpr Names chest{"", "ic-gem", "HUD_RESOURCE_CHEST_KEY"};
  static constexpr Names castle{"", "ic-castle", ""};
  static constexpr Names hammer{"hammers", "ic-gem", ""};
  static constexpr Names other{"", "ic-gem", ""};
  switch (type) {
    case Resource::Type::GOLD:
      return gold;
    case Resource::Type::GEMS:
      return gems;
    case Resource::Type::XP:
      return xp;
    case Resource::Type::CHEST:
      return chest;
    case Resource::Type::CASTLE:
      return castle;
    case Resource::Type::HAMMER:
      return hammer;
    default:
      return other;
  }
}

}  // namespace

std::string Resource::GetResourceTypeSprite(const Chests::ChestModelList& chests) const {
  return ResourceType == Type::CHEST ? chests.GetByNameId(ChestName).ThumbName
                                     : GetResourceTypeSprite(ResourceType);
}

std::string Resource::GetLocalizedResourceType() const {
  const std::string key = NamesOf(ResourceType).Key;
  return key.empty() ? key : ChooseForm(GetLocalizedString(key), Amount);
}

std::string Resource::Describe() const {
  return GetLocalizationWithParams("HUD_INBOX_RESOURCE_TITLE_2ARGS_KEY",
                                   {std::to_string(Amount), GetLocalizedResourceType()});
}

std::int32_t Resource::GetAmountWeHave() const {
  const ICurrentPlayer* player = ResourceType == Type::CASTLE ? CurrentPlayer::Find() : nullptr;
  return player ? player->GetLevel() : 0;
}

std::string Resource::GetAmountWeHaveAndWeNeed(std::int32_t have) const {
  std::string haveText = std::to_string(have);
  if (have < Amount) haveText = RedTextTag + haveText + ClosingTag;
  const std::string format = GetLocalizedString(ResourceType == Type::CASTLE ? "HUD_RESOURCE_COST_CASTLE_KEY"
                                                                             : "HUD_RESOURCE_COST_KEY");
  return Quarrow::Utils::Format(format, haveText, Amount);
}

std::string Resource::ToString() const {
  return std::to_string(Amount) + " " + NamesOf(ResourceType).Word;
}

std::string Resource::GetResourceTypeSprite(Type type) {
  return NamesOf(type).Sprite;
}
std::string Resource::GetCardThumbnailName(Type type) {
  return NamesOf(type).Thumbnail;
}
std::string Resource::GetResourceTypeTesture(Type type) {
  return NamesOf(type).Texture;
}
std::string Resource::GetResourceButtonTypeSprite(Type type) {
  return NamesOf(type).Button;
}

EShopResourceType Resource::ToShopResourceType(Type type) {
  return NamesOf(type).ShopType;
}
Resource::Type Resource::FromShopResourceType(EShopResourceType type) {
  return type == EShopResourceType::Gold ? Type::GOLD : Type::GEMS;
}

std::string Resource::ConvertQuantityWithSpaces(std::int32_t quantity) {
  if (quantity <= 0) return {};
  std::string text = std::to_string(quantity);
  for (std::size_t place = text.size(); place > 3; place -= 3) text.insert(place - 3, " ");
  return text;
}

ResourceAmount ResourceAmount::CreateResourceAmount(std::int32_t goldAmount, std::int32_t gemsAmount) {
  if (std::max(goldAmount, gemsAmount) <= 0) return {};
  if (goldAmount >= gemsAmount) return {Resource::Type::GOLD, goldAmount};
  return {Resource::Type::GEMS, gemsAmount};
}

std::string ResourceAmount::ToString() const {
  return "[ResourceAmount] Type: " + Engine::GetEnumName(Type) + "  Amount: " + std::to_string(Amount);
}

}  // namespace KT::Model::Game
