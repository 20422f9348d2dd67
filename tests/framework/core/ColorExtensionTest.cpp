#include "framework/core/text/ColorExtension.h"

#include <gtest/gtest.h>

namespace Quarrow::Render::ColorExtension {
namespace {

TEST(ColorExtension, ReadsColourTexts) {
  EXPECT_EQ(HexToColor("#FF0000"), (Engine::Color{1, 0, 0, 1}));
  EXPECT_EQ(HexToColor("#00fF0033"), (Engine::Color{0, 1, 0, 0.2f}));
  for (const char* text : {"", "#", "FF0000", "#FF000", "#FF00000", "#GG0000", "#FF00 0"}) {
    EXPECT_EQ(HexToColor(text), (Engine::Color{255, 0, 255, 255})) << text;
  }
}

TEST(ColorExtension, WritesEveryChannelWithinItsTwoDigits) {
  EXPECT_EQ(ColorToHex({0.5f, 2, -1, 0.2f}), "80FF0033");
}

}  // namespace
}  // namespace Quarrow::Render::ColorExtension
