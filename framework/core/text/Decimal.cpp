#include "framework/core/text/Decimal.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Errors.h"

namespace Quarrow::Utils {
namespace {

struct Picture {
  int Whole = 1;
  int LeastFraction = 0;
  int MostFraction = 0;
  bool HasGroups = false;
};

[[noreturn]] void Fail(std::string_view format) {
  throw Engine::FormatError("Not a format for a number: " + std::string(format));
}

Picture ReadLetter(std::string_view format) {
  constexpr int kMostDigits = 99;
  const char letter = static_cast<char>(format[0] & ~0x20);
  int digits = letter == 'D' ? 1 : 2;
  const char* end = format.data() + format.size();
  if (format.size() > 1) {
    const auto read = std::from_chars(format.data() + 1, end, digits);
    if (read.ec != std::errc() || read.ptr != end || digits < 0 || digits > kMostDigits) Fail(format);
  }
  switch (letter) {
    case 'D':
      return {std::max(digits, 1)};
    case 'F':
    case 'N':
      return {1, digits, digits, letter == 'N'};
    default:
      Fail(format);
  }
}

Picture ReadPicture(std::string_view format) {
  Picture picture{0};
  const std::size_t point = std::min(format.find('.'), format.size());
  for (std::size_t i = 0; i < format.size(); i++) {
    const char c = format[i];
    if (i == point) continue;
    if (c == ',' && i < point) {
      picture.HasGroups = true;
    } else if (c != '0' && c != '#') {
      Fail(format);
    } else if (i > point) {
      picture.MostFraction++;
      if (c == '0') picture.LeastFraction = picture.MostFraction;
    } else if (c == '0' || picture.Whole > 0) {
      picture.Whole++;
    }
  }
  return picture;
}

}  // namespace

Decimal Decimal::FromReal(double value, int precision) {
  char buffer[64];
  const char* end =
      std::to_chars(buffer, std::end(buffer), value, std::chars_format::scientific, precision - 1).ptr;
  const char* exponentAt = std::find(static_cast<const char*>(buffer), end, 'e');
  int exponent = 0;
  std::from_chars(exponentAt + (exponentAt[1] == '+' ? 2 : 1), end, exponent);
  std::string digits;
  std::copy_if(static_cast<const char*>(buffer), exponentAt, std::back_inserter(digits),
               [](char c) { return c >= '0' && c <= '9'; });
  return Decimal(buffer[0] == '-', std::move(digits), exponent + 1);
}

char Decimal::DigitAt(int place) const {
  return place >= 0 && place < static_cast<int>(_digits.size()) ? _digits[static_cast<std::size_t>(place)]
                                                                : '0';
}

void Decimal::RoundAt(int place) {
  if (place >= static_cast<int>(_digits.size())) return;
  const bool isUp = DigitAt(place) >= '5';
  _digits.resize(static_cast<std::size_t>(std::max(place, 0)));
  if (!isUp) return;
  while (!_digits.empty() && _digits.back() == '9') _digits.pop_back();
  if (!_digits.empty()) {
    _digits.back()++;
  } else {
    _digits = "1";
    _point++;
  }
}

std::string Decimal::ToString(std::string_view format) const {
  if (format.empty()) Fail(format);
  const Picture picture =
      (format[0] | 0x20) >= 'a' && (format[0] | 0x20) <= 'z' ? ReadLetter(format) : ReadPicture(format);

  Decimal rounded = *this;
  const std::size_t nonZero = std::min(_digits.find_first_not_of('0'), _digits.size());
  rounded._digits.erase(0, nonZero);
  rounded._point -= static_cast<int>(nonZero);
  rounded.RoundAt(rounded._point + picture.MostFraction);

  std::string text;
  if (rounded._isNegative && !rounded._digits.empty()) text += '-';
  const int whole = rounded._digits.empty() ? picture.Whole : std::max(rounded._point, picture.Whole);
  for (int left = whole; left > 0; left--) {
    text += rounded.DigitAt(rounded._point - left);
    if (picture.HasGroups && left > 1 && left % 3 == 1) text += ',';
  }
  int fraction = picture.MostFraction;
  while (fraction > picture.LeastFraction && rounded.DigitAt(rounded._point + fraction - 1) == '0')
    fraction--;
  if (fraction > 0) text += '.';
  for (int i = 0; i < fraction; i++) text += rounded.DigitAt(rounded._point + i);
  return text;
}

}  // namespace Quarrow::Utils
