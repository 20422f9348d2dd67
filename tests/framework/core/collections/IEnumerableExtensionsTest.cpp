#include "framework/core/collections/IEnumerableExtensions.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <list>

namespace Quarrow::Base::IEnumerableExtensions {
namespace {

using testing::ElementsAre;

TEST(IEnumerableExtensions, AsksAnySequence) {
  const std::list<int> numbers = {3, 1, 2};
  const std::list<int> none;
  EXPECT_THAT(Where(numbers, [](int number) { return number > 1; }), ElementsAre(3, 2));
  EXPECT_THAT(Select(numbers, [](int number) { return number * 0.5; }), ElementsAre(1.5, 0.5, 1.0));
  EXPECT_TRUE(Contains(numbers, 2));
  EXPECT_EQ(ElementAt(numbers, 2), 2);
  EXPECT_THROW(ElementAt(numbers, 3), std::out_of_range);
  EXPECT_THROW(ElementAt(numbers, -1), std::out_of_range);
  EXPECT_EQ(First(none), 0);
  EXPECT_EQ(FirstOrDefault(numbers, [](int number) { return number < 3; }), 1);
  EXPECT_FALSE(SequenceEqual(numbers, std::vector<int>{3, 1, 2, 4}));
  EXPECT_EQ(Aggregate(numbers, std::minus<int>()), 0);
  EXPECT_THROW(Aggregate(none, std::minus<int>()), Engine::InvalidOperationError);
}

}  // namespace
}  // namespace Quarrow::Base::IEnumerableExtensions
