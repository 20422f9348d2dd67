#pragma once

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/text/Label.h"

namespace Engine {

/// What an on-screen keyboard offers.
enum class KeyboardKind : int { Usual, Ascii, Number, Email };
BOOST_DESCRIBE_ENUM(KeyboardKind, Usual, Ascii, Number, Email)

/// A line that can be typed into. It writes into its label, and takes what is typed while it is selected,
/// which a touch does.
class TextInput : public Component {
 public:
  BoundEvent Changed;
  /// With the enter key.
  BoundEvent Submitted;
  /// The one that is selected, or null; an on-screen keyboard writes into it.
  static TextInput* GetSelected();

  const std::string& GetValue() const { return _value; }
  /// Cut to the limit; tells when it changes anything.
  void SetValue(std::string_view value);
  /// Shown faintly while there is no value and nobody types; a key is looked up in the text table.
  const std::string& GetDefaultText() const { return _defaultText; }
  void SetDefaultText(std::string text);
  /// In characters; 0 for none.
  int GetLimit() const { return _limit; }
  void SetLimit(int limit) { _limit = limit; }
  Label* GetLabel() const { return _label.Get(); }

  bool IsSelected() const { return _isSelected; }
  void SetIsSelected(bool isSelected);
  void Submit();

  virtual void OnSelect(bool isSelected);
  void OnBuilt(const GivenFields&) override { BringCollider(*this); }
  void OnWake() override;
  void OnFrame() override;
  void OnDisable() override;

 private:
  void Edit();
  void Insert(std::string& text, std::string_view typed);
  void ShowValue();
  void ShowCaret();

  std::string _value;
  std::string _defaultText;
  int _limit = 0;
  KeyboardKind _keyboard = KeyboardKind::Usual;
  bool _isSecret = false;
  OptionalRef<Label> _label;
  /// Blinks where the next character goes. It is a child of the label.
  OptionalRef<Widget> _caret;
  bool _isSelected = false;
  std::size_t _place = 0;  // of the caret, in bytes
  double _lastEdit = 0;

  BOOST_DESCRIBE_CLASS(TextInput, (), (Changed, Submitted, OnSelect, Submit), (),
                       (_value, _defaultText, _limit, _keyboard, _isSecret, _label, _caret))
};

}  // namespace Engine
