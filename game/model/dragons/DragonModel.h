#pragma once

#include <string_view>
#include <vector>

#include "game/model/base/EntityDictionary.h"
#include "game/model/battle/FPoint2D.h"
#include "game/model/buildings/BuildingType.h"
#include "game/model/cards/DragonCardModel.h"
#include "game/model/cards/UnitBaseModel.h"
#include "game/model/combat/ZIZBehaviorSetModel.h"

namespace KT::Model::Game::Dragons {

/// A dragon card.
struct DragonModel : User::UnitBaseModel {
  using EUnitStatType = DragonStatPoints::EUnitStatType;
  using MovementTargetingType = DragonTypes::MovementTargetingType;

  // Sizes of the model in battle, and on the map and the card screens.
  float BattleScale = 0;
  float HabitatScale = 0;
  float PositionX = 0;
  float PositionY = 0;
  float PositionZ = 0;
  /// The bundle of the building that houses the dragon.
  std::string AssetName;
  std::string AssetNameHabitatLocked;
  /// What the names of the dragon's bundle and pictures begin with.
  std::string PathFile;
  bool IsRanged = false;
  /// In game units.
  int Radius = 0;
  int Weight = 0;
  float HealthbarOffsetY = 0;
  float HealthbarOffsetX = 0;
  float HealthbarSize = 0;
  std::vector<float> ShadowSize;
  float BattleFlyingHeight = 0;
  Buildings::BuildingType BuildingType{};

  // What the computer opponent reasons with.
  std::vector<DragonTypes::Role> RoleList;
  std::vector<std::string> PropertiesList;
  std::vector<std::string> GreatAgainstList;
  std::vector<std::string> GoodAgainstList;
  std::vector<std::string> OKAgainstList;
  std::vector<std::string> PoorAgainstList;
  std::vector<std::string> Combos;
  int ThreatSolo = 0;
  int ThreatGroup = 0;
  int ThreatMultiLane = 0;

  // Where the dragons of one card stand, in fifths of a tile.
  std::vector<int> BattleOffsetX;
  std::vector<int> BattleOffsetY;
  std::string LeagueID;

  /// How the dragon behaves in battle. A dragon whose row is missing has one with neutral values.
  const ZIZCombat::ZIZBehaviorSetModel& GetBehaviorSetModel() const { return *_behaviorSetModel; }
  MovementTargetingType GetMovementType() const { return _behaviorSetModel->MovementType; }
  MovementTargetingType GetDamagingType() const { return _behaviorSetModel->DamagingType; }
  MovementTargetingType GetTargetingType() const override { return _behaviorSetModel->TargetingType; }
  int GetDeployTime() const override { return _behaviorSetModel->DeployTime; }
  std::string GetFeedScreenPath() const override { return "ENV_FeedScreenNature_01"; }
  std::string GetThumbnailName() const override;
  std::string GetDragonBundle() const { return PathFile; }
  std::string GetAnimationsBundle() const { return PathFile + "_Animators"; }
  std::string GetEggThumbnailName() const { return PathFile + "_egg_portrait"; }
  std::string GetEggPrefabName() const;
  std::shared_ptr<UnitBaseModel> Clone() const override;
  std::string ToString() const override;
  void Link(const GameData& gameData) override;

  /// Empty when the two lists of offsets differ in length.
  std::vector<::Game::DeterministicBattle::FPoint2D> GetPositionOffsetList() const;
  /// In units of the scene, rounded down.
  int GetEngineRadius() const;

  int GetNumberOfDragonsToInstantiate() const override;
  // A party card deploys dragons of several kinds. For any other card both lists are empty.
  const std::vector<std::string>& GetPartyBehaviors() const { return _behaviorSetModel->PartyBehavior; }
  const std::vector<int>& GetPartyGroup() const { return _behaviorSetModel->PartyGroup; }
  int GetNumberOfDragonsParty(int unitNumber) const;
  std::string GetDragonBehaviorParty(int unitNumber) const;
  /// The next dragon of a formation: call it once for each, with counters that start at 0 and 1.
  const DragonModel* GetDragonModelFromParty(const std::vector<std::string>& partyBehaviors,
                                             const std::vector<int>& partyGroup, int& groupIndex,
                                             int& countDragons) const;

  /// The value at the first level; -1 for a stat that dragons don't have.
  Fix64 GetBaseStat(EUnitStatType statType) const override;
  Fix64 GetBaseStat(EUnitStatType statType, int level) const;
  /// The value at the first level, grown by the card's rarity or by a factor.
  Fix64 GetDynamicStat(EUnitStatType statType, int level) const;
  Fix64 GetDynamicStat(EUnitStatType statType, Fix64 multiplier, int level) const;

 private:
  const ZIZCombat::ZIZBehaviorSetModel* _behaviorSetModel = &ZIZCombat::kNeutralBehaviorSet;
};

/// The dragons, and the levelling table of cards of every kind. The first match counts; null means none.
class DragonModelDictionary : public Model::Base::EntityDictionary<DragonModel> {
 public:
  DragonCardModelDictionary DragonCards;

  const DragonModel* FindByBuildingId(int habitatId) const;
  const DragonModel* FindByName(std::string_view dragonName) const { return FindByCreatureType(dragonName); }
  const DragonModel* FindByCreatureType(std::string_view dragonType) const;
  const DragonModel* FindByNumber(int number) const;
  std::vector<const DragonModel*> FindByRarity(DragonTypes::Rarity rarity) const;
  const DragonModel* FindByRarityAndLeague(DragonTypes::Rarity rarity, std::string_view leagueId) const;
  /// The dragons of the collection that unlock in a league. Those that are announced only may be left out.
  std::vector<const DragonModel*> FindByLeague(int leagueIndex, bool getComingSoon) const;
  int GetTotalNumber() const;
};

}  // namespace KT::Model::Game::Dragons
