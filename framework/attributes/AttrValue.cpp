#include "framework/attributes/AttrValue.h"

#include <cmath>

#include "engine/core/Errors.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Attributes {
namespace {

/// Of a text only "false", "0" and the empty one are false, and exactly so: "False" is true.
bool FlagOf(std::string_view text) {
  text = Utils::NumberText::Trim(text);
  return !(text.empty() || text == "false" || text == "0");
}

}  // namespace

template <class T, AttrValueType Type>
void AttrValueOf<T, Type>::Store(const PlainValue& value) {
  const AttrValueType from = value.GetType();
  if constexpr (Type == AttrValueType::STRING) {
    _value = value.ToString();
  } else if constexpr (Type == AttrValueType::BOOL) {
    // Unlike ToBool, which cuts the fraction off first.
    const bool isReal = from == AttrValueType::FLOAT || from == AttrValueType::DOUBLE;
    _value = from == AttrValueType::STRING ? FlagOf(value.GetText())
             : isReal                      ? value.ToFloat() != 0
                                           : value.ToBool();
  } else if constexpr (Type == AttrValueType::INT) {
    _value = from == AttrValueType::DOUBLE ? PlainValue(value.ToFloat()).ToInt() : value.ToInt();
  } else if constexpr (Type == AttrValueType::LONG) {
    _value = value.ToLong();
  } else if constexpr (Type == AttrValueType::FLOAT) {
    _value = value.ToFloat();
  } else {
    // Unlike ToDouble, which takes an INT through a float.
    _value = from == AttrValueType::INT ? value.ToInt() : value.ToDouble();
  }
}

template class AttrValueOf<std::string, AttrValueType::STRING>;
template class AttrValueOf<bool, AttrValueType::BOOL>;
template class AttrValueOf<std::int32_t, AttrValueType::INT>;
template class AttrValueOf<std::int64_t, AttrValueType::LONG>;
template class AttrValueOf<float, AttrValueType::FLOAT>;
template class AttrValueOf<double, AttrValueType::DOUBLE>;

std::shared_ptr<AttrValue> MakeValue(const PlainValue& value) {
  switch (value.GetType()) {
    case AttrValueType::STRING:
      return Make<AttrString>(value.ToString());
    case AttrValueType::BOOL:
      return Make<AttrBool>(value.ToBool());
    case AttrValueType::INT:
      return Make<AttrInt>(value.ToInt());
    case AttrValueType::LONG:
      return Make<AttrLong>(value.ToLong());
    case AttrValueType::FLOAT:
      return Make<AttrFloat>(value.ToFloat());
    case AttrValueType::DOUBLE:
      return Make<AttrDouble>(value.ToDouble());
    case AttrValueType::EMPTY:
      break;
  }
  return Make<AttrEmpty>();
}

std::shared_ptr<Attr> AttrEmpty::CloneNode() const {
  return Make<AttrEmpty>();
}

void AttrValue::PrintValue(const PlainValue& value, std::string& text, Style style) {
  const AttrValueType type = value.GetType();
  const bool isJson = style == Style::Json;
  if (isJson && type == AttrValueType::BOOL) {
    text += value.ToBool() ? "\"true\"" : "\"false\"";
  } else if (isJson && (type == AttrValueType::EMPTY || type == AttrValueType::STRING)) {
    ((text += '"') += value.GetText()) += '"';
  } else {
    value.AppendTo(text);
  }
}

bool AttrValue::EqualsConverted(const AttrValue& node, const PlainValue& value) {
  switch (value.GetType()) {
    case AttrValueType::STRING:
      return node.ToString() == value.GetText();
    case AttrValueType::BOOL:
      return node.ToBool() == value.ToBool();
    case AttrValueType::INT:
      return node.ToInt() == value.ToInt();
    case AttrValueType::LONG:
      return node.ToLong() == value.ToLong();
    case AttrValueType::FLOAT:
      return node.ToFloat() == value.ToFloat();
    case AttrValueType::DOUBLE:
      return node.ToDouble() == value.ToDouble();
    case AttrValueType::EMPTY:
      break;
  }
  return node.GetAttrValueType() == AttrValueType::EMPTY;
}

std::int64_t AttrValue::ConvertToInteger(const PlainValue& value, std::int64_t lowest, std::int64_t highest) {
  std::int64_t number = value.ToLong();
  switch (value.GetType()) {
    case AttrValueType::EMPTY:
      throw Engine::FormatError("An empty value is no number");
    case AttrValueType::STRING: {
      const auto read = Utils::NumberText::ParseInteger<std::int64_t>(value.GetText());
      if (!read) throw Engine::FormatError("'" + value.ToString() + "' is no whole number");
      number = *read;
      break;
    }
    case AttrValueType::FLOAT:
    case AttrValueType::DOUBLE:
      number = PlainValue(std::nearbyint(value.ToDouble())).ToLong();
      break;
    default:
      break;
  }
  if (number < lowest || number > highest) throw Engine::FormatError(value.ToString() + " is out of range");
  return number;
}

}  // namespace Quarrow::Attributes
