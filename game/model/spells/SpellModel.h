#pragma once

#include <string_view>
#include <vector>

#include "game/model/base/EntityDictionary.h"
#include "game/model/cards/LevelRowDictionary.h"
#include "game/model/cards/UnitBaseModel.h"

namespace KT::Model::Game::Spells {

using Dragons::DragonStatPoints;
namespace DragonTypes = Dragons::DragonTypes;

/// How a spell works in battle. Times are milliseconds, distances have 100 units to a tile.
struct SpellBehaviorSetModel : Base::BaseModel {
  enum class ESpellAttackType : int { COLUMN, LANE, AREA, MIDDLE_TILE };

  std::string BehaviorSet;
  /// Projectiles fly straight instead of in an arc.
  bool LinearBehaviour = false;
  Fix64 ProjectileSpeed;
  /// From the middle of the spell's area to its edges, along and across the lanes.
  int HitSegment = 0;
  int HitSegmentY = 0;
  int DeployTime = 0;
  int BoostFactor = 0;
  int Time1 = 0;
  int ExitTime = 0;
  bool IsObstacle = false;
  int Distance = 0;
  /// Units that the spell brings into battle, and their kind.
  int Group = 0;
  std::string DragonSpawned;
  // Texts and their keys for the card screens.
  std::string CastleEffectLoc;
  std::string TargetingLoc;
  std::string AreaSizeLoc;
  std::string TypeLoc;
  std::string TintDragonColor;
  DragonTypes::MovementTargetingType TargetingType = DragonTypes::MovementTargetingType::Ground;
  DragonTypes::CastleTargetingingType CastleTargetingType = DragonTypes::CastleTargetingingType::None;
  // Names of effects. The first attack effect also names the card's pictures.
  std::string FXImpact;
  std::vector<std::string> FXAttack;
  std::vector<std::string> FXSpecials;
  std::vector<std::string> FXSpellArea;
  std::vector<std::string> FXDeployArea;
  std::string FXGround;
  std::string FXGroundCastle;

  ESpellAttackType GetSpellAttackType() const;
  // In whole units of the scene.
  float GetEngineHitSegment() const;
  float GetEngineHitSegmentY() const;
  /// Seconds.
  static Fix64 EngineTime(int milliseconds) { return Fix64(milliseconds) / 1000; }
};

class SpellBehaviorSetDictionary : public Model::Base::EntityDictionary<SpellBehaviorSetModel> {
 public:
  /// The first row of that name, or null.
  const SpellBehaviorSetModel* FindByBehaviorSet(std::string_view behaviorSet) const;
};

/// What a spell does at one card level.
struct SpellLevelsModel : Base::BaseModel {
  /// The behaviour that the row belongs to.
  std::string Behavior;
  int Level = 0;
  Fix64 SpellAttack;
  Fix64 SpellAttackCastle;
  // Milliseconds.
  int SpellDuration = 0;
  int SpellDurationCastle = 0;
  int HP = 0;
  /// The level of units that the spell brings into battle.
  int StartLevel = 0;
  /// Shown only: the value, and the most it can reach.
  std::vector<int> DPS;
};

using SpellLevelsModelDictionary = LevelRowDictionary<SpellLevelsModel>;

/// A spell card.
struct SpellModel : User::UnitBaseModel {
  int Level = 0;
  bool AdjLane = false;
  std::string LeagueID;
  /// The computer opponent casts the spell on at least so many units, each with a value in this range.
  int AINumberCondition = 0;
  int AIValueConditionMin = 0;
  int AIValueConditionMax = 0;

  /// How the spell works. A spell whose row is missing has one with neutral values.
  const SpellBehaviorSetModel& GetBehaviorSetModel() const { return *_behaviorSetModel; }
  DragonTypes::CastleTargetingingType GetCastleTargetingType() const {
    return _behaviorSetModel->CastleTargetingType;
  }
  DragonTypes::MovementTargetingType GetTargetingType() const override {
    return _behaviorSetModel->TargetingType;
  }
  int GetDeployTime() const override { return _behaviorSetModel->DeployTime; }
  int GetMaxLevel() const override;
  std::string GetFeedScreenPath() const override { return "ENV_SceneSpells_01"; }
  std::string GetThumbnailName() const override { return GetPictureName("_portrait"); }
  std::string GetVuzazozuzar3DModel() const override { return GetPictureName("_view"); }
  void Link(const GameData& gameData) override;

  using UnitBaseModel::GetBaseStat;
  /// 0 where the level has no row; -1 for a stat that spells don't have.
  Fix64 GetBaseStat(DragonStatPoints::EUnitStatType statType, int level) const;

 private:
  static const SpellBehaviorSetModel kNeutralBehaviorSet;

  std::string GetPictureName(const char* suffix) const;

  const SpellBehaviorSetModel* _behaviorSetModel = &kNeutralBehaviorSet;
};

/// The spells, their behaviours and their levels. The first match counts; null means none.
class SpellModelDictionary : public Model::Base::EntityDictionary<SpellModel> {
 public:
  SpellBehaviorSetDictionary SpellBehaviorSet;
  SpellLevelsModelDictionary SpellLevels;

  const SpellModel* FindBySpellType(std::string_view spellType) const;
  const SpellModel* FindByBuildingId(int habitatId) const;
  /// The spells of the collection that unlock in a league. Those that are announced only may be left out.
  std::vector<const SpellModel*> FindByLeague(int leagueIndex, bool getComingSoon) const;
  int GetTotalNumber() const;
};

}  // namespace KT::Model::Game::Spells
