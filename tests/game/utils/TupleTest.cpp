#include "game/utils/Tuple.h"

#include <gtest/gtest.h>

#include <memory>

namespace KT::DataTypes {
namespace {

TEST(Tuple, HashesComparesAndShowsItsItems) {
  EXPECT_EQ(Tuple::GetHashCode(Tuple::Create(std::shared_ptr<int>(), std::shared_ptr<int>())), 8993);
  EXPECT_EQ(Tuple::GetHashCode(Tuple::Create(1, 2, 3)), ((17 * 23 + 1) * 23 + 2) * 23 + 3);
  EXPECT_EQ(Tuple::Create(1, std::string("a"), 2, 3), Tuple::Create(1, std::string("a"), 2, 3));
  EXPECT_NE(Tuple::Create(1, 2), Tuple::Create(2, 1));
  EXPECT_EQ(Tuple::ToString(Tuple::Create(1, std::string("a"))), "Tuple(1, a)");
}

}  // namespace
}  // namespace KT::DataTypes
