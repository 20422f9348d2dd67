#pragma once

#include <cstdint>
#include <string>

/// What one run of the crash reporter leaves for the next. Every change is written at once, since a run may
/// end without warning.
namespace Quarrow::Crash::CrashPreferences {

bool WasOnBackground();
void SetWasOnBackground(bool value);
bool WasEnabled();
void SetWasEnabled(bool value);
/// 0 for none.
std::int64_t GetLastMemoryWarningTimestamp();
void SetLastMemoryWarningTimestamp(std::int64_t timestamp);
std::string GetLastAppVersion();
void SetLastAppVersion(const std::string& version);

/// The starts through which a crash report has waited, less the sends that failed; never below 0. It grows
/// only while the game doesn't get far enough to try.
int GetRetries(const std::string& uuid);
void AddRetry(const std::string& uuid, int count = 1);
void SubtractRetry(const std::string& uuid, int count = 1);
void EraseRetryKey(const std::string& uuid);

}  // namespace Quarrow::Crash::CrashPreferences
