#include "engine/window/Window.h"

#include <SDL.h>

#include "engine/core/Errors.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/platform/Dialog.h"
#include "engine/render/Screen.h"
#include "engine/scene/Quality.h"
#include "engine/scene/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/controls/TextInput.h"
#include "engine/window/Gl.h"

namespace Engine {
namespace {

constexpr int kWidth = 1280, kHeight = 720, kSamples = 4;
/// What a desktop's panels and title bars take of the screen's height, at most.
constexpr int kBars = 100;

std::runtime_error Fail(const std::string& what) {
  return std::runtime_error(what + ": " + SDL_GetError());
}

std::optional<Key> FindKey(SDL_Keycode code) {
  if (code >= SDLK_a && code <= SDLK_z) return static_cast<Key>(static_cast<int>(Key::A) + code - SDLK_a);
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_LALT:
      return Key::LeftAlt;
    default:
      return std::nullopt;
  }
}

}  // namespace

Window::Window(const std::string& title) {
  // Fingers are reported as such, and not a second time as a mouse.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  // Whoever comes back from another window by a click means what lies there.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  // Input methods show what they compose in a window of their own: the game's lines show what is finished.
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
  // Otherwise SDL keeps the screen awake from the start. Without a desktop's help it can't take that back.
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw Fail("There is no display");
  // Where nothing else works, it takes a driver that shows nothing, unless the user asked for one.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if ((driver == "offscreen" || driver == "dummy") && !std::getenv("SDL_VIDEODRIVER")) {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("There is no display");
  }
  const auto open = [&](int minorVersion, SDL_GLprofile profile) {
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minorVersion);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
    const bool isSmooth = Quality::Get().HasAntiAliasing && Open(title, kSamples);
    // Without a graphics card, smooth edges double the work of a frame.
    return (isSmooth && !gl.IsSoftware) || Open(title, 0);
  };
  // Phones and small boards have OpenGL ES.
  const auto openAny = [&open] {
    return open(3, SDL_GL_CONTEXT_PROFILE_CORE) || open(0, SDL_GL_CONTEXT_PROFILE_ES);
  };
  const auto openAgain = [&] {
    Close();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && openAny();
  };
  if (!openAny()) {
    AvoidGraphicsCard();
    if (!openAgain()) {
      // Some remote desktops lack GLX. Elsewhere it shows what the processor has drawn faster than EGL.
      SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
      if (!openAgain()) throw Fail("No window with OpenGL 3.3 or OpenGL ES 3.0 can be opened");
    }
  }
  SDL_StartTextInput();
  TakeSize();
}

Window::~Window() {
  Close();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::Open(const std::string& title, int samples) {
  Close();
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0 ? 1 : 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
  SDL_Rect screen{0, 0, kWidth, kHeight};
  SDL_GetDisplayBounds(0, &screen);
  _isTight = screen.w <= kWidth || screen.h < kHeight + kBars;
  _window = SDL_CreateWindow(
      title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, std::min(kWidth, screen.w),
      std::min(kHeight, screen.h),
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_HIDDEN);
  _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
  if (_context) gl = GlFunctions::Load(SDL_GL_GetProcAddress);
  return _context != nullptr;
}

void Window::Close() {
  if (_context) SDL_GL_DeleteContext(std::exchange(_context, nullptr));
  if (_window) SDL_DestroyWindow(std::exchange(_window, nullptr));
}

void Window::TakeSize() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_window, &width, &height);
  float dots = 0;
  if (SDL_GetDisplayDPI(std::max(0, SDL_GetWindowDisplayIndex(_window)), &dots, nullptr, nullptr) != 0)
    dots = 0;
  if (width > 0 && height > 0) Screen::SetSize(width, height, dots);
}

void Window::FollowTyping() {
  const std::optional<Rect> line = FindTypedLine();
  if (std::exchange(_typedLine, line) == line) return;
  if (!line) return EndComposing();
  int width = 0, height = 0;
  SDL_GetWindowSize(_window, &width, &height);
  const Vector2 screen = Screen::GetSize();
  const float across = static_cast<float>(width) / screen.X, down = static_cast<float>(height) / screen.Y;
  const SDL_Rect place{static_cast<int>(line->X * across),
                       static_cast<int>((screen.Y - line->Y - line->Height) * down),
                       static_cast<int>(line->Width * across), static_cast<int>(line->Height * down)};
  SDL_SetTextInputRect(&place);
}

