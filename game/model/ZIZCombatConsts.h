#pragma once

/// Names by which the configuration and the battle know each other's parts.
namespace KT::ZIZCombatConsts {

/// Behaviours of spells.
inline constexpr char SpellFireball[] = "Fireball";
inline constexpr char SpellArrows[] = "Arrows";
inline constexpr char SpellEarthSpikes[] = "EarthSpikes";
inline constexpr char SpellEarthSpikesArrows[] = "EarthSpikesArrows";
inline constexpr char SpellVenom[] = "Venom";
inline constexpr char SpellRage[] = "Rage";
inline constexpr char SpellZap[] = "Zap";
inline constexpr char SpellTornado[] = "Tornado";
inline constexpr char SpellFreeSpawn[] = "FreeSpawn";
inline constexpr char SpellStone[] = "Stone";
inline constexpr char SpellMirror[] = "Mirror";
inline constexpr char SpellRejuvenation[] = "Rejuvenation";

/// Behaviours and abilities of dragons.
inline constexpr char DragonFrosty[] = "Frosty";
inline constexpr char DragonLaBomba[] = "LaBomba";
inline constexpr char DragonMissile[] = "Missile";
inline constexpr char DragonWaterlings[] = "Waterlings";
inline constexpr char DragonWaterlingSwarm[] = "WaterlingSwarm";
inline constexpr char DragonIceling[] = "Iceling";
inline constexpr char DragonHelishark[] = "Helishark";
inline constexpr char DragonShroomy[] = "Shroomy";
inline constexpr char DragonPyro[] = "Pyro";
inline constexpr char DragonDracannon[] = "Dracannon";
inline constexpr char DragonBubble[] = "Bubble";
inline constexpr char DragonSlug[] = "Slug";
inline constexpr char DragonKnights[] = "Knights";
inline constexpr char DragonSpike[] = "Spike";
inline constexpr char DragonT34[] = "T-34";
inline constexpr char DragonBomber[] = "Bomber";
inline constexpr char DragonSnowball[] = "Snowball";
inline constexpr char DragonBulldozer[] = "Bulldozer";
inline constexpr char DragonOcean[] = "Ocean";
inline constexpr char DragonUFO[] = "UFO";
inline constexpr char DragonBeehive[] = "Beehive";
inline constexpr char DragonBoxer[] = "Boxer";
inline constexpr char DragonIceTea[] = "IceTea";
inline constexpr char DragonColossus[] = "Colossus";
inline constexpr char DragonLiana[] = "Liana";
inline constexpr char DragonFireSpirit[] = "FireSpirit";
inline constexpr char DragonHydra[] = "Hydra";
inline constexpr char DragonFirstHitMP[] = "FirstHitMP";
inline constexpr char DragonFreeze[] = "Freeze";
inline constexpr char DragonLaneFree[] = "LaneFree";
inline constexpr char DragonHitBlock[] = "HitBlock";
inline constexpr char DragonElectricChain[] = "ElectricChain";
inline constexpr char DragonElectrode[] = "Electrode";
inline constexpr char DragonEnrage[] = "Enrage";
inline constexpr char DragonHealer[] = "Healer";
inline constexpr char DragonMeltOverTime[] = "MeltOverTime";
inline constexpr char DragonGroundBurn[] = "GroundBurn";
inline constexpr char DragonNinja[] = "Ninja";
inline constexpr char DragonReaper[] = "Reaper";
inline constexpr char DragonShuriken[] = "Shuriken";
inline constexpr char DragonOldSpike[] = "OldSpike";
inline constexpr char DragonStalker[] = "Stalker";
inline constexpr char DragonVampire[] = "Vampire";
inline constexpr char DragonTurtle[] = "Turtle";
inline constexpr char DragonRetarget[] = "Retarget";
inline constexpr char DragonNotLockCastle[] = "NotLockCastle";
inline constexpr char DragonTesla[] = "Tesla";
inline constexpr char DragonCoral[] = "Coral";
inline constexpr char DragonWave[] = "Wave";
inline constexpr char DragonFugu[] = "Fugu";
inline constexpr char DragonValkyrie[] = "Valkyrie";
inline constexpr char DragonSpecialDeathAnimation[] = "SpecialDeathAnimation";
inline constexpr char DragonThrowProjectilesBehav[] = "ThrowProjectiles";
inline constexpr char DragonTargetCastleOnlyBehav[] = "TargetCastleOnly";
inline constexpr char DragonIgnoreNeighboursBehav[] = "IgnoreNeighbours";

/// Behaviours of defences.
inline constexpr char DefenseCatapult[] = "Catapult";
inline constexpr char DefenseMojito[] = "Mojito";
inline constexpr char DefenseCauldron[] = "Cauldron";
inline constexpr char DefenseInferno[] = "Inferno";
inline constexpr char DefenseWorker[] = "Worker";
inline constexpr char DefenseMana[] = "Mana";
inline constexpr char DefenseTesla[] = "Tesla";
inline constexpr char DefenseMachineGun[] = "MachineGun";
inline constexpr char DefenseArcher[] = "Archer";
inline constexpr char DefenseCannon[] = "Cannon";
inline constexpr char DefenseTripleArcher[] = "TripleArcher";
inline constexpr char DefenseRangedSpawner[] = "RangedSpawner";
inline constexpr char DefenseMeleeSpawner[] = "MeleeSpawner";
inline constexpr char DefenseShield[] = "Shield";
inline constexpr char DefenseBowler[] = "Bowler";
inline constexpr char DefenseHealer[] = "Healer";
inline constexpr char DefenseSniper[] = "Sniper";

/// Keys of the battle's global values.
inline constexpr char GlobalsNormalGameTime[] = "NormalGameTime";
inline constexpr char GlobalsSuddenDeathTime[] = "SuddenDeathTime";
inline constexpr char GlobalsDefenceDistanceToXY[] = "DefenceDistanceToXY";
inline constexpr char GlobalsDistanceToXY[] = "DistanceToXY";
inline constexpr char GlobalsInitialMana[] = "InitialMana";
inline constexpr char GlobalsManaMax[] = "ManaMax";
inline constexpr char GlobalsFlag1HealthPercentage[] = "Flag1HealthPercentage";
inline constexpr char GlobalsFlag2HealthPercentage[] = "Flag2HealthPercentage";
inline constexpr char GlobalsFlag3HealthPercentage[] = "Flag3HealthPercentage";
inline constexpr char GlobalsManaRefillRate[] = "ManaRefillRate";
inline constexpr char GlobalsManaRefillMP[] = "ManaRefillMP";
inline constexpr char GlobalsActivateManaMPTime[] = "ActivateManaMPTime";
inline constexpr char GlobalsDefenseExplosionDamage[] = "DefenseExplosionDamage";
inline constexpr char GlobalsDefenseManaCost1[] = "DefenseManaCost1";
inline constexpr char GlobalsDefenseManaCost2[] = "DefenseManaCost2";
inline constexpr char GlobalsDefenseManaCost3[] = "DefenseManaCost3";
inline constexpr char GlobalsLoadDefenseCost[] = "LoadDefenseCost";
inline constexpr char GlobalsDefenseDeployTime[] = "DefenseDeployTime";
inline constexpr char GlobalsTournamentCardLevelCommon[] = "TournamentCardLevelCommon";
inline constexpr char GlobalsTournamentCardLevelRare[] = "TournamentCardLevelRare";
inline constexpr char GlobalsTournamentCardLevelEpic[] = "TournamentCardLevelEpic";
inline constexpr char GlobalsTournamentCardLevelLegendary[] = "TournamentCardLevelLegendary";
inline constexpr char GlobalsTournamentCardLevelDefault[] = "TournamentCardLevelDefault";
inline constexpr char GlobalsCommonCardMaxLevel[] = "CommonCardMaxLevel";
inline constexpr char GlobalsRareCardMaxLevel[] = "RareCardMaxLevel";
inline constexpr char GlobalsEpicCardMaxLevel[] = "EpicCardMaxLevel";
inline constexpr char GlobalsLegendaryCardMaxLevel[] = "LegendaryCardMaxLevel";

/// Keys of the battle's global values that choose what a battle logs.
inline constexpr char BattleLoggingAutoTest[] = "BattleLoggingAutoTest";
inline constexpr char BattleLoggingDovuzoVA[] = "BattleLoggingDovuzoVA";
inline constexpr char BattleLoggingClient[] = "BattleLoggingClient";
inline constexpr char BattleLoggingPhoton[] = "BattleLoggingPhoton";

}  // namespace KT::ZIZCombatConsts
