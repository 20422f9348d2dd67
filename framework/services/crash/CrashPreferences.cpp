#include "framework/services/crash/CrashPreferences.h"

#include "engine/resources/Preferences.h"
#include "framework/core/text/NumberText.h"

namespace Quarrow::Crash::CrashPreferences {
namespace {

using Engine::Preferences;

constexpr const char* kWasOnBackground = "app_gone_background";
constexpr const char* kEnabled = "crash_reporter_enabled";
constexpr const char* kLastMemoryWarning = "last_memory_warning";
constexpr const char* kLastAppVersion = "last_app_version";

std::string GetRetriesKey(const std::string& uuid) {
  return uuid + "_crash_retries";
}

void Store(std::string_view key, int value) {
  Preferences::Get().SetInt(key, value);
  Preferences::Get().Save();
}

void Store(std::string_view key, const std::string& value) {
  Preferences::Get().SetText(key, value);
  Preferences::Get().Save();
}

}  // namespace

bool WasOnBackground() {
  return Preferences::Get().GetInt(kWasOnBackground) > 0;
}
void SetWasOnBackground(bool value) {
  Store(kWasOnBackground, value);
}

bool WasEnabled() {
  return Preferences::Get().GetInt(kEnabled) > 0;
}
void SetWasEnabled(bool value) {
  Store(kEnabled, value);
}

std::int64_t GetLastMemoryWarningTimestamp() {
  return Utils::NumberText::ParseInteger<std::int64_t>(Preferences::Get().GetText(kLastMemoryWarning))
      .value_or(0);
}
void SetLastMemoryWarningTimestamp(std::int64_t timestamp) {
  Store(kLastMemoryWarning, std::to_string(timestamp));
}

std::string GetLastAppVersion() {
  return Preferences::Get().GetText(kLastAppVersion);
}
void SetLastAppVersion(const std::string& version) {
  Store(kLastAppVersion, version);
}

int GetRetries(const std::string& uuid) {
  return Preferences::Get().GetInt(GetRetriesKey(uuid));
}
void AddRetry(const std::string& uuid, int count) {
  Store(GetRetriesKey(uuid), GetRetries(uuid) + count);
}
void SubtractRetry(const std::string& uuid, int count) {
  Store(GetRetriesKey(uuid), std::max(0, GetRetries(uuid) - count));
}
void EraseRetryKey(const std::string& uuid) {
  Preferences::Get().Delete(GetRetriesKey(uuid));
  Preferences::Get().Save();
}

}  // namespace Quarrow::Crash::CrashPreferences
