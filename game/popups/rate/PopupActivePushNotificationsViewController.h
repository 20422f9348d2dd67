#pragma once

#include <memory>

#include "framework/services/rating/IAppRater.h"
#include "game/services/Forward.h"
#include "game/utils/EngineNames.h"

namespace Quarrow::Alert {
class IAlertView;
}

namespace KT::Common::UI::Popups::Controllers {

/// Answers the service that asks whether the game may send notifications. It counts the battles that the
/// player wins, and says no whenever it is asked; the question itself would be the device's own alert.
class PopupActivePushNotificationsViewController final
    : public Quarrow::Rating::IAppRaterGUI,
      public Watched,
      public std::enable_shared_from_this<PopupActivePushNotificationsViewController> {
 public:
  /// Both outlive it.
  PopupActivePushNotificationsViewController(Services::KTActiveNotifications& activeNotifications,
                                             const Services::KTAppRater& appRater);
  /// Has the service ask here. Not for constructors.
  void Register();

  bool Show(bool showLaterButton) override;
  /// Lets the service see the count of battles.
  void SetAppRater(Quarrow::Rating::IAppRater* appRater) override;

  /// The callback hears whether the player has agreed.
  void ShowIosAlertView(Callback<void(bool)> finished);
  void OnIosAlertFinished(bool success);

 private:
  void OnBattleWon();
  /// Whoever likes the game is asked again.
  void Refuse();

  Services::KTActiveNotifications& _activeNotifications;
  const Services::KTAppRater& _appRater;
  const Quarrow::Alert::IAlertView& _baseAlert;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupActivePushNotificationsViewController;
}
