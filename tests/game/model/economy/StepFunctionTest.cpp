/*
 * Checks the prices that a StepFunction draws between its points, and the points it refuses with
 * an error.
 */
#include "game/model/economy/StepFunction.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"

namespace KT::Model::Game::ConversionFunctions {
namespace {

// Below the first point the line starts at zero, so half prices 50 at 25; beyond the last point
// the price stays. For 1830, half way from 60 to 3600, 1 + 19 / 2 is 10.5 and rounds to 11.
// Positive amounts cost at least 1.
TEST(StepFunction, RunsStraightBetweenItsPointsAndNeverBelowOne) {
  const StepFunction time({{60, 1}, {3600, 20}, {86400, 200}});
  const StepFunction half({{100, 50}});
  const StepFunction free({{300, 0}, {3600, 10}});
  const struct {
    const StepFunction& Function;
    std::int64_t Amount, Price;
  } cases[] = {
      {time, -5, 0},    {time, 0, 0},        {time, 30, 1},      {time, 59, 1},  {time, 60, 1},
      {time, 1830, 11}, {time, 3600, 20},    {time, 86400, 200}, {half, 50, 25}, {half, 1, 1},
      {half, 100, 50},  {time, 100000, 200}, {free, 299, 1},     {free, 300, 1}, {free, 3600, 10},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(each.Function.InterpolateAndAccumulate(each.Amount), each.Price) << each.Amount;
  }
}

TEST(StepFunction, RefusesPointsItCannotPrice) {
  EXPECT_THROW(StepFunction({}), Engine::ArgumentError);
  EXPECT_THROW(StepFunctionInterval(-1, 0), Engine::ArgumentError);
  EXPECT_THROW(StepFunctionInterval(0, -1), Engine::ArgumentError);
}

}  // namespace
}  // namespace KT::Model::Game::ConversionFunctions
