#pragma once

#include <memory>
#include <string>

#include "framework/core/math/Fix64.h"
#include "game/model/base/BaseModel.h"
#include "game/model/cards/DragonStatPoints.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game {

class GameData;

namespace User {

using Dragons::DragonStatPoints;
namespace DragonTypes = Dragons::DragonTypes;

/// What dragon, spell and tower cards have in common; leagues of the ladder derive from it too.
struct UnitBaseModel : Base::BaseModel {
  /// Localisation keys of the name and the description.
  std::string FriendlyName;
  std::string Description;
  /// The card's name in decks, in owned cards and in lookups.
  std::string Type;
  /// The league in which the card unlocks.
  int LeagueIndex = 0;
  /// The alliance tier that unlocks the card.
  int AllianceTier = 0;
  bool IsComingSoon = false;
  int Number = 0;
  /// Whether the card belongs to the collection.
  bool ShowUnit = false;
  DragonTypes::Rarity Rarity = DragonTypes::Rarity::Common;
  /// The name of the row that says how the card behaves in battle.
  std::string BehaviorSet;
  std::string TrackingName;
  /// The building of the map that houses the card.
  int BuildingId = 0;
  /// 0 or less means none.
  int BuildingModelId = 0;
  std::string AssetBuildmapName;
  float ScaleBuildmapAsset = 0;
  int ManaCost = 0;
  /// Milliseconds.
  int FirstAttackSpeed = 0;
  std::string AttackSound;
  std::string AttackImpactSound;
  std::string SpawnSound;
  std::string ChargeSound;
  [[no_unique_address]] DragonStatPoints Stats;

  UnitBaseModel() = default;
  virtual ~UnitBaseModel() = default;

  const std::string& GetName() const { return Type; }
  /// Seconds.
  Fix64 GetEngineDeployTime() const { return Fix64(GetDeployTime()) / 1000; }
  bool IsTargetingGround() const { return Targets(DragonTypes::MovementTargetingType::Ground); }
  bool IsTargetingFlying() const { return Targets(DragonTypes::MovementTargetingType::Flying); }
  bool IsTargetingCastle() const { return Targets(DragonTypes::MovementTargetingType::Castle); }
  bool IsTargetingAll() const { return GetTargetingType() == DragonTypes::MovementTargetingType::All; }

  /// Whether the player can collect the card. Cards that are announced only may count or not.
  bool IsInCollection(bool withComingSoon) const;

  virtual int GetMaxLevel() const;
  virtual DragonTypes::MovementTargetingType GetTargetingType() const {
    return DragonTypes::MovementTargetingType::Ground;
  }
  /// Milliseconds.
  virtual int GetDeployTime() const { return 0; }
  virtual std::string GetFeedScreenPath() const { return {}; }
  virtual std::string GetThumbnailName() const { return {}; }
  /// The value at the first level.
  virtual Fix64 GetBaseStat(DragonStatPoints::EUnitStatType) const { return 0; }
  virtual int GetNumberOfDragonsToInstantiate() const { return 1; }
  virtual std::string GetVuzazozuzar3DModel() const { return {}; }
  /// A card with the same identity, texts and unlocking; everything else is as in a new one.
  virtual std::shared_ptr<UnitBaseModel> Clone() const;
  virtual std::string ToString() const;

  /// Tells the card which configuration it is part of, and finds the rows it refers to. `GameData::Init`
  /// calls it; before that, nothing that stands in other tables can be asked for.
  virtual void Link(const GameData& gameData) { _gameData = &gameData; }

 protected:
  UnitBaseModel(const UnitBaseModel&) = default;
  UnitBaseModel& operator=(const UnitBaseModel&) = default;

  const GameData& GetGameData() const;
  /// What all clones take over: the identity, the texts and the configuration.
  void CopyIdentity(const UnitBaseModel& original);

 private:
  bool Targets(DragonTypes::MovementTargetingType type) const {
    return GetTargetingType() == type || IsTargetingAll();
  }

  const GameData* _gameData = nullptr;
};

}  // namespace User
}  // namespace KT::Model::Game
