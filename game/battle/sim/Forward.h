#pragma once

#include <memory_resource>

#include "framework/core/math/Fix64Vector.h"

/// The names of everything that takes part in a battle.

namespace KT::Model::Game {
class GameData;
}

namespace Game::DeterministicBattle {

using KT::Fix64;
namespace Fix64Math = KT::Utils::Fix64Math;
using KT::Utils::Fix64Vector;

struct BattleContext;
class BattleStorage;

/// A list whose elements lie in its battle's storage. Lists that may grow while they are walked are walked by
/// index, with the size read again each time.
template <class T>
using BattleList = std::pmr::vector<T>;

namespace Info {
struct Card;
struct Defense;
struct PlayerInfo;
}  // namespace Info

namespace View {
class BattleDragonView;
class BattleSpellView;
class DefenseView;
class IDeterministicBattleViewCreator;
}  // namespace View

namespace Model {
class BattleEntityModel;
class BattleUnitModel;
class BattleDragonModel;
class BattleSpellModel;
class DefenseModel;
class TeamModel;
struct HitInfo;
struct FreezeInfo;
}  // namespace Model

namespace Controller {
using namespace Model;

class MapController;
class BattleLaneController;
class DeterministicRandomController;

class BattleEntityController;
class BattleDragonController;
class BattleSpellController;
class TeamController;
class ObstacleController;
class StoneController;
class TeamAttackPointController;
class DefenseController;
class ProjectileController;
class MeleeProjectileController;

class BaseBehaviorController;
class DragonBehaviourController;
class SpellBehaviourController;
class DefenseBehaviourController;
}  // namespace Controller

}  // namespace Game::DeterministicBattle
