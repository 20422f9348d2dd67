#include "game/utils/texts/GameTimeUtils.h"

#include "framework/core/TimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::Utils::GameTimeUtils {
namespace {

namespace TimeUtils = Quarrow::Utils::TimeUtils;

TimeUtils::TimeParts Split(double seconds) {
  return TimeUtils::GetParts(TimeUtils::FromSeconds(seconds));
}

std::string Unit(int count, const std::string& unit) {
  return std::to_string(count) + unit;
}

std::string Join(const std::string& larger, const std::string& smaller) {
  return Quarrow::Utils::Format(LocalizeOr("HUD_TIME_UNITS_2ARGS_KEY", "{0} {1}"), larger, smaller);
}

/// Without a unit of 0.
std::string AddUnit(const std::string& time, int count, const std::string& unit) {
  return count > 0 ? Join(time, Unit(count, unit)) : time;
}

std::string FormatTwoUnits(double seconds, bool excludingSeconds, const std::string& minutesKey) {
  const auto [days, hours, minutes, rest] = Split(seconds);
  if (days >= 1) return AddUnit(Unit(days, GetDayKey()), hours, GetHourKey());
  if (hours >= 1) return AddUnit(Unit(hours, GetHourKey()), minutes, minutesKey);
  if (minutes >= 1) return AddUnit(Unit(minutes, minutesKey), excludingSeconds ? 0 : rest, GetSecondKey());
  return excludingSeconds ? std::string() : Unit(rest, GetSecondKey());
}

}  // namespace

std::string GetDayKey() {
  return LocalizeOr("HUD_TIME_DAY_KEY", "d");
}

std::string GetHourKey() {
  return LocalizeOr("HUD_TIME_HOUR_KEY", "h");
}

std::string GetMinuteKey() {
  return LocalizeOr("HUD_TIME_MINUTE_KEY", "m");
}

std::string GetSecondKey() {
  return LocalizeOr("HUD_TIME_SECOND_KEY", "s");
}

std::string FormatTimeTwoUnits(std::int64_t timeInSeconds) {
  return FormatTwoUnits(static_cast<double>(timeInSeconds), false, GetMinuteKey());
}

std::string FormatTimeForShortChests(float time) {
  return FormatTwoUnits(time, false, GetMinuteKey());
}

std::string FormatTime(std::int64_t timeInSeconds, bool excludingSeconds, const std::string& minutesKey) {
  return FormatTwoUnits(static_cast<double>(timeInSeconds), excludingSeconds, minutesKey);
}

std::string FormatTime(float time, bool includeMinutes) {
  const auto [days, hours, minutes, seconds] = Split(time);
  // A third unit brings the one between with it, even where that is 0.
  if (days >= 1 && includeMinutes && minutes > 0)
    return Join(Join(Unit(days, GetDayKey()), Unit(hours, GetHourKey())), Unit(minutes, GetMinuteKey()));
  if (days < 1 && hours >= 1 && seconds > 0)
    return Join(Join(Unit(hours, GetHourKey()), Unit(minutes, GetMinuteKey())),
                Unit(seconds, GetSecondKey()));
  return FormatTwoUnits(time, false, GetMinuteKey());
}

std::string FormatTimeForChests(float time) {
  return TimeUtils::FormatTime(TimeUtils::FromSeconds(time),
                               Split(time).Days < 1 ? "{1:00}:{2:00}:{3:00}" : "{0:00}.{1:00}:{2:00}:{3:00}");
}

std::string FormatTimeForBattle(float time) {
  return TimeUtils::FormatTime(TimeUtils::FromSeconds(time), "{2:00}:{3:00}");
}

std::string GetTotalHours(float time) {
  const std::chrono::duration<double, std::chrono::hours::period> hours = TimeUtils::FromSeconds(time);
  return Quarrow::Utils::ToText(hours.count());
}

std::string GetHourMinute() {
  const auto deviceNow = TimeUtils::ToLocal(TimeUtils::GetDeviceNow());
  return TimeUtils::FormatTime(deviceNow.time_since_epoch(), "{1:00}{2:00}");
}

}  // namespace KT::Utils::GameTimeUtils
