#pragma once

#include <memory>
#include <vector>

#include "game/battle/sim/Forward.h"
#include "game/player/Forward.h"

/// The names that the battle's scene is written in.

namespace Game::ZIZ::AI {
class LaneController;
}
namespace KT::Common::Events {
enum class ETeamType : int;
}

namespace KT {

class AIBattleTeamController;
class AppliedDrops;
class BattleBoard;
class BattleCamera;
class BattleClock;
class BattleController;
class BattleTeamController;
class BoardTouch;
class CardDeployment;
class CardPreviews;
class DefenseActivation;
class EnemyDrops;
class IBattleHand;
class IBattleHUD;
class IHandCard;

namespace BattleViews = ::Game::DeterministicBattle::View;

using Common::Events::ETeamType;
using ::Game::DeterministicBattle::Controller::MapController;
using ::Game::DeterministicBattle::Controller::TeamController;
using ::Game::ZIZ::AI::LaneController;

/// A dragon or a spell as a side holds it in a battle.
using UnitCard = std::shared_ptr<Model::User::UnitBaseInstance>;
using UnitCards = std::vector<UnitCard>;
using TowerCards = std::vector<std::shared_ptr<Model::User::Towers::BattleTowerInstance>>;

}  // namespace KT
