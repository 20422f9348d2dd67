#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Quarrow::Utils {

/// A version like "1.2.3": major, minor, revision and build, of which the last two may be missing.
/// A text becomes a version by itself, and 0.0 when it is none, so that `version < "1.10"` compares the
/// numbers.
class AppVersion {
 public:
  static const AppVersion Zero;

  AppVersion() = default;
  AppVersion(std::string_view text);
  AppVersion(const char* text) : AppVersion(std::string_view(text ? text : "")) {}
  AppVersion(const std::string& text) : AppVersion(std::string_view(text)) {}
  /// 0.0 when a number is negative.
  AppVersion(int major, int minor, int revision, int build);

  /// Reads another text; version 0.0 stays what it is.
  const AppVersion& Parse(std::string_view text);

  int GetMajor() const { return _major; }
  int GetMinor() const { return _minor; }
  int GetRevision() const { return _revision; }
  int GetBuild() const { return _build; }
  // Setting a number leaves the text as it is.
  void SetMajor(int major) { _major = major; }
  void SetMinor(int minor) { _minor = minor; }
  void SetRevision(int revision) { _revision = revision; }
  void SetBuild(int build) { _build = build; }
  /// The text that the version was read from.
  const std::string& ToString() const { return _text; }

  friend std::strong_ordering operator<=>(const AppVersion& a, const AppVersion& b) {
    return a.Numbers() <=> b.Numbers();
  }
  friend bool operator==(const AppVersion& a, const AppVersion& b) { return a.Numbers() == b.Numbers(); }
  bool Equals(const AppVersion& other) const { return *this == other; }
  /// -1, 0 or 1.
  int CompareTo(const AppVersion& other) const { return (*this > other) - (*this < other); }
  std::int32_t GetHashCode() const;

  /// Leaves out a revision and a build of 0.
  static std::string CreateVersionString(int major, int minor, int revision, int build);
  /// False, with all numbers 0, for a text that is no version: it needs one to three points.
  static bool ParseVersionString(std::string_view text, int& major, int& minor, int& revision, int& build);

 private:
  std::array<int, 4> Numbers() const { return {_major, _minor, _revision, _build}; }

  std::string _text = "0.0";
  int _major = 0;
  int _minor = 0;
  int _revision = 0;
  int _build = 0;
};

}  // namespace Quarrow::Utils
