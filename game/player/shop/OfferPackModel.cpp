#include "game/player/shop/OfferPackModel.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "framework/core/TimeUtils.h"
#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/shop/ShopJsonsData.h"
#include "game/player/UserData.h"
#include "game/utils/EnumParser.h"

namespace KT::Model::Shop {

using Game::Resource;
using Quarrow::Attributes::AttrDic;
using Reward = OfferPackModel::OfferPackResourceModel;
using RewardKind = OfferPackModel::TypeOfferRewardEnum;

namespace {

std::optional<Reward> ReadCards(const AttrDic& params, bool mustBeOwned, const User::UserData& player) {
  Resource cards(Resource::Type::CARD, params.Get<int>("amount"));
  cards.CardId = params.Get<int>("id");
  const auto* unit = player.GetGameDataRef().FindUnitById(cards.CardId);
  if (!unit) return std::nullopt;
  if (player.IsUnitOwned(*unit)) return Reward{RewardKind::BUY_CARDS, cards};
  if (mustBeOwned) return std::nullopt;
  return Reward{RewardKind::DISCOVER_CARD, cards};
}

std::optional<Reward> ReadChest(const AttrDic& params, const Game::GameData& gameData) {
  Resource chest(Resource::Type::CHEST);
  chest.ChestName = params.Get<std::string>("id");
  if (!gameData.GetChests().FindByNameId(chest.ChestName)) return std::nullopt;
  return Reward{RewardKind::CHEST, chest};
}

Reward ReadCurrency(const AttrDic& params) {
  const auto name = params.Get<std::string>("id");
  const int amount = params.Get<int>("amount");
  if (name == "Gems") return {RewardKind::GEMS, Resource(Resource::Type::GEMS, amount)};
  return {RewardKind::GOLD, Resource(name == "Gold" ? Resource::Type::GOLD : Resource::Type::NONE, amount)};
}

/// Nothing where the reward couldn't be granted. One of an unknown type is an empty amount of gold.
std::optional<Reward> ReadReward(const AttrDic& reward, const User::UserData& player) {
  const Game::GameData& gameData = player.GetGameDataRef();
  const auto type = reward.Get<std::string>("type");
  const auto isType = [&](const char* key, const char* usualName) {
    return type == gameData.GetShopData().ShopGlobalsModel.GetString(key, usualName);
  };

  const auto params = reward.Get("params")->AsDic();
  if (isType("DiscoverCardsRewardKey", "discover_card")) return ReadCards(*params, false, player);
  if (isType("BuyCardsRewardKey", "duplicated_card")) return ReadCards(*params, true, player);
  if (isType("ChestRewardKey", "chest")) return ReadChest(*params, gameData);
  if (isType("ResourceRewardKey", "resource")) return ReadCurrency(*params);
  return Reward{};
}

}  // namespace

const std::string& OfferPackModel::ParseOffer(const AttrDic& offerDic, const User::UserData& userData) {
  IdOffer = offerDic.Get<std::string>("id");
  ExpirationTime = offerDic.Get<std::int64_t>("expiration_time");
  ShopItemId = offerDic.Get<int>("store_item_id");
  HasBought = offerDic.Get<bool>("purchased");
  TypeOffer = Utils::EnumUtils::ToEnum<TypeOfferEnum>(offerDic.Get<std::string>("type"));
  Priority = offerDic.Get<int>("priority");
  HudDescription = offerDic.Get<std::string>("hud_description");
  TitleGroupOffers = offerDic.Get<std::string>("title_group_offers");
  DescriptionGroupOffers = offerDic.Get<std::string>("description_group_offers");
  TitleOffer = offerDic.Get<std::string>("title");
  SubtitleOffer = offerDic.Get<std::string>("subtitle");
  HudRewardIcon = offerDic.Get<std::string>("hud_icon");

  InvalidOffer = !userData.GetGameDataRef().GetShopData().GetShopItemById(ShopItemId);
  for (const auto& element : offerDic.Get("rewards")->AsList()->GetElements()) {
    const std::optional<Reward> reward = ReadReward(*element->AsDic(), userData);
    if (!reward) {
      InvalidOffer = true;
      ResourcesModelToBuy.clear();
      break;
    }
    ResourcesModelToBuy.push_back(*reward);
  }
  return IdOffer;
}

std::int64_t OfferPackModel::GetDeltaTimeExpiration() const {
  return User::Amounts::AddLong(ExpirationTime, -Quarrow::Utils::TimeUtils::GetTimestamp());
}

std::vector<Resource> OfferPackModel::GetResourcesToBuy() const {
  std::vector<Resource> resources;
  for (const Reward& reward : ResourcesModelToBuy) resources.push_back(reward.Resource);
  return resources;
}

}  // namespace KT::Model::Shop
