#include "game/ui/input/KTKeyboard.h"

#include "engine/platform/Keyboard.h"
#include "framework/core/text/Utf8.h"

namespace KT::Keyboard {
namespace {

ENGINE_REGISTER([] { Engine::Register<KTKeyboard>("KT.Keyboard.KTKeyboard"); });

}  // namespace

void KTKeyboard::EnableKeyBoard(int maxCharacters) {
  SetIsEnabled(true);
  _maxCharacters = maxCharacters;
  if (IsOpen()) {
    CloseKeyBoard();
  } else {
    OpenKeyBoard();
  }
}

void KTKeyboard::OpenKeyBoard() {
  _keyboard =
      Engine::ScreenKeyboard::Open({}, {.Layout = Engine::KeyboardLayout::Ascii, .HasCorrection = false});
}

void KTKeyboard::CancelKeyBoard() {
  if (_keyboard) _keyboard->Cancel();
}

void KTKeyboard::OnFrame() {
  const auto keyboard = _keyboard;
  if (!keyboard) return;
  // The last word may come together with the enter key.
  CutText();
  if (keyboard->IsVisible()) return;
  if (keyboard->IsDone()) {
    FinishWriteEvent(std::string(keyboard->GetText()));
    keyboard->SetText({});
    CloseKeyBoard();
  } else {
    CloseKeyBoard();
    CanceledKeyBoardEvent();
  }
}

void KTKeyboard::CutText() {
  if (_maxCharacters == kInvalidMaxCharacters) return;
  const std::string& text = _keyboard->GetText();
  std::string_view rest = text;
  for (int count = 0; count < _maxCharacters && !rest.empty(); count++) Quarrow::Utils::Utf8::Take(rest);
  if (!rest.empty()) _keyboard->SetText(text.substr(0, text.size() - rest.size()));
}

}  // namespace KT::Keyboard
