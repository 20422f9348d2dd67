#pragma once

#include <string>
#include <vector>

namespace Quarrow::Attributes {
class AttrList;
}
namespace KT::Model::Game::Rewards {
class RewardModel;
enum class RewardType : int;
}  // namespace KT::Model::Game::Rewards

namespace KT::Model::Chests {

/// Chooses the cards that reveal a chest's rewards: for units by their rarity, for gold and gems by the
/// amount. The names are those of view templates, and of the bundles that hold them.
class ChestRaritiesConfig {
 public:
  using RewardModel = Game::Rewards::RewardModel;
  using RewardType = Game::Rewards::RewardType;

  struct RarityEntry {
    std::string ResourceName;
    int Min = 0;
    int Max = 0;
    int Rarity = 0;
    std::string BackPrefabName;
    std::string FrontPrefabName;
    /// Played when the player gets the first card of a unit.
    std::string ParticleDiscoveringUnit;
  };

  /// The front of cards for which the table names none.
  static constexpr char kCardDefaultPrefab[] = "PRP_CardResources_01_Anim";

  /// Replaces the table.
  void Parse(const Quarrow::Attributes::AttrList& list);

  /// The back of every card, each once.
  const std::vector<std::string>& GetAllPrefabNames() const { return _allPrefabNames; }
  /// Everything that cards of one kind of unit need, each name once.
  std::vector<std::string> GetCardPrefabsByTypeAndRarity(RewardType rewardType, int rarity) const;
  /// The same for all rarities, one after the other.
  std::vector<std::string> GetCardPrefabsByType(RewardType rewardType) const;

  // Empty where the table has nothing for the reward. Gold and gems take over the entry's rarity.
  std::string CardPrefabForReward(RewardModel& reward) const;
  std::string CardFrontPrefabForReward(RewardModel& reward) const;
  /// Only units have one.
  std::string ParticleNameForReward(const RewardModel& reward) const;

 private:
  const RarityEntry* FindUnitEntry(const RewardModel& reward) const;
  const RarityEntry* ChooseEntry(RewardModel& reward) const;

  std::vector<std::string> _allPrefabNames;
  std::vector<RarityEntry> _entries;
};

}  // namespace KT::Model::Chests
