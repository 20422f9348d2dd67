#include "game/utils/SafeDictionary.h"

#include <gtest/gtest.h>

namespace KT::DataTypes {
namespace {

TEST(SafeDictionary, ForgivesMissingAndRepeatedKeys) {
  SafeDictionary<std::string, int> dictionary;
  EXPECT_EQ(dictionary["a"], 0);
  EXPECT_EQ(dictionary.GetCount(), 0);
  EXPECT_THROW(dictionary.GetValueOrThrow("a"), Engine::KeyNotFoundError);

  dictionary.Add("b", 1);
  dictionary.Add("a", 2);
  dictionary.Add("b", 3);
  int value = 7;
  EXPECT_TRUE(dictionary.TryGetValue("b", value));
  EXPECT_EQ(value, 3);
  EXPECT_FALSE(dictionary.TryGetValue("c", value));
  EXPECT_EQ(value, 0);
  EXPECT_EQ(dictionary.GetCount(), 2);
  EXPECT_EQ(dictionary.begin()->first, "b");

  EXPECT_TRUE(dictionary.Remove("b"));
  EXPECT_FALSE(dictionary.Remove("b"));
}

}  // namespace
}  // namespace KT::DataTypes
