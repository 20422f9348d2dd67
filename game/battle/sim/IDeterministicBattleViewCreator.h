#pragma once

#include "game/battle/sim/Forward.h"

/// Every class of which the views are told, in the order in which a view is looked up for an object that is
/// announced as one of its base classes.
#define BATTLE_ANNOUNCED_CLASSES(X)                \
  X(BaseBehaviorController)                        \
  X(DragonBehaviourController)                     \
  X(SpellBehaviourController)                      \
  X(ObstacleController)                            \
  X(DefenseController)                             \
  X(WorkerDefenseController)                       \
  X(ManaDefenseController)                         \
  X(CauldronDefenseController)                     \
  X(InfernoDefenseController)                      \
  X(HealerDefenseController)                       \
  X(ShieldDefenseController)                       \
  X(BowlerDefenseController)                       \
  X(ChainDefenseController)                        \
  X(SpawnerDefenseController)                      \
  X(TripleArcherDefenseController)                 \
  X(MachineGunDefenseController)                   \
  X(SniperDefenseController)                       \
  X(BattleDragonController)                        \
  X(BattleSpellController)                         \
  X(ProjectileController)                          \
  X(MeleeProjectileController)                     \
  X(TripleArcherProjectileController)              \
  X(TripleArcherParabollicProjectileController)    \
  X(MineController)                                \
  X(StoneController)                               \
  X(BowlController)                                \
  X(EarthSpikesController)                         \
  X(VenomSpellBehaviourController)                 \
  X(VenomObstacleController)                       \
  X(RageSpellBehaviourController)                  \
  X(ZapSpellBehaviourController)                   \
  X(RejuvenationSpellBehaviourController)          \
  X(TornadoSpellBehaviourController)               \
  X(SlowMovementBehaviourController)               \
  X(PoisonBehaviourController)                     \
  X(TornadoBehaviourController)                    \
  X(StunBehaviourController)                       \
  X(RejuvenationBehaviourController)               \
  X(RageMovementBehaviourController)               \
  X(GrowthBehaviourController)                     \
  X(FlamethrowerBehaviourController)               \
  X(BombBehaviourController)                       \
  X(SpecialDeathAnimationBehaviourController)      \
  X(TargetCastleOnlyBehaviourController)           \
  X(LianaBehaviourController)                      \
  X(ChopperBehaviourController)                    \
  X(ChargedAttackBehaviourController)              \
  X(KnightBehaviourController)                     \
  X(AxeDamageBehaviourController)                  \
  X(HydraBehaviourController)                      \
  X(ArmourHealthBehaviourController)               \
  X(BullBehaviourController)                       \
  X(GolemBehaviourController)                      \
  X(InvulnerableChargeMovementBehaviourController) \
  X(MeltOverTimeBehaviourController)               \
  X(SlowAttackDefenseBehaviourController)          \
  X(FrozenBehaviourController)                     \
  X(NecromancerBehaviourController)                \
  X(ExplodeAtTargetBehaviourController)            \
  X(JumpBackBehaviourController)                   \
  X(ReturnDamageBackBehaviourController)           \
  X(ForceShieldBehaviourController)                \
  X(FirstHitMultiplierBehaviourController)         \
  X(NinjaBehaviourController)                      \
  X(ReaperBehaviourController)                     \
  X(TurtleBehaviourController)                     \
  X(MagmaObstacleController)

namespace Game::DeterministicBattle::Controller {
#define BATTLE_DECLARE(Class) class Class;
BATTLE_ANNOUNCED_CLASSES(BATTLE_DECLARE)
#undef BATTLE_DECLARE
}  // namespace Game::DeterministicBattle::Controller

namespace Game::DeterministicBattle::View {

/// Told of every object that a player should see, inside the step that makes it: `Created` has an overload
/// for each class above. Nothing flows back: a battle whose creator ignores all calls has the same result.
class IDeterministicBattleViewCreator {
 public:
  virtual ~IDeterministicBattleViewCreator() = default;

#define BATTLE_CREATED(Class) virtual void Created(Controller::Class* controller) = 0;
  BATTLE_ANNOUNCED_CLASSES(BATTLE_CREATED)
#undef BATTLE_CREATED
};

/// Shows nothing.
class DeterministicBattleMockViewCreator final : public IDeterministicBattleViewCreator {
 public:
#define BATTLE_CREATED(Class) \
  void Created(Controller::Class* /*controller*/) override {}
  BATTLE_ANNOUNCED_CLASSES(BATTLE_CREATED)
#undef BATTLE_CREATED
};

namespace DeterministicBattleProjectileViewFactory {
/// Announces a projectile by its own class.
void CreateView(IDeterministicBattleViewCreator& creator, Controller::ProjectileController* projectile);
}  // namespace DeterministicBattleProjectileViewFactory

}  // namespace Game::DeterministicBattle::View
