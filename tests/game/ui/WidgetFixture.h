#pragma once

#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/resources/TemplateReader.h"
#include "engine/scene/World.h"
#include "engine/ui/UIRoot.h"
#include "game/utils/EngineNames.h"
#include "tests/support/PracticePlayer.h"

namespace KT {

/// A new player, and the game's empty interface on a screen of 1280 × 720.
class WidgetFixture : public Model::User::PracticePlayer {
 protected:
  WidgetFixture() {
    Engine::Screen::SetSize(1280, 720, 200);
    Engine::SetUpProject(World, Engine::Assets::Get());
    Root = Engine::Copy(*Engine::Assets::Get().LoadTemplate("BuildMap/GUI/UIRoot"));
  }

  /// From the text of a template, below the root.
  SceneObject& Add(const std::string& json) {
    return *Engine::Copy(
        *Engine::TemplateReader(Engine::Assets::Get()).Read(Engine::Data::Parse(json, "test")), Root);
  }
  template <class T>
  T& Add(const std::string& json) {
    return *Engine::Require(Add(json).FindBelow<T>(Engine::Search::Everything));
  }

  /// In frames of a twentieth of a second.
  void Play(double seconds) {
    for (long frames = std::lround(seconds * 20); frames > 0; frames--) {
      Clock.Advance(0.05);
      World.RunFrame();
    }
  }

  Callback<void()> Note(std::string text) {
    return {this, [this, text] { Heard.push_back(text); }};
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  SceneObject* Root;
};

}  // namespace KT
