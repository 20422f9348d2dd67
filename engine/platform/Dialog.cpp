#include "engine/platform/Dialog.h"

#include "engine/core/Console.h"
#include "engine/input/Input.h"
#include "engine/input/Typing.h"
#include "engine/platform/Alert.h"
#include "engine/platform/Keyboard.h"
#include "engine/render/Screen.h"

namespace Engine {
namespace {

using Kind = Dialog::Kind;
using Pieces = std::vector<Dialog::Piece>;

constexpr float kMargin = 20, kRow = 60, kAlertWidth = 640, kMessageHeight = 150, kDoneWidth = 130;
/// More buttons than these stand below each other.
constexpr std::size_t kMostInRow = 3;

bool BeginsCharacter(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) != 0x80;
}

/// In units, from the bottom left of the box.
Pieces LayOut(const Alert& alert) {
  Pieces pieces;
  const float width = kAlertWidth - 2 * kMargin;
  float top = kMargin;
  const auto addRow = [&](Kind kind, const std::string& text, float height) {
    pieces.push_back({kind, {kMargin, top, width, height}, text});
    top += height + kMargin / 2;
  };
  const std::vector<std::string>& buttons = alert.GetButtons();
  if (buttons.size() > kMostInRow) {
    for (auto button = buttons.rbegin(); button != buttons.rend(); ++button)
      addRow(Kind::Button, *button, kRow * 0.8f);
    std::ranges::reverse(pieces);
  } else if (!buttons.empty()) {
    const float step = (width + kMargin) / static_cast<float>(buttons.size());
    for (const std::string& button : buttons)
      pieces.push_back({Kind::Button,
                        {kMargin + step * static_cast<float>(pieces.size()), top, step - kMargin, kRow},
                        button});
    top += kRow + kMargin;
  }
  if (alert.HasInput()) addRow(Kind::Field, alert.GetInput(), kRow);
  if (!alert.GetMessage().empty()) addRow(Kind::Message, alert.GetMessage(), kMessageHeight);
  if (!alert.GetTitle().empty()) addRow(Kind::Title, alert.GetTitle(), kRow);
  pieces.insert(pieces.begin(), {Kind::Box, {0, 0, kAlertWidth, top}});
  return pieces;
}

Pieces LayOut(const ScreenKeyboard& keyboard, float width) {
  std::string text = keyboard.GetText();
  if (keyboard.GetOptions().IsSecret)
    text.assign(static_cast<std::size_t>(std::ranges::count_if(text, BeginsCharacter)), '*');
  const Rect field{kMargin, kMargin, width - kDoneWidth - 3 * kMargin, kRow};
  Pieces pieces{{Kind::Box, {0, 0, width, kRow + 2 * kMargin}},
                {Kind::Field, field, text},
                {Kind::Button, {width - kMargin - kDoneWidth, kMargin, kDoneWidth, kRow}, "OK"}};
  if (text.empty()) pieces.push_back({Kind::Placeholder, field, keyboard.GetOptions().Placeholder});
  return pieces;
}

std::string Edit(std::string text, const Input& input) {
  for (int i = input.CountStrokes(Key::Backspace); i > 0; i--) text.resize(StepBack(text, text.size()));
  return text + input.GetTyped();
}

struct Press {
  std::optional<std::size_t> Button;
  bool IsOutside = false;
};

Press FindPress(const Input& input) {
  if (input.WentDown(Key::Enter)) return {0};
  const Touch* touch = input.GetLanded();
  if (!touch) return {};
  Press press;
  std::size_t buttons = 0;
  for (const Dialog::Piece& piece : Dialog::GetPieces()) {
    const bool isHit = piece.Place.Contains(touch->Position);
    if (piece.Is == Kind::Box) press.IsOutside = !isHit;
    if (piece.Is == Kind::Button && isHit) press.Button = buttons;
    if (piece.Is == Kind::Button) buttons++;
  }
  return press;
}

class Listener final : public Watched {
 public:
  Listener() { Input::OnRead().Add({this, &Listener::Hear}); }

 private:
  void Hear(Input& input) {
    const std::vector<std::shared_ptr<Alert>> alerts = Alert::GetOpen();
    const std::shared_ptr<ScreenKeyboard> keyboard = ScreenKeyboard::GetOpen();
    if (alerts.empty() && !keyboard) return;
    const Press press = FindPress(input);
    const bool goesBack = input.WentDown(Key::Back);
    const std::string text = Edit(alerts.empty() ? keyboard->GetText() : alerts.back()->GetInput(), input);
    input.Swallow();
    if (!alerts.empty()) {
      Alert& alert = *alerts.back();
      alert.SetInput(text);
      if (press.Button && *press.Button < alert.GetButtons().size())
        Guarded("the answer to an alert", [&] { alert.Press(*press.Button); });
      return;
    }
    keyboard->SetText(text);
    if (press.Button) keyboard->Finish();
    if (press.IsOutside || goesBack) keyboard->Cancel();
  }
};

Listener listener;

}  // namespace

float Dialog::GetScale() {
  return Screen::GetSize().Y / 720;
}

Pieces Dialog::GetPieces() {
  const float scale = GetScale();
  const Vector2 screen = Screen::GetSize() / scale;
  Pieces pieces;
  Vector2 corner;
  if (const std::vector<std::shared_ptr<Alert>> alerts = Alert::GetOpen(); !alerts.empty()) {
    pieces = LayOut(*alerts.back());
    corner = (screen - Vector2{pieces[0].Place.Width, pieces[0].Place.Height}) / 2;
    pieces.insert(pieces.begin(), {Kind::Curtain, {-corner.X, -corner.Y, screen.X, screen.Y}});
  } else if (const std::shared_ptr<ScreenKeyboard> keyboard = ScreenKeyboard::GetOpen()) {
    pieces = LayOut(*keyboard, screen.X);
  }
  for (Piece& piece : pieces) {
    const Rect& place = piece.Place;
    piece.Place = {(place.X + corner.X) * scale, (place.Y + corner.Y) * scale, place.Width * scale,
                   place.Height * scale};
  }
  return pieces;
}

}  // namespace Engine
