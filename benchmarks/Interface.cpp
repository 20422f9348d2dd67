#include "benchmarks/Figures.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"

namespace {

using namespace Engine;

constexpr int kPanels = 50;
constexpr int kWidgets = 2000;
constexpr int kMoving = 200;

/// A full screen: panels with rows of a picture and a text each.
std::vector<Widget*> Fill(SceneObject& root) {
  std::vector<Widget*> widgets;
  for (int p = 0; p < kPanels; p++) {
    SceneObject* panel = Create("panel", &root);
    panel->Add<Panel>()->SetDepth(p);
    for (int i = 0; i < kWidgets / kPanels / 2; i++) {
      SceneObject* row = Create("row", panel);
      row->GetTransform().SetLocalPosition({static_cast<float>(p), static_cast<float>(i * 20), 0});
      widgets.push_back(row->Add<Sprite>());
      Label* label = Create("text", row)->Add<Label>();
      label->SetText("Dragon " + std::to_string(i));
      widgets.push_back(label);
    }
  }
  return widgets;
}

}  // namespace

FIGURES(ui) {
  ManualClock clock;
  World world(clock);
  const std::vector<Widget*> widgets = Fill(*Create("root")->Add<UIRoot>()->GetObject());
  const auto runFrame = [&] {
    clock.Advance(1.0 / 60);
    world.RunFrame();
  };
  runFrame();
  Figures::Print("ui.still", Figures::Time(runFrame) * 1e6, "us");

  float way = 0;
  const auto moveAndRun = [&] {
    way = way > 100 ? 0 : way + 1;
    // The texts: nothing moves along with them.
    for (std::size_t i = 1; i < 2 * kMoving; i += 2) {
      widgets[i]->GetTransform().SetLocalPosition({way, 0, 0});
    }
    runFrame();
  };
  Figures::Print("ui.moving", Figures::Time(moveAndRun) * 1e6, "us");
}
