#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "game/model/base/OrderedMap.h"
#include "game/model/goals/GoalsJsonData.h"

namespace KT::Model::Game::Goals {

/// A goal in play, as far as the queues know it. The goals feature derives its goals from this.
class QueuedGoal : public Engine::Watched {
 public:
  enum class States : int { Available, Unavailable, InProgress, Completed, Claimed };
  BOOST_DESCRIBE_NESTED_ENUM(States, Available, Unavailable, InProgress, Completed, Claimed)

  virtual States GetState() const = 0;
  virtual const GoalModelJsonData& GetGoal() const = 0;
  /// Whether the goal is among those that its giver offers.
  virtual void SetIsVisible(bool isVisible) = 0;
  /// Judges the state anew, which may complete the goal.
  virtual void RefreshState() = 0;

  Engine::Event<QueuedGoal&> GoalCompleted;
  Engine::Event<QueuedGoal&> GoalClaimed;

  /// Completed goals first, the others in the order of their definitions.
  friend bool operator<(const QueuedGoal& a, const QueuedGoal& b);
};

using GoalList = std::vector<std::shared_ptr<QueuedGoal>>;

/// Goals of one giver that are handed out together, a few at a time.
class GoalQueuePool : public Engine::Watched {
 public:
  /// Without a configuration the pool shows its first goal at every level.
  GoalQueuePool(std::optional<GoalPoolConfiguration> configuration, const GoalList& goals);

  const std::optional<GoalPoolConfiguration>& GetPoolConfiguration() const { return _configuration; }
  /// Those not claimed yet, completed ones first.
  const GoalList& GetGoals() const { return _goals; }
  bool IsEmpty() const { return _goals.empty(); }
  GoalList GetGoalsForHQLevel(int level);
  /// Negative where this pool comes first. Throws for a pool without a configuration.
  int CompareTo(const GoalQueuePool& other) const {
    return _configuration.value().Order - other._configuration.value().Order;
  }

  /// A goal was completed or claimed.
  Engine::Event<> PoolGoalsUpdated;

 private:
  void OnGoalCompleted(QueuedGoal& goal);
  void OnGoalClaimed(QueuedGoal& goal);
  void SortGoals();

  std::optional<GoalPoolConfiguration> _configuration;
  GoalList _goals;
  /// Kept, since a goal is claimed inside its own event.
  GoalList _claimedGoals;
};

/// The goals of one giver. It offers those that its pools show at the present level of the headquarters.
class GoalQueue : public Engine::Watched {
 public:
  static constexpr char DEFAULT_POOL_NAME[] = "__default_goal_pool__";

  using PoolConfigurations = std::optional<std::vector<GoalPoolConfiguration>>;
  using PoolsByName = Model::Base::OrderedMap<std::string, std::shared_ptr<GoalQueuePool>>;

  /// Goals whose pool has no configuration are never offered; without any configurations all share one pool.
  GoalQueue(const GoalList& goals, PoolConfigurations poolsConfig);

  /// The pools in the order of their configurations; of two with one id the first counts.
  static PoolsByName CreatePools(PoolConfigurations poolsConfig, const GoalList& goals);

  const PoolsByName& GetPools() const { return _pools; }
  const std::string& GetCategoryName() const { return _categoryName; }
  void SetCategoryName(std::string categoryName) { _categoryName = std::move(categoryName); }
  /// Kept for the goals feature; the queue itself doesn't read it.
  bool AdvanceGoalWhenIsCompleted() const { return _advanceGoalWhenIsCompleted; }
  void SetAdvanceGoalWhenIsCompleted(bool advances) { _advanceGoalWhenIsCompleted = advances; }

  /// Levels below 1 count as 1; the queue starts with 1.
  void ConfigureForHQLevel(int hqLevel);
  /// The list stays the same object and changes with the goals.
  const GoalList& GetCurrentlyActiveGoals();

  std::string ToString() const;

  /// What the queue offers may have changed.
  Engine::Event<> GoalsChanged;

 private:
  void UpdateCurrentlyActiveGoals();
  void OnPoolGoalsUpdated();

  PoolsByName _pools;
  GoalList _currentlyActiveGoals;
  bool _isListStale = true;
  int _hqLevel = 1;
  std::string _categoryName;
  bool _advanceGoalWhenIsCompleted = false;
};

}  // namespace KT::Model::Game::Goals
