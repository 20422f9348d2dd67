#include <gtest/gtest.h>

#include "game/utils/Paths.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/StringExtensions.h"

namespace KT::Utils {
namespace {

TEST(Texts, DurationsShowTheirLargestUnits) {
  using namespace GameTimeUtils;
  const std::pair<std::string, std::string> cases[] = {
      {FormatTimeTwoUnits(0), "0s"},
      {FormatTimeTwoUnits(60), "1m"},
      {FormatTimeTwoUnits(61), "1m 1s"},
      {FormatTimeTwoUnits(3659), "1h"},
      {FormatTimeTwoUnits(90061), "1d 1h"},
      {FormatTimeTwoUnits(-5), "-5s"},
      {FormatTime(30, true, "min"), ""},
      {FormatTime(90, true, "min"), "1min"},
      {FormatTime(3660, true, "min"), "1h 1min"},
      {FormatTime(3605.f, false), "1h 0m 5s"},
      {FormatTime(86460.f, true), "1d 0h 1m"},
      {FormatTime(86460.f, false), "1d"},
      {FormatTimeForChests(3661), "01:01:01"},
      {FormatTimeForChests(90061), "01.01:01:01"},
      {FormatTimeForBattle(3725), "02:05"},
      {FormatTimeForBattle(59.9f), "00:59"},
  };
  for (const auto& [given, wanted] : cases) EXPECT_EQ(given, wanted);
}

TEST(Texts, PathsAndAddressesAreJoinedByOneSlash) {
  using namespace Extensions::StringExtensions;
  EXPECT_EQ(Paths::Combine("Prefabs/", "Buildings"), "Prefabs/Buildings");
  EXPECT_EQ(Paths::Combine("BuildMap", "Prefabs"), "BuildMap/Prefabs");
  EXPECT_EQ(Paths::Combine("", "Skins/"), "Skins/");
  EXPECT_EQ(JoinUrls("base/a", {"b/c", "5"}), "base/a/bc/5");
  EXPECT_EQ(WithFormat("{0} of {1}", 1), "{0} of {1}");
  EXPECT_TRUE(ToBool("  True "));
  EXPECT_FALSE(ToBool("1") || ToBool(" "));
}

}  // namespace
}  // namespace KT::Utils
