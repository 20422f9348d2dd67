/*
 * Lets a selected field be edited from the keyboard and shows the result in its label, with a
 * blinking caret. In each frame `Edit` applies the strokes to a copy of the value and hands it to
 * `SetValue`, which cuts it, shows it and raises `Changed`. `SetIsSelected` only asks the pointer;
 * the state itself changes in `OnSelect`, which also keeps the one `selected` field that all
 * inputs share. The caret's place is counted in bytes, limits in characters.
 */
#include "engine/ui/controls/TextInput.h"

#include "engine/input/Input.h"
#include "engine/input/Typing.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Localize.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<TextInput>("TextInput"); });

constexpr double kBlinkSeconds = 1;
/// Of the text that is shown in place of a value.
constexpr float kHintAlpha = 0.5f;

Ref<TextInput> selected;

// Gives the byte behind the character at `place`, and `place` itself at the end. The minimum keeps
// a character that is cut short at the end from leading past the text.
std::size_t StepForward(std::string_view text, std::size_t place) {
  return place < text.size() ? std::min(text.size(), place + ReadCharacter(text, place).second) : place;
}

int CountCharacters(std::string_view text) {
  int count = 0;
  for (std::size_t i = 0; i < text.size(); i = StepForward(text, i)) count++;
  return count;
}

/// The beginning of a text, of so many characters at most.
std::string_view Cut(std::string_view text, int count) {
  // A count of zero or less gives an empty text, on which `Insert` relies when the field is
  // already full.
  std::size_t end = 0;
  for (int i = 0; i < count && end < text.size(); i++) end = StepForward(text, end);
  return text.substr(0, end);
}

}  // namespace

TextInput* TextInput::GetSelected() {
  return selected.Get();
}

void TextInput::OnWake() {
  if (!_label) _label = GetObject()->FindBelow<Label>(Search::Everything);
  // What players type is no markup.
  if (_label) _label->SetReadsTags(false);
  ShowValue();
}

void TextInput::OnDisable() {
  if (_isSelected) SetIsSelected(false);
}

void TextInput::SetIsSelected(bool isSelected) {
  Pointer& pointer = Pointer::Get();
  if (isSelected) {
    pointer.Select(GetObject());
  } else if (pointer.GetSelected() == GetObject()) {
    // Reached only while this field holds the selection, so letting go of one field never clears
    // that of another.
    pointer.Select(nullptr);
  }
}

void TextInput::OnSelect(bool isSelected) {
  _isSelected = isSelected && IsRunning();
  if (_isSelected) {
    selected = this;
  } else if (selected == this) {
    // If another field has entered itself here already, it keeps its place.
    selected = nullptr;
  }
  _place = _value.size();
  // The blink starts anew, so the caret is visible at once.
  _lastEdit = World::Get().GetTime().GetUnscaledNow();
  ShowValue();
}

void TextInput::SetDefaultText(std::string text) {
  _defaultText = std::move(text);
  ShowValue();
}

void TextInput::SetValue(std::string_view value) {
  if (_limit > 0) value = Cut(value, _limit);
  // `Edit` comes here in every frame, mostly with an unchanged text; without this, `Changed` would
  // be raised each time.
  if (_value == value) return;
  _value = value;
  // A shorter value could leave the caret beyond its end, where `std::string::insert` throws.
  _place = std::min(_place, _value.size());
  ShowValue();
  Changed.Raise(*this);
}

void TextInput::Submit() {
  Submitted.Raise(*this);
}

void TextInput::OnFrame() {
  if (_isSelected) Edit();
  ShowCaret();
}

void TextInput::Edit() {
  const Input& input = Input::Get();
  // `_value` has to stay as it was until `SetValue` has compared the two.
  std::string text = _value;
  const std::size_t before = _place;
  for (int i = 0; i < input.CountStrokes(Key::Left); i++) _place = StepBack(text, _place);
  for (int i = 0; i < input.CountStrokes(Key::Right); i++) _place = StepForward(text, _place);
  if (input.WentDown(Key::Home)) _place = 0;
  if (input.WentDown(Key::End)) _place = text.size();
  for (int i = 0; i < input.CountStrokes(Key::Backspace); i++) {
    // With the caret at 3 in "abc", `end` is 3 and `_place` becomes 2, so "c" goes. At 0 nothing
    // is erased.
    const std::size_t end = std::exchange(_place, StepBack(text, _place));
    text.erase(_place, end - _place);
  }
  for (int i = 0; i < input.CountStrokes(Key::Delete); i++)
    text.erase(_place, StepForward(text, _place) - _place);
  Insert(text, input.GetTyped());
  if (_place != before) _lastEdit = World::Get().GetTime().GetUnscaledNow();
  SetValue(text);
  // Comes after `SetValue`, so that listeners read what was typed in this same frame.
  if (input.WentDown(Key::Enter)) Submit();
}

/// As much as there is room for: a full field keeps what it has.
void TextInput::Insert(std::string& text, std::string_view typed) {
  // With a limit of 10 and 8 characters present, two more get in.
  if (_limit > 0) typed = Cut(typed, _limit - CountCharacters(text));
  text.insert(_place, typed);
  _place += typed.size();
}

void TextInput::ShowValue() {
  if (!_label) return;
  const bool isHint = _value.empty() && !_isSelected;
  _label->SetAlpha(isHint ? kHintAlpha : 1);
  if (isHint) {
    _label->SetText(TextTable::Find(_defaultText));
  } else {
    _label->SetText(_isSecret ? std::string(static_cast<std::size_t>(CountCharacters(_value)), '*') : _value);
  }
  ShowCaret();
}

void TextInput::ShowCaret() {
  if (!_caret || !_label) return;
  const double seconds = _isSelected ? World::Get().GetTime().GetUnscaledNow() - _lastEdit : 0;
  // Shown in the first half of each period: 1.3 seconds after the last edit it is on, after 1.7 it
  // is off.
  _caret->SetIsEnabled(_isSelected && std::fmod(seconds, kBlinkSeconds) < kBlinkSeconds / 2);
  if (!_caret->IsEnabled()) return;
  const std::string_view passed = std::string_view(_value).substr(0, _place);
  // A secret value is shown as one asterisk for each character, so the caret's place in the label
  // is a count of characters there, not of bytes.
  const std::size_t place = _isSecret ? static_cast<std::size_t>(CountCharacters(passed)) : _place;
  _caret->GetTransform().SetLocalPosition(_label->FindPlaceOf(place));
}

}  // namespace Engine
