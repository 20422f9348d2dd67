#pragma once

#include <boost/describe.hpp>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "framework/core/IDisposable.h"
#include "game/model/goals/GoalsJsonData.h"
#include "game/player/Forward.h"

namespace KT::Model::Game::Goals {

enum class GoalState : int { Unavailable, Available, InProgress, Completed, Claimed };
BOOST_DESCRIBE_ENUM(GoalState, Unavailable, Available, InProgress, Completed, Claimed)

/// Base of goals that keep their own state beside the player's lists, without a queue.
class GoalModel_OLD : public virtual Quarrow::IDisposable, public Engine::Watched {
 public:
  /// Makes a goal, judges its state and lets it listen. A constructor can't, as both are the subclass's.
  template <class Goal, class... Arguments>
  static std::shared_ptr<Goal> Create(Arguments&&... arguments) {
    auto goal = Engine::Make<Goal>(std::forward<Arguments>(arguments)...);
    static_cast<GoalModel_OLD&>(*goal).Start();
    return goal;
  }
  void Dispose() override { UnregisterEvents(); }

  int GetId() const { return _goalJsonData.Id; }
  GoalState GetState() const { return _state; }
  int GetMinHQLevel() const { return std::max(_goalJsonData.MinHQLevel, 1); }
  bool HasEnoughLevel() const;
  virtual bool IsAvailable() const { return HasEnoughLevel(); }
  virtual bool IsInProgress() const { return false; }
  bool IsClaimed() const;
  bool IsCompleted() const;
  /// Whether the goals of each giver that have to come first are completed.
  bool HasGoalsCompleted() const;
  int GetNumCompletedGoalsInCategory(const std::string& category) const;
  virtual int GetTutorialId() const = 0;
  virtual int GetBoostTutorialId() const = 0;

  // These are false, and change nothing, unless the goal is in the state before.
  bool SetInProgress();
  virtual bool CompleteGoal() { return false; }
  bool ClaimGoal();

  void SaveGoalState();
  std::string ToString() const;

  // In the player's language.
  std::string Title;
  std::string Description;
  std::string CompletedText;
  std::string NotAvailableText;
  bool ShowProgress;
  /// What the goal saves of its progress.
  std::shared_ptr<Quarrow::Attributes::AttrDic> GoalData;

  Engine::Event<GoalModel_OLD&> GoalCompleted;
  Engine::Event<GoalModel_OLD&> GoalClaimed;
  Engine::Event<GoalModel_OLD&> GoalInProgress;

 protected:
  GoalModel_OLD(const GoalModelJsonData& jsonModel, Model::User::UserData& userData);

  virtual void RegisterEvents() = 0;
  virtual void UnregisterEvents() = 0;
  void SetState(GoalState state) { _state = state; }
  void OnGoalCompleted() { GoalCompleted(*this); }
  void OnGoalInProgress() { GoalInProgress(*this); }
  Model::User::UserData& GetUserDataRef() const { return _userData; }

 private:
  void Start();

  const GoalModelJsonData& _goalJsonData;
  Model::User::UserData& _userData;
  GoalState _state = GoalState::Unavailable;
};

}  // namespace KT::Model::Game::Goals
