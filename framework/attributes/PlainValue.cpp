#include "framework/attributes/PlainValue.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <limits>
#include <random>

#include "engine/core/Enums.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Attributes {
namespace {

template <class T, class Real>
T Truncate(Real value) {
  if (std::isnan(value)) return 0;
  // The largest integer may round up to a number just out of range.
  if (value >= static_cast<Real>(std::numeric_limits<T>::max())) return std::numeric_limits<T>::max();
  if (value <= static_cast<Real>(std::numeric_limits<T>::min())) return std::numeric_limits<T>::min();
  return static_cast<T>(value);
}

std::int32_t FoldHalves(std::uint64_t bits) {
  return static_cast<std::int32_t>(bits ^ (bits >> 32));
}

struct Secret {
  Secret() {
    std::random_device device;
    for (auto& part : Parts) part = (std::uint64_t{device()} << 32 | device()) | 1;
  }
  std::uint64_t Parts[3];
};

std::uint64_t Mix(std::uint64_t a, std::uint64_t b) {
  const auto product = static_cast<unsigned __int128>(a) * b;
  return static_cast<std::uint64_t>(product) ^ static_cast<std::uint64_t>(product >> 64);
}

template <class T>
std::uint64_t Load(const char* from) {
  T word;
  std::memcpy(&word, from, sizeof word);
  return word;
}

}  // namespace

std::uint32_t HashText(std::string_view text) {
  static const Secret secret;
  const auto& [first, second, third] = secret.Parts;
  const char* next = text.data();
  std::size_t left = text.size();
  std::uint64_t hash = third ^ left;
  for (; left > 16; next += 16, left -= 16) {
    hash = Mix(Load<std::uint64_t>(next) ^ first, Load<std::uint64_t>(next + 8) ^ hash);
  }
  std::uint64_t a = 0, b = 0;
  if (left >= 8) {
    a = Load<std::uint64_t>(next);
    b = Load<std::uint64_t>(next + left - 8);
  } else if (left >= 4) {
    a = Load<std::uint32_t>(next);
    b = Load<std::uint32_t>(next + left - 4);
  } else if (left > 0) {
    a = Load<std::uint8_t>(next) << 16 | Load<std::uint8_t>(next + left / 2) << 8 |
        Load<std::uint8_t>(next + left - 1);
  }
  const std::uint64_t mixed = Mix(Mix(a ^ first, b ^ hash) ^ second, hash ^ third);
  return static_cast<std::uint32_t>(mixed ^ (mixed >> 32));
}

std::int32_t PlainValue::ToInt() const {
  switch (GetType()) {
    case AttrValueType::STRING:
      return Utils::NumberText::ParseInteger<std::int32_t>(GetText()).value_or(0);
    case AttrValueType::BOOL:
      return _flag;
    case AttrValueType::INT:
      return _int;
    case AttrValueType::LONG:
      return static_cast<std::int32_t>(_long);
    case AttrValueType::FLOAT:
      return Truncate<std::int32_t>(_float);
    case AttrValueType::DOUBLE:
      return Truncate<std::int32_t>(_double);
    case AttrValueType::EMPTY:
      break;
  }
  return 0;
}

std::int64_t PlainValue::ToLong() const {
  switch (GetType()) {
    case AttrValueType::STRING:
      return Utils::NumberText::ParseInteger<std::int64_t>(GetText()).value_or(0);
    case AttrValueType::LONG:
      return _long;
    case AttrValueType::FLOAT:
      return Truncate<std::int64_t>(_float);
    case AttrValueType::DOUBLE:
      return Truncate<std::int64_t>(_double);
    default:
      return ToInt();
  }
}

float PlainValue::ToFloat() const {
  switch (GetType()) {
    case AttrValueType::STRING:
      return Utils::NumberText::ParseNumber<float>(GetText()).value_or(0);
    case AttrValueType::LONG:
      return static_cast<float>(_long);
    case AttrValueType::FLOAT:
      return _float;
    case AttrValueType::DOUBLE:
      return static_cast<float>(_double);
    default:
      return static_cast<float>(ToInt());
  }
}

double PlainValue::ToDouble() const {
  switch (GetType()) {
    case AttrValueType::STRING:
      return Utils::NumberText::ParseNumber<double>(GetText()).value_or(0);
    case AttrValueType::LONG:
      return static_cast<double>(_long);
    case AttrValueType::DOUBLE:
      return _double;
    default:
      return ToFloat();
  }
}

bool PlainValue::ToBool() const {
  if (GetType() == AttrValueType::STRING) {
    return Engine::EqualIgnoringCase(Utils::NumberText::Trim(GetText()), "true");
  }
  return ToInt() != 0;
}

void PlainValue::AppendTo(std::string& text) const {
  switch (GetType()) {
    case AttrValueType::EMPTY:
      break;
    case AttrValueType::STRING:
      text += GetText();
      break;
    case AttrValueType::BOOL:
      text += _flag ? "True" : "False";
      break;
    case AttrValueType::INT:
      Utils::NumberText::Append(text, std::int64_t{_int});
      break;
    case AttrValueType::LONG:
      Utils::NumberText::Append(text, _long);
      break;
    case AttrValueType::FLOAT:
      Utils::NumberText::Append(text, _float);
      break;
    case AttrValueType::DOUBLE:
      Utils::NumberText::Append(text, _double);
      break;
  }
}

std::string PlainValue::ToString() const {
  std::string text;
  AppendTo(text);
  return text;
}

std::int32_t PlainValue::GetHashCode() const {
  std::int32_t hash = 0;
  switch (GetType()) {
    case AttrValueType::EMPTY:
      break;
    case AttrValueType::STRING:
      hash = static_cast<std::int32_t>(HashText(GetText()));
      break;
    case AttrValueType::BOOL:
      hash = _flag;
      break;
    case AttrValueType::INT:
      hash = _int;
      break;
    case AttrValueType::LONG:
      hash = FoldHalves(static_cast<std::uint64_t>(_long));
      break;
    case AttrValueType::FLOAT:
      hash = std::bit_cast<std::int32_t>(_float);
      break;
    case AttrValueType::DOUBLE:
      hash = FoldHalves(std::bit_cast<std::uint64_t>(_double));
      break;
  }
  return hash ^ static_cast<std::int32_t>(GetType());
}

bool operator==(const PlainValue& a, const PlainValue& b) {
  if (a._type != b._type) return false;
  switch (a.GetType()) {
    case AttrValueType::EMPTY:
      return true;
    case AttrValueType::STRING:
      return a.GetText() == b.GetText();
    case AttrValueType::BOOL:
      return a._flag == b._flag;
    case AttrValueType::INT:
      return a._int == b._int;
    case AttrValueType::LONG:
      return a._long == b._long;
    case AttrValueType::FLOAT:
      return a._float == b._float;
    case AttrValueType::DOUBLE:
      return a._double == b._double;
  }
  return false;
}

}  // namespace Quarrow::Attributes
