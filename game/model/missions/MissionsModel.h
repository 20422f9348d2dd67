#pragma once

#include <boost/describe.hpp>
#include <utility>
#include <vector>

#include "game/model/base/BaseModel.h"

namespace KT::Model::Game::Missions {

/// What a starter mission counts. Analytics use the names.
enum class StarterMissionActionTypes : int { PlayBattle, OpenChest, UpgradeHabitat, UpgradeDragon };
BOOST_DESCRIBE_ENUM(StarterMissionActionTypes, PlayBattle, OpenChest, UpgradeHabitat, UpgradeDragon)

struct StarterMissionModel : Base::BaseModel {
  StarterMissionActionTypes ActionType = StarterMissionActionTypes::PlayBattle;
  /// The count that completes the mission.
  int ActionAmount = 0;
};

/// The missions that a new player gets after the main tutorial, one for each type.
class MissionsModel : public Base::BaseModel {
 public:
  const std::vector<StarterMissionModel>& GetStarterMissions() const { return _starterMissions; }
  void SetData(std::vector<StarterMissionModel> starterMissions) {
    _starterMissions = std::move(starterMissions);
  }

  /// The first mission of that type, or null.
  const StarterMissionModel* FindStarterMissionByActionType(StarterMissionActionTypes actionType) const {
    for (const StarterMissionModel& mission : _starterMissions) {
      if (mission.ActionType == actionType) return &mission;
    }
    return nullptr;
  }

 private:
  std::vector<StarterMissionModel> _starterMissions;
};

}  // namespace KT::Model::Game::Missions
