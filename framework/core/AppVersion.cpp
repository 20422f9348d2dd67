/*
 * Reads a text such as "1.2.3" into four numbers and writes numbers back as text. The text
 * constructor has the digits read first and hands them to the numeric one; where either gives up,
 * the members keep their defaults, 0.0. Hash and comparison use the numbers alone, so versions
 * with different texts can be equal.
 */
#include "framework/core/AppVersion.h"

#include <algorithm>
#include <iterator>

namespace Quarrow::Utils {

const AppVersion AppVersion::Zero;

AppVersion::AppVersion(std::string_view text) {
  int major, minor, revision, build;
  if (!ParseVersionString(text, major, minor, revision, build) ||
      std::min({major, minor, revision, build}) < 0)
    return;
  *this = AppVersion(major, minor, revision, build);
  // The numeric constructor has set its own short text, so the given spelling goes in last:
  // "1.2.0" stays that instead of "1.2".
  _text = text;
}

AppVersion::AppVersion(int major, int minor, int revision, int build) {
  if (major < 0 || minor < 0 || revision < 0 || build < 0) return;
  _major = major;
  _minor = minor;
  _revision = revision;
  _build = build;
  _text = CreateVersionString(major, minor, revision, build);
}

const AppVersion& AppVersion::Parse(std::string_view text) {
  if (*this != Zero) *this = AppVersion(text);
  return *this;
}

std::int32_t AppVersion::GetHashCode() const {
  const auto part = [](int number, int place) {
    return (static_cast<std::uint32_t>(number) & 0xFF) << place;
  };
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(_major) << 28 | part(_minor, 20) |
                                   part(_revision, 12) | part(_build, 0));
}

std::string AppVersion::CreateVersionString(int major, int minor, int revision, int build) {
  std::string text = std::to_string(major) + '.' + std::to_string(minor);
  if (revision > 0) text += '.' + std::to_string(revision);
  if (build > 0) text += '.' + std::to_string(build);
  return text;
}

bool AppVersion::ParseVersionString(std::string_view text, int& major, int& minor, int& revision,
                                    int& build) {
  // A number too large wraps around; whoever asked sees a negative one.
  std::uint32_t parts[4] = {};
  std::size_t part = 0;
  bool isVersion = true;
  for (const char c : text) {
    if (c == '.') {
      // A fourth point would open a fifth part, which ends the reading. Parts not reached stay 0:
      // "1.10" gives 1, 10, 0, 0.
      isVersion = isVersion && ++part < std::size(parts);
    } else {
      isVersion = isVersion && c >= '0' && c <= '9';
    }
    if (!isVersion) break;
    if (c != '.') parts[part] = parts[part] * 10 + static_cast<std::uint32_t>(c - '0');
  }
  isVersion = isVersion && part > 0;
  int* const numbers[] = {&major, &minor, &revision, &build};
  for (std::size_t i = 0; i < std::size(numbers); i++) {
    *numbers[i] = isVersion ? static_cast<int>(parts[i]) : 0;
  }
  return isVersion;
}

}  // namespace Quarrow::Utils
