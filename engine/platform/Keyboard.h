#pragma once

#include <memory>
#include <string>

namespace Engine {

enum class KeyboardLayout : int { Default, Ascii, Numbers, Phone, Url, Email };

struct KeyboardOptions {
  KeyboardLayout Layout = KeyboardLayout::Default;
  bool HasCorrection = true;
  bool IsSecret = false;
  std::string Placeholder = {};
};

/// The keyboard on the screen. The `Dialog` shows it, writes into it and ends it.
class ScreenKeyboard {
 public:
  /// In place of the one that is open.
  static std::shared_ptr<ScreenKeyboard> Open(std::string text, KeyboardOptions options = {});
  /// Null while none is open.
  static std::shared_ptr<ScreenKeyboard> GetOpen();

  const KeyboardOptions& GetOptions() const { return _options; }
  const std::string& GetText() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }

  bool IsVisible() const { return !_isDone && !_isCancelled; }
  bool IsDone() const { return _isDone; }
  bool IsCancelled() const { return _isCancelled; }

  /// The player has finished, or given up.
  void Finish() { _isDone = IsVisible() || _isDone; }
  void Cancel() { _isCancelled = IsVisible() || _isCancelled; }

 private:
  std::string _text;
  KeyboardOptions _options;
  bool _isDone = false;
  bool _isCancelled = false;
};

}  // namespace Engine
