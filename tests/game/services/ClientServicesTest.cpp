#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "engine/core/Enums.h"
#include "engine/core/Files.h"
#include "engine/net/Transfers.h"
#include "engine/platform/Store.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/backend/login/ILogin.h"
#include "framework/core/dependency/Services.h"
#include "framework/core/platform/BackendEnvironment.h"
#include "framework/purchase/IGamePurchaseStore.h"
#include "framework/services/locale/LocalizationManager.h"
#include "framework/sync/ICommandQueue.h"
#include "server/Backend.h"

/// The services that every start of the client installs, talking to the practice backend.
namespace Quarrow {
namespace {

using Dependency::Services;
using testing::ElementsAre;
using testing::IsEmpty;

/// One run of the client, from its login on.
class ClientRun : public Engine::Watched {
 public:
  ClientRun() {
    Get<Login::ILogin>().Login({this, [](const Base::Error& error) { EXPECT_EQ(error.Msg, ""); }});
    Get<Purchase::IGamePurchaseStore>().RegisterPurchaseCompletedDelegate({this, &ClientRun::HandOut});
    Play();
    Get<ServerSync::ICommandQueue>().Start();
    Get<Purchase::IGamePurchaseStore>().LoadProducts({"gems_pack_1"});
    Play();
  }
  ~ClientRun() override {
    Services::GetInstance()->Dispose();
    Utils::SingletonState::ResetAll();
  }

  template <class T>
  T& Get() {
    return *Engine::Require(Services::GetInstance()->Resolve<T>());
  }
  /// What is sent in a frame is answered in the next.
  void Play(int frames = 12) {
    for (int i = 0; i < frames; i++) {
      _clock.Advance(0.01);
      _world.RunFrame();
      Engine::Transfers::Await();
    }
  }
  void Buy() { EXPECT_TRUE(Get<Purchase::IGamePurchaseStore>().Purchase("gems_pack_1", {})); }

  std::vector<std::string> Outcomes;

 private:
  std::optional<Purchase::PurchaseGameInfo> HandOut(const Purchase::Receipt&,
                                                    Purchase::PurchaseResponseType response) {
    Outcomes.push_back(Engine::GetEnumName(response));
    return Purchase::PurchaseGameInfo();
  }

  Engine::ManualClock _clock;
  Engine::World _world{_clock};
};

class ClientServices : public testing::Test {
 protected:
  ClientServices() {
    Engine::Folders::SetBelow(_folder);
    Base::EnvironmentSettings::GetInstance().SetEnvironmentUrl(_backend.GetUrl());
  }
  ~ClientServices() override {
    Base::EnvironmentSettings::GetInstance().SetEnvironmentUrl("");
    Engine::Preferences::Get().Save();
    Engine::Preferences::AwaitDisk();
    std::filesystem::remove_all(_folder);
    Engine::Folders::Set(_before);
  }

 private:
  const Engine::Folders _before = Engine::Folders::Get();
  const std::filesystem::path _folder =
      std::filesystem::temp_directory_path() / ("client-services-" + std::to_string(getpid()));
  Server::Backend _backend;
  std::jthread _serving{[this](std::stop_token stop) { _backend.Run(stop); }};
};

TEST_F(ClientServices, GrantEachPurchaseOnceWhereverARunEnds) {
  {
    ClientRun run;
    run.Buy();
    run.Play();
    EXPECT_THAT(run.Outcomes, ElementsAre("Complete"));
    run.Buy();  // and it ends before it hears of the sale
  }
  {
    ClientRun run;
    EXPECT_THAT(run.Outcomes, ElementsAre("Complete"));
    // The phone's store is left as by a run that ended after the backend had recorded the order.
    run.Buy();
    const std::filesystem::path orders = Engine::Folders::Get().Persistent / "purchases";
    const std::string unfinished = Engine::ReadFile(orders).value();
    run.Play();
    Engine::WriteFile(orders, unfinished);
  }
  EXPECT_THAT(ClientRun().Outcomes, ElementsAre("Duplicated"));
  EXPECT_THAT(Engine::Store::Get().GetUnfinished(), IsEmpty());
}

TEST_F(ClientServices, DownloadATableThatHoldsEveryShippedText) {
  ClientRun run;
  auto& manager = dynamic_cast<Locale::LocalizationManager&>(run.Get<Locale::ILocalizationManager>());
  const Locale::Localization::Texts shipped = manager.GetLocalization().GetStrings();
  ASSERT_FALSE(shipped.IsEmpty());
  manager.Load();
  run.Play();
  EXPECT_NE(manager.FindLanguageEtag("en"), "");
  for (const auto& [key, text] : shipped) EXPECT_TRUE(manager.GetLocalization().ContainsKey(key)) << key;
}

}  // namespace
}  // namespace Quarrow
