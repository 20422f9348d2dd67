#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Quarrow::Utils {

/// A number as its decimal digits, written in a given format.
///
/// "F2" writes two digits after the point, "N2" the same with commas between the thousands, "D2" a whole
/// number of at least two digits. A picture like "00", "0.0#" or "#,##0" shows a digit for every "0", and for
/// a "#" only where the number has one. What is left out rounds, halves away from zero. The point is a full
/// stop in every language.
class Decimal {
 public:
  /// The point stands before the digit at place `point`.
  Decimal(bool isNegative, std::string digits, int point)
      : _isNegative(isNegative), _digits(std::move(digits)), _point(point) {}
  /// `value` is finite; only its first `precision` digits count.
  static Decimal FromReal(double value, int precision);

  std::string ToString(std::string_view format) const;

 private:
  void RoundAt(int place);
  char DigitAt(int place) const;

  bool _isNegative;
  std::string _digits;
  int _point;
};

}  // namespace Quarrow::Utils
