// Which view shows what the simulation announces.

#include "game/battle/sim/BattleDragonController.h"
#include "game/battle/sim/IDeterministicBattleViewCreator.h"
#include "game/battle/sim/MapController.h"
#include "game/battle/sim/TeamController.h"
#include "game/battle/units/LaneObstacles.h"
#include "game/battle/units/dragons/AmbushBehaviours.h"
#include "game/battle/units/dragons/AreaAttackBehaviours.h"
#include "game/battle/units/dragons/AttackLoopBehaviours.h"
#include "game/battle/units/dragons/BombBehaviours.h"
#include "game/battle/units/dragons/DeathBehaviours.h"
#include "game/battle/units/dragons/DragonEffects.h"
#include "game/battle/units/dragons/ExplodeAtTargetBehaviourController.h"
#include "game/battle/units/dragons/ForcedMovementBehaviours.h"
#include "game/battle/units/dragons/HealthBehaviours.h"
#include "game/battle/units/dragons/LianaBehaviourController.h"
#include "game/battle/units/dragons/MovementBehaviours.h"
#include "game/battle/units/dragons/ProtectiveBehaviours.h"
#include "game/battle/units/dragons/SpecialHitBehaviours.h"
#include "game/battle/units/dragons/SummoningBehaviours.h"
#include "game/battle/units/dragons/TargetingBehaviours.h"
#include "game/battle/units/projectiles/SpecialProjectiles.h"
#include "game/battle/units/spells/EarthSpikes.h"
#include "game/battle/units/spells/SpellAreas.h"
#include "game/battle/units/spells/TornadoBehaviourController.h"
#include "game/battle/units/towers/DefenseEffects.h"
#include "game/battle/units/towers/EffectTowers.h"
#include "game/battle/units/towers/ShotTowers.h"
#include "game/battle/units/towers/SniperDefenseController.h"
#include "game/battle/units/towers/SupportTowers.h"
#include "game/battle/view/BattleViewsHelper.h"
#include "game/battle/view/ProjectileView.h"
#include "game/battle/view/dragons/AttackViews.h"
#include "game/battle/view/dragons/LifeViews.h"
#include "game/battle/view/dragons/MovementViews.h"
#include "game/battle/view/dragons/PhaseViews.h"
#include "game/battle/view/dragons/ProtectionViews.h"
#include "game/battle/view/dragons/StatusViews.h"
#include "game/battle/view/spells/BattleSpellView.h"
#include "game/battle/view/spells/ObstacleViews.h"
#include "game/battle/view/towers/BeamTowerViews.h"
#include "game/battle/view/towers/EffectTowerViews.h"
#include "game/creatures/stage/DeterministicBattleViewsManager.h"

