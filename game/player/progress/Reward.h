#pragma once

#include <memory>
#include <string>

#include "game/model/rewards/RewardModel.h"
#include "game/player/Forward.h"

/// Rewards as the player's side names them.
namespace KT::Model::User::Rewards {

class Reward {
 public:
  explicit Reward(std::string nameId);
  virtual ~Reward() = default;

  /// Whoever hands a reward out grants it, so neither kind does anything here.
  virtual void Apply(UserData&) {}
  virtual RewardModel ToJsonModel() const;

  /// Made from the name.
  int Id;
  std::string NameId;
  int Rarity = 1;
};

class ResourceReward final : public Reward {
 public:
  ResourceReward(std::string nameId, ResourceList resources)
      : Reward(std::move(nameId)), Resources(std::move(resources)) {}

  RewardModel ToJsonModel() const override;

  ResourceList Resources;
};

namespace RewardFactory {

/// Null for anything but resources.
std::unique_ptr<Reward> CreateFromJsonModel(const RewardModel& jsonModel);

/// A share of a capacity, in whole per cent.
ResourceList GetResourcesFillForCurrentResources(Resource::Type fillResource, int fillPercent,
                                                 int maxForThisResource);
/// The same as a fraction.
Resource GetResourceFillForCurrentResources(Resource::Type fillResource, float fillPercent,
                                            int maxForThisResource);

}  // namespace RewardFactory

}  // namespace KT::Model::User::Rewards
