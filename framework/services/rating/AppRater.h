#pragma once

#include "framework/core/IDisposable.h"
#include "framework/services/rating/IAppRater.h"

namespace Quarrow::Attributes {
class AttrDic;
class IAttrStorage;
}  // namespace Quarrow::Attributes
namespace Quarrow::Hardware {
struct IDeviceInfo;
}

namespace Quarrow::Rating {

/// What the rater remembers between runs. It starts afresh with each version of the app. Times are in seconds
/// on the server's clock, and 0 for never.
struct AppRaterInfo {
  std::string CurrentVersion;
  std::int64_t FirstUseDate = 0;
  int Uses = 0;
  int Events = 0;
  bool RatedCurrentVersion = false;
  bool RatedAnyVersion = false;
  bool DeclineToRate = false;
  /// When the player last said "later".
  std::int64_t ReminderRequestDate = 0;
  /// The questions of the present day, and when that day began.
  int PromptsLastDay = 0;
  std::int64_t DateStartLastDay = 0;

  static AppRaterInfo FromAttr(const Attributes::AttrDic& data);
  std::shared_ptr<Attributes::AttrDic> ToAttr() const;
};

class AppRater : public IAppRater, public virtual IDisposable, public Engine::Watched {
 public:
  static constexpr const char* AppRaterInfoKey = "AppRaterInfo";
  static constexpr std::int64_t DayInSeconds = 86400;

  AppRater(const Hardware::IDeviceInfo& deviceInfo, Attributes::IAttrStorage& storage)
      : _deviceInfo(deviceInfo), _storage(storage) {}

  /// The page that opens when the player accepts.
  std::string StoreUrl;
  // What must have been reached before the player is asked.
  int UsesUntilPrompt = 20;
  int EventsUntilPrompt = -1;
  std::int64_t DaysUntilPrompt = 30;
  std::int64_t DaysBeforeReminding = 1;
  int UserLevelUntilPrompt = 20;
  /// Negative for no limit.
  int MaxPromptsPerDay = -1;
  bool AnyVersionRateIsValid = false;

  void SetGUI(std::shared_ptr<IAppRaterGUI> gui);
  void Init() { CheckDayReset(); }
  /// Begins a new day once the present one has lasted longer than a day.
  void CheckDayReset();

  void ShowRateView() override;
  void IncrementUsesCounts(bool canPromptForRating) override {
    CountAndPrompt(&AppRaterInfo::Uses, canPromptForRating);
  }
  void IncrementEventCounts(bool canPromptForRating) override {
    CountAndPrompt(&AppRaterInfo::Events, canPromptForRating);
  }
  void ResetStatistics() override;
  void OnRequestResult(RateRequestResult result) override;
  void OnRequestResultEvent() { OnRequestResultAction(); }

  bool RatingConditionsHaveBeenMet();
  /// All but the limit for a day.
  bool PreRatingConditionsHaveBeenMet();
  bool HasRatedAnyVersion() const { return AnyVersionRateIsValid && _info.RatedAnyVersion; }
  bool IsConnectedToNetwork() const;

  virtual void RemoveKeys() { RemoveKey(AppRaterInfoKey); }
  void Dispose() override {}
  virtual std::string ToString() const;

 protected:
  /// Days, uses, events, reminder and level. A game may have rules of its own instead.
  virtual bool PreRatingCustomConditionsHaveBeenMet();
  const AppRaterInfo& GetInfo() const { return _info; }
  Attributes::IAttrStorage& GetStorage() const { return _storage; }
  void RemoveKey(const std::string& key);

 private:
  void CountAndPrompt(int AppRaterInfo::*counter, bool canPrompt);
  AppRaterInfo MakeFirstInfo() const;
  /// Stores a first one where there is none, or a damaged one.
  void LoadInfo();
  void SaveInfo();

  const Hardware::IDeviceInfo& _deviceInfo;
  Attributes::IAttrStorage& _storage;
  std::shared_ptr<IAppRaterGUI> _gui;
  AppRaterInfo _info;
};

}  // namespace Quarrow::Rating