namespace Game::DeterministicBattle::View {
namespace {

// ---- where a view is put ----

template <class V, class C>
void Alone(C* controller, const char* objectName) {
  Engine::Create(objectName)->Add<V>()->Init(controller);
}

template <class V>
void Tower(DefenseController* controller, const char* objectName) {
  Engine::Create(objectName)->Add<V>()->InitData(controller);
}

/// What is put on a unit without a view has nothing to be shown on.
template <class V>
void OnDragon(DragonBehaviourController* controller) {
  const Ref<BattleDragonView>& host = controller->GetDragon()->GetView();
  if (host && !host->IsDead()) host->GetObject()->Add<V>()->InitData(controller);
}

template <class V, class C>
void OnTower(C* controller) {
  if (const Ref<DefenseView>& host = controller->GetDefense()->GetView())
    host->GetObject()->template Add<V>()->InitData(controller);
}

// ---- the view of each class ----

// clang-format off
void Show(WorkerDefenseController* c)       { Tower<ProgressDefenseView>(c, "Worker Defense"); }
void Show(ManaDefenseController* c)         { Tower<ProgressDefenseView>(c, "Mana Defense"); }
void Show(CauldronDefenseController* c)     { Tower<CauldronDefenseView>(c, "Cauldron Defense"); }
void Show(InfernoDefenseController* c)      { Tower<InfernoDefenseView>(c, "Inferno Defense"); }
void Show(HealerDefenseController* c)       { Tower<HealerDefenseView>(c, "Healer Defense"); }
void Show(ShieldDefenseController* c)       { Tower<ShieldDefenseView>(c, "Shield Defense"); }
void Show(BowlerDefenseController* c)       { Tower<BowlerDefenseView>(c, "Bowler Defense"); }
void Show(ChainDefenseController* c)        { Tower<ChainDefenseView>(c, "Chain Defense"); }
void Show(SpawnerDefenseController* c)      { Tower<SpawnerDefenseView>(c, "Spawner Defense"); }
void Show(TripleArcherDefenseController* c) { Tower<TripleArcherDefenseView>(c, "TripleArcher Defense"); }
void Show(MachineGunDefenseController* c)   { Tower<MachineGunDefenseView>(c, "MachineGun Defense"); }
void Show(SniperDefenseController* c)       { Tower<SniperDefenseView>(c, "Sniper Defense"); }
void Show(SlowAttackDefenseBehaviourController* c) { OnTower<FreezerDefenseBehaviourView>(c); }

void Show(BattleDragonController* c) { Alone<BattleDragonView>(c, "Dragon"); }
void Show(BattleSpellController* c)  { Alone<BattleSpellView>(c, "Spell"); }

void Show(ProjectileController* c)  { Alone<ProjectileView>(c, "Projectile"); }
void Show(MeleeProjectileController*) {}
void Show(TripleArcherProjectileController* c)           { Alone<TripleArcherProjectileView>(c, "Triple Archer Projectile"); }
void Show(TripleArcherParabollicProjectileController* c) { Alone<TripleArcherProjectileView>(c, "Triple Archer Projectile"); }

void Show(MineController* c)          { Alone<MineView>(c, "Mine"); }
void Show(StoneController* c)         { Alone<StoneView>(c, "Stone"); }
void Show(BowlController* c)          { Alone<BowlView>(c, "Bowl"); }
void Show(EarthSpikesController* c)   { Alone<EarthSpikesView>(c, "EarthSpikes"); }
void Show(VenomObstacleController* c) { Alone<VenomObstacleView>(c, "Venom"); }
void Show(MagmaObstacleController* c) { Alone<MagmaObstacleView>(c, "Magma"); }

void Show(VenomSpellBehaviourController* c)        { Alone<SpellOnGroundObstacleView>(c, "Venom"); }
void Show(RageSpellBehaviourController* c)         { Alone<SpellOnGroundObstacleView>(c, "Rage"); }
void Show(ZapSpellBehaviourController* c)          { Alone<SpellOnGroundObstacleView>(c, "Zap"); }
void Show(RejuvenationSpellBehaviourController* c) { Alone<SpellOnGroundObstacleView>(c, "Rejuvenation"); }
void Show(TornadoSpellBehaviourController* c)      { Alone<SpellOnGroundObstacleView>(c, "Tornado"); }

void Show(SlowMovementBehaviourController* c) { OnDragon<FreezerBehaviourView>(c); }
void Show(FrozenBehaviourController* c)       { OnDragon<FreezerBehaviourView>(c); }
void Show(PoisonBehaviourController* c)       { OnDragon<EffectOnDragonBehaviorView>(c); }
void Show(TornadoBehaviourController* c)      { OnDragon<EffectOnDragonBehaviorView>(c); }
void Show(RejuvenationBehaviourController* c) { OnDragon<EffectOnDragonBehaviorView>(c); }
void Show(StunBehaviourController* c)         { if (c->ShowEffect()) OnDragon<EffectOnDragonBehaviorView>(c); }
void Show(RageMovementBehaviourController* c) { if (c->ShowEffect()) OnDragon<EffectOnDragonBehaviorView>(c); }

void Show(ArmourHealthBehaviourController* c)          { OnDragon<ArmourHealthBehaviourView>(c); }
void Show(AxeDamageBehaviourController* c)             { OnDragon<AxeDamageBehaviourView>(c); }
void Show(BombBehaviourController* c)                  { OnDragon<BombBehaviourView>(c); }
void Show(BullBehaviourController* c)                  { OnDragon<BullBehaviourView>(c); }
void Show(ChargedAttackBehaviourController* c)         { OnDragon<CannonBehaviourView>(c); }
void Show(ChopperBehaviourController* c)               { OnDragon<ChopperBehaviourView>(c); }
void Show(ExplodeAtTargetBehaviourController* c)       { OnDragon<ExplodeAtTargetBehaviourView>(c); }
void Show(FirstHitMultiplierBehaviourController* c)    { OnDragon<PhaseView>(c); }
void Show(FlamethrowerBehaviourController* c)          { OnDragon<FlamethrowerBehaviourView>(c); }
void Show(ForceShieldBehaviourController* c)           { OnDragon<ForceShieldBehaviourView>(c); }
void Show(GolemBehaviourController* c)                 { OnDragon<GolemBehaviourView>(c); }
void Show(GrowthBehaviourController* c)                { OnDragon<GrowthBehaviourView>(c); }
void Show(HydraBehaviourController* c)                 { OnDragon<HydraBehaviourView>(c); }
void Show(JumpBackBehaviourController* c)              { OnDragon<JumpBackBehaviourView>(c); }
void Show(KnightBehaviourController* c)                { OnDragon<KnightBehaviourView>(c); }
void Show(LianaBehaviourController* c)                 { OnDragon<LianaBehaviourView>(c); }
void Show(MeltOverTimeBehaviourController* c)          { OnDragon<MeltOverTimeBehaviourView>(c); }
void Show(NecromancerBehaviourController* c)           { OnDragon<NecromancerBehaviourView>(c); }
void Show(NinjaBehaviourController* c)                 { OnDragon<GhostView>(c); }
void Show(ReaperBehaviourController* c)                { OnDragon<ReaperBehaviourView>(c); }
void Show(ReturnDamageBackBehaviourController* c)      { OnDragon<ReturnDamageBackBehaviourView>(c); }
void Show(SpecialDeathAnimationBehaviourController* c) { OnDragon<SpecialDeathAnimationBehaviourView>(c); }
void Show(TurtleBehaviourController* c)                { OnDragon<TurtleBehaviourView>(c); }
void Show(TeslaBehaviourController* c)                 { OnDragon<LightningBehaviourView>(c); }
void Show(ElectricChainBehaviourController* c)         { OnDragon<LightningBehaviourView>(c); }
void Show(WaveBehaviourController* c)                  { OnDragon<WaveBehaviourView>(c); }
void Show(TargetCastleOnlyBehaviourController* c)      { OnDragon<BombBehaviourView>(c); }
void Show(InvulnerableChargeMovementBehaviourController* c) { OnDragon<InvulnerableChargeMovementBehaviourView>(c); }
// clang-format on

// ---- objects that are announced as one of their base classes ----

template <class C>
constexpr bool kIsGeneric =
    std::same_as<C, BaseBehaviorController> || std::same_as<C, DragonBehaviourController> ||
    std::same_as<C, SpellBehaviourController> || std::same_as<C, ObstacleController> ||
    std::same_as<C, DefenseController>;

template <class C, class Base>
bool ShowAs([[maybe_unused]] Base* object) {
  if constexpr (std::derived_from<C, Base> && !kIsGeneric<C>) {
    if (C* fitting = dynamic_cast<C*>(object)) return Show(fitting), true;
  }
  return false;
}

/// The first class of the announcer's list that fits decides. So a frozen dragon counts as stunned here.
/// The last three are never announced under their own class.
template <class Base>
bool ShowByItsClass(Base* object) {
#define BATTLE_SHOW_AS(Class) ShowAs<Class>(object) ||
  return BATTLE_ANNOUNCED_CLASSES(BATTLE_SHOW_AS) ShowAs<TeslaBehaviourController>(object) ||
         ShowAs<ElectricChainBehaviourController>(object) || ShowAs<WaveBehaviourController>(object);
#undef BATTLE_SHOW_AS
}

class DeterministicBattleViewCreator final : public IDeterministicBattleViewCreator {
 public:
#define BATTLE_CREATED(Class)                \
  void Created(Class* controller) override { \
    Create(controller);                      \
  }
  BATTLE_ANNOUNCED_CLASSES(BATTLE_CREATED)
#undef BATTLE_CREATED

