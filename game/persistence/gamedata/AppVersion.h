#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "framework/attributes/IStreamReader.h"

namespace KT {

/// A version of the client, such as 1.4.2. A part that is missing is lower than any number, except that 1.4
/// means 1.4.0. What is no version counts as 0.0.0.
class AppVersion {
 public:
  AppVersion() = default;
  AppVersion(std::string_view text);
  AppVersion(const char* text) : AppVersion(std::string_view(text)) {}
  AppVersion(const std::string& text) : AppVersion(std::string_view(text)) {}
  AppVersion(int major, int minor, int build);

  friend std::strong_ordering operator<=>(const AppVersion&, const AppVersion&) = default;
  std::string ToString() const;

 private:
  int _major = 0;
  int _minor = 0;
  int _build = 0;
  int _revision = -1;
};

}  // namespace KT

namespace KT::Utils::Extensions::VersioningParserExtensions {

inline constexpr std::string_view kMinVersionKey = "MinV";
inline constexpr std::string_view kMaxVersionKey = "MaxV";

/// Whether the member of a row on whose value the reader stands lets this version of the client have the row.
/// Both bounds are included. Without a version every row is taken.
bool CheckVersion(const Quarrow::Attributes::IStreamReader& reader, std::string_view key,
                  std::string_view version);

}  // namespace KT::Utils::Extensions::VersioningParserExtensions
