#pragma once

#include "engine/ui/controls/TextInput.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// A text input that tells when it takes the keyboard and when it gives it back. Each callback replaces the
/// one before.
class UIInputExtension final : public Engine::TextInput {
 public:
  void AddCallbackFocusKeyBoard(Callback<void()> callback) { _callbackFocusKeyboard = std::move(callback); }
  void AddCallbackReleaseKeyBoard(Callback<void()> callback) {
    _callbackReleaseKeyboard = std::move(callback);
  }

  void OnSelect(bool isSelected) override {
    TextInput::OnSelect(isSelected);
    (isSelected ? _callbackFocusKeyboard : _callbackReleaseKeyboard)();
  }

 private:
  Callback<void()> _callbackFocusKeyboard;
  Callback<void()> _callbackReleaseKeyboard;

  BOOST_DESCRIBE_CLASS(UIInputExtension, (TextInput), (), (), ())
};

}  // namespace KT
