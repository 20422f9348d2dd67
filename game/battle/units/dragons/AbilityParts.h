#pragma once

#include <limits>

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/units/ObstacleController.h"

/// What several abilities of dragons have in common.
namespace Game::DeterministicBattle::Controller {

/// Keeps the nearest of the entities that are offered. Of two at the same distance the first one stays.
template <class T>
struct Nearest {
  T* Entity = nullptr;
  /// Only what is nearer than this is taken.
  int Distance = std::numeric_limits<int>::max();

  void Offer(T* entity, int distance) {
    if (distance >= Distance) return;
    Entity = entity;
    Distance = distance;
  }
};

/// Tells which of the obstacles within its reach one blast harms: a castle once, in however many lanes it is
/// met, and everything else that suffers from damage over an area.
class Blast {
 public:
  bool Harms(const ObstacleController& obstacle) {
    if (!obstacle.Is(EntityKind::AttackPoint)) return obstacle.CanBeSecondaryAttacked();
    return !std::exchange(_hasHitCastle, true);
  }

 private:
  bool _hasHitCastle = false;
};

/// How an ability freezes, in milliseconds and per cent: dragons, and the towers of a castle.
struct FreezeEffect {
  int Time = 0;
  int CastleTime = 0;
  int SpeedFactor = 0;
  int AttackFactor = 0;
  int CastleAttackFactor = 0;

  /// For dragons. The slows that result carry the name.
  FreezeInfo GetInfo(std::string_view name) const { return {name, AttackFactor, SpeedFactor, Time}; }
  /// Slows a dragon. An obstacle takes the hit at once instead, and a castle's towers are slowed before it.
  void Apply(const BattleDragonController& dealer, BattleEntityController* victim, std::string_view name,
             const HitInfo& hit) const;
};

/// Moves a dragon straight towards a point, through the air if it lies there, and past it when the step is
/// longer than the way.
void FlyTowards(BattleDragonModel& dragon, const Fix64Vector& goal, Fix64 speed, Fix64 deltaSeconds);

}  // namespace Game::DeterministicBattle::Controller
