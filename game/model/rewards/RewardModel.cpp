#include "game/model/rewards/RewardModel.h"

#include "engine/core/Enums.h"
#include "engine/core/Text.h"
#include "framework/attributes/AttrDic.h"
#include "game/model/chests/ChestRaritiesConfig.h"
#include "game/model/dragons/DragonModel.h"
#include "game/model/spells/SpellModel.h"
#include "game/model/towers/BattleTowerModel.h"
#include "game/utils/LocalizationUtils.h"

namespace KT::Model::Game::Rewards {

using Quarrow::Attributes::AttrDic;
using Quarrow::Locale::LocalizationUtils::GetLocalizedString;

namespace {

int rewardsMade = 0;

std::string Describe(const ResourceList& resources) {
  if (resources.GetResourceAmountByType(Resource::Type::GOLD) >= 1) {
    return GetLocalizedString("CHEST_REWARD_GOLD_AMOUNT_FORMAT_NAME_KEY");
  }
  const int gems = resources.GetGemsAmount();
  if (gems >= 2) return GetLocalizedString("CHEST_REWARD_GEMS_AMOUNT_FORMAT_NAME_KEY");
  if (gems == 1) return GetLocalizedString("CHEST_REWARD_GEM_AMOUNT_FORMAT_NAME_KEY");
  return {};
}

}  // namespace

RewardModel::RewardModel(std::string nameId) : NameId(std::move(nameId)), _id(rewardsMade++) {}

const Resource* RewardModel::GetFirstResource() const {
  const bool isThere = RewardType == Rewards::RewardType::Resource && Resources && Resources->GetCount() > 0;
  return isThere ? &(*Resources)[0] : nullptr;
}

int RewardModel::GetQuantity() const {
  if (RewardUtils::IsUnitReward(RewardType)) return CardsAmount;
  const Resource* resource = GetFirstResource();
  return resource ? resource->Amount : 0;
}

std::string RewardModel::GetAmountText() const {
  if (RewardType != Rewards::RewardType::Resource) return {};
  return Resource::ConvertQuantityWithSpaces(GetQuantity());
}

const std::string& RewardModel::GetDescription() {
  if (_description.empty() && GetFirstResource()) _description = Describe(*Resources);
  return _description;
}

std::string RewardModel::GetRarityName() const {
  static constexpr std::array names{"", "mistery", "bronze", "silver", "gold", "gold"};
  return Rarity >= 0 && static_cast<std::size_t>(Rarity) < names.size()
             ? names[static_cast<std::size_t>(Rarity)]
             : "";
}

std::string RewardModel::GetInboxThumbnailName() const {
  const Resource* resource = GetFirstResource();
  if (!resource) return {};
  const std::string kind = Engine::ToLower(Engine::GetEnumName(resource->ResourceType));
  return "ic-" + GetRarityName() + "-" + kind + "_thumb";
}

std::string RewardModel::GetCardThumbnailName() const {
  const Resource* resource = GetFirstResource();
  return resource ? Resource::GetCardThumbnailName(resource->ResourceType) : std::string();
}

std::string RewardModel::GetTypeDescription() const {
  return Engine::GetEnumName(RewardType);
}

std::string RewardModel::GetSubType() const {
  if (RewardUtils::IsUnitReward(RewardType)) return EntityId;
  if (RewardType != Rewards::RewardType::Resource) return "Unknown";
  const Resource* resource = GetFirstResource();
  return resource ? Engine::GetEnumName(resource->ResourceType) : std::string();
}

const std::string& RewardModel::GetCardBackPrefabName(const Chests::ChestRaritiesConfig& config) {
  if (_cardBackPrefabName.empty()) _cardBackPrefabName = config.CardPrefabForReward(*this);
  return _cardBackPrefabName;
}
const std::string& RewardModel::GetCardFrontPrefabName(const Chests::ChestRaritiesConfig& config) {
  if (_cardFrontPrefabName.empty()) _cardFrontPrefabName = config.CardFrontPrefabForReward(*this);
  return _cardFrontPrefabName;
}
const std::string& RewardModel::GetParticleDiscoverCardName(const Chests::ChestRaritiesConfig& config) {
  if (_particleDiscoverCardName.empty()) _particleDiscoverCardName = config.ParticleNameForReward(*this);
  return _particleDiscoverCardName;
}

std::shared_ptr<AttrDic> RewardModel::ToAttr() const {
  const auto attr = Engine::Make<AttrDic>();
  attr->SetValue("NameId", NameId);
  attr->SetValue("Rarity", Rarity);
  attr->SetValue("RewardType", Engine::GetEnumName(RewardType));
  attr->SetValue("EntityId", EntityId);
  if (Resources) attr->Set("Resource", Resources->ToAttr());
  return attr;
}

std::vector<const RewardModel*> RewardModelDictionary::FindByNameIds(
    const std::vector<std::string>& rewardIds) const {
  std::vector<const RewardModel*> rewards;
  for (const std::string& id : rewardIds) {
    if (const RewardModel* reward = Find(id)) rewards.push_back(reward);
  }
  return rewards;
}

RewardType RewardUtils::GetRewardByUnit(const User::UnitBaseModel* unit) {
  if (dynamic_cast<const Dragons::DragonModel*>(unit)) return RewardType::Dragon;
  if (dynamic_cast<const BattleTowers::BattleTowerModel*>(unit)) return RewardType::Defense;
  if (dynamic_cast<const Spells::SpellModel*>(unit)) return RewardType::Spell;
  return RewardType::Unknown;
}

}  // namespace KT::Model::Game::Rewards
