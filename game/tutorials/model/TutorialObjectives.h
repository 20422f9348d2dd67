#pragma once

#include "game/model/buildings/BuildingType.h"
#include "game/tutorials/Forward.h"

namespace KT::Model::Game::Tutorials {

enum class TutorialObjectiveType : int { DoOnce, StatValue, Building, Uncompletable };

/// The only lasting record of the tutorials: the ids of the objectives that the player has completed.
bool IsRecorded(const UserData& userData, int objectiveId);
/// Each id once. It isn't saved by this.
void Record(UserData& userData, int objectiveId);

/// What a tutorial wants the player to have done, and the steps that lead there. Its unfinished
/// sub-objectives run first, in their order.
struct TutorialObjective {
  virtual ~TutorialObjective() = default;
  /// Null for a value that names no kind.
  static std::shared_ptr<TutorialObjective> CreateTutorialObjectiveByType(TutorialObjectiveType type);

  virtual bool CheckCompleted(const UserData& userData) const = 0;
  /// With sub-objectives and steps of its own.
  virtual std::shared_ptr<TutorialObjective> Clone() const = 0;
  /// The first of its own steps with that id, or null.
  TutorialStep* FindStepById(std::string_view stepId) const;

  int Id = 0;
  TutorialObjectiveType Type = TutorialObjectiveType::DoOnce;
  std::vector<int> SubObjectiveIds;
  std::vector<int> StepIds;
  std::vector<std::shared_ptr<TutorialObjective>> SubObjectives;
  std::vector<std::shared_ptr<TutorialStep>> Steps;
  // The features that are switched off and on while it runs.
  std::vector<GameFunctionalityType> DisabledFunctionalities;
  std::vector<GameFunctionalityType> EnabledFunctionalities;

 protected:
  /// Ends a copy's sharing with its original.
  void Detach();
};

template <class Kind>
struct TutorialObjectiveOf : TutorialObjective {
  std::shared_ptr<TutorialObjective> Clone() const override {
    auto clone = std::make_shared<Kind>(static_cast<const Kind&>(*this));
    clone->Detach();
    return clone;
  }
};

struct DoOnceTutorialObjective final : TutorialObjectiveOf<DoOnceTutorialObjective> {
  bool CheckCompleted(const UserData& userData) const override { return IsRecorded(userData, Id); }
};

/// Completed once a statistic has passed the value. One that is unknown counts as having passed it.
struct StatValueTutorialObjective final : TutorialObjectiveOf<StatValueTutorialObjective> {
  bool CheckCompleted(const UserData& userData) const override;

  std::string Stat;
  std::int64_t MaxValue = 0;
};

/// Completed while the city has so many buildings of the type, both ends included.
struct BuildingTutorialObjective final : TutorialObjectiveOf<BuildingTutorialObjective> {
  bool CheckCompleted(const UserData& userData) const override;

  Buildings::BuildingType BuildingType = Buildings::BuildingType::Unknown;
  int MinValue = 0;
  int MaxValue = 0;
};

struct DragonTutorialObjective final : TutorialObjectiveOf<DragonTutorialObjective> {
  bool CheckCompleted(const UserData& userData) const override;

  std::string CreatureType;
  int MinValue = 0;
};

struct UncompletableTutorialObjective final : TutorialObjectiveOf<UncompletableTutorialObjective> {
  bool CheckCompleted(const UserData&) const override { return false; }
};

}  // namespace KT::Model::Game::Tutorials
