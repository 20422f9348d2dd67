#include "engine/platform/Dialog.h"

#include <gmock/gmock.h>

#include "engine/input/Input.h"
#include "engine/platform/Alert.h"
#include "engine/platform/Keyboard.h"
#include "engine/platform/StandIn.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

class DialogTest : public testing::Test {
 protected:
  void Stroke(Key key) {
    input.ReportKey(key, true);
    input.ReportKey(key, false);
    world.RunFrame();
    EXPECT_FALSE(input.WentDown(key)) << "the game sees nothing of it";
  }
  void Tap(Vector2 place) {
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
      input.ReportTouch(1, phase, place);
      world.RunFrame();
      EXPECT_THAT(input.GetTouches(), testing::IsEmpty()) << "the game sees nothing of it";
    }
  }
  static Vector2 Find(const std::string& text) {
    const std::vector<Dialog::Piece> pieces = Dialog::GetPieces();
    const auto found = std::ranges::find(pieces, text, &Dialog::Piece::Text);
    return At(pieces, static_cast<int>(found - pieces.begin())).Place.GetCenter();
  }

  ManualClock clock;
  World world{clock};
  Input& input = Input::Get();
};

TEST_F(DialogTest, TheKeyboardTakesWhatIsTypedUntilItIsDone) {
  const auto keyboard = ScreenKeyboard::Open("Gr");
  input.ReportTyped("üß龙");
  world.RunFrame();
  EXPECT_EQ(input.GetTyped(), "");
  Stroke(Key::Backspace);
  Tap(Find("Grüß"));
  EXPECT_TRUE(keyboard->IsVisible());
  Stroke(Key::Enter);
  EXPECT_TRUE(keyboard->IsDone());
  EXPECT_EQ(keyboard->GetText(), "Grüß");
  input.ReportTyped("x");
  world.RunFrame();
  EXPECT_EQ(input.GetTyped(), "x");
}

TEST_F(DialogTest, EachBackspaceShows) {
  const std::string flagOfWales = "🏴\U000E0067\U000E0062\U000E0077\U000E006C\U000E0073\U000E007F";
  const auto keyboard = ScreenKeyboard::Open("a👍🏽❤️" + flagOfWales);
  for (const char* rest : {"a👍🏽❤️", "a👍🏽", "a", "", ""}) {
    Stroke(Key::Backspace);
    EXPECT_EQ(keyboard->GetText(), rest);
  }
  keyboard->Cancel();
}

TEST_F(DialogTest, TheKeyboardEndsByItsButtonTheBackKeyOrATapOutside) {
  auto keyboard = ScreenKeyboard::Open("word", {.IsSecret = true});
  Find("****");
  Tap(Find("OK"));
  EXPECT_TRUE(keyboard->IsDone());
  keyboard = ScreenKeyboard::Open("");
  Stroke(Key::Back);
  EXPECT_TRUE(keyboard->IsCancelled());
  keyboard = ScreenKeyboard::Open("");
  Tap(Find("OK") + Vector2{0, 200 * Dialog::GetScale()});
  EXPECT_TRUE(keyboard->IsCancelled());
}

TEST_F(DialogTest, AnAlertStaysUntilAButtonIsPressed) {
  for (const std::vector<std::string>& buttons : {std::vector<std::string>{"a", "b"}, {"a", "b", "c", "d"}}) {
    int answer = -1;
    const auto hear = [&answer](const PlatformArguments& arguments) {
      answer = Take<int>(arguments, 1);
      return PlatformValue();
    };
    const auto builder = NewPlatformObject("android.app.AlertDialog$Builder", {});
    builder->Call("setItems", {buttons, StandIn::Make({{"onClick", hear}})});
    builder->Call("setView", {NewPlatformObject("android.widget.EditText", {})});
    builder->Call("show", {});
    input.ReportTyped("Ember");
    Tap({1, 1});
    Stroke(Key::Back);
    EXPECT_EQ(Alert::GetOpen().at(0)->GetInput(), "Ember");
    Tap(Find("b"));
    EXPECT_EQ(answer, 1);
    EXPECT_THAT(Dialog::GetPieces(), testing::IsEmpty());
  }
}

}  // namespace
}  // namespace Engine
