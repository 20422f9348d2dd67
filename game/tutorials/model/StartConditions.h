#pragma once

#include "game/model/buildings/BuildingType.h"
#include "game/model/cards/DragonTypes.h"
#include "game/tutorials/model/EventCondition.h"

namespace KT::Model::Game::Tutorials {

enum class TutorialStartConditionType : int { Always, Building, BuildingSelected, Dragon, Never };

/// When a tutorial may start. It is checked whenever one of its events occurs, and, unless those were given
/// explicitly, whenever the manager looks for a waiting tutorial.
struct TutorialStartCondition {
  explicit TutorialStartCondition(TutorialStartConditionType type = TutorialStartConditionType::Always)
      : StartConditionType(type) {}
  virtual ~TutorialStartCondition() = default;
  /// Null for a value that names no kind.
  static std::shared_ptr<TutorialStartCondition> CreateTutorialStartConditionByType(
      TutorialStartConditionType type);

  virtual bool CheckStartCondition(const UserData& userData) const = 0;
  void Init();
  virtual void LoadDefaultCheckStartEvents() {}

  TutorialStartConditionType StartConditionType;
  EventConditions CheckStartEvents;
  bool IsEventTriggered = false;
};

struct AlwaysTutorialStartCondition final : TutorialStartCondition {
  bool CheckStartCondition(const UserData&) const override { return true; }
};

struct NeverTutorialStartCondition final : TutorialStartCondition {
  NeverTutorialStartCondition() : TutorialStartCondition(TutorialStartConditionType::Never) {}
  bool CheckStartCondition(const UserData&) const override { return false; }
};

/// The city has so many fitting buildings. One that is being upgraded counts with its next level.
struct BuildingAmountTutorialStartCondition : TutorialStartCondition {
  BuildingAmountTutorialStartCondition() : TutorialStartCondition(TutorialStartConditionType::Building) {}
  bool CheckStartCondition(const UserData& userData) const override;
  void LoadDefaultCheckStartEvents() override;

  // `Unknown` and an empty name fit all.
  Buildings::BuildingType BuildingType = Buildings::BuildingType::Unknown;
  std::string BuildingName;
  int Level = 0;
  int MaxLevel = 10000;
  int Amount = 1;
  int MaxAmount = 10000;
  bool CountStartUpgradeuildings = false;

 protected:
  virtual bool Counts(int /*buildingId*/) const { return true; }
};

struct BuildingSelectedTutorialStartCondition final : BuildingAmountTutorialStartCondition {
  BuildingSelectedTutorialStartCondition() {
    StartConditionType = TutorialStartConditionType::BuildingSelected;
  }
  void LoadDefaultCheckStartEvents() override;

  bool NeedsToBeSelected = false;
  bool NeedsToBeTouched = false;

 private:
  bool Counts(int buildingId) const override;
};

/// The player has at least so many dragons of at least that level and rarity.
struct DragonAmountTutorialStartCondition final : TutorialStartCondition {
  DragonAmountTutorialStartCondition() : TutorialStartCondition(TutorialStartConditionType::Dragon) {}
  bool CheckStartCondition(const UserData& userData) const override;

  /// Empty for any.
  std::string Type;
  int Level = 0;
  int Amount = 1;
  Dragons::DragonTypes::Rarity Rarity = Dragons::DragonTypes::Rarity::None;
};

/// Any one of its members suffices.
struct CompositeTutorialStartCondition final : TutorialStartCondition {
  bool CheckStartCondition(const UserData& userData) const override;
  void LoadDefaultCheckStartEvents() override;

  std::vector<std::shared_ptr<TutorialStartCondition>> Conditions;
};

/// The player's level allows the first level of a building of the type.
struct UnlockedBuildingStartCondition final : TutorialStartCondition {
  bool CheckStartCondition(const UserData& userData) const override;
  void LoadDefaultCheckStartEvents() override;

  Buildings::BuildingType BuildingType = Buildings::BuildingType::Unknown;
};

}  // namespace KT::Model::Game::Tutorials
