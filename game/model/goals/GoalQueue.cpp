/*
 * Decides which goals a giver offers at the present headquarters level. The queue splits its goals
 * among pools by pool name, and a configured pool hands out as many as its limit for the level
 * allows. News of a completed or claimed goal travels up as events, from goal to pool to queue,
 * which rebuilds its list before it raises GoalsChanged. A new level merely marks the list stale,
 * and the next request rebuilds it.
 */
#include "game/model/goals/GoalQueue.h"

#include <algorithm>

namespace KT::Model::Game::Goals {

using States = QueuedGoal::States;

bool operator<(const QueuedGoal& a, const QueuedGoal& b) {
  const bool isCompleted = a.GetState() == States::Completed;
  // Where just one of the two is completed, the order numbers don't matter: a completed goal of
  // order 9 goes before an available one of order 2.
  if (isCompleted != (b.GetState() == States::Completed)) return isCompleted;
  return a.GetGoal().Order < b.GetGoal().Order;
}

GoalQueuePool::GoalQueuePool(std::optional<GoalPoolConfiguration> configuration, const GoalList& goals)
    : _configuration(std::move(configuration)) {
  for (const std::shared_ptr<QueuedGoal>& goal : goals) {
    if (goal->GetState() == States::Claimed) {
      _claimedGoals.push_back(goal);
      continue;
    }
    _goals.push_back(goal);
    goal->GoalClaimed.Add({this, &GoalQueuePool::OnGoalClaimed});
    goal->GoalCompleted.Add({this, &GoalQueuePool::OnGoalCompleted});
  }
  SortGoals();
}

GoalList GoalQueuePool::GetGoalsForHQLevel(int level) {
  if (IsEmpty()) return {};
  if (!_configuration) return {_goals.front()};
  SortGoals();
  const int maxGoals = _configuration->GetMaxGoals(level);
  GoalList shown;
  for (const std::shared_ptr<QueuedGoal>& goal : _goals) {
    if (static_cast<int>(shown.size()) >= maxGoals) break;
    const States state = goal->GetState();
    if (state == States::Claimed) continue;
    // A goal above the level is passed over without using up a place. At level 3 with a limit of
    // 2, a completed goal, one from level 5 and one from level 3 give the first and the third.
    if (state == States::Completed || goal->GetGoal().MinHQLevel <= level) shown.push_back(goal);
  }
  return shown;
}

void GoalQueuePool::OnGoalCompleted(QueuedGoal&) {
  SortGoals();
  PoolGoalsUpdated();
}

void GoalQueuePool::OnGoalClaimed(QueuedGoal&) {
  if (IsEmpty()) return;
  // A partition keeps the claimed pointers intact at the tail, where remove_if would leave
  // unspecified values; they have to be copied from there before the erase.
  const auto claimed = std::stable_partition(
      _goals.begin(), _goals.end(), [](const auto& goal) { return goal->GetState() != States::Claimed; });
  _claimedGoals.insert(_claimedGoals.end(), claimed, _goals.end());
  _goals.erase(claimed, _goals.end());
  SortGoals();
  PoolGoalsUpdated();
}

void GoalQueuePool::SortGoals() {
  std::stable_sort(_goals.begin(), _goals.end(), [](const auto& a, const auto& b) { return *a < *b; });
}

GoalQueue::GoalQueue(const GoalList& goals, PoolConfigurations poolsConfig)
    : _pools(CreatePools(std::move(poolsConfig), goals)) {
  for (const auto& [name, pool] : _pools) pool->PoolGoalsUpdated.Add({this, &GoalQueue::OnPoolGoalsUpdated});
}

GoalQueue::PoolsByName GoalQueue::CreatePools(PoolConfigurations poolsConfig, const GoalList& goals) {
  PoolsByName pools;
  if (!poolsConfig) {
    pools.Add(DEFAULT_POOL_NAME, Engine::Make<GoalQueuePool>(std::nullopt, goals));
    return pools;
  }
  std::stable_sort(
      poolsConfig->begin(), poolsConfig->end(),
      [](const GoalPoolConfiguration& a, const GoalPoolConfiguration& b) { return a.Order < b.Order; });
  for (const GoalPoolConfiguration& configuration : *poolsConfig) {
    // Among configurations with one id the lowest order wins; at equal order the stable sort lets
    // the one listed first win.
    if (pools.ContainsKey(configuration.Id)) continue;
    GoalList members;
    std::copy_if(goals.begin(), goals.end(), std::back_inserter(members),
                 [&](const auto& goal) { return goal->GetGoal().PoolName == configuration.Id; });
    pools.Add(configuration.Id, Engine::Make<GoalQueuePool>(configuration, members));
  }
  return pools;
}

void GoalQueue::ConfigureForHQLevel(int hqLevel) {
  hqLevel = std::max(hqLevel, 1);
  if (hqLevel == _hqLevel) return;
  _hqLevel = hqLevel;
  // Marked before the event, so that a listener that asks for the list gets it for the new level.
  _isListStale = true;
  GoalsChanged();
}

const GoalList& GoalQueue::GetCurrentlyActiveGoals() {
  if (_isListStale) UpdateCurrentlyActiveGoals();
  return _currentlyActiveGoals;
}

void GoalQueue::UpdateCurrentlyActiveGoals() {
  for (const std::shared_ptr<QueuedGoal>& goal : _currentlyActiveGoals) goal->SetIsVisible(false);
  _currentlyActiveGoals.clear();
  for (const auto& [name, pool] : _pools) {
    const GoalList shown = pool->GetGoalsForHQLevel(_hqLevel);
    _currentlyActiveGoals.insert(_currentlyActiveGoals.end(), shown.begin(), shown.end());
  }
  // A refresh may complete a goal; then this very update runs again from inside the loop and leaves another
  // list.
  for (std::size_t i = 0; i < _currentlyActiveGoals.size(); ++i) {
    // The index and the copied pointer outlast a nested update, which clears the vector and would
    // invalidate an iterator or a reference to the element.
    const std::shared_ptr<QueuedGoal> goal = _currentlyActiveGoals[i];
    goal->SetIsVisible(true);
    goal->RefreshState();
  }
  _isListStale = false;
}

void GoalQueue::OnPoolGoalsUpdated() {
  UpdateCurrentlyActiveGoals();
  GoalsChanged();
}

std::string GoalQueue::ToString() const {
  return "[GoalQueue: " + (_categoryName.empty() ? std::string("Category name not set") : _categoryName) +
         "]";
}

}  // namespace KT::Model::Game::Goals
