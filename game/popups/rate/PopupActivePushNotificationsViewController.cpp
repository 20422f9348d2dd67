#include "game/popups/rate/PopupActivePushNotificationsViewController.h"

#include "framework/core/dependency/DependencyContainer.h"
#include "framework/services/alert/IAlertView.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/prompts/KTActiveNotifications.h"
#include "game/services/prompts/KTAppRater.h"
#include "game/services/prompts/KTNotificationManager.h"
#include "game/services/scenes/IGameFlow.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {

using Quarrow::Rating::RateRequestResult;

PopupActivePushNotificationsViewController::PopupActivePushNotificationsViewController(
    Services::KTActiveNotifications& activeNotifications, const Services::KTAppRater& appRater)
    : _activeNotifications(activeNotifications),
      _appRater(appRater),
      _baseAlert(*Engine::Require(
          Quarrow::Dependency::Resolve<Quarrow::Alert::IAlertView>(*ServiceLocator::GetContainer()))) {
  Listen<Events::NotificationsBattleWonEvent>({this, [this](const auto&) { OnBattleWon(); }});
}

void PopupActivePushNotificationsViewController::Register() {
  _activeNotifications.SetGUI(shared_from_this());
}

void PopupActivePushNotificationsViewController::SetAppRater(Quarrow::Rating::IAppRater* /*appRater*/) {
  _activeNotifications.GetChestOpenedNumber = {
      this, [] { return ServiceLocator::GetUserData()->GetChestObtainedBeforePNPopup(); }};
}

void PopupActivePushNotificationsViewController::OnBattleWon() {
  if (IsVisitingOtherPlayers()) return;
  const auto player = ServiceLocator::GetUserData();
  player->SetChestObtainedBeforePNPopup(player->GetChestObtainedBeforePNPopup() + 1);
  _activeNotifications.IncrementUsesCounts(true);
}

bool PopupActivePushNotificationsViewController::Show(bool /*showLaterButton*/) {
  Refuse();
  return true;
}

void PopupActivePushNotificationsViewController::Refuse() {
  _activeNotifications.OnRequestResult(_appRater.HasRatedAnyVersion() ? RateRequestResult::Delay
                                                                      : RateRequestResult::Decline);
}

void PopupActivePushNotificationsViewController::ShowIosAlertView(Callback<void(bool)> finished) {
  constexpr int kYes = 1;
  const auto alert = _baseAlert.Clone();
  alert->SetTitle(Localize("HUD_PUSH_NOTIFICATIONS_CHEST_TITLE_KEY"));
  alert->SetMessage(Localize("HUD_PUSH_NOTIFICATIONS_CHEST_DESCRIPTION_KEY"));
  alert->SetSignature(std::nullopt);
  alert->SetButtons({Localize("HUD_ACTIVE_PUSH_NOTIFICATIONS_BUTTON_NO_KEY"),
                     Localize("HUD_ACTIVE_PUSH_NOTIFICATIONS_BUTTON_YES_KEY")});
  alert->Show({this, [finished](int button) {
                 finished(button == kYes);
                 Events::ActivePushNotificationEvent event;
                 event.Order = ServiceLocator::GetUserData()->PushNotificationCounter;
                 event.Result = button == kYes;
                 Raise(event);
               }});
  ServiceLocator::GetUserData()->PushNotificationCounter++;
}

void PopupActivePushNotificationsViewController::OnIosAlertFinished(bool success) {
  if (!success) return Refuse();
  _activeNotifications.OnRequestResult(RateRequestResult::Accept);
  ServiceLocator::GetNotificationManager()->RequestPermissions();
}

}  // namespace KT::Common::UI::Popups::Controllers
