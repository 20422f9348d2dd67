#include "framework/services/appevents/PlatformAppEvents.h"
#include "framework/services/appevents/QuarrowAppEvents.h"
#include "tests/framework/services/PhoneFixture.h"

namespace Quarrow::AppEvents {
namespace {

TEST(AppSourceTest, TurnsLaunchParametersIntoALink) {
  const struct {
    const char* Opening;
    const char* Scheme;
    const char* Query;
  } cases[] = {
      {"", "", ""},
      {"dragons://shop/offer?id=7", "dragons", "id=7"},
      {"Dragons://shop??id=7#top", "dragons", "id=7"},
      {"dragons:shop?id=7", "dragons", "id=7"},
      {"link=a://b", "others", "link=a%3A%2F%2Fb"},
      {"qw_origin=local_notification&title=Chest&text=Ready&alarmId=0", "local", ""},
      {"qw_origin=push_notification&gift=3", "push", "gift=3"},
      {"qw_origin=carrier_pigeon&flag", "others", "qw_origin=carrier_pigeon&flag="},
      {"gift=a%26admin%3D1", "others", "gift=a%26admin%3D1"},
  };
  for (const auto& [opening, scheme, query] : cases) {
    const AppSource source{std::string_view(opening)};
    EXPECT_EQ(source.GetScheme(), scheme) << opening;
    EXPECT_THAT(source.GetQuery(), testing::StrCaseEq(query)) << opening;
    EXPECT_EQ(source.IsOpenFromIcon(), *opening == '\0') << opening;
  }
}

class AppEventsTest : public PhoneFixture {
 protected:
  // The world ends after `Heard`, and tells its components that the application quits.
  ~AppEventsTest() override { MarkGone(); }

  void Follow(IAppEvents& events) {
    const auto note = [this](const char* what) {
      return Action(this, [this, what] { Heard.push_back(what); });
    };
    events.GetWillGoBackground().Add(0, note("leaves"));
    events.GetWasOnBackground().Add(0, note("back"));
    events.WasCovered.Add(note("uncovered"));
    events.ReceivedMemoryWarning.Add(note("memory"));
    events.ApplicationQuit.Add(note("quit"));
    events.OpenedFromSource.Add(
        {this, [this](const AppSource& source) { Heard.push_back("opened " + source.GetScheme()); }});
  }
  std::vector<std::string> Take() { return std::exchange(Heard, {}); }

  std::vector<std::string> Heard;
};

TEST_F(AppEventsTest, FollowAnAndroidActivity) {
  QuarrowAppEvents events(nullptr);
  Follow(events);
  Wait();
  EXPECT_THAT(Take(), ElementsAre("opened "));

  Engine::Activity::Pause(false);
  EXPECT_THAT(Take(), ElementsAre("leaves")) << "no frame follows a pause";
  Engine::Activity::Resume();
  EXPECT_THAT(Take(), ElementsAre("uncovered"));

  Engine::Activity::Pause();
  Engine::Device::Get().LaunchLink = "qw_origin=widget";
  Engine::Activity::Resume();
  Engine::Activity::WarnOfMemory();
  Wait();
  EXPECT_THAT(Take(), ElementsAre("leaves", "back", "opened widget", "memory"));

  KillGame(events);
  EXPECT_TRUE(World.IsQuitting());
  World.End();
  EXPECT_THAT(Take(), ElementsAre("quit"));
}

TEST_F(AppEventsTest, GoOnAfterAListenerThatThrows) {
  auto* events = Engine::Create("android")->Add<AndroidAppEvents>();
  Follow(*events);
  events->DispatchMainThread([](AndroidAppEvents&) { throw std::runtime_error("no luck"); });
  events->DispatchMainThread([](AndroidAppEvents& self) { self.TriggerWasOnBackground(); });
  events->DispatchPending();
  EXPECT_THAT(Take(), ElementsAre("back"));
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("no luck")));
}

TEST_F(AppEventsTest, FollowTheStatusesOfAnIphone) {
  auto* events = Engine::Create("ios")->Add<IosAppEvents>();
  Follow(*events);
  for (const char* status : {"active", "WILLGOBACKGROUND", "MEMORYWARNING", "ACTIVE"})
    events->NotifyStatus(status);
  EXPECT_THAT(Take(), ElementsAre("opened ", "leaves", "memory", "uncovered"));

  Engine::Preferences::Get().SetText(IosAppEvents::SourceApplicationKey, "dragons://shop");
  for (const char* status : {"WILLGOBACKGROUND", "BACKGROUND", "WILLGOFOREGROUND", "UPDATEDSOURCE", "ACTIVE"})
    events->NotifyStatus(status);
  EXPECT_THAT(Take(), ElementsAre("leaves", "back", "opened dragons"));
  EXPECT_ANY_THROW(events->NotifyStatus("asleep"));
}

}  // namespace
}  // namespace Quarrow::AppEvents
