#include "game/model/chests/ChestUtils.h"

#include "framework/attributes/AttrDic.h"
#include "framework/core/text/NumberText.h"
#include "game/model/GameData.h"
#include "game/model/cards/UnitBaseModel.h"

namespace KT::Model::Chests::ChestUtils {

using Game::Resource;
using Game::Rewards::RewardModel;
using Game::Rewards::RewardType;

std::vector<RewardModel> ParseRewards(const Game::GameData& gameData,
                                      const Quarrow::Attributes::AttrDic& rewards) {
  std::vector<RewardModel> parsed;
  const auto addResource = [&](const char* key, Resource::Type type) {
    if (!rewards.Has(key)) return;
    RewardModel& reward = parsed.emplace_back();
    reward.RewardType = RewardType::Resource;
    reward.Resources.emplace().Add(Resource(type, rewards.Get<int>(key)));
  };
  addResource("gems", Resource::Type::GEMS);
  addResource("gold", Resource::Type::GOLD);

  const auto cards = rewards.Get("cards");
  if (!cards || !cards->IsDic()) return parsed;
  for (const auto& [id, amount] : cards->AsDic()->ToDictionary<int>()) {
    const auto* unit = gameData.FindUnitById(Quarrow::Utils::NumberText::ParseInteger<int>(id).value_or(0));
    if (unit) parsed.push_back(MakeCards(*unit, amount));
  }
  return parsed;
}

RewardModel MakeCards(const Game::User::UnitBaseModel& unit, int amount) {
  RewardModel reward;
  reward.EntityId = unit.Type;
  reward.RewardType = Game::Rewards::RewardUtils::GetRewardByUnit(&unit);
  reward.Rarity = static_cast<int>(unit.Rarity);
  reward.CardsAmount = amount;
  return reward;
}

}  // namespace KT::Model::Chests::ChestUtils
