#pragma once

#include <vector>

#include "game/model/rewards/RewardModel.h"

namespace KT::Model::Game {
class GameData;
}

/// What chests hold. The screens open them through the same namespace, in
/// `game/rewards/opening/ChestOpening.h`.
namespace KT::Model::Chests::ChestUtils {

/// Rewards as the backend and the configuration write them: {"gems": 5, "gold": 100, "cards": {"101": 2}},
/// where cards go by their ids. Unknown cards are left out.
std::vector<Game::Rewards::RewardModel> ParseRewards(const Game::GameData& gameData,
                                                     const Quarrow::Attributes::AttrDic& rewards);
Game::Rewards::RewardModel MakeCards(const Game::User::UnitBaseModel& unit, int amount);

}  // namespace KT::Model::Chests::ChestUtils
