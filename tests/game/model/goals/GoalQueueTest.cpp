/*
 * Checks which goals a GoalQueue offers as the headquarters level and the states of goals change.
 * The queue takes goals by pool and order, shows them, and picks again when a goal reports that it
 * was completed or claimed. TestGoal lets a test trigger those events by hand, and Show turns the
 * offer into a string of orders.
 */
#include "game/model/goals/GoalQueue.h"

#include <gtest/gtest.h>

namespace KT::Model::Game::Goals {
namespace {

class TestGoal : public QueuedGoal {
 public:
  explicit TestGoal(int order, std::string pool = "a", int minHQLevel = 0) {
    _goal.Order = order;
    _goal.PoolName = std::move(pool);
    _goal.MinHQLevel = minHQLevel;
  }

  States GetState() const override { return State; }
  const GoalModelJsonData& GetGoal() const override { return _goal; }
  void SetIsVisible(bool isVisible) override { IsVisible = isVisible; }
  void RefreshState() override {
    if (!CompletesWhenShown) return;
    // Cleared before Complete, whose event makes the queue pick again and may lead back here.
    CompletesWhenShown = false;
    Complete();
  }

  void Complete() {
    State = States::Completed;
    GoalCompleted(*this);
  }
  void Claim() {
    State = States::Claimed;
    GoalClaimed(*this);
  }

  States State = States::Available;
  bool IsVisible = false;
  bool CompletesWhenShown = false;

 private:
  GoalModelJsonData _goal;
};

GoalPoolConfiguration Pool(std::string id, int order, int goalsAtLevel1, int goalsAtLevel3 = 0) {
  GoalPoolConfiguration pool;
  pool.Id = std::move(id);
  pool.Order = order;
  // The table starts at level 1, so index 2 holds the limit of level 3.
  pool.MaxGoalsForTH[0] = goalsAtLevel1;
  pool.MaxGoalsForTH[2] = goalsAtLevel3;
  return pool;
}

class GoalQueues : public testing::Test, public Engine::Watched {
 protected:
  TestGoal& Add(int order, std::string pool = "a", int minHQLevel = 0) {
    auto goal = Engine::Make<TestGoal>(order, std::move(pool), minHQLevel);
    _goals.push_back(goal);
    return *goal;
  }
  /// The orders of the goals on offer.
  static std::string Show(GoalQueue& queue) {
    std::string orders;
    for (const auto& goal : queue.GetCurrentlyActiveGoals()) orders += std::to_string(goal->GetGoal().Order);
    return orders;
  }

  GoalList _goals;
};

TEST_F(GoalQueues, OfferWhatTheLevelOfTheHeadquartersAllows) {
  Add(1).State = QueuedGoal::States::Claimed;
  TestGoal& late = Add(2, "a", 5);
  TestGoal& third = Add(3);
  Add(5);
  Add(4);
  Add(9, "b");
  Add(6, "nowhere");
  // The pools apply by their Order, and the second one named "a" is ignored, or more than one goal
  // of "a" would be on offer at level 1.
  GoalQueue queue(_goals, std::vector{Pool("b", 2, 1), Pool("a", 1, 1, 2), Pool("a", 3, 9, 9)});
  std::string seen;
  queue.GoalsChanged.Add({this, [&] { seen += Show(queue) + ' '; }});

  EXPECT_EQ(Show(queue), "39");
  queue.ConfigureForHQLevel(0);
  queue.ConfigureForHQLevel(3);
  EXPECT_EQ(seen, "34 ");
  // A completed goal goes to the front of its pool and stays on offer until claimed, even though
  // it asks for level 5; it pushes out goal 4.
  late.Complete();
  EXPECT_EQ(Show(queue), "23");
  late.Claim();
  EXPECT_EQ(Show(queue), "34");
  EXPECT_FALSE(late.IsVisible);
  EXPECT_TRUE(third.IsVisible);
  EXPECT_EQ(seen, "34 23 34 ");
  queue.ConfigureForHQLevel(21);
  EXPECT_EQ(Show(queue), "");
}

TEST_F(GoalQueues, OfferOneGoalWithoutPoolsAndNoneWithAnEmptyListOfPools) {
  Add(2);
  Add(1, "b", 9);
  GoalQueue one(_goals, std::nullopt);
  GoalQueue none(_goals, GoalQueue::PoolConfigurations(std::in_place));
  // Without pools neither the pool name nor the required level counts, just the order.
  EXPECT_EQ(Show(one), "1");
  EXPECT_EQ(Show(none), "");
}

TEST_F(GoalQueues, SurviveGoalsThatCompleteWhileTheyAreShown) {
  Add(1);
  Add(2).CompletesWhenShown = true;
  Add(3).CompletesWhenShown = true;
  GoalQueue queue(_goals, std::vector{Pool("a", 1, 2)});
  // Goal 2 completes as soon as it is shown and moves ahead of 1; goal 3 finds no room yet.
  EXPECT_EQ(Show(queue), "21");
  // The queue holds the goals itself and does not need the list any more.
  _goals.clear();
  static_cast<TestGoal&>(*queue.GetCurrentlyActiveGoals().front()).Claim();
  EXPECT_EQ(Show(queue), "31");
}

}  // namespace
}  // namespace KT::Model::Game::Goals
