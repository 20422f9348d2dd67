#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace Quarrow::Attributes {

enum class AttrValueType : int { EMPTY, STRING, BOOL, INT, LONG, FLOAT, DOUBLE };

/// The numbers that a value can be made from. Unsigned 64-bit ones (`size()`, say) have no kind of their own:
/// the caller says whether 32 or 64 bits are meant.
template <class T>
concept PlainNumber = (std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char> &&
                       (std::is_signed_v<T> || sizeof(T) < 8)) ||
                      std::same_as<T, float> || std::same_as<T, double>;

/// A scalar outside any tree: nothing, a text, a flag or a number. It is as small as a view and is passed by
/// value; its text belongs to somebody else and has to outlive it.
///
/// Every conversion succeeds: what can't be converted gives 0, false or the empty text.
class PlainValue {
 public:
  PlainValue() = default;
  PlainValue(std::same_as<bool> auto value) : _flag(value), _type(Pack(AttrValueType::BOOL)) {}
  template <PlainNumber T>
  PlainValue(T value) {
    if constexpr (std::same_as<T, float>) {
      _float = value;
      _type = Pack(AttrValueType::FLOAT);
    } else if constexpr (std::same_as<T, double>) {
      _double = value;
      _type = Pack(AttrValueType::DOUBLE);
    } else if constexpr (sizeof(T) < 4 || std::same_as<T, std::int32_t>) {
      // NOLINTNEXTLINE(bugprone-signed-char-misuse): a small number, not a letter.
      _int = value;
      _type = Pack(AttrValueType::INT);
    } else {
      _long = value;
      _type = Pack(AttrValueType::LONG);
    }
  }
  PlainValue(std::string_view text)
      : _text(text.data()), _length(text.size()), _type(Pack(AttrValueType::STRING)) {}
  PlainValue(const std::string& text) : PlainValue(std::string_view(text)) {}
  /// An absent text counts as empty.
  PlainValue(const char* text) : PlainValue(text ? std::string_view(text) : std::string_view()) {}

  AttrValueType GetType() const { return static_cast<AttrValueType>(_type); }
  bool IsEmpty() const { return GetType() == AttrValueType::EMPTY; }

  /// The text of a STRING, the empty text of every other kind.
  std::string_view GetText() const {
    return GetType() == AttrValueType::STRING ? std::string_view(_text, _length) : std::string_view();
  }

  /// A 64-bit value wraps; fractions are cut off; numbers out of range give the nearest one.
  std::int32_t ToInt() const;
  std::int64_t ToLong() const;
  float ToFloat() const;
  /// An INT goes through a 32-bit float and is exact up to 2^24 only.
  double ToDouble() const;
  /// Of a text only "true" is true, in any case of letters. A number is judged without its fraction.
  bool ToBool() const;
  /// Numbers with at most 7 (FLOAT) or 15 (DOUBLE) significant digits; flags as "True" and "False".
  std::string ToString() const;
  void AppendTo(std::string& text) const;

  /// Stable within one run of the program.
  std::int32_t GetHashCode() const;

  /// Equal in kind and value: 1 as an INT differs from 1 as a LONG.
  friend bool operator==(const PlainValue& a, const PlainValue& b);

 private:
  static constexpr std::uint64_t Pack(AttrValueType type) { return static_cast<std::uint64_t>(type); }

  union {
    std::int64_t _long = 0;
    std::int32_t _int;
    bool _flag;
    float _float;
    double _double;
    const char* _text;
  };
  std::uint64_t _length : 56 = 0;
  std::uint64_t _type : 8 = 0;
};

static_assert(sizeof(PlainValue) == 16);

/// Different in each run, so that nobody can write a document whose names all collide.
std::uint32_t HashText(std::string_view text);

}  // namespace Quarrow::Attributes
