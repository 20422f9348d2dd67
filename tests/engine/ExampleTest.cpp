#include <gtest/gtest.h>

#include <fstream>

#include "engine/resources/Assets.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Script.h"

// How a screen is made: a component, its template, and a test that presses its button.

namespace Example {

/// Counts down when its button is pressed, tells how it goes, and leaves.
class Rocket : public Engine::Component {
 public:
  Engine::Event<int> Counted;

 private:
  /// The template names this method for its button.
  void Launch() { Run(Countdown(3)); }

  Engine::Routine Countdown(int seconds) {
    for (; seconds > 0; seconds--) {
      _display->SetText(std::to_string(seconds));
      Counted(seconds);
      co_yield Engine::Seconds{1};
    }
    Engine::Destroy(GetObject());
  }

  Engine::Ref<Engine::Label> _display;  // the object of this name in the template

  BOOST_DESCRIBE_CLASS(Rocket, (), (), (), (_display, Launch))
};

const Engine::Registration registration([] { Engine::Register<Rocket>("Example.Rocket"); });

constexpr const char* kTemplate = R"({
  "name": "rocket", "components": {"Rocket": {}},
  "children": [
    {"name": "display", "components": {"Label": {"text": "Ready"}}},
    {"name": "start", "components": {"Widget": {"width": 200, "height": 80}, "BoxCollider": {"size": [200, 80, 1]},
                                     "Button": {"Clicked": ["Launch"]}}}
  ]
})";

/// A screen with a camera that takes touches.
constexpr const char* kInterface = R"({
  "name": "UI", "components": {"UIRoot": {}, "Panel": {}},
  "children": [{"name": "camera", "components": {"Camera": {"projection": "Orthographic", "orthographicSize": 1,
                                                            "near": -10, "far": 10}, "UICamera": {}}}]
})";

TEST(Example, ARocketStartsAtThePressOfAButton) {
  const auto folder = std::filesystem::temp_directory_path() / "engine-example";
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "rocket.json") << kTemplate;
  std::ofstream(folder / "interface.json") << kInterface;
  Engine::ManualClock clock;
  Engine::World world(clock);
  Engine::Assets assets(Engine::OpenFolder(folder));
  const auto runFrames = [&](int count) {
    for (; count > 0; count--) {
      clock.Advance(0.1);
      world.RunFrame();
    }
  };

  Engine::SceneObject* screen = Engine::Copy(*Engine::Require(assets.LoadTemplate("interface")));
  const Engine::Ref<Engine::SceneObject> rocket =
      Engine::Copy(*Engine::Require(assets.LoadTemplate("rocket")), screen);
  const Engine::Ref<Engine::Label> display = rocket->FindBelow<Engine::Label>();

  // A listener may destroy what it listens to: those behind it still hear of this count, then all is over.
  int heard = 0;
  auto* listener = Engine::Create("listener")->Add<Engine::Component>();
  rocket->Get<Rocket>()->Counted.Add({listener, [rocket](int seconds) {
                                        if (seconds == 2) Engine::Destroy(rocket);
                                      }});
  rocket->Get<Rocket>()->Counted.Add({listener, [&heard](int) { heard++; }});

  Engine::Press("start");
  runFrames(3);
  EXPECT_EQ(display->GetText(), "3");
  runFrames(15);
  EXPECT_EQ(display, nullptr);
  EXPECT_EQ(heard, 2);
  std::filesystem::remove_all(folder);
}

}  // namespace Example
