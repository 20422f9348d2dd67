#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/model/base/BaseModel.h"
#include "game/model/base/EntityDictionary.h"
#include "game/model/battle/DeterministicBattleUtils.h"

namespace KT::Model::Game::ZIZCombat {

enum class TargetingUnitType : int { Player, Enemy };
BOOST_DESCRIBE_ENUM(TargetingUnitType, Player, Enemy)

enum class ExplodeEffectType : int { Freeze, Heal, Damage };
BOOST_DESCRIBE_ENUM(ExplodeEffectType, Freeze, Heal, Damage)

/// How a dragon or tower behaves in battle. Cards share rows by name. What a column means depends on the
/// abilities that the name stands for; times are milliseconds, and distances have 100 units to a tile.
struct ZIZBehaviorSetModel : Base::BaseModel {
  using MovementTargetingType = Dragons::DragonTypes::MovementTargetingType;

  std::string BehaviorSet;
  /// The kinds of dragons that a party card deploys, and how many of each.
  std::vector<std::string> PartyBehavior;
  std::vector<int> PartyGroup;
  int Duration = 0;
  MovementTargetingType MovementType = MovementTargetingType::Ground;
  MovementTargetingType TargetingType = MovementTargetingType::Ground;
  MovementTargetingType DamagingType = MovementTargetingType::Ground;

  Fix64 HP;
  Fix64 HP2;
  Fix64 Attack;
  Fix64 AttackCastle;
  Fix64 HealAmount;
  Fix64 Damage;
  Fix64 DamageCap;
  Fix64 CastleDamage;
  Fix64 ExplosionDamage;
  Fix64 DeathDamage;
  Fix64 RollingDamage;

  int Amount = 0;
  int Group = 0;
  int VerticalGroup = 0;
  int StartLevel = 0;
  int DeployTime = 0;
  int Range = 0;
  int Speed = 0;
  int AttackSpeed = 0;
  /// Shown only: the value, and the most it can reach.
  std::vector<int> DPS;

  /// Above 0, some values grow by this factor with each level instead of by the card's rarity.
  Fix64 LevelMP;
  Fix64 MP1;
  Fix64 FreezeFactor;
  Fix64 CastleMP1;
  Fix64 SpeedMP;
  Fix64 ChargeDamageMP;

  bool AdjLane = false;
  bool SpawnOnSameLane = false;
  bool IgnoreNeighbours = false;
  bool ThrowProjectiles = false;
  bool Stun = false;

  int Time1 = 0;
  int Time2 = 0;
  int Time3 = 0;
  int ChargeTime = 0;
  int FreezeTime = 0;
  int SpawnTime = 0;
  int HealTime = 0;
  int CastleTime = 0;
  int StunTime = 0;
  int RechargeDelay = 0;
  int Delay = 0;
  int Targets = 0;

  /// The kind of dragon that this unit brings into battle.
  std::string DragonSpawned;
  int Distance1 = 0;
  int Distance2 = 0;
  int RollingDistance = 0;
  int PullRange = 0;
  TargetingUnitType TargetType = TargetingUnitType::Player;
  ExplodeEffectType ExplodeType = ExplodeEffectType::Freeze;
  int HitSegment = 0;
  bool ParabolicBehaviour = false;
  int ProjectileSpeed = 0;
  /// Degrees.
  int ProjectileFiringAngle = 0;
  bool OnContact = false;
  bool OnCastleContact = false;
  bool ExplodeAtDead = false;
  int LifeCycle = 0;
  int ContinuosDamageTicksPerSec = 0;
  int ChargeDistance = 0;
  int Pushback = 0;
  int AttackDistanceMin = 0;
  int AttackDistanceMax = 0;
  int AttackMinTiles = 0;
  int AttackMaxTiles = 0;

  // Localisation keys of what the card screens tell.
  std::string MovementLoc;
  std::string TargetingLoc;
  std::string RangeLoc;
  std::string AreaSizeLoc;
  std::string StunLoc;
  std::string TypeLoc;

  /// Kinds of dragons whose assets are loaded with this unit.
  std::vector<std::string> FxLoadDragons;
  // Names of effects and meshes.
  std::string FXCharge;
  std::string FXChargeUp;
  std::string FXImpact;
  std::string FXCastleImpact;
  std::string FXAttack;
  std::string FXFirstHit;
  std::string FXDeploy;
  std::vector<std::string> FXSpecials;
  std::vector<std::string> FXSpecialImpacts;
  std::vector<std::string> SpecialMeshes;
  std::string FXDie;
  std::string FXSpawn;

  // In units of the scene, and in seconds.
  Fix64 GetEngineSpeed() const { return Speed * kGameToEngineWidth; }
  Fix64 GetEngineRange() const { return Range * kGameToEngineWidth; }
  Fix64 GetEngineAttackSpeed() const { return EngineTime(AttackSpeed); }
  /// In tiles.
  static Fix64 EngineDistance(int distance) { return Fix64(distance) / 100; }
  static Fix64 EngineTime(int milliseconds) { return Fix64(milliseconds) / 1000; }

 private:
  static constexpr Fix64 kGameToEngineWidth =
      ::Game::DeterministicBattle::DeterministicBattleUtils::kGameToEngineWidth;
};

/// Stands in where a card names a row that doesn't exist.
extern const ZIZBehaviorSetModel kNeutralBehaviorSet;

class ZIZBehaviorSetDictionary : public Model::Base::EntityDictionary<ZIZBehaviorSetModel> {
 public:
  /// The first row of that name, or null.
  const ZIZBehaviorSetModel* FindByBehaviorSet(std::string_view behaviorSet) const;
};

}  // namespace KT::Model::Game::ZIZCombat
