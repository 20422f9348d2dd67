/*
 * Declares the types that the player's state refers to, so that its headers can name them without
 * including their definitions. The aliases at the end bring configuration and attribute types into
 * KT::Model::User, where they are used unqualified. This is enough for pointers, references and
 * function signatures; code that creates such an object or reaches into it must include the real
 * header.
 */
#pragma once

#include "engine/core/Callback.h"

// The classes of the player's state and the configuration's that it refers to, by name only.

namespace Quarrow::Attributes {
class Attr;
// A std::shared_ptr to it can be held, copied and destroyed while the type is incomplete.
class AttrDic;
class AttrList;
}  // namespace Quarrow::Attributes
namespace Quarrow::ScriptEvents {
class EventDispatcher;
}

namespace KT::BuildMap::UI::Vuzazozuzar::Controllers {
class UnitCardData;
// The fixed underlying type is what allows an enum to be declared without its values; the
// definition must state int as well.
enum class ElementState : int;
}  // namespace KT::BuildMap::UI::Vuzazozuzar::Controllers

namespace KT::Model::Chests {
struct ChestModel;
}
namespace KT::Model::Shop {
class ShopModel;
}

namespace KT::Model::Game {
class GameData;
struct Resource;
class ResourceList;
namespace BattleTowers {
struct BattleTowerModel;
}
namespace Buildings {
struct BuildingModel;
}
namespace Dragons {
struct DragonModel;
}
namespace Leagues {
struct LeagueModel;
struct LeagueRankingModel;
}  // namespace Leagues
namespace Rewards {
// A std::vector of it can be named here, but using its members, or destroying it, needs the full
// definition.
class RewardModel;
}
namespace Spells {
struct SpellModel;
}
namespace User {
struct UnitBaseModel;
}
}  // namespace KT::Model::Game

namespace KT::Model::User {

class City;
class CurrencyConverter;
class HammerModel;
class ResourceChecker;
class Stats;
class UnitBaseInstance;
class UserData;
class Vuzazozuzar;
struct Reason;
namespace Achievements {
class AchievementStateModel;
class AchievementStatesCollection;
}  // namespace Achievements
namespace Buildings {
class BuildingInstance;
class MapBuildings;
}  // namespace Buildings
namespace Chests {
// Inside KT::Model::User this namespace hides Model::Chests, which is why the alias for ChestModel
// below spells out Model.
class ChestInstance;
class ChestInstances;
}  // namespace Chests
namespace Dragons {
class DragonInstance;
class DragonInstancesDictionary;
}  // namespace Dragons
namespace Inbox {
class InboxItemCollection;
}
namespace Spells {
class SpellInstance;
class SpellInstancesDictionary;
}  // namespace Spells
namespace Towers {
class BattleTowerInstance;
class BattleTowerInstanceDictionary;
}  // namespace Towers

using BuildMap::UI::Vuzazozuzar::Controllers::UnitCardData;
using Game::GameData;
using Game::Resource;
using Game::ResourceList;
using Game::BattleTowers::BattleTowerModel;
using Game::Buildings::BuildingModel;
using Game::Dragons::DragonModel;
using Game::Leagues::LeagueModel;
using Game::Leagues::LeagueRankingModel;
using Game::Rewards::RewardModel;
using Game::Spells::SpellModel;
using Game::User::UnitBaseModel;
using Model::Chests::ChestModel;
using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrDic;
using Quarrow::Attributes::AttrList;
using Quarrow::ScriptEvents::EventDispatcher;

using Action = Engine::Callback<void()>;

}  // namespace KT::Model::User
