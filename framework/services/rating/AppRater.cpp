#include "framework/services/rating/AppRater.h"

#include "engine/platform/Platform.h"
#include "framework/attributes/MakeDic.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/platform/IDeviceInfo.h"
#include "framework/core/text/Format.h"

namespace Quarrow::Rating {

using Utils::TimeUtils::GetTimestamp;

AppRaterInfo AppRaterInfo::FromAttr(const Attributes::AttrDic& data) {
  return {.CurrentVersion = data.Get<std::string>("CurrentVersion"),
          .FirstUseDate = data.Get<std::int64_t>("firstUseDate"),
          .Uses = data.Get<int>("usesUntilPrompt"),
          .Events = data.Get<int>("eventsUntilPrompt"),
          .RatedCurrentVersion = data.Get<bool>("ratedCurrentVersion"),
          .RatedAnyVersion = data.Get<bool>("ratedAnyVersion"),
          .DeclineToRate = data.Get<bool>("declineToRate"),
          .ReminderRequestDate = data.Get<std::int64_t>("reminderRequestDate"),
          .PromptsLastDay = data.Get<int>("promptsLastDay"),
          .DateStartLastDay = data.Get<std::int64_t>("dateStartLastDay")};
}

std::shared_ptr<Attributes::AttrDic> AppRaterInfo::ToAttr() const {
  return Attributes::MakeDic({{"CurrentVersion", CurrentVersion},
                              {"firstUseDate", FirstUseDate},
                              {"usesUntilPrompt", Uses},
                              {"eventsUntilPrompt", Events},
                              {"ratedCurrentVersion", RatedCurrentVersion},
                              {"ratedAnyVersion", RatedAnyVersion},
                              {"declineToRate", DeclineToRate},
                              {"reminderRequestDate", ReminderRequestDate},
                              {"promptsLastDay", PromptsLastDay},
                              {"dateStartLastDay", DateStartLastDay}});
}

// ---- the record ----

AppRaterInfo AppRater::MakeFirstInfo() const {
  return {.CurrentVersion = Engine::Require(_deviceInfo.GetAppInfo())->GetVersion(),
          .FirstUseDate = GetTimestamp(),
          .DateStartLastDay = GetTimestamp()};
}

void AppRater::LoadInfo() {
  try {
    if (_storage.Has(AppRaterInfoKey)) {
      _info = AppRaterInfo::FromAttr(*_storage.Load(AppRaterInfoKey)->AsDic());
      return;
    }
  } catch (const Engine::FormatError& damage) {
    LOG_X(damage);
  }
  _info = MakeFirstInfo();
  SaveInfo();
}

void AppRater::SaveInfo() {
  _storage.Save(AppRaterInfoKey, *_info.ToAttr());
}

void AppRater::RemoveKey(const std::string& key) {
  _storage.Remove(key);
}

void AppRater::ResetStatistics() {
  _info = {.CurrentVersion = MakeFirstInfo().CurrentVersion};
  SaveInfo();
}

void AppRater::CheckDayReset() {
  LoadInfo();
  if (GetTimestamp() - _info.DateStartLastDay <= DayInSeconds) return;
  _info.PromptsLastDay = 0;
  _info.DateStartLastDay = GetTimestamp();
  SaveInfo();
}

void AppRater::CountAndPrompt(int AppRaterInfo::*counter, bool canPrompt) {
  LoadInfo();
  if (const AppRaterInfo first = MakeFirstInfo(); first.CurrentVersion != _info.CurrentVersion) {
    _info = first;
    _info.Uses = 1;
  } else {
    if (_info.FirstUseDate == 0) _info.FirstUseDate = GetTimestamp();
    ++(_info.*counter);
  }
  SaveInfo();
  if (canPrompt && RatingConditionsHaveBeenMet() && IsConnectedToNetwork()) ShowRateView();
}

// ---- the rules ----

bool AppRater::RatingConditionsHaveBeenMet() {
  CheckDayReset();
  return PreRatingConditionsHaveBeenMet() &&
         (MaxPromptsPerDay < 0 || _info.PromptsLastDay < MaxPromptsPerDay);
}

bool AppRater::PreRatingConditionsHaveBeenMet() {
  return !_info.DeclineToRate && !HasRatedAnyVersion() && PreRatingCustomConditionsHaveBeenMet();
}

bool AppRater::PreRatingCustomConditionsHaveBeenMet() {
  const std::int64_t now = GetTimestamp();
  return now - _info.FirstUseDate >= DaysUntilPrompt * DayInSeconds && _info.Uses >= UsesUntilPrompt &&
         _info.Events >= EventsUntilPrompt &&
         now - _info.ReminderRequestDate >= DaysBeforeReminding * DayInSeconds &&
         (!GetUserLevel || GetUserLevel() >= UserLevelUntilPrompt) && !_info.RatedCurrentVersion;
}

bool AppRater::IsConnectedToNetwork() const {
  using enum Hardware::INetworkInfoStatus;
  const auto status = Engine::Require(_deviceInfo.GetNetworkInfo())->GetConnectivity();
  return status == ReachableViaWiFi || status == ReachableViaWWAN;
}

// ---- the question ----

void AppRater::SetGUI(std::shared_ptr<IAppRaterGUI> gui) {
  if (std::exchange(_gui, gui) != gui && gui) gui->SetAppRater(this);
}

void AppRater::ShowRateView() {
  if (!_gui || !_gui->Show(true)) return;
  LoadInfo();
  _info.PromptsLastDay++;
  SaveInfo();
}

void AppRater::OnRequestResult(RateRequestResult result) {
  // Opening the page may send the app to the background, so the record is read after it.
  if (result == RateRequestResult::Accept) Engine::OpenUrl(StoreUrl);
  LoadInfo();
  switch (result) {
    case RateRequestResult::Decline:
      _info.DeclineToRate = true;
      break;
    case RateRequestResult::Delay:
      _info.ReminderRequestDate = GetTimestamp();
      break;
    case RateRequestResult::Accept:
      _info.RatedCurrentVersion = _info.RatedAnyVersion = true;
      break;
  }
  SaveInfo();
  OnRequestResultEvent();
}

std::string AppRater::ToString() const {
  return Utils::Format(
      "Config:\n[UsesUntilPrompt={0}, EventsUntilPrompt={1}, DaysUntilPrompt={2}, DaysBeforeReminding={3}, "
      "UserLevelUntilPrompt={4}, CurrentUserLevel={5}, MaxPromptsPerDay={6}, "
      "AnyVersionRateIsValid={7}]\nStatistics:\n[{8}]",
      UsesUntilPrompt, EventsUntilPrompt, DaysUntilPrompt, DaysBeforeReminding, UserLevelUntilPrompt,
      GetUserLevel(), MaxPromptsPerDay, AnyVersionRateIsValid, _info.ToAttr()->ToString());
}

}  // namespace Quarrow::Rating
