/*
 * Sets up a world whose time moves only when a test says so. The constructor hooks the log, sets
 * up the project, prepares the downloads and records the names of sounds; after that RunFrames and
 * RunSeconds drive everything. The practice configuration is loaded once and shared by the tests
 * of a process.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/events/EventDispatcher.h"
#include "game/assets/DownloadManager.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"

namespace KT {

/// A world in which the shipped bundles and the practice configuration can be had. An error in the log fails
/// the test.
class FiguresFixture : public testing::Test, public Engine::Watched {
 protected:
  static constexpr double kFrame = 1. / 30;

  FiguresFixture() {
    Engine::Console::OnLine().Add({this, [this](const Engine::LogLine& line) {
                                     if (line.Kind != Engine::LogKind::Message && !AllowsErrors)
                                       ADD_FAILURE() << line.Text;
                                   }});
    Engine::SetUpProject(World, Engine::Assets::Get());
    DownloadManager& downloads = DownloadManager::GetInstance();
    downloads.Initialize({}, GetPractice().GetAssetVersioning(), nullptr);
    Listen<Common::Services::AudioSoundEvent>(
        {this, [this](const auto& event) { Sounds.push_back(event.SoundName); }});
  }

  /// Read once, and after the download manager has named the client.
  static const Model::Game::GameData& GetPractice() {
    static Model::Game::GameData practice;
    static bool isRead = false;
    if (!std::exchange(isRead, true))
      practice.Load(Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value(),
                    "1.0.0");
    return practice;
  }

  void RunFrames(int count) {
    for (int i = 0; i < count; i++) {
      // The clock moves first, so each frame already sees its own 1/30 s.
      Clock.Advance(kFrame);
      World.RunFrame();
    }
  }
  // Rounded, since the division may fall just short of a whole number: 1.9 s must give 57 frames,
  // not 56.
  void RunSeconds(double seconds) { RunFrames(static_cast<int>(std::lround(seconds / kFrame))); }

  // Declared before the world, which is built from it.
  Engine::ManualClock Clock;
  Engine::World World{Clock};
  Quarrow::ScriptEvents::EventDispatcher Dispatcher;
  std::vector<std::string> Sounds;
  // Read anew for each log line, so a test can set it just before the step that is expected to
  // fail.
  bool AllowsErrors = false;

 private:
  // Declared after the dispatcher it points to, and therefore destroyed before it.
  Provided<Quarrow::ScriptEvents::EventDispatcher> _dispatcher{&Dispatcher};
};

}  // namespace KT