void Window::Listen(World& world) {
  FollowTyping();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) TakeSize();
    // On Wayland, an input method that has lost the focus no longer knows that this window takes texts.
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) EndComposing();
    // The one in use has a number. With SDL 3 beneath, none has: there it counts when the last one goes.
    if (event.type == SDL_AUDIODEVICEREMOVED && (event.adevice.which != 0 || SDL_GetNumAudioDevices(0) == 0))
      _speakers.Lose();
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    HearWindow(world, event, width, height);
  }
  _speakers.Follow(world.IsPaused());
  const bool isAwake = Device::Get().SleepSeconds == -1 && !world.IsPaused();
  (isAwake ? SDL_DisableScreenSaver : SDL_EnableScreenSaver)();
}

void HearWindow(World& world, const SDL_Event& event, int width, int height) {
  Input& input = Input::Get();
  const auto getMouse = [width, height](int x, int y) {
    const Vector2 size = Screen::GetSize();
    return Vector2{(static_cast<float>(x) + 0.5f) * size.X / static_cast<float>(width),
                   size.Y - (static_cast<float>(y) + 0.5f) * size.Y / static_cast<float>(height)};
  };
  const auto reportFinger = [&](TouchPhase phase) {
    const Vector2 size = Screen::GetSize();
    const SDL_TouchFingerEvent& finger = event.tfinger;
    input.ReportTouch(static_cast<int>(finger.fingerId & 0x7FFFFFFF), phase,
                      {finger.x * size.X, (1 - finger.y) * size.Y});
  };
  switch (event.type) {
    case SDL_QUIT:
      world.Quit();
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Activity::Pause();
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) Activity::Resume();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) world.SetHasFocus(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) world.SetHasFocus(false);
      break;
    case SDL_MOUSEMOTION:
      input.ReportMouse(getMouse(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const Uint8 button = event.button.button;
      if (button > SDL_BUTTON_RIGHT) break;
      input.ReportMouse(getMouse(event.button.x, event.button.y));
      input.ReportKey(button == SDL_BUTTON_LEFT    ? Key::MouseLeft
                      : button == SDL_BUTTON_RIGHT ? Key::MouseRight
                                                   : Key::MouseMiddle,
                      event.type == SDL_MOUSEBUTTONDOWN);
      break;
    }
    case SDL_MOUSEWHEEL:
      input.ReportWheel(event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
      reportFinger(TouchPhase::Began);
      break;
    case SDL_FINGERMOTION:
      reportFinger(TouchPhase::Moved);
      break;
    case SDL_FINGERUP:
      reportFinger(TouchPhase::Ended);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (const auto key = FindKey(event.key.keysym.sym)) input.ReportKey(*key, event.type == SDL_KEYDOWN);
      break;
    case SDL_TEXTINPUT:
      input.ReportTyped(event.text.text);
      break;
    default:
      break;
  }
}

void EndComposing() {
  // A system with a keyboard of its own on the screen would open it over the game.
  if (SDL_HasScreenKeyboardSupport()) return;
  // Texts are heard all the time: a slow frame may bring the tap on a line together with the first letters.
  SDL_StopTextInput();
  SDL_StartTextInput();
}

std::optional<Rect> FindTypedLine() {
  const std::vector<Dialog::Piece> pieces = Dialog::GetPieces();
  const auto field = std::ranges::find(pieces, Dialog::Kind::Field, &Dialog::Piece::Is);
  if (field != pieces.end()) return field->Place;
  const TextInput* input = TextInput::GetSelected();
  const Widget* widget = input ? input->Get<Widget>() : nullptr;
  const UICamera* camera = widget ? UICamera::FindFor(*widget->GetObject()) : nullptr;
  if (!camera) return std::nullopt;
  const Corners corners = widget->GetWorldCorners();
  const Vector2 from = camera->GetCamera()->WorldToScreen(corners[0]).Flat();
  const Vector2 size = camera->GetCamera()->WorldToScreen(corners[2]).Flat() - from;
  return Rect{from.X, from.Y, size.X, size.Y};
}

void Window::Show() {
  const int wait = std::clamp(Quality::Get().VerticalSync, 0, 4);
  if (std::exchange(_wait, wait) != wait) SDL_GL_SetSwapInterval(wait);
  // Once: while the last things are being sent, it would bring a minimised window back.
  if (!std::exchange(_isShown, true)) {
    SDL_ShowWindow(_window);
    // The window manager knows best what is left beside its bars. It only tells a window that is open.
    if (_isTight) SDL_MaximizeWindow(_window);
  }
  SDL_GL_SwapWindow(_window);
}

}  // namespace Engine
