#pragma once

#include <vector>

#include "game/model/rewards/RewardModel.h"

namespace KT::Model::Game {
class GameData;
}

namespace KT::Model::Chests::ChestUtils {

/// Rewards as the backend and the configuration write them: {"gems": 5, "gold": 100, "cards": {"101": 2}},
/// where cards go by their ids. Unknown cards are left out.
std::vector<Game::Rewards::RewardModel> ParseRewards(const Game::GameData& gameData,
                                                     const Quarrow::Attributes::AttrDic& rewards);

}  // namespace KT::Model::Chests::ChestUtils
