#pragma once

#include <optional>

#include "engine/core/Watched.h"
#include "engine/core/math/Vector.h"
#include "engine/window/Speakers.h"

struct SDL_Window;
union SDL_Event;

namespace Engine {

class World;

/// The window that the client is shown in, with its speakers. Mouse, fingers and keys go to the `Input` of
/// the world; its size is that of the `Screen`. Closing it quits, minimising it sends the client to the
/// background.
class Window final : public Watched {
 public:
  /// Throws a `std::runtime_error` where there is no display.
  explicit Window(const std::string& title);
  ~Window() override;

  /// Hands over what has happened since the last call: before each frame.
  void Listen(World& world);
  /// Shows what was drawn, and waits for the display where it does so by itself. The window opens with the
  /// first picture: until then it would be black.
  void Show();

 private:
  /// Hidden, in place of the one that is open; false where the driver can't.
  bool Open(const std::string& title, int samples);
  void Close();
  void TakeSize();
  /// Input methods show what they compose beside the line that is typed into.
  void FollowTyping();

  Speakers _speakers;
  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  int _wait = -1;         // frames of the display for each one shown
  bool _isTight = false;  // the screen has little more room than the window
  bool _isShown = false;
  std::optional<Rect> _typedLine;
};

/// Tells a world of one event of a window that is so many points wide and high.
void HearWindow(World& world, const SDL_Event& event, int width, int height);

/// What an input method hasn't finished ends with its line.
void EndComposing();

/// The line that is typed into, in pixels from the bottom left of the screen; none while nobody types.
std::optional<Rect> FindTypedLine();

}  // namespace Engine
