#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "framework/attributes/Attr.h"
#include "framework/attributes/PlainValue.h"

namespace Quarrow::Attributes {

/// A scalar node. Its kind never changes: every setter converts into it. Reading and writing always succeed;
/// what can't be converted gives 0, false or the empty text.
class AttrValue : public Attr {
 public:
  AttrValueType GetAttrValueType() const { return _valueType; }

  std::int32_t ToInt() const { return GetValue().ToInt(); }
  std::int64_t ToLong() const { return GetValue().ToLong(); }
  float ToFloat() const { return GetValue().ToFloat(); }
  double ToDouble() const { return GetValue().ToDouble(); }
  bool ToBool() const { return GetValue().ToBool(); }

  void SetInt(std::int32_t value) { Store(value); }
  void SetLong(std::int64_t value) { Store(value); }
  void SetFloat(float value) { Store(value); }
  void SetDouble(double value) { Store(value); }
  void SetBool(bool value) { Store(value); }
  void SetString(std::string_view value) { Store(value); }

  /// The value in its own kind; a text lives as long as this node keeps it.
  virtual PlainValue GetValue() const = 0;

  /// The value as an int, bool, float, double, std::int64_t or std::string. Other numbers throw where the
  /// value is none, or doesn't fit.
  template <class T>
  T ToValue() const {
    return ConvertTo<T>(GetValue());
  }

  std::int32_t GetHashCode() const override { return GetValue().GetHashCode(); }

  /// Compares after converting: the STRING "01" equals 1, but not "1".
  friend bool operator==(const AttrValue& node, const PlainValue& value) {
    return EqualsConverted(node, value);
  }

  /// What `ToValue` gives for a value that stands in no node.
  template <class T>
  static T ConvertTo(const PlainValue& value);

 protected:
  explicit AttrValue(AttrValueType type) : Attr(AttrType::VALUE), _valueType(type) {}
  AttrValue(const AttrValue&) = default;

  virtual void Store(const PlainValue& value) = 0;
  void Print(std::string& text, Style style) const override { PrintValue(GetValue(), text, style); }

 private:
  friend class AttrChild;

  static void PrintValue(const PlainValue& value, std::string& text, Style style);
  static bool EqualsConverted(const AttrValue& node, const PlainValue& value);
  static std::int64_t ConvertToInteger(const PlainValue& value, std::int64_t lowest, std::int64_t highest);

  const AttrValueType _valueType;
};

/// Stands for a JSON null, for a missing entry and for a failed look-up. Takes no value.
class AttrEmpty final : public AttrValue {
 public:
  AttrEmpty() : AttrValue(AttrValueType::EMPTY) {}
  PlainValue GetValue() const override { return {}; }

 private:
  void Store(const PlainValue&) override {}
  std::shared_ptr<Attr> CloneNode() const override;
};

template <class T, AttrValueType Type>
class AttrValueOf final : public AttrValue {
 public:
  explicit AttrValueOf(T value) : AttrValue(Type), _value(std::move(value)) {}
  PlainValue GetValue() const override { return _value; }

 private:
  void Store(const PlainValue& value) override;
  std::shared_ptr<Attr> CloneNode() const override { return Make<AttrValueOf>(_value); }

  T _value;
};

using AttrString = AttrValueOf<std::string, AttrValueType::STRING>;
using AttrBool = AttrValueOf<bool, AttrValueType::BOOL>;
using AttrInt = AttrValueOf<std::int32_t, AttrValueType::INT>;
using AttrLong = AttrValueOf<std::int64_t, AttrValueType::LONG>;
using AttrFloat = AttrValueOf<float, AttrValueType::FLOAT>;
using AttrDouble = AttrValueOf<double, AttrValueType::DOUBLE>;

/// A new node of the value's kind.
std::shared_ptr<AttrValue> MakeValue(const PlainValue& value);

template <class T>
T AttrValue::ConvertTo(const PlainValue& value) {
  if constexpr (std::same_as<T, std::string>) {
    return value.ToString();
  } else if constexpr (std::same_as<T, bool>) {
    return value.ToBool();
  } else if constexpr (std::same_as<T, float>) {
    return value.ToFloat();
  } else if constexpr (std::same_as<T, double>) {
    return value.ToDouble();
  } else if constexpr (std::same_as<T, std::int32_t>) {
    return value.ToInt();
  } else if constexpr (std::signed_integral<T> && sizeof(T) == 8) {
    return value.ToLong();
  } else {
    static_assert(std::integral<T> && sizeof(T) < 8, "no value converts to this type");
    return static_cast<T>(
        ConvertToInteger(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
  }
}

}  // namespace Quarrow::Attributes
