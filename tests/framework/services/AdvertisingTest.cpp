#include "framework/attributes/storage/AttrStorages.h"
#include "framework/services/marketing/MarketingAttributionManager.h"
#include "framework/services/marketing/MarketingInstallers.h"
#include "framework/services/videoads/QuarrowVideoAdsManager.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow {
namespace {

using AdvertisingTest = PhoneFixture;

template <class Sdk>
Sdk& RenewSdk() {
  Engine::Supplied<Sdk>::Set(nullptr);
  return Engine::Supplied<Sdk>::Get();
}

TEST_F(AdvertisingTest, AttributesOnlyANewInstall) {
  using namespace Marketing;
  for (const bool isNew : {true, false}) {
    auto& sdk = RenewSdk<Engine::Attribution>();
    sdk.Conversion = R"({"af_status": "Non-organic"})";
    Container.Clear();
    BindNeighbours();
    Bind<Attributes::IAttrStorage>(Container, "persistent").ToSingle<Attributes::PlayerPrefsAttrStorage>();
    const auto trackers = Engine::Make<AppsFlyerInstaller>();
    trackers->Settings = {.ActiveOnAndroid = true, .AndroidAppID = "dragons"};
    Container.Install(trackers);
    Dependency::Install<MarketingInstaller>(Container);
    auto& manager = *Resolve<IMarketingAttributionManager>(Container);
    manager.DebugMode = true;
    manager.TrackEvent = Track();

    Events->TriggerGameWasLoaded();
    Events->TriggerGameWasLoaded();
    Wait();
    EXPECT_EQ(sdk.User + ' ' + sdk.App, "42 dragons");
    EXPECT_THAT(TakeTracked(), SizeIs(isNew ? 1 : 0));
    for (const char* data : {"", "<html>", R"({"af_status": "non-organic"})"})
      Resolve<QuarrowAppsFlyer>(Container)->ParseDataReceived(data);
    EXPECT_THAT(TakeTracked(), IsEmpty());
  }
}

TEST_F(AdvertisingTest, ShowsEachFilmOnceAndAnswersOnce) {
  using namespace VideoAds;
  auto& sdk = RenewSdk<Engine::VideoAds>();
  IVideoAdsManager& ads = *Engine::Create("ads")->Add<QuarrowVideoAdsManager>();
  std::vector<ShowVideoResult> results;
  const ShowVideoDelegate note{
      this, [&results](const Base::Error&, ShowVideoResult result) { results.push_back(result); }};
  ads.RequestAd({});
  Wait();
  ads.ShowAd(note);
  EXPECT_THAT(results, ElementsAre(ShowVideoResult::Error));

  sdk.Next = Engine::VideoAds::Found::Ad;
  const std::pair<Engine::VideoAds::End, std::vector<ShowVideoResult>> ends[] = {
      {{false, "CLOSE_FINISHED"}, {ShowVideoResult::Finished}},
      {{false, "CLOSE_ABORTED"}, {ShowVideoResult::Aborted}},
      {{true, "CLOSE_FINISHED"}, {ShowVideoResult::Error}},
      {{false, "SOMETHING"}, {}}};
  for (const auto& [end, expected] : ends) {
    results.clear();
    sdk.Ends = end;
    sdk.Requests = 0;
    ads.RequestAd({});
    Wait();
    ads.RequestAd({});
    ads.ShowAd(note);
    Wait();
    EXPECT_EQ(results, expected) << end.Message;
    EXPECT_EQ(sdk.Requests, 1);
    EXPECT_FALSE(ads.IsAdAvailable());
  }
}

}  // namespace
}  // namespace Quarrow
