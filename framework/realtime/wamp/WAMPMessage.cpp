#include "framework/realtime/wamp/WAMPMessage.h"

namespace Quarrow::WAMP {

void MessageReader::Refuse(const std::string& complaint) const {
  throw Engine::FormatError("Invalid " + std::string(_name) + " message structure - " + complaint);
}

void MessageReader::RequireLength(int least, int most) const {
  if (_message.GetCount() >= least && _message.GetCount() <= most) return;
  std::string lengths = std::to_string(least);
  for (int length = least + 1; length <= most; ++length)
    lengths += (length == most ? " or " : ", ") + std::to_string(length);
  Refuse("length must be " + lengths);
}

Attributes::PlainValue MessageReader::GetValue(int index, const char* what, const char* demand) const {
  const Attributes::AttrChild& element = Engine::At(_message.GetChildren(), index);
  if (element.GetContainer()) Refuse(std::string(what) + demand);
  return element.GetValue();
}

std::int64_t MessageReader::GetInteger(int index, const char* what) const {
  return GetValue(index, what, " must be an integer").ToLong();
}

std::string MessageReader::GetText(int index, const char* complaint) const {
  return GetValue(index, complaint, "").ToString();
}

Args MessageReader::GetList(int index, const char* what) const {
  if (index >= _message.GetCount()) return nullptr;
  const auto element = _message.Get(index);
  if (!element || !element->IsList()) Refuse(std::string(what) + " must be a list");
  return element->AsList();
}

Kwargs MessageReader::GetDictionary(int index, const char* what) const {
  if (index >= _message.GetCount()) return nullptr;
  const auto element = _message.Get(index);
  if (!element || !element->IsDic()) Refuse(std::string(what) + " must be a dictionary");
  return element->AsDic();
}

}  // namespace Quarrow::WAMP
