#include "engine/scene/World.h"
#include "framework/attributes/storage/AttrStorages.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "game/model/chests/ChestModelList.h"
#include "game/player/chests/ChestInstance.h"
#include "game/services/prompts/KTActiveNotifications.h"
#include "game/services/prompts/KTNotificationManager.h"
#include "tests/support/PracticePlayer.h"

namespace KT::Common::Services {
namespace {

using Quarrow::Rating::RateRequestResult;
using testing::ElementsAre;

constexpr std::int64_t kHour = 3600;

class Prompts : public Model::User::PracticePlayer {
 protected:
  Prompts() { Engine::Folders::SetBelow(testing::TempDir() + "prompts" + std::to_string(getpid())); }
  ~Prompts() override { std::filesystem::remove_all(Engine::Folders::Get().Persistent.parent_path()); }
};

TEST_F(Prompts, RemindersCountFromTheLastChest) {
  struct Device : Quarrow::Notifications::EmptyNotificationServices {
    void Schedule(const Quarrow::Notifications::Notification& one) override {
      Hours.push_back(one.GetFireDelay() / kHour);
    }
    std::vector<std::int64_t> Hours;
  } device;
  Engine::ManualClock clock;
  Engine::World world(clock);
  auto* app = Engine::Create("app")->Add<Quarrow::AppEvents::EmptyAppEvents>();
  KTNotificationManager manager(&device, app, &Queue);
  manager.Init(Config, *Player);
  app->TriggerGameWasLoaded();
  manager.ScheduleNotifications();
  EXPECT_THAT(std::exchange(device.Hours, {}), ElementsAre(24, 48, 72));

  const auto add = [this](const char* name, int hours) {
    const auto chest =
        Engine::Make<Model::User::Chests::ChestInstance>(Config.GetChests().FindByNameId(name));
    Player->GetChests().push_back(chest);
    chest->OpensAtTS = Now + hours * kHour;
    return chest->GetChestModelRef()->CoolDown / kHour;
  };
  const std::int64_t second = 2 + add("chest_mystery", 2);
  add("chest_giant", 20);
  manager.ScheduleNotifications();
  EXPECT_THAT(device.Hours, ElementsAre(20, 2, second, 20 + 24, 20 + 48, 20 + 72));
}

TEST_F(Prompts, ThePlayerIsAskedForNotificationsThreeTimesADayUntilTheAnswerIsYes) {
  struct Popup : Quarrow::Rating::IAppRaterGUI {
    bool Show(bool) override { return ++Times > 0; }
    void SetAppRater(Quarrow::Rating::IAppRater*) override {}
    int Times = 0;
  };
  const auto popup = std::make_shared<Popup>();
  Quarrow::Hardware::EmptyDeviceInfo device;
  device.NetworkInfo->Connectivity = Quarrow::Hardware::INetworkInfoStatus::ReachableViaWiFi;
  Quarrow::Attributes::FileAttrStorage storage(Engine::Folders::Get().Persistent);
  KTActiveNotifications prompt(device, storage);
  prompt.Init(Config);
  prompt.SetGUI(popup);
  int chests = prompt.PushNotificationStartChestNumber - 1;
  prompt.GetChestOpenedNumber = {this, [&] { return chests; }};
  const auto askOften = [&] {
    for (int i = 0; i < 5; i++) prompt.IncrementEventCounts(true);
    return std::exchange(popup->Times, 0);
  };

  EXPECT_EQ(askOften(), 0);
  chests++;
  EXPECT_EQ(askOften(), 3);
  prompt.OnRequestResult(RateRequestResult::Decline);
  Now += 24 * kHour;
  EXPECT_EQ(askOften(), 0);
  Now++;
  EXPECT_EQ(askOften(), 3);
  prompt.OnRequestResult(RateRequestResult::Accept);
  Now += 48 * kHour;
  EXPECT_EQ(askOften(), 0);
}

}  // namespace
}  // namespace KT::Common::Services
