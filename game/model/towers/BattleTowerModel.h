#pragma once

#include <string_view>
#include <vector>

#include "game/model/base/EntityDictionary.h"
#include "game/model/cards/LevelRowDictionary.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"

namespace KT::Model::Game::BattleTowers {

using Dragons::DragonStatPoints;
namespace DragonTypes = Dragons::DragonTypes;

enum class DefenseType : int {
  Archer,
  Cannon,
  Catapult,
  Mojito,
  Mana,
  Cauldron,
  Inferno,
  Worker,
  MachineGun,
  Chain
};
BOOST_DESCRIBE_ENUM(DefenseType, Archer, Cannon, Catapult, Mojito, Mana, Cauldron, Inferno, Worker,
                    MachineGun, Chain)

/// A defence card: a tower that stands on the board.
struct BattleTowerModel : User::UnitBaseModel {
  int Level = 0;
  int LeagueUnlocked = 0;
  /// The tower's asset, which also names its portrait.
  std::string AssetTowerName;
  int ProjectileSpeed = 0;
  std::string AssetProjectileName;
  /// Degrees.
  int FiringAngle = 0;
  BattleTowers::DefenseType DefenseType = BattleTowers::DefenseType::Archer;
  std::string LeagueID;

  /// How the tower behaves in battle. A tower whose row is missing has one with neutral values.
  const ZIZCombat::ZIZBehaviorSetModel& GetBehaviorSetModel() const { return *_behaviorSetModel; }
  DragonTypes::MovementTargetingType GetTargetingType() const override {
    return _behaviorSetModel->TargetingType;
  }
  int GetDeployTime() const override { return _behaviorSetModel->DeployTime; }
  int GetMaxLevel() const override;
  std::string GetFeedScreenPath() const override { return "ENV_SceneDefences_01"; }
  std::string GetThumbnailName() const override { return AssetTowerName + "_portrait"; }
  std::string GetVuzazozuzar3DModel() const override { return AssetBuildmapName; }
  void Link(const GameData& gameData) override;

  using UnitBaseModel::GetBaseStat;
  /// 0 where the level has no row, and for a stat that towers don't have.
  Fix64 GetBaseStat(DragonStatPoints::EUnitStatType statType, int level) const;

 private:
  const ZIZCombat::ZIZBehaviorSetModel* _behaviorSetModel = &ZIZCombat::kNeutralBehaviorSet;
};

/// What a tower does at one card level. Times are milliseconds.
struct BattleTowerSpecialDefensesModel : Base::BaseModel {
  /// The type of the towers that the row belongs to.
  std::string Behavior;
  int Level = 0;
  int StunTime = 0;
  int HealTime = 0;
  Fix64 HealAmount;
  Fix64 Amount;
  int ProductionTime = 0;
  Fix64 ProductionAmount;
  Fix64 Attack;
  /// The level of units that the tower brings into battle.
  int UnitLevel = 0;
  int RechargeTime = 0;
  Fix64 RechargeAmount;
  Fix64 ShieldHP;
  /// Shown only: the value, and the most it can reach.
  std::vector<int> DPS;
};

using BattleTowerSpecialDefensesModelDictionary = LevelRowDictionary<BattleTowerSpecialDefensesModel>;

/// The order in which the tower at one place of the castle would look at lanes. No sheet has such rows.
struct BattleTowerDefensesTargetingModel : Base::BaseModel {
  int PositionId = 0;
  std::vector<int> Prio1, Prio2, Prio3, Prio4;
};

/// The towers, their behaviours and their levels. The first match counts; null means none.
class BattleTowerModelDictionary : public Model::Base::EntityDictionary<BattleTowerModel> {
 public:
  ZIZCombat::ZIZBehaviorSetDictionary ZIZBehaviorSet;
  BattleTowerSpecialDefensesModelDictionary BattleTowerSpecialDefenses;

  const BattleTowerModel* FindByTowerID(std::string_view towerId) const;
  const BattleTowerModel* FindByDefenseType(DefenseType defenseType) const;
  const BattleTowerModel* FindByBuildingId(int habitatId) const;
  // The towers of the collection that alliance tiers unlock. Those that are announced only may be left out.
  std::vector<const BattleTowerModel*> FindByAllianceTierId(int allianceTier, bool getComingSoon) const;
  /// Tiers above the lower and up to the upper bound.
  std::vector<const BattleTowerModel*> FindByAllianceTierIdMinAndMax(int minAllianceTier, int maxAllianceTier,
                                                                     bool getComingSoon) const;
  int GetTotalNumber() const;
};

}  // namespace KT::Model::Game::BattleTowers
