#include "engine/ui/DebugScreen.h"

#include "engine/ui/text/SceneText.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace Engine {
namespace {

class Overlay final : public Component {
 public:
  void OnFrame() override { presses += DebugScreen::Get().ShowButton({10, 10, 100, 40}, "change!"); }
  int presses = 0;
};

TEST_F(InterfaceFixture, DebugButtonsArePressedWhereTheyShow) {
  const auto* overlay = Create("overlay")->Add<Overlay>();
  for (const float fromTop : {30, 60}) {
    MoveFinger(1, TouchPhase::Began, {50, 720 - fromTop});
    MoveFinger(1, TouchPhase::Ended, {50, 720 - fromTop});
  }
  EXPECT_EQ(overlay->presses, 1);
  EXPECT_EQ(DebugScreen::Get().GetLabels().at(0).Text, "change!");
  Destroy(overlay->GetObject());
  RunFrames(1);
  EXPECT_TRUE(DebugScreen::Get().GetLabels().empty());
}

TEST_F(InterfaceFixture, TextsInTheSceneStandAroundTheirAnchor) {
  auto* text = Create("sign")->Add<SceneText>();
  text->SetText("Gate\nof fire");
  text->SetStyle({.Size = 2, .Anchor = Pivot::Center});
  EXPECT_EQ(text->GetLayout().LineCount, 2);
  ExpectNear(text->GetBounds().GetCenter(), {});
  EXPECT_GT(text->GetBounds().GetSize().Y, 3);
}

}  // namespace
}  // namespace Engine
