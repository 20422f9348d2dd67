#include "game/tutorials/view/TutorialPointer.h"

#include "engine/ui/Script.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/widgets/Panel.h"
#include "tests/game/ui/WidgetFixture.h"

namespace KT::BuildMap::UI::Tutorial::Presenters {
namespace {

using Pointer = WidgetFixture;

TEST_F(Pointer, AButtonThatStillFadesInCanBePressedAfterwards) {
  auto& pointer = Add<TutorialPointer>(R"({"TutorialPointer": {}, "children": [
      {"name": "background", "Panel": {"depth": 50}, "children": [{"name": "cover", "Widget": {"size": [1280, 720]}, "BoxCollider": {}}]},
      {"name": "copies", "Panel": {"depth": 100}},
      {"name": "arrowView", "Panel": {}, "TutorialArrowView": {}, "children": [{"name": "arrow", "Widget": {}}]}]})");
  auto& button =
      Add<Button>(R"({"name": "Continue", "Widget": {"size": [200, 60]}, "BoxCollider": {}, "Button": {}})");
  button.Get<Widget>()->SetAlpha(0);
  button.Clicked.Add(Note("pressed"));
  pointer.CopyButton(*button.GetObject());
  Play(0.1);
  button.Get<Widget>()->SetAlpha(1);
  Play(0.1);
  Engine::Press(Vector2{640, 360});
  Play(0.2);
  EXPECT_THAT(Heard, testing::ElementsAre("pressed"));
}

}  // namespace
}  // namespace KT::BuildMap::UI::Tutorial::Presenters
