#include <cstdio>
#include <exception>
#include <thread>

#include "client/Options.h"
#include "engine/core/Console.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Preferences.h"
#include "engine/resources/Project.h"
#include "engine/scene/World.h"
#include "framework/core/Services.h"

namespace {

constexpr double kFrameSeconds = 1.0 / 60;

/// Ends the services while everything that they use still stands.
void End(Engine::World& world) {
  using Quarrow::Dependency::Services;
  world.End();
  if (Services* services = Services::IsAwakened() ? Services::GetInstance() : nullptr) services->Dispose();
}

/// Counts frames instead of seconds, so that a run without a window goes as fast as it can.
void RunHeadless(const Options& options) {
  Engine::ManualClock clock;
  Engine::World world(clock);
  Engine::SetUpProject(world, Engine::Assets::Get());
  world.GetScenes().Load(options.Scene);
  for (int frame = 0; !world.IsQuitting() && (options.Frames == 0 || frame < options.Frames); frame++) {
    clock.Advance(kFrameSeconds);
    world.RunFrame();
    if (options.Frames == 0) std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
  }
  End(world);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = Options::Parse({arguments + 1, arguments + count});
    if (options.AsksForHelp) {
      std::fputs(Options::GetHelp(), stdout);
      return 0;
    }
    RunHeadless(options);
    Engine::Preferences::Get().Save();
    return 0;
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), Options::GetHelp());
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The client can't run: %s\n", error.what());
    return 1;
  }
}
