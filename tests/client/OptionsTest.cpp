#include "engine/platform/Platform.h"
#include "framework/attributes/MakeDic.h"
#include "framework/social/facebook/EmptyFacebook.h"
#include "game/events/AppEvents.h"
#include "game/events/ScreenEvents.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/City.h"
#include "game/popups/options/PopupOptionsViewController.h"
#include "game/popups/rate/PopupActivePushNotificationsViewController.h"
#include "game/popups/rate/PopupRateViewQueryController.h"
#include "game/services/ServiceLocator.h"
#include "game/services/prompts/KTActiveNotifications.h"
#include "game/social/accounts/SwitchAccountsControllers.h"
#include "game/ui/input/ButtonManager.h"
#include "game/ui/root/GUIController.h"
#include "tests/client/RunningClient.h"

namespace KT {
namespace {

class Options : public RunningClient {
 protected:
  Options() {
    Engine::SetUrlOpener([this](const std::string& url) { return Opened.push_back(url), true; });
    for (const char* key : {"FacebookActive", "FacebookEnabled"}) Backend->SetSetting(key, "true");
    Start(Server::Progress::Veteran);
    See("ZIZButton", 60);
  }
  ~Options() override { Engine::SetUrlOpener({}); }

  static Model::User::UserData& Player() { return *ServiceLocator::GetUserData(); }
  static void PressBack() { ServiceLocator::GetButtonManager()->ExecuteCallback(); }
  static bool IsBackKeyLocked() { return ServiceLocator::GetButtonManager()->IsBackButtonLocked(); }

  std::vector<std::string> Opened;
};

// ---- accounts ----

struct Choice final : IAccountChoice, Watched {
  void ChangeAccount() override { Answers += "change "; }
  void KeepAccount() override { Answers += "keep "; }
  void LogoutSocialAccounts() override { Answers += "logout "; }
  void SetIsShownSwitchAccount(bool) override { Answers += "settled "; }
  std::string Answers;
};

TEST_F(Options, TheLargerGameIsTakenAtOnceAndTheSmallerOneNeedsASecondYes) {
  const int level = Player().GetLevel();
  const int cards = Player().GetVuzazozuzar().GetNumCardsOwned();
  const std::tuple<int, int, std::vector<const char*>, const char*> cases[] = {
      // The linked game's level and cards, what is pressed, and what is answered.
      {level, cards, {"chooseOnTheCloudSave"}, "change settled "},
      {level, cards, {"chooseOnthisDeviceSave", "yesLoadIsland"}, "keep settled "},
      {level, cards - 1, {"chooseOnthisDeviceSave"}, "keep settled "},
      {level - 1,
       cards + 1,
       {"chooseOnTheCloudSave", "noLoadIsland", "chooseOnTheCloudSave", "yesLoadIsland"},
       "change settled "}};
  for (const auto& [otherLevel, otherCards, buttons, answers] : cases) {
    const auto info = Quarrow::Attributes::MakeDic(
        {{"cards_amount", otherCards}, {"level", otherLevel}, {"name", "[ff0000]Ann"}});
    Choice choice;
    Make<PopupSwitchAccountsViewController>(choice, Quarrow::Attributes::MakeDic({{"user_info", info}}))
        ->ShowView();
    EXPECT_TRUE(IsBackKeyLocked());
    for (const char* button : buttons) {
      EXPECT_EQ(choice.Answers, "");
      EXPECT_TRUE(IsBackKeyLocked());
      Press(button);
    }
    EXPECT_EQ(choice.Answers, answers);
    EXPECT_FALSE(IsBackKeyLocked());
    Play(1);
    EXPECT_FALSE(ServiceLocator::GetGUIController()->IsAnyViewOpen());
  }
}

// ---- the social network ----

struct Network final : Quarrow::Social::EmptyFacebook {
  void Login(Quarrow::Base::ErrorDelegate cbk, bool) override { Reply = std::move(cbk); }
  bool IsConnected() const override { return IsLoggedIn; }
  Quarrow::Base::ErrorDelegate Reply;
  bool IsLoggedIn = false;
};

TEST_F(Options, OnlyASuccessfulLoginIsRewardedAndOnlyOnce) {
  using Quarrow::Base::Error;
  Network network;
  const Provided<Quarrow::Social::IFacebook> provided(&network);
  const auto options = Make<PopupOptionsViewController>(nullptr, Make<PopupRateViewQueryController>());
  options->ShowView();
  const int gems = Player().GetCity().GetGems();
  for (const char* failure : {"User cancelled", "No network"}) {
    Press("facebookConnectButton");
    network.Reply(Error(failure));
    EXPECT_EQ(Read("facebookConnectButton/caption"), "Connect");
  }
  EXPECT_EQ(Player().GetCity().GetGems(), gems);

  // The answer may come when the popup has gone.
  Press("facebookConnectButton");
  PressBack();
  Play(1);
  network.IsLoggedIn = true;
  network.Reply(Error());
  const int rewarded = Player().GetCity().GetGems();
  EXPECT_GT(rewarded, gems);
  network.Reply(Error());
  EXPECT_EQ(Player().GetCity().GetGems(), rewarded);
}

// ---- rating ----

TEST_F(Options, ARatingIsAskedForAfterARunOfVictories) {
  const auto comeBack = [&](int victories, bool hasWonLast) {
    Player().SetVictoriesAfterRatePopup(victories);
    Player().SetLastBattleHasBeenWon(hasWonLast);
    Raise(Events::ShowBuildmapView());
    Play(0.5);
    return Sees("PopupRateViewRate/window");
  };
  EXPECT_FALSE(comeBack(9, true));
  EXPECT_FALSE(comeBack(10, false));
  EXPECT_TRUE(comeBack(10, true));
  EXPECT_EQ(Player().RateAppCounter, 1);
  Press("closeButton");
  Play(1);
  // Once a day.
  EXPECT_FALSE(comeBack(25, true));
  StayAway(25 * 3600);
  EXPECT_FALSE(comeBack(24, true));
  EXPECT_TRUE(comeBack(25, true));
  Press("rateButtonOn");
  EXPECT_EQ(Opened, std::vector<std::string>{"market://details?id=es.quarrow.vantor"});
  StayAway(25 * 3600);
  EXPECT_FALSE(comeBack(99, true));
}

// ---- notifications ----

TEST_F(Options, VictoriesCountTowardsThePermissionForNotifications) {
  auto& service = *ServiceLocator::GetActiveNotifications();
  const auto view = Make<PopupActivePushNotificationsViewController>(service, *ServiceLocator::GetAppRater());
  view->Register();
  const auto hasDeclined = [&service] {
    return service.ToString().find("DeclinePushNotificationKey = True") != std::string::npos;
  };
  for (int victory = 1; victory <= 4; victory++) {
    EXPECT_FALSE(hasDeclined());
    Raise(Events::NotificationsBattleWonEvent());
  }
  EXPECT_TRUE(hasDeclined());

  for (const char* answer : {"No, thanks", "Yes"}) {
    EXPECT_FALSE(service.HasActiveNofitications());
    view->ShowIosAlertView({view.get(), &PopupActivePushNotificationsViewController::OnIosAlertFinished});
    Press(answer);
    Play(1);
  }
  EXPECT_TRUE(service.HasActiveNofitications());
  EXPECT_EQ(Player().PushNotificationCounter, 2);
}

}  // namespace
}  // namespace KT
