#include "engine/platform/Alert.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/services/alert/NativeAlertViews.h"
#include "framework/services/rating/AppRater.h"
#include "framework/services/rating/RatingInstaller.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::Rating {
namespace {

constexpr double kDay = 86400;
enum Button { Ok, Cancel, Later };

class AppRaterTest : public PhoneFixture {
 protected:
  AppRaterTest() {
    Device.NetworkInfo->Connectivity = Hardware::INetworkInfoStatus::ReachableViaWWAN;
    BindNeighbours();
    Bind<Attributes::IAttrStorage>(Container, "volatile").ToSingle<Attributes::PlayerPrefsAttrStorage>();
    Bind<Alert::IAlertView>(Container).ToSingle<Alert::AlertView>();
    const auto installer = Engine::Make<RatingInstaller>();
    installer->Settings = {
        .StoreUrl = "https://store.test/dragons", .UsesUntilPrompt = 2, .DaysUntilPrompt = 0};
    Container.Install(installer);
    Rater = Resolve<AppRater>(Container);
  }

  /// Counts a use so much later, and tells whether the player was asked.
  bool Use(double seconds, Button answer = Later) {
    Wait(seconds);
    Rater->IncrementUsesCounts(true);
    Wait(0);
    const auto open = Engine::Alert::GetOpen();
    if (!open.empty()) open.back()->Press(answer);
    Wait(0);
    return !open.empty();
  }

  AppRater* Rater;
};

TEST_F(AppRaterTest, AsksOnceEveryThresholdIsReached) {
  Rater->DaysUntilPrompt = 30;
  EXPECT_FALSE(Use(0));
  EXPECT_FALSE(Use(30 * kDay - 1));
  EXPECT_TRUE(Use(1));
  EXPECT_FALSE(Use(kDay - 1)) << "later means a day";
  EXPECT_TRUE(Use(1));
  Rater->GetUserLevel = [] { return 19; };
  EXPECT_FALSE(Use(kDay));
  Rater->GetUserLevel = nullptr;
  Device.NetworkInfo->Connectivity = Hardware::INetworkInfoStatus::Unknown;
  EXPECT_FALSE(Use(0));
}

TEST_F(AppRaterTest, AsksOnlySoOftenInADay) {
  Rater->UsesUntilPrompt = Rater->DaysBeforeReminding = 0;
  Rater->MaxPromptsPerDay = 2;
  EXPECT_THAT((std::array{Use(0), Use(0), Use(0), Use(kDay), Use(1)}),
              ElementsAre(true, true, false, false, true));
}

TEST_F(AppRaterTest, KeepsAnAnswerUntilTheNextVersion) {
  for (const Button answer : {Cancel, Ok}) {
    Device.AppInfo->Version += '1';
    EXPECT_THAT((std::array{Use(0), Use(0, answer), Use(9 * kDay)}), ElementsAre(false, true, false));
  }
  EXPECT_THAT(OpenedUrls, ElementsAre("https://store.test/dragons"));
}

TEST_F(AppRaterTest, StartsAfreshFromADamagedRecord) {
  Engine::Preferences::Get().SetText(AppRater::AppRaterInfoKey, "<html>");
  EXPECT_THAT((std::array{Use(0), Use(0)}), ElementsAre(false, true));
  EXPECT_THAT(Logged, SizeIs(1));
}

}  // namespace
}  // namespace Quarrow::Rating
