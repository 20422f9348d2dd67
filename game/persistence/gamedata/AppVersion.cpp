/*
 * Reads and prints client versions and checks a row's bounds against them. The constructors set
 * the parts only once the whole input is accepted, so a bad one leaves 0.0.0, and `CheckVersion`
 * relies on that instead of handling errors.
 */
#include "game/persistence/gamedata/AppVersion.h"

#include <array>

#include "framework/core/text/NumberText.h"

namespace KT {

AppVersion::AppVersion(std::string_view text) {
  std::array<int, 4> parts{0, 0, 0, -1};
  std::size_t count = 0;
  for (;; count++) {
    const std::size_t point = text.find('.');
    const auto part = Quarrow::Utils::NumberText::ParseInteger<int>(text.substr(0, point));
    if (count == parts.size() || part.value_or(-1) < 0) return;
    parts[count] = *part;
    if (point == std::string_view::npos) break;
    text.remove_prefix(point + 1);
  }
  // `count` is the index of the last part here, so 0 means a lone number such as "7", which is no
  // version.
  if (count == 0) return;
  _major = parts[0];
  _minor = parts[1];
  _build = parts[2];
  _revision = parts[3];
}

AppVersion::AppVersion(int major, int minor, int build) {
  if (major < 0 || minor < 0) return;
  _major = major;
  _minor = minor;
  // A negative build means none and becomes 0, whereas a negative major or minor number rejects
  // the whole version.
  _build = std::max(build, 0);
}

std::string AppVersion::ToString() const {
  std::string text = std::to_string(_major) + "." + std::to_string(_minor) + "." + std::to_string(_build);
  if (_revision >= 0) text += "." + std::to_string(_revision);
  return text;
}

}  // namespace KT

namespace KT::Utils::Extensions::VersioningParserExtensions {

bool CheckVersion(const Quarrow::Attributes::IStreamReader& reader, std::string_view key,
                  std::string_view version) {
  const bool isMinimum = key == kMinVersionKey;
  if ((!isMinimum && key != kMaxVersionKey) || version.empty()) return true;
  if (reader.GetToken() == Quarrow::Attributes::StreamToken::Null) return true;
  const AppVersion bound = reader.GetValue().ToString();
  return isMinimum ? bound <= AppVersion(version) : AppVersion(version) <= bound;
}

}  // namespace KT::Utils::Extensions::VersioningParserExtensions
