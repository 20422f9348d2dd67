#include "framework/core/AppVersion.h"

#include <gtest/gtest.h>

namespace Quarrow::Utils {
namespace {

TEST(AppVersion, ReadsItsNumbers) {
  const std::tuple<const char*, std::array<int, 4>, const char*> texts[] = {
      {"1.2.3.4", {1, 2, 3, 4}, "1.2.3.4"}, {"1.02", {1, 2, 0, 0}, "1.02"},
      {"1.", {1, 0, 0, 0}, "1."},           {".5", {0, 5, 0, 0}, ".5"},
      {"7", {0, 0, 0, 0}, "0.0"},           {"1.2.3.4.5", {0, 0, 0, 0}, "0.0"},
      {"1.2a", {0, 0, 0, 0}, "0.0"},        {"", {0, 0, 0, 0}, "0.0"},
      {"1.3000000000", {0, 0, 0, 0}, "0.0"}};
  for (const auto& [text, numbers, written] : texts) {
    const AppVersion version(text);
    EXPECT_EQ(numbers,
              (std::array{version.GetMajor(), version.GetMinor(), version.GetRevision(), version.GetBuild()}))
        << text;
    EXPECT_EQ(version.ToString(), written);
  }
  EXPECT_EQ(AppVersion(1, 2, 0, 4).ToString(), "1.2.4");
  EXPECT_EQ(AppVersion(1, -1, 0, 0).ToString(), "0.0");
}

TEST(AppVersion, ComparesNumbers) {
  EXPECT_EQ(AppVersion("1.2.3"), "1.2.3.0");
  EXPECT_GT(AppVersion("1.10"), "1.9");
  EXPECT_GT(AppVersion("2.0"), "abc");
  EXPECT_EQ(AppVersion::Zero, "abc");
  EXPECT_EQ(AppVersion("1.2.3.4").GetHashCode(), 1 << 28 | 2 << 20 | 3 << 12 | 4);
}

}  // namespace
}  // namespace Quarrow::Utils
