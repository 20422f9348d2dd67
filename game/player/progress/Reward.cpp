/*
 * Converts rewards to their JSON models and back, and works out resource amounts as a share of a
 * capacity. Each kind of reward extends the model that the base class builds.
 */
#include "game/player/progress/Reward.h"

#include "game/model/base/StringHashingExtensions.h"
#include "game/player/Amounts.h"

namespace KT::Model::User::Rewards {

// Id is declared before NameId and so is set first, while nameId still holds the text that is
// moved out afterwards.
Reward::Reward(std::string nameId)
    : Id(Game::Base::StringHashingExtensions::CRC32(nameId)), NameId(std::move(nameId)) {}

RewardModel Reward::ToJsonModel() const {
  RewardModel model(NameId);
  model.Rarity = Rarity;
  return model;
}

RewardModel ResourceReward::ToJsonModel() const {
  RewardModel model = Reward::ToJsonModel();
  model.Resources = Resources;
  return model;
}

std::unique_ptr<Reward> RewardFactory::CreateFromJsonModel(const RewardModel& jsonModel) {
  if (jsonModel.RewardType != Game::Rewards::RewardType::Resource) return nullptr;
  // A resource reward without resources is an error, unlike another type, which gives null.
  if (!jsonModel.Resources) throw Engine::ArgumentError("resources");
  return std::make_unique<ResourceReward>(jsonModel.NameId, *jsonModel.Resources);
}

ResourceList RewardFactory::GetResourcesFillForCurrentResources(Resource::Type fillResource, int fillPercent,
                                                                int maxForThisResource) {
  // Divided as a float, since whole numbers would turn every share below 100 into 0: 25 becomes
  // 0.25, and a capacity of 1000 gives 250.
  const float fraction = static_cast<float>(fillPercent) / 100;
  return ResourceList({GetResourceFillForCurrentResources(fillResource, fraction, maxForThisResource)});
}

Resource RewardFactory::GetResourceFillForCurrentResources(Resource::Type fillResource, float fillPercent,
                                                           int maxForThisResource) {
  return Resource(fillResource, Amounts::Truncate(static_cast<float>(maxForThisResource) * fillPercent));
}

}  // namespace KT::Model::User::Rewards
