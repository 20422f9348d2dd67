#include "engine/platform/Keyboard.h"

namespace Engine {
namespace {

std::shared_ptr<ScreenKeyboard> current;

}  // namespace

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::Open(std::string text, KeyboardOptions options) {
  if (current) current->Cancel();
  current = std::make_shared<ScreenKeyboard>();
  current->_text = std::move(text);
  current->_options = std::move(options);
  return current;
}

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::GetOpen() {
  return current && current->IsVisible() ? current : nullptr;
}

}  // namespace Engine
