#include <cstdio>
#include <exception>
#include <thread>

#include "client/Options.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/render/Screen.h"
#include "engine/scene/Quality.h"
#include "engine/scene/World.h"
#include "engine/window/Display.h"
#include "engine/window/Offscreen.h"
#include "engine/window/Window.h"

namespace {

constexpr char kTitle[] = "Dragons on four lanes";
constexpr double kFrameSeconds = 1.0 / 60;
/// For each pixel of a picture.
constexpr int kSamples = 4;
/// How often in a second a client in the background looks whether it is back.
constexpr int kBackgroundRate = 20;
/// A frame that comes so little too early, in seconds, isn't held back. The screen sets the pace then, and
/// would now and then miss one that waits.
constexpr double kEarliest = 0.002;

/// Speaks the language that the system is set to.
void TakeLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* locale = std::getenv(name);
    if (locale && *locale) return Engine::Device::Get().SetLocale(locale);
  }
}

/// Asks for the end once the frames that the command line allows have run.
void CountFrame(Client& client, const Options& options, int frame) {
  if (frame == options.Frames) client.GetWorld().Quit();
}

/// Counts frames instead of seconds, so that a run of so many frames goes as fast as it can.
void RunHeadless(const Options& options) {
  Engine::Screen::SetSize(options.Width, options.Height);
  std::optional<Engine::Offscreen> offscreen;
  if (!options.Picture.empty()) offscreen.emplace(kSamples);
  Engine::ManualClock clock;
  Client client(clock, options.Game);
  std::optional<Engine::Display> display;
  if (offscreen) display.emplace(client.GetWorld(), offscreen->GetFramebuffer());
  for (int frame = 1; !client.HasEnded(); frame++) {
    clock.Advance(kFrameSeconds);
    client.RunFrame();
    if (offscreen && frame == options.Frames &&
        !Engine::WriteFile(options.Picture, offscreen->Read()->EncodePng()))
      throw std::runtime_error("The picture can't be written to " + options.Picture);
    CountFrame(client, options, frame);
    if (options.Frames == 0) std::this_thread::sleep_for(std::chrono::duration<double>(kFrameSeconds));
  }
}

void RunInWindow(const Options& options) {
  // Desktops list windows, sounds and whoever keeps the screen awake by these names, not by the title.
  for (const char* variable : {"SDL_VIDEO_X11_WMCLASS", "SDL_APP_NAME"}) setenv(variable, kTitle, 0);
  std::optional<Engine::Window> window;
  try {
    window.emplace(kTitle);
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string(error.what()) +
                             "\n./run --headless plays without a window, ./run --picture FILE.png --frames N "
                             "shows what it would look like.");
  }
  const Engine::SystemClock clock;
  Client::Setup game = options.Game;
  game.HasBackendThread = true;
  Client client(clock, game);
  const Engine::Display display(client.GetWorld());
  double due = clock.GetSeconds();
  for (int frame = 1; !client.HasEnded();) {
    if (!client.IsEnding()) window->Listen(client.GetWorld());
    int rate = kBackgroundRate;
    client.RunFrame();
    if (client.NeedsFrames()) {
      window->Show();
      CountFrame(client, options, frame++);
      rate = Engine::Quality::Get().FrameRate;
    }
    due += rate > 0 ? 1.0 / rate : 0;
    const double rest = due - clock.GetSeconds();
    if (rest > kEarliest) {
      std::this_thread::sleep_for(std::chrono::duration<double>(rest));
    } else {
      due = clock.GetSeconds();
    }
  }
}

}  // namespace

int main(int count, char** arguments) {
  try {
    const Options options = Options::Parse({arguments + 1, arguments + count});
    if (options.AsksForHelp) {
      std::fputs(Options::GetHelp(), stdout);
      return 0;
    }
    if (!options.Profile.empty())
      Engine::Folders::SetBelow(Engine::Folders::Get().Persistent / "profiles" / options.Profile);
    TakeLocale();
    if (options.IsHeadless || !options.Picture.empty()) {
      RunHeadless(options);
    } else {
      RunInWindow(options);
    }
    return 0;
  } catch (const std::invalid_argument& error) {
    std::fprintf(stderr, "%s\n%s", error.what(), Options::GetHelp());
    return 2;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The client can't run: %s\n", error.what());
    return 1;
  }
}
