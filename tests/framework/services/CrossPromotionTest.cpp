/*
 * Takes a campaign through the cross-promotion manager and compares what it tracks, creates and
 * fetches. Run brings the campaign up, Wait lets time or frames pass, and TakeTracked hands over
 * the events gathered so far. Steps within a test build on the state left by earlier ones, so
 * their order matters.
 */
#include "tests/framework/services/CampaignFixture.h"

namespace Quarrow::CrossPromotion {
namespace {

using CrossPromotionTest = CampaignFixture;

TEST_F(CrossPromotionTest, TellsWhichAppsAreInstalled) {
  Engine::Device::Get().InstalledApps = {"z.w"};
  Manager.Init(*Campaign);
  EXPECT_THAT(TakeTracked(),
              ElementsAre(R"(cross.initialized {"xpromoid":"spring","init_ts":1700000000,"banners":[)"
                          R"({"id":7,"xpromo_game":"Farm","installed":false,"position":0},)"
                          R"({"id":3,"xpromo_game":"Ships","installed":true,"position":1},)"
                          R"({"id":5,"xpromo_game":"This","installed":false,"position":2}]})"));
  EXPECT_EQ(Manager.CheckedApps() + ' ' + Manager.InstalledApps(), "x.y,z.w z.w");

  Manager.DefaultAppsToCheck = "d.e";
  // Both fields are lists here and both are read as empty, so the checked apps come from
  // DefaultAppsToCheck alone and no banner is left.
  Manager.Init(*ParseDic(R"({"check_apps": ["x.y"], "banners": [{"id": 1}]})"));
  EXPECT_EQ(Manager.CheckedApps(), "d.e") << "lists count as empty";
  EXPECT_TRUE(Manager.GetData()->BannerInfo.IsEmpty());
}

TEST_F(CrossPromotionTest, OpensByItselfOnlyEarlyAndSeldom) {
  Run(10);
  EXPECT_THAT(TakeTracked(), ElementsAre(R"(cross.failed {"error":2})"));
  EXPECT_THAT(std::exchange(Created, {}), ElementsAre("icon"));
  EXPECT_EQ(Manager.GetIconImage()->GetWidth(), 2);

  // The waits add up: after the first opening, 86399 seconds are still too few, and one more makes
  // 86400, a full day, when the popup opens by itself again.
  for (const auto& [later, opens] : {std::pair{0, true}, {86399, false}, {1, true}}) {
    Wait(later);
    Run();
    // Emptying Created on each pass keeps an earlier popup from being taken for a new one.
    EXPECT_EQ(std::exchange(Created, {}).back(), opens ? "popup by itself" : "icon") << later;
  }
  Manager.TryOpenPopup();
  EXPECT_THAT(Created, ElementsAre("popup"));
  EXPECT_THAT(Server.GetRequests(), SizeIs(3)) << "each image is fetched once";
  Events->TriggerGameWillRestart();
  EXPECT_FALSE(Manager.CanShowIcon());
}

TEST_F(CrossPromotionTest, StaysAwayWhenAnImageFails) {
  for (const std::string& url :
       {Server.GetUrl("missing"), std::string(), Server.GetUrl("a/.."), Server.GetUrl("preferences.json")}) {
    Campaign->SetValue("popup_title", url);
    Run();
    Manager.TryOpenPopup();
    EXPECT_THAT(TakeTracked(),
                ElementsAre(R"(cross.failed {"error":1,"assets":[{"src":")" + url + R"("}]})"));
    EXPECT_THAT(Created, IsEmpty());
  }
}

TEST_F(CrossPromotionTest, OpensAnAppWhenItsClickIsTrackedOrTooLate) {
  Run();
  int closed = 0;
  const auto click = [&] {
    Manager.SendBannerClickedEvent(3, 1, true, false, {this, [&closed] { closed++; }});
  };
  click();
  // A failed tracking call must still close the popup and open the app.
  Tracker.Events.at(0).Callback(Base::Error(500));
  EXPECT_EQ(closed, 1);
  EXPECT_THAT(OpenedUrls, ElementsAre(HasSubstr("z.w")));
  TakeTracked();

  click();
  // With no answer for 25 frames the app opens anyway. The answer that then comes late must not
  // call back again, so closed ends at 2 and not 3.
  for (int frame = 0; frame < 25; frame++) Wait();
  Tracker.Events.at(0).Callback({});
  EXPECT_THAT(TakeTracked(), ElementsAre(HasSubstr(R"("urgent":true)"), HasSubstr(R"("urgent":false)")));
  EXPECT_EQ(closed, 2);
  EXPECT_THAT(OpenedUrls, SizeIs(2));
}

}  // namespace
}  // namespace Quarrow::CrossPromotion
