/*
 * Covers local reminders, the remote token and the customer support SDK that receives it. Game
 * events drive the notification manager: reminders are scheduled when the app goes away, and the
 * token is reported once the game has loaded. Phone stands for the notifications of the device,
 * and the tests read pending reminders from it or set the token it will deliver.
 */
#include "framework/services/notifications/AndroidNotificationServices.h"
#include "framework/services/notifications/NotificationInstaller.h"
#include "framework/services/notifications/NotificationManager.h"
#include "framework/services/support/HelpshiftInstaller.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Notifications {
namespace {

// Supplies a single reminder after 3600 seconds, an hour. The base class calls the private
// override when it schedules.
class ChestReminder : public NotificationManager {
 public:
  using NotificationManager::NotificationManager;

 private:
  void AddGameNotifications() override { AddNotification({3600, Notification::OffsetType::None}); }
};

class NotificationsTest : public PhoneFixture {
 protected:
  Engine::Notifications& Phone = Engine::Notifications::Get();
};

TEST_F(NotificationsTest, AreScheduledWhileTheAppIsAway) {
  ChestReminder manager(Runner, Events, nullptr);
  Events->TriggerWillGoBackground();
  // Going to the background and quitting both ask for scheduling, yet the reminder must be pending
  // just once.
  Events->TriggerApplicationQuit();
  ASSERT_THAT(Phone.Pending, SizeIs(1));
  EXPECT_EQ(Phone.Pending[0].Seconds, 3600);
  Events->TriggerWasOnBackground();
  EXPECT_THAT(Phone.Pending, IsEmpty());
  manager.Dispose();
  // After Dispose the manager no longer reacts to the events, so nothing is scheduled.
  Events->TriggerWillGoBackground();
  EXPECT_THAT(Phone.Pending, IsEmpty());
}

TEST_F(NotificationsTest, WaitHalfAMinuteForTheToken) {
  Phone.TokenError = "";
  // A token that appears in the second numbered 1 is heard when the count reaches 2. One due after
  // 40 seconds is too late: the wait ends at 30 with an empty token.
  for (const auto& [arrivesAfter, heardAfter, token] : {std::tuple{1, 2, "T"}, {40, 30, ""}}) {
    Phone.Token = "";
    AndroidNotificationServices services(Runner);
    std::optional<std::string> heard;
    services.RegisterForRemoteToken({this, [&heard](bool, const std::string& text) { heard = text; }});
    services.RequestPermissions();
    int seconds = 0;
    // The optional tells no answer from an empty one, so giving up also ends the loop. The limit
    // of 60 stops it if no answer comes at all.
    for (; !heard && seconds < 60; seconds++) {
      if (seconds == arrivesAfter) Phone.Token = "T";
      // Asking again each second must not restart the half minute.
      services.RequestPermissions();
      Wait(1);
    }
    EXPECT_EQ(seconds, heardAfter);
    EXPECT_EQ(heard, token);
  }
}

TEST_F(NotificationsTest, ReportTheTokenUntilTheBackendHasIt) {
  // Calls back at once with the current token, so the test does not have to wait for one.
  struct Services : EmptyNotificationServices {
    void RegisterForRemoteToken(TokenDelegate callback) override { callback(true, Token); }
    bool UserAllowsNofitication() const override { return Allows; }
    std::string Token;
    bool Allows = false;
  } services;
  // Each row is a new start of the app with its own manager, so what has been reported must be
  // remembered outside the manager. The 500 leaves the report undone and the next row sends it
  // again, after which the same state sends nothing. When permission is withdrawn the report
  // carries T, the token sent before, and not the new U.
  const struct {
    std::string Token;
    bool Allows;
    std::string Sent;
    int Error = 0;
  } starts[] = {{"", true, ""},
                {"T", true, R"({"token":"T","user_allows_notification":true})", 500},
                {"T", true, R"({"token":"T","user_allows_notification":true})"},
                {"T", true, ""},
                {"U", false, R"({"token":"T","user_allows_notification":false})"},
                {"U", false, ""}};
  for (const auto& start : starts) {
    services.Token = start.Token;
    services.Allows = start.Allows;
    const ChestReminder manager(&services, Events, &Queue);
    // Nothing may be sent before the game has loaded, even though the token is already known.
    EXPECT_THAT(Queue.Commands, IsEmpty());
    Events->TriggerGameWasLoaded();
    ASSERT_THAT(Queue.Commands, SizeIs(start.Sent.empty() ? 0 : 1)) << start.Token;
    if (start.Sent.empty()) continue;
    EXPECT_EQ(Queue.Describe()[0], "push_enabled " + start.Sent);
    Queue.Answer(0, "{}", Base::Error(start.Error));
    Queue.Commands.clear();
  }
}

TEST_F(NotificationsTest, ReachSupportTogetherWithThePlayer) {
  using namespace Helpshift;
  Engine::Supplied<Engine::CustomerSupport>::Set(nullptr);
  const Engine::CustomerSupport& sdk = Engine::Supplied<Engine::CustomerSupport>::Get();
  Phone.Token = "T";
  BindNeighbours();
  Dependency::Install<NotificationInstaller>(Container);
  const auto installer = Engine::Make<HelpshiftInstaller>();
  installer->Settings.Mode = HelpshiftConfiguration::ContactMode::CONTACT_US_AFTER_VIEWING_FAQS;
  Container.Install(installer);
  IHelpshift& support = *Resolve<IHelpshift>(Container);
  Resolve<Dependency::IInitializable>(Container)->Initialize();
  EXPECT_EQ(sdk.DeviceToken, "T");
  // Initialize has already enabled support, so enabling it a second time is an error.
  EXPECT_THROW(support.Enable(), Engine::InvalidOperationError);

  // The importance from the login data becomes the tag of the next support screen.
  Login.NewGenericDataEvent(ParseDic(R"({"user_importance": "whale"})"));
  support.ShowFAQ();
  // The flag replaces the tag whale with hacker for the conversation. The FAQ shown earlier keeps
  // the tags it was opened with.
  HelpshiftCustomerUtils::UpdateCustomerData(support, "none", true);
  support.ShowConversation();
  EXPECT_EQ(sdk.User, "42");
  ASSERT_THAT(sdk.Shown, SizeIs(2));
  EXPECT_EQ(sdk.Shown[0].second.ContactUs, "after_viewing_faqs");
  EXPECT_THAT(sdk.Shown[0].second.Tags, ElementsAre("whale"));
  EXPECT_THAT(sdk.Shown[1].second.Tags, ElementsAre("hacker"));
}

}  // namespace
}  // namespace Quarrow::Notifications
