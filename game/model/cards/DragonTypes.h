#pragma once

#include <boost/describe.hpp>

/// What cards of every kind are sorted by.
namespace KT::Model::Game::Dragons::DragonTypes {

enum class Rarity : int { None, Common, Rare, Epic, Legendary };
BOOST_DESCRIBE_ENUM(Rarity, None, Common, Rare, Epic, Legendary)

enum class MovementTargetingType : int { Ground, Flying, Castle, All };
BOOST_DESCRIBE_ENUM(MovementTargetingType, Ground, Flying, Castle, All)

enum class CastleTargetingingType : int { None, Player, Enemy };
BOOST_DESCRIBE_ENUM(CastleTargetingingType, None, Player, Enemy)

/// What the computer opponent uses a dragon for.
enum class Role : int { Opener, CounterSolo, CounterSupport, DamageSupport, AntiGroup };
BOOST_DESCRIBE_ENUM(Role, Opener, CounterSolo, CounterSupport, DamageSupport, AntiGroup)

enum class Animation : int {
  Idle,
  Idle2,
  Eat,
  LevelUp,
  Walk,
  Run,
  Fly,
  Swim,
  Hurt,
  Death,
  Dodge,
  Attack,
  Special
};
BOOST_DESCRIBE_ENUM(Animation, Idle, Idle2, Eat, LevelUp, Walk, Run, Fly, Swim, Hurt, Death, Dodge, Attack,
                    Special)

}  // namespace KT::Model::Game::Dragons::DragonTypes
