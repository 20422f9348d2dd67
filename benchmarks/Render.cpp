#include <ctime>

#include "benchmarks/Figures.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "engine/window/Display.h"
#include "engine/window/Gl.h"
#include "engine/window/Offscreen.h"

namespace {

using namespace Engine;

constexpr int kPanels = 50, kWidgets = 2000;
constexpr int kTimedFrames = 30;
constexpr int kDragons = 40, kEffects = 20;

Camera* AddCamera(const Vector3& position, float pitch) {
  Camera* camera = Create("camera")->Add<Camera>();
  camera->GetTransform().SetPosition(position);
  camera->GetTransform().SetEuler({pitch, 0, 0});
  return camera;
}

/// A world that is drawn, and how long one frame of it takes.
struct Stage {
  ManualClock clock;
  World world{clock};
  Display display;

  explicit Stage(const Offscreen& offscreen) : display(world, offscreen.GetFramebuffer()) {}

  void Measure(const std::string& name, const std::function<void()>& change) {
    const auto runFrame = [&] {
      clock.Advance(1.0 / 60);
      change();
      world.RunFrame();
    };
    // Until the effects are in full flow.
    for (int i = 0; i < 20; i++) clock.Advance(0.1), world.RunFrame();
    const auto draw = [&] {
      runFrame();
      gl.Finish();
    };
    Figures::Print(name, Figures::Time(draw) * 1e3, "ms");
    // Of all the driver's threads together, which says more than the clock on a busy machine.
    const std::clock_t before = std::clock();
    for (int i = 0; i < kTimedFrames; i++) draw();
    const double seconds = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    Figures::Print(name + ".cpu", seconds / kTimedFrames * 1e3, "ms");
    Figures::Print(name + ".calls", display.GetDrawCalls(), "draw calls");
    const GlFunctions real = std::exchange(gl, GlFunctions::MakeSilent());
    Figures::Print(name + ".own", Figures::Time(runFrame) * 1e3, "ms");
    gl = real;
  }
};

/// Panels with rows of a picture and a text each; the texts of one panel move.
void MeasureInterface(const Offscreen& offscreen) {
  Stage stage(offscreen);
  SceneObject* root = Create("root")->Add<UIRoot>()->GetObject();
  Camera* camera = AddCamera({0, 0, -10}, 0);
  camera->SetProjection(Projection::Orthographic);
  camera->SetOrthographicSize(1);
  const auto atlas = Assets::Get().Load<Atlas>("atlases/interface");
  std::vector<Label*> moving;
  for (int p = 0; p < kPanels; p++) {
    SceneObject* panel = Create("panel", root);
    panel->Add<Panel>()->SetDepth(p);
    panel->GetTransform().SetLocalPosition(
        {static_cast<float>(p % 10 * 124 - 560), static_cast<float>(p / 10 * 140 - 330), 0});
    for (int i = 0; i < kWidgets / kPanels / 2; i++) {
      auto* sprite = Create("row", panel)->Add<Sprite>();
      sprite->GetTransform().SetLocalPosition({0, static_cast<float>(i * 6), 0});
      sprite->SetAtlas(atlas);
      sprite->SetSprite("bar_blue");
      sprite->SetKind(PictureKind::Sliced);
      sprite->SetSize(110, 20);
      sprite->SetDepth(i * 2);
      auto* label = Create("text", sprite->GetObject())->Add<Label>();
      label->SetSize(100, 18);
      label->SetFontSize(12);
      label->SetDepth(i * 2 + 1);
      label->SetText("Dragon " + std::to_string(i));
      if (p == 0) moving.push_back(label);
    }
  }
  float way = 0;
  stage.Measure("render.interface", [&] {
    way = way > 10 ? 0 : way + 1;
    for (Label* label : moving) label->GetTransform().SetLocalPosition({way, 0, 0});
  });
}

/// Four lanes full of walking dragons, with fire between them.
void MeasureBattle(const Offscreen& offscreen) {
  Stage stage(offscreen);
  AddCamera({0, 7.2f, -10.5f}, 34)->SetFieldOfView(36);
  Assets& assets = Assets::Get();
  const auto add = [&assets](const char* path, const Vector3& place) {
    Copy(*Require(assets.LoadTemplate(path)), place, {});
  };
  for (int lane = 0; lane < 4; lane++) {
    const float z = static_cast<float>(lane * 2 - 3);
    add(lane % 2 ? "gallery/lane_odd" : "gallery/lane_even", {0, 0, z});
    for (int i = 0; i < kDragons / 4; i++)
      add("gallery/dragon_walk", {static_cast<float>(i) * 1.3f - 6, 0, z});
    for (int i = 0; i < kEffects / 4; i++) {
      SceneObject* fire = Create("fire");
      fire->GetTransform().SetPosition({static_cast<float>(i) * 2.6f - 5, 0, z + 0.5f});
      fire->Add<ParticleSystem>()->SetRate(20);
    }
  }
  stage.Measure("render.battle", [] {});
}

}  // namespace

FIGURES(render) {
  Screen::SetSize(1280, 720);
  const Offscreen offscreen;
  MeasureInterface(offscreen);
  MeasureBattle(offscreen);
}
