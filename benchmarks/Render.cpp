#include <ctime>

#include "benchmarks/Figures.h"
#include "engine/animation/Animator.h"
#include "engine/core/Files.h"
#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Bundles.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Sprite.h"
#include "engine/window/Display.h"
#include "engine/window/Gl.h"
#include "engine/window/Offscreen.h"
#include "game/battle/view/BattleView.h"
#include "game/creatures/Skin.h"
#include "game/model/GameData.h"
#include "game/model/spells/SpellModel.h"

namespace {

using namespace Engine;

constexpr int kDrawnPanels = 50, kDrawnWidgets = 2000;
constexpr int kTimedFrames = 30;
/// After which the spells strike again. The timed frames are a multiple of it.
constexpr int kBlowFrames = 10;
constexpr int kRows = 4, kDragons = 40, kEffects = 20;
/// That of a dragon of medium size.
constexpr float kDragonScale = 2;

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

  /// `period` is the number of frames after which the changes begin anew.
  void Measure(const std::string& name, const std::function<void()>& change, int period = 1) {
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
    const auto time = [period](const std::function<void()>& frame) {
      const auto runPeriod = [&] {
        for (int i = 0; i < period; i++) frame();
      };
      return Figures::Time(runPeriod) / period;
    };
    Figures::Print(name, time(draw) * 1e3, "ms");
    // Of all the driver's threads together, which says more than the clock on a busy machine.
    const std::clock_t before = std::clock();
    for (int i = 0; i < kTimedFrames; i++) draw();
    const double seconds = static_cast<double>(std::clock() - before) / CLOCKS_PER_SEC;
    Figures::Print(name + ".cpu", seconds / kTimedFrames * 1e3, "ms");
    Figures::Print(name + ".calls", display.GetDrawCalls(), "draw calls");
    const GlFunctions real = std::exchange(gl, GlFunctions::MakeSilent());
    Figures::Print(name + ".own", time(runFrame) * 1e3, "ms");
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
  for (int p = 0; p < kDrawnPanels; p++) {
    SceneObject* panel = Create("panel", root);
    panel->Add<Panel>()->SetDepth(p);
    panel->GetTransform().SetLocalPosition(
        {static_cast<float>(p % 10 * 124 - 560), static_cast<float>(p / 10 * 140 - 330), 0});
    for (int i = 0; i < kDrawnWidgets / kDrawnPanels / 2; i++) {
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

std::shared_ptr<Bundle> OpenShipped(const std::string& name) {
  return OpenBundle(Folders::Get().Assets / "android_etc" / (name + ".assetBundle"));
}

/// Both sides' dragons wear what a battle dresses them in.
void Dress(SceneObject& dragon, bool isPlayer) {
  const float side = isPlayer ? 1 : -1;
  dragon.GetTransform().SetEuler({0, 90 * side, 35 * side});
  dragon.GetTransform().SetLocalScale(Vector3(side, 1, 1) * kDragonScale);
  KT::Skin skin;
  skin.Add(dragon);
  skin.SetShader("Custom/UnlitShadows");
  skin.DrawLines(Game::DeterministicBattle::View::GetSideColor(isPlayer), true);
  Require(dragon.Get<Animator>())->SetFloat("speed", 1);
}

/// What is seen at the places where Ember Rain, Arrow Storm and Thunderclap strike.
std::vector<std::pair<std::string, Vector3>> FindBlows() {
  KT::Model::Game::GameData data;
  data.Load(*Require(ReadFile(Folders::Get().Assets / "practice/gamedata.json")), "1.4.2");
  const auto& spells = data.GetSpells();
  const auto& embers = Require(spells.FindById(2001))->GetBehaviorSetModel();
  const auto& arrows = Require(spells.FindById(2002))->GetBehaviorSetModel();
  const auto& thunder = Require(spells.FindById(2003))->GetBehaviorSetModel();
  std::vector<std::pair<std::string, Vector3>> blows{{embers.FXImpact, {-14, 0, 0}},
                                                     {thunder.FXAttack.at(0), {14, 0, 0}}};
  for (const float x : {-6.f, -2.f, 2.f, 6.f}) {
    for (const float z : {-5.f, 0.f, 5.f}) blows.emplace_back(arrows.FXImpact, Vector3(x, 0, z));
  }
  return blows;
}

/// An arena between two castles, whose four lanes are full of walking dragons of all rarities, with effects
/// between them, and then also with spells that strike.
void MeasureBattle(const std::string& name, const Offscreen& offscreen) {
  const std::array dragons{"Emberling", "Quillers",   "Marshguard", "Bramblehide", "Skyfinches",
                           "Dewdrops",  "Tidecaller", "Oathguard",  "Cannonback",  "FirstFlame"};
  const std::array effects{"PFX_FireArea_01", "PFX_EarthTrail_01", "PFX_MoonGlow_01", "PFX_IceBall_01"};
  Stage stage(offscreen);
  AddCamera({0, 78.6f, -57.4f}, 55)->SetFieldOfView(22);
  std::map<std::string, std::shared_ptr<Bundle>> bundles;
  const auto add = [&bundles](const std::string& name, const Vector3& place) {
    std::shared_ptr<Bundle>& bundle = bundles[name];
    if (!bundle) bundle = OpenShipped(name);
    return Copy(*Require(Require(bundle.get())->LoadTemplate(name)), place, {});
  };
  const auto getPlace = [](int i, float step) {
    return Vector3(static_cast<float>(i / kRows) * step - 18, 0, static_cast<float>(i % kRows) * 5 - 7.5f);
  };
  add("ENV_Arena_01", {});
  for (const auto& [castle, x] :
       {std::pair{"models/battle/castle_player", -25.f}, {"models/battle/castle_enemy", 25.f}})
    Copy(*Require(Assets::Get().LoadTemplate(castle)), Vector3(x, 0, 0), {});
  for (int i = 0; i < kDragons; i++) {
    const Vector3 place = getPlace(i, 4);
    Dress(*add(std::string("DRG_") + dragons[i % dragons.size()] + "_01", place), place.X < 0);
  }
  for (int i = 0; i < kEffects; i++) add(effects[i % effects.size()], getPlace(i, 9));
  stage.Measure(name, [] {});

  std::vector<SceneObject*> blows;
  for (const auto& [effect, place] : FindBlows()) blows.push_back(add(effect, place));
  int frame = 0;
  const auto strike = [&] {
    if (frame++ % kBlowFrames != 0) return;
    for (SceneObject* blow : blows) {
      blow->SetIsActive(false);
      blow->SetIsActive(true);
    }
  };
  stage.Measure(name + ".spells", strike, kBlowFrames);
}

}  // namespace

FIGURES(render) {
  Screen::SetSize(1280, 720);
  MeasureInterface(Offscreen());
  MeasureBattle("render.battle", Offscreen());
  // As in a window that a graphics card draws.
  constexpr int kSamples = 4;
  MeasureBattle("render.battle.smooth", Offscreen(kSamples));
}
