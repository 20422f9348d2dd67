#pragma once

#include <cstdint>
#include <string>

/// Durations as the short texts of timers, in the player's language.
namespace KT::Utils::GameTimeUtils {

std::string GetDayKey();
std::string GetHourKey();
std::string GetMinuteKey();
std::string GetSecondKey();

/// The largest unit, and the next one unless that is 0: "1d 1h", "1m", "0s".
std::string FormatTimeTwoUnits(std::int64_t timeInSeconds);
std::string FormatTimeForShortChests(float time);
/// The same with another text for the minutes. Without seconds, less than a minute gives nothing.
std::string FormatTime(std::int64_t timeInSeconds, bool excludingSeconds, const std::string& minutesKey);
/// Up to three units: "1h 0m 5s". Beside days, minutes are shown only when they are asked for.
std::string FormatTime(float time, bool includeMinutes);

/// "01:01:01", and with days "01.01:01:01".
std::string FormatTimeForChests(float time);
/// "02:05": the minutes and seconds alone.
std::string FormatTimeForBattle(float time);
std::string GetTotalHours(float time);
/// The device's time of day: "0905".
std::string GetHourMinute();

}  // namespace KT::Utils::GameTimeUtils
