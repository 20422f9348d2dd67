#include "engine/ui/controls/TextInput.h"

#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"

namespace Engine {
namespace {

const Registration registration([] { Register<TextInput>("TextInput"); });

Ref<TextInput> selected;

std::size_t StepBack(std::string_view text, std::size_t place) {
  if (place > 0) place--;
  while (place > 0 && (static_cast<unsigned char>(text[place]) & 0xC0) == 0x80) place--;
  return place;
}

std::size_t StepForward(std::string_view text, std::size_t place) {
  return place < text.size() ? std::min(text.size(), place + ReadCharacter(text, place).second) : place;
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
    pointer.Select(nullptr);
  }
}

void TextInput::OnSelect(bool isSelected) {
  _isSelected = isSelected && IsRunning();
  if (_isSelected) {
    selected = this;
  } else if (selected == this) {
    selected = nullptr;
  }
  _caret = _value.size();
  ShowValue();
}

void TextInput::SetDefaultText(std::string text) {
  _defaultText = std::move(text);
  ShowValue();
}

void TextInput::SetValue(std::string_view value) {
  std::size_t end = 0;
  for (int count = 0; end < value.size() && (_limit <= 0 || count < _limit); count++) {
    end = StepForward(value, end);
  }
  value = value.substr(0, end);
  if (_value == value) return;
  _value = value;
  _caret = std::min(_caret, _value.size());
  ShowValue();
  Changed.Raise(*this);
}

void TextInput::Submit() {
  Submitted.Raise(*this);
}

void TextInput::OnFrame() {
  if (_isSelected) Edit();
}

void TextInput::Edit() {
  const Input& input = Input::Get();
  std::string text = _value;
  std::size_t caret = _caret;
  if (input.WentDown(Key::Left)) caret = StepBack(text, caret);
  if (input.WentDown(Key::Right)) caret = StepForward(text, caret);
  if (input.WentDown(Key::Home)) caret = 0;
  if (input.WentDown(Key::End)) caret = text.size();
  if (input.WentDown(Key::Backspace)) {
    const std::size_t before = StepBack(text, caret);
    text.erase(before, caret - before);
    caret = before;
  }
  if (input.WentDown(Key::Delete)) text.erase(caret, StepForward(text, caret) - caret);
  text.insert(caret, input.GetTyped());
  _caret = caret + input.GetTyped().size();
  SetValue(text);
  _caret = std::min(_caret, _value.size());
  if (input.WentDown(Key::Enter)) Submit();
}

void TextInput::ShowValue() {
  if (!_label) return;
  if (_value.empty() && !_isSelected) {
    _label->SetText(_defaultText);
  } else if (_isSecret) {
    std::string stars;
    for (std::size_t i = 0; i < _value.size(); i = StepForward(_value, i)) stars += '*';
    _label->SetText(stars);
  } else {
    _label->SetText(_value);
  }
}

}  // namespace Engine
