#pragma once

#include <memory>
#include <string>

#include "framework/services/rating/IAppRater.h"
#include "game/services/Forward.h"

namespace Quarrow::Attributes {
class AttrDic;
}

namespace KT::Common::Services {

/// Decides when the player is asked to allow notifications: from some chests on, a few times a day, until the
/// answer is yes. Its popup is driven like the one that asks for a rating.
class KTActiveNotifications final : public Quarrow::Rating::IAppRater, public Engine::Watched {
 public:
  static constexpr const char* PushNotificationInfoKey = "PushNotificationInfoKey";

  KTActiveNotifications(const Quarrow::Hardware::IDeviceInfo& deviceInfo,
                        Quarrow::Attributes::IAttrStorage& storage)
      : _deviceInfo(deviceInfo), _storage(storage) {}

  void Init(const Model::Game::GameData& gameData);
  void SetGUI(std::shared_ptr<Quarrow::Rating::IAppRaterGUI> gui);

  /// Negative for no limit.
  int MaxPromptsPerDay = -1;
  int PushNotificationStartChestNumber = 0;
  /// Without it the chests don't count.
  Engine::Callback<int()> GetChestOpenedNumber;

  // Nothing is counted: these only ask, if they may and the rules allow it.
  void IncrementUsesCounts(bool canPromptForRating) override { RequestPrompt(canPromptForRating); }
  void IncrementEventCounts(bool canPromptForRating) override { RequestPrompt(canPromptForRating); }
  void OnWasOnBackground() { RequestPrompt(true); }
  void ShowRateView() override;
  void OnRequestResult(Quarrow::Rating::RateRequestResult result) override;
  void ForceNotificationType(bool isHatching);

  bool HasActiveNofitications() const;
  void ChestOpenend();
  bool ChestHasBeenOpened() const;
  /// Begins a new day once the present one has lasted longer than a day.
  void CheckDayReset();
  void ResetStatistics() override;
  void RemoveKeys();
  std::string ToString() const;

 private:
  void RequestPrompt(bool canPrompt);
  bool PushNotificationsConditionsHaveBeenMet();
  bool IsConnectedToNetwork() const;
  bool HasInfo() const;
  /// Empty where none is stored.
  std::shared_ptr<Quarrow::Attributes::AttrDic> LoadInfo() const;
  template <class T>
  void Store(const char* member, T value);

  const Quarrow::Hardware::IDeviceInfo& _deviceInfo;
  Quarrow::Attributes::IAttrStorage& _storage;
  std::shared_ptr<Quarrow::Rating::IAppRaterGUI> _gui;
};

}  // namespace KT::Common::Services