 private:
  template <class C>
  static void Create(C* controller) {
    if (DeterministicBattleViewsManager::IsViewCreationDisabled()) return;
    // An exception would cut the simulation's step short on this device alone.
    Engine::Guarded("making a battle's view", [controller] {
      if constexpr (!kIsGeneric<C>) {
        Show(Engine::Require(controller));
      } else if constexpr (!std::same_as<C, DefenseController>) {
        ShowByItsClass(controller);
      } else if (!ShowByItsClass(controller)) {
        Tower<DefenseView>(controller, "Defense");
      }
    });
  }
};

// ---- catching up ----

void AnnounceMap(MapController& map, bool onlyUnseen) {
  IDeterministicBattleViewCreator& creator = BattleViewsHelper::GetDeterministicBattleViewCreator();
  const auto announce = [&](auto* object, bool hasView) {
    const bool isDue = !onlyUnseen || !hasView;
    if (isDue) creator.Created(object);
    return isDue;
  };
  const auto announceUnit = [&](auto* unit) {
    const bool isNew = announce(unit, static_cast<bool>(unit->GetView()));
    for (BaseBehaviorController* behaviour : unit->GetModel()->GetBehaviours())
      announce(behaviour, behaviour->HasView());
    for (BaseBehaviorController* behaviour : unit->GetModel()->GetBehavioursToAdd())
      announce(behaviour, behaviour->HasView());
    return isNew;
  };

  for (BattleLaneController* lane : map.GetLanes()) {
    for (BattleDragonController* dragon : lane->GetDragons()) {
      // The view alone is told the state: setting it again would restart the dragon's attack.
      if (announceUnit(dragon) && dragon->GetView()) dragon->GetView()->UpdateState(dragon->GetState());
    }
    for (ObstacleController* obstacle : lane->GetObstacles()) {
      // A stone stands in two lanes.
      if (obstacle->GetLane() == lane) announce(obstacle, obstacle->HasView());
    }
    std::ranges::for_each(lane->GetSpells(), announceUnit);
  }
  for (const TeamController* team : map.GetTeams()) {
    for (DefenseController* tower : team->GetDefenses()) {
      if (tower) announce(tower, static_cast<bool>(tower->GetView()));
    }
  }
}

}  // namespace

IDeterministicBattleViewCreator& BattleViewsHelper::GetDeterministicBattleViewCreator() {
  static DeterministicBattleViewCreator creator;
  return creator;
}

void BattleViewsHelper::CreateViews(MapController& map) {
  AnnounceMap(map, false);
}

void BattleViewsHelper::CreateNotSpawnedViews(MapController& map) {
  AnnounceMap(map, true);
}

}  // namespace Game::DeterministicBattle::View
