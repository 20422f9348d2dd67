#pragma once

#include <gmock/gmock.h>

#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/events/EventDispatcher.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/Service.h"

namespace KT {

/// A world with the game's interface root and nothing on it, for tests of single screens and widgets.
class GameInterface {
 public:
  GameInterface() {
    Engine::Screen::SetSize(1280, 720, 200);
    Engine::SetUpProject(World, Engine::Assets::Get());
    Engine::Copy(Views::LoadTemplate("BuildMap/GUI/UIRoot"));
    Gui = Engine::Create("services")->Add<GUIController>();
    _gui.Reset(Gui);
  }

  void Pass(double seconds) {
    constexpr double kFrame = 0.02;
    for (auto frames = std::lround(seconds / kFrame); frames > 0; frames--) {
      Clock.Advance(kFrame);
      World.RunFrame();
    }
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  GUIController* Gui;

 private:
  Provided<GUIController> _gui;
};

}  // namespace KT
