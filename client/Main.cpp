#include <cstdio>
#include <exception>
#include <thread>

#include "client/Options.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/render/Screen.h"
#include "engine/resources/Assets.h"
#include "engine/resources/Preferences.h"
#include "engine/resources/Project.h"
#include "engine/scene/Quality.h"
#include "engine/scene/World.h"
#include "engine/window/Display.h"
#include "engine/window/Offscreen.h"
#include "engine/window/Window.h"
#include "framework/core/dependency/Services.h"

namespace {

constexpr double kFrameSeconds = 1.0 / 60;
/// For each pixel of a picture.
constexpr int kSamples = 4;

/// Ends the services while everything that they use still stands.
void End(Engine::World& world) {
  using Quarrow::Dependency::Services;
  world.End();
  if (Services* services = Services::IsAwakened() ? Services::GetInstance() : nullptr) services->Dispose();
}

void Begin(Engine::World& world, const Options& options) {
  Engine::SetUpProject(world, Engine::Assets::Get());
  world.GetScenes().Load(options.Scene);
}

/// Counts frames instead of seconds, so that a run without a window goes as fast as it can.
void RunHeadless(const Options& options) {
  Engine::Screen::SetSize(options.Width, options.Height);
  std::optional<Engine::Offscreen> offscreen;
  if (!options.Picture.empty()) offscreen.emplace(kSamples);
  Engine::ManualClock clock;
  Engine::World world(clock);
  std::optional<Engine::Display> display;
  if (offscreen) display.emplace(world, offscreen->GetFramebuffer());
  Begin(world, options);
  for (int frame = 1; !world.IsQuitting() && (options.Frames == 0 || frame <= options.Frames); frame++) {
    Perform(world, options.Acts, frame);
    clock.Advance(kFrameSeconds);
    world.RunFrame();
    if (options.Frames == 0) std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
  }
  if (offscreen && !Engine::WriteFile(options.Picture, offscreen->Read()->EncodePng()))
    throw std::runtime_error("The picture can't be written to " + options.Picture);
  End(world);
}

void RunInWindow(const Options& options) {
  std::optional<Engine::Window> window;
  try {
    window.emplace("Dragons on four lanes");
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string(error.what()) +
                             "\n./run --headless plays without a window, ./run --picture FILE.png --frames N "
                             "shows what it would look like.");
  }
  const Engine::SystemClock clock;
  Engine::World world(clock);
  Engine::Display display(world);
  Begin(world, options);
  for (int frame = 1; !world.IsQuitting() && (options.Frames == 0 || frame <= options.Frames); frame++) {
    const double begin = clock.GetSeconds();
    window->Listen(world);
    // In the background nothing goes on, as on a phone.
    while (world.IsPaused() && !world.IsQuitting()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      window->Listen(world);
    }
    Perform(world, options.Acts, frame);
    world.RunFrame();
    window->Show();
    const int rate = Engine::Quality::Get().FrameRate;
    const double rest = rate > 0 ? begin + 1.0 / rate - clock.GetSeconds() : 0;
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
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
    if (options.IsHeadless || !options.Picture.empty()) {
      RunHeadless(options);
    } else {
      RunInWindow(options);
    }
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
