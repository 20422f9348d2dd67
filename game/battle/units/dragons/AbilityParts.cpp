#include "game/battle/units/dragons/AbilityParts.h"

#include "game/battle/sim/MapController.h"
#include "game/battle/units/towers/DefenseEffects.h"

namespace Game::DeterministicBattle::Controller {

void FreezeEffect::Apply(const BattleDragonController& dealer, BattleEntityController* victim,
                         std::string_view name, const HitInfo& hit) const {
  if (auto* dragon = As<BattleDragonController>(victim)) {
    dragon->Freeze(GetInfo(name));
    return;
  }
  auto* obstacle = As<ObstacleController>(victim);
  if (!obstacle) return;
  if (obstacle->Is(EntityKind::AttackPoint)) {
    SlowDefenses(*dealer.GetMap().GetEnemyOf(*dealer.GetTeamModel()), name, CastleTime, CastleAttackFactor);
    obstacle->Hit(hit);
  } else if (obstacle->CanBeSecondaryAttacked()) {
    obstacle->Hit(hit);
  }
}

void FlyTowards(BattleDragonModel& dragon, const Fix64Vector& goal, Fix64 speed, Fix64 deltaSeconds) {
  Fix64Vector direction = goal - dragon.GetPosition();
  if (direction.GetSqrMagnitude() > 0) direction.Normalize();
  dragon.SetDirection(direction);
  dragon.SetPosition(dragon.GetPosition() + direction * deltaSeconds * speed);
}

}  // namespace Game::DeterministicBattle::Controller
