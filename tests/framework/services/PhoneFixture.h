#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Services.h"
#include "engine/platform/StandIn.h"
#include "engine/platform/Store.h"
#include "engine/resources/Preferences.h"
#include "engine/scene/World.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/platform/NativeCallsHandler.h"
#include "framework/core/platform/PathsManager.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "tests/framework/backend/sync/RecordingCommandQueue.h"
#include "tests/framework/backend/tracking/RecordingEventTracker.h"
#include "tests/support/FakeHttpClient.h"

namespace Quarrow {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

inline std::shared_ptr<Attributes::AttrDic> ParseDic(std::string json) {
  return Attributes::JsonAttrParser().ParseString(std::move(json))->AsDic();
}

/// Puts another class in the place of one of the phone's, for as long as it lives.
class ReplacedClass {
 public:
  ReplacedClass(std::string name, std::shared_ptr<Engine::PlatformObject> statics)
      : _name(std::move(name)),
        _before(Engine::RegisterPlatformClass(_name, {nullptr, std::move(statics)})) {}
  ~ReplacedClass() { Engine::RegisterPlatformClass(_name, _before); }

 private:
  std::string _name;
  Engine::PlatformClass _before;
};

/// A phone on which nothing is stored yet, with a clock that the test moves and a backend that it answers
/// for.
class PhoneFixture : public testing::Test, public Engine::Watched {
 protected:
  /// The date at which every test begins.
  static constexpr std::int64_t kStart = 1'700'000'000;

  PhoneFixture() {
    std::filesystem::remove_all(Folder);
    Engine::Folders::SetBelow(Folder);
    Utils::PathsManager::Init();
    Utils::TimeUtils::SetDeviceClock([] {
      return Utils::TimeUtils::GetDateTime(kStart) +
             Utils::TimeUtils::FromSeconds(Engine::World::Get().GetTime().GetRealNow());
    });
    Engine::Console::SetIsPrinting(false);
    Engine::Console::OnLine().Add(
        {this, [this](const Engine::LogLine& line) { Logged.push_back(line.Text); }});
    Engine::SetUrlOpener([this](const std::string& url) { return OpenedUrls.push_back(url), true; });
    Login.SetUserId(42);
  }

  ~PhoneFixture() override {
    Container.Clear();
    Engine::SetUrlOpener(nullptr);
    Engine::SetPlatform(Engine::Platform::Android);
    Engine::Console::SetIsPrinting(true);
    Utils::TimeUtils::SetDeviceClock(nullptr);
    Engine::Device::Get() = _deviceBefore;
    Engine::Store::Get() = {};
    Engine::Notifications::Get() = {};
    Engine::Preferences::Get().Save();
    Engine::Preferences::AwaitDisk();
    std::filesystem::remove_all(Folder);
    Engine::Folders::Set(_foldersBefore);
    Utils::PathsManager::Init();
  }

  /// One frame, so many seconds after the last.
  void Wait(double seconds = 0.1) {
    Clock.Advance(seconds);
    World.RunFrame();
  }

  /// Binds the members below as the services that an installer under test asks for.
  void BindNeighbours() {
    using Dependency::Bind;
    Bind<AppEvents::IAppEvents>(Container).ToInstance(Events);
    Bind<Utils::IUpdateScheduler>(Container).ToInstance(Runner);
    Bind<Utils::ICoroutineRunner>(Container).ToInstance(Runner);
    Bind<Utils::NativeCallsHandler>(Container).ToInstance(Native);
    Bind<Hardware::IDeviceInfo>(Container).ToInstance(&Device);
    Bind<Hardware::IAppInfo>(Container).ToInstance(Device.AppInfo.get());
    Bind<Network::IHttpClient>(Container).ToInstance(&Http);
    Bind<Network::IHttpClient>(Container, "unawaited").ToInstance(&Http);
    Bind<Login::ILogin>(Container).ToInstance(&Login);
    Bind<Login::ILoginData>(Container).ToInstance(&Login);
    Bind<ServerSync::ICommandQueue>(Container).ToInstance(&Queue);
    Bind<ServerEvents::IEventTracker>(Container).ToInstance(&Tracker);
  }

  ServerEvents::TrackEventDelegate Track() {
    return {&Tracker, &ServerEvents::IEventTracker::TrackSystemEvent};
  }
  /// The events that were tracked since the last call.
  std::vector<std::string> TakeTracked() {
    std::vector<std::string> events = Tracker.Describe();
    Tracker.Events.clear();
    return events;
  }
  std::filesystem::path GetStored(const std::string& path) const {
    return Engine::Folders::Get().Persistent / path;
  }

 private:
  const Engine::Folders _foldersBefore = Engine::Folders::Get();
  const Engine::Device _deviceBefore = Engine::Device::Get();
  /// Services remember the directories that they have set up, so no two tests share one.
  static inline int _testsBegun = 0;

 protected:
  const std::filesystem::path Folder =
      std::filesystem::temp_directory_path() /
      ("services-" + std::to_string(getpid()) + '-' + std::to_string(++_testsBegun));
  std::vector<std::string> Logged;
  std::vector<std::string> OpenedUrls;
  Engine::ManualClock Clock;
  Engine::World World{Clock};
  AppEvents::IAppEvents* Events = Engine::Create("events")->Add<AppEvents::EmptyAppEvents>();
  Utils::EngineUpdateRunner* Runner = Engine::Create("runner")->Add<Utils::EngineUpdateRunner>();
  Utils::NativeCallsHandler* Native =
      Engine::Create(Utils::NativeCallsHandler::ObjectName)->Add<Utils::NativeCallsHandler>();
  Hardware::EmptyDeviceInfo Device;
  Testing::FakeHttpClient Http;
  Login::EmptyLogin Login{"http://backend.test/"};
  ServerSync::RecordingCommandQueue Queue;
  ServerEvents::RecordingEventTracker Tracker;
  Dependency::DependencyContainer Container;
};

}  // namespace Quarrow
