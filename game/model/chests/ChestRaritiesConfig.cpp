#include "game/model/chests/ChestRaritiesConfig.h"

#include <algorithm>

#include "engine/core/Enums.h"
#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"
#include "game/model/rewards/RewardModel.h"

namespace KT::Model::Chests {

using Game::Resource;

static void AddOnce(std::vector<std::string>& names, const std::string& name) {
  if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
}

static std::string FrontOf(const ChestRaritiesConfig::RarityEntry& entry) {
  return entry.FrontPrefabName.empty() ? ChestRaritiesConfig::kCardDefaultPrefab : entry.FrontPrefabName;
}

void ChestRaritiesConfig::Parse(const Quarrow::Attributes::AttrList& list) {
  _allPrefabNames.clear();
  _entries.clear();
  for (const auto& element : list.GetElements()) {
    const auto row = element->AsDic();
    RarityEntry entry;
    entry.ResourceName = row->Get<std::string>("Resource");
    entry.Min = row->Get<int>("MinValue");
    entry.Max = row->Get<int>("MaxValue");
    entry.Rarity = row->Get<int>("Rarity");
    entry.BackPrefabName = row->Get<std::string>("CardPrefab");
    entry.FrontPrefabName = row->Get<std::string>("CardFrontPrefab");
    entry.ParticleDiscoveringUnit = row->Get<std::string>("ParticleDiscoveringUnit");
    AddOnce(_allPrefabNames, entry.BackPrefabName);
    _entries.push_back(std::move(entry));
  }
}

std::vector<std::string> ChestRaritiesConfig::GetCardPrefabsByTypeAndRarity(RewardType rewardType,
                                                                            int rarity) const {
  std::vector<std::string> names;
  if (!Game::Rewards::RewardUtils::IsUnitReward(rewardType)) return names;
  const std::string kind = Engine::GetEnumName(rewardType);
  for (const RarityEntry& entry : _entries) {
    if (entry.Rarity != rarity || entry.ResourceName != kind) continue;
    AddOnce(names, FrontOf(entry));
    AddOnce(names, entry.BackPrefabName);
    AddOnce(names, entry.ParticleDiscoveringUnit);
  }
  return names;
}

std::vector<std::string> ChestRaritiesConfig::GetCardPrefabsByType(RewardType rewardType) const {
  std::vector<std::string> names;
  for (int rarity = 1; rarity <= 4; rarity++) {
    const std::vector<std::string> some = GetCardPrefabsByTypeAndRarity(rewardType, rarity);
    names.insert(names.end(), some.begin(), some.end());
  }
  return names;
}

std::string ChestRaritiesConfig::CardPrefabForReward(RewardModel& reward) const {
  const RarityEntry* entry = ChooseEntry(reward);
  return entry ? entry->BackPrefabName : std::string();
}

std::string ChestRaritiesConfig::CardFrontPrefabForReward(RewardModel& reward) const {
  const RarityEntry* entry = ChooseEntry(reward);
  return entry ? FrontOf(*entry) : std::string();
}

std::string ChestRaritiesConfig::ParticleNameForReward(const RewardModel& reward) const {
  const RarityEntry* entry = FindUnitEntry(reward);
  return entry ? entry->ParticleDiscoveringUnit : std::string();
}

const ChestRaritiesConfig::RarityEntry* ChestRaritiesConfig::FindUnitEntry(const RewardModel& reward) const {
  if (!Game::Rewards::RewardUtils::IsUnitReward(reward.RewardType)) return nullptr;
  const std::string kind = Engine::GetEnumName(reward.RewardType);
  const auto found = std::find_if(_entries.begin(), _entries.end(), [&](const RarityEntry& entry) {
    return entry.Rarity == reward.Rarity && entry.ResourceName == kind;
  });
  return found == _entries.end() ? nullptr : &*found;
}

const ChestRaritiesConfig::RarityEntry* ChestRaritiesConfig::ChooseEntry(RewardModel& reward) const {
  const Resource* resource = reward.GetFirstResource();
  if (!resource) return FindUnitEntry(reward);

  const bool isGold = resource->ResourceType == Resource::Type::GOLD;
  if (!isGold && resource->ResourceType != Resource::Type::GEMS) return nullptr;
  const char* kind = isGold ? "Gold" : "Gems";
  for (const RarityEntry& entry : _entries) {
    if (entry.ResourceName != kind || resource->Amount < entry.Min || resource->Amount > entry.Max) continue;
    reward.Rarity = entry.Rarity;
    return &entry;
  }
  return nullptr;
}

}  // namespace KT::Model::Chests
