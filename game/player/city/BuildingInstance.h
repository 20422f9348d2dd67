#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/player/BaseInstance.h"
#include "game/player/Forward.h"

namespace KT::Model::User::Buildings {

using Game::Buildings::BuildingType;

/// A building of the player's home map: its level, the upgrade that may be running, and the gold that waits
/// in it. Times are Unix seconds of the server's clock. Made with `Make`.
class BuildingInstance : public Base::BaseInstance, public std::enable_shared_from_this<BuildingInstance> {
 public:
  explicit BuildingInstance(const BuildingModel* buildingModel = nullptr, int id = 0);
  /// Of the class for that type, without model and id.
  static std::shared_ptr<BuildingInstance> CreateFromModelType(BuildingType buildingType);

  /// Starts producing from nothing.
  void Init();

  /// The building at its present level.
  const BuildingModel* ModelRef = nullptr;
  /// 0 while no upgrade runs.
  std::int64_t UpgradeStartTS = 0;
  // When the building began to produce, and the gold that it held then.
  std::int64_t StartProducingTS = 0;
  int StartProducingAmount = 0;

  Engine::Event<BuildingInstance&> BuildingModelUpgraded;

  bool IsUpgrading() const { return UpgradeStartTS > 0; }
  std::int64_t GetUpgradeEndTime() const;
  /// Negative once the end has passed.
  std::int64_t GetUpgradeRemainingTime() const;
  /// Not yet in the second in which it ends.
  bool IsUpgradeTimeFinished() const { return GetUpgradeRemainingTime() < 0; }
  /// How long the running upgrade takes in all; -1 without one.
  int GetWorkTime() const { return IsUpgrading() ? GetNextBuildTime() : -1; }
  /// The gems that finish the upgrade now.
  int GetCostSpeedUpUpgrading() const;
  /// There must be a next level.
  void UpgradeToNextLevel();

  float GetCurrentGold() const { return _currentGold; }
  void SetCurrentGold(float gold) { _currentGold = gold > 0 ? gold : 0; }
  // Buildings hold gold and nothing else.
  int GetStoredResourceQuantity(Resource::Type type) const;
  int GetRemainingCapacity(Resource::Type type) const;
  /// 0 where the building can hold none.
  float GetFillFactor(Resource::Type type) const;
  void AddResource(Resource::Type type, float quantity);
  /// Moves the whole pieces of gold into the current player's purse. Returns how many didn't fit and stay.
  int Collect();

  std::string ToString() const;

 private:
  int GetNextBuildTime() const;

  float _currentGold = 0;
};

/// Older saved players may hold these values; they are read and not written again.
class BreedingBuildingInstance : public BuildingInstance {
 public:
  std::shared_ptr<Dragons::DragonInstance> BreedingResult;
  std::shared_ptr<Dragons::DragonInstance> LastBreedingResult;
  std::string Origin;
  std::shared_ptr<Dragons::DragonInstance> DragonParent1;
  std::shared_ptr<Dragons::DragonInstance> DragonParent2;
};

}  // namespace KT::Model::User::Buildings
