#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/OrderedMap.h"
#include "game/model/resources/ResourceList.h"

namespace Quarrow::Attributes {
class AttrDic;
}
namespace KT::Model::Chests {
class ChestRaritiesConfig;
}
namespace KT::Model::Game::User {
struct UnitBaseModel;
}

namespace KT::Model::Game::Rewards {

/// `Dragon`, `Spell` and `Defense` are cards of one unit. Stored rewards use the names.
enum class RewardType : int { Unknown, Resource, Dragon, Spell, Defense };
BOOST_DESCRIBE_ENUM(RewardType, Unknown, Resource, Dragon, Spell, Defense)

/// What a chest, a goal or a message hands out: resources, or a number of cards of one unit. Of several
/// resources, the first one names, counts and pictures the reward.
class RewardModel {
 public:
  explicit RewardModel(std::string nameId = "temp");

  /// Counts the rewards made since the program began, from 0.
  int GetId() const { return _id; }

  std::string NameId;
  /// Localisation key.
  std::string NameKey;
  /// A unit's own rarity. Gold and gems take that of the card which shows them: the more, the rarer.
  int Rarity = 1;
  KT::Model::Game::Rewards::RewardType RewardType = KT::Model::Game::Rewards::RewardType::Unknown;
  /// Absent for units.
  std::optional<ResourceList> Resources;
  /// The unit's `Type`.
  std::string EntityId;
  /// Whether the player had no card of that unit before.
  bool IsDiscovered = false;
  int CardsAmount = 0;

  /// Null for units, and where the list is empty.
  const Resource* GetFirstResource() const;
  int GetQuantity() const;
  std::string GetAmountText() const;
  /// In the player's language; looked up once.
  const std::string& GetDescription();
  std::string GetRarityName() const;
  std::string GetInboxThumbnailName() const;
  std::string GetCardThumbnailName() const;
  std::string GetTypeDescription() const;
  std::string GetSubType() const;

  // The view templates that show the reward, chosen from the configuration when first asked for. Choosing a
  // card's back or front may change `Rarity`.
  const std::string& GetCardBackPrefabName(const Chests::ChestRaritiesConfig& config);
  const std::string& GetCardFrontPrefabName(const Chests::ChestRaritiesConfig& config);
  const std::string& GetParticleDiscoverCardName(const Chests::ChestRaritiesConfig& config);
  void SetCardBackPrefabName(std::string name) { _cardBackPrefabName = std::move(name); }
  void SetCardFrontPrefabName(std::string name) { _cardFrontPrefabName = std::move(name); }
  void SetParticleDiscoverCardName(std::string name) { _particleDiscoverCardName = std::move(name); }

  /// The form in which the player's data keeps rewards.
  std::shared_ptr<Quarrow::Attributes::AttrDic> ToAttr() const;
  std::string ToString() const { return "RewatdModel.ToString() not supported on shipping builds"; }

  friend bool operator<(const RewardModel& a, const RewardModel& b) { return a.Rarity < b.Rarity; }

 private:
  int _id;
  std::string _cardBackPrefabName;
  std::string _cardFrontPrefabName;
  std::string _particleDiscoverCardName;
  std::string _description;
};

/// Rewards by their name ids.
class RewardModelDictionary : public Model::Base::OrderedMap<std::string, RewardModel> {
 public:
  /// In the order of the ids; unknown ones are left out.
  std::vector<const RewardModel*> FindByNameIds(const std::vector<std::string>& rewardIds) const;
};

namespace RewardUtils {

/// The reward that cards of this unit are; `Unknown` for null and for what is no card.
RewardType GetRewardByUnit(const User::UnitBaseModel* unit);
inline bool IsUnitReward(RewardType type) {
  return type >= RewardType::Dragon && type <= RewardType::Defense;
}

}  // namespace RewardUtils

}  // namespace KT::Model::Game::Rewards
