#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class ScreenKeyboard;
}

namespace KT::Keyboard {

/// Lets the player write one line on the device's keyboard.
class KTKeyboard final : public Component {
 public:
  static constexpr int kInvalidMaxCharacters = -1;

  Event<const std::string&> FinishWriteEvent;
  Event<> CanceledKeyBoardEvent;

  /// Opens the keyboard, or lets go of the one that is open without a word.
  void EnableKeyBoard(int maxCharacters = kInvalidMaxCharacters);
  void OpenKeyBoard();
  void CancelKeyBoard();
  /// The device's keyboard itself stays.
  void CloseKeyBoard() { _keyboard = nullptr; }
  bool IsOpen() const { return _keyboard != nullptr; }
  void EnabledBehaviour(bool enabled) { SetIsEnabled(enabled); }

 private:
  void OnStart() override { SetIsEnabled(IsOpen()); }
  void OnFrame() override;
  void CutText();

  std::shared_ptr<Engine::ScreenKeyboard> _keyboard;
  int _maxCharacters = kInvalidMaxCharacters;
};

}  // namespace KT::Keyboard
