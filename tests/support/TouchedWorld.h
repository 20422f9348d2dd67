#pragma once

#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "framework/map/touch/MultiTouchInput.h"

namespace Quarrow {

/// An empty world on a screen of 1000 by 1000 pixels, whose touches are polled at the start of each frame.
class TouchedWorld : public testing::Test, public Engine::Watched {
 protected:
  static constexpr double kFrame = 0.02;
  using Phase = Engine::TouchPhase;
  using Vector2 = Engine::Vector2;
  using Vector3 = Engine::Vector3;

  TouchedWorld() {
    Engine::Screen::SetSize(1000, 1000);
    Engine::Input::Get();
    World.OnSchedule.Add({this, [this] { Poll(); }});
  }
  ~TouchedWorld() override { Engine::Screen::SetSize(1280, 720); }

  virtual void Poll() { Touches::MultiTouchInput::Update(); }

  void Frames(int count = 1) {
    for (; count > 0; count--) {
      Clock.Advance(kFrame);
      World.RunFrame();
    }
  }
  /// For the next frame.
  static void Report(int finger, Phase phase, Vector2 place) {
    Engine::Input::Get().ReportTouch(finger, phase, place);
  }
  void Touch(Phase phase, Vector2 place) {
    Report(0, phase, place);
    Frames();
  }
  void Tap(Vector2 place) {
    Touch(Phase::Began, place);
    Touch(Phase::Ended, place);
    Frames();
  }

  /// It looks straight down on 100 by 100 units around the origin: ten pixels are one unit.
  static Engine::SceneObject& AddCamera(std::string name) {
    Engine::SceneObject& object = *Engine::Create(std::move(name));
    object.SetTag("MainCamera");
    object.GetTransform().SetPosition({0, 50, 0});
    object.GetTransform().SetEuler({89.99f, 0, 0});
    object.Add<Engine::Camera>()->SetFieldOfView(90);
    return object;
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
};

}  // namespace Quarrow
