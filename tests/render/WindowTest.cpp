#include "engine/window/Window.h"

#include <SDL.h>

#include "engine/input/Input.h"
#include "engine/platform/Keyboard.h"
#include "engine/render/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/controls/TextInput.h"
#include "tests/engine/ui/InterfaceFixture.h"

namespace {

bool hasScreenKeyboard = false;
int textStarts = 0;

}  // namespace

// These two are called in place of the library's.
SDL_bool SDL_HasScreenKeyboardSupport() {
  return hasScreenKeyboard ? SDL_TRUE : SDL_FALSE;
}
void SDL_StartTextInput() {
  textStarts++;
}

namespace Engine {
namespace {

SDL_Event MakeFinger(Uint32 type, float x, float y) {
  SDL_Event event{};
  event.type = type;
  event.tfinger.fingerId = 3;
  event.tfinger.x = x;
  event.tfinger.y = y;
  return event;
}

SDL_Event MakeWindowEvent(Uint8 what) {
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = what;
  return event;
}

TEST(Window, HearsFingersTheBackgroundAndTheEnd) {
  ManualClock clock;
  World world(clock);
  const auto hear = [&](const SDL_Event& event) {
    HearWindow(world, event, 640, 360);
    clock.Advance(0.1);
    world.RunFrame();
  };

  hear(MakeFinger(SDL_FINGERDOWN, 0.25f, 0.25f));
  ASSERT_EQ(Input::Get().GetTouches().size(), 1u);
  EXPECT_EQ(Input::Get().GetTouches()[0].Phase, TouchPhase::Began);
  EXPECT_FLOAT_EQ(Input::Get().GetTouches()[0].Position.Y, static_cast<float>(Screen::GetHeight()) * 0.75f);
  hear(MakeFinger(SDL_FINGERUP, 0.25f, 0.25f));
  EXPECT_EQ(Input::Get().GetTouches()[0].Phase, TouchPhase::Ended);

  hear(MakeWindowEvent(SDL_WINDOWEVENT_MINIMIZED));
  EXPECT_TRUE(world.IsPaused());
  hear(MakeWindowEvent(SDL_WINDOWEVENT_RESTORED));
  EXPECT_FALSE(world.IsPaused());

  EXPECT_FALSE(world.IsQuitting());
  SDL_Event quit{};
  quit.type = SDL_QUIT;
  hear(quit);
  EXPECT_TRUE(world.IsQuitting());
}

using TypedLine = InterfaceFixture;

TEST_F(TypedLine, IsThatOfTheKeyboardOrOfTheSelectedInput) {
  EXPECT_FALSE(FindTypedLine());
  const auto keyboard = ScreenKeyboard::Open("");
  EXPECT_EQ(FindTypedLine(), Rect(20, 20, 1090, 60));
  keyboard->Cancel();
  EXPECT_FALSE(FindTypedLine());

  auto* input = Add("name", {100, 50}, 200, 40)->GetObject()->Add<TextInput>();
  RunFrames(1);
  EXPECT_FALSE(FindTypedLine());
  input->SetIsSelected(true);
  const std::optional<Rect> line = FindTypedLine();
  ASSERT_TRUE(line);
  ExpectNear(line->GetCenter(), Vector2{740, 410});
  EXPECT_NEAR(line->Width, 200, 0.01);
  EXPECT_NEAR(line->Height, 40, 0.01);
  input->SetIsSelected(false);
  EXPECT_FALSE(FindTypedLine());
}

TEST(Window, OpensNoKeyboardOfTheSystemWhenALineIsLeft) {
  for (const bool isOnScreen : {false, true}) {
    hasScreenKeyboard = isOnScreen;
    textStarts = 0;
    EndComposing();
    EXPECT_EQ(textStarts, isOnScreen ? 0 : 1);
  }
}

}  // namespace
}  // namespace Engine
