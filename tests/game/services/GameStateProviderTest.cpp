#include <gmock/gmock.h>

#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonStreamReader.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/events/EventDispatcher.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/services/hardware/EmptyDeviceInfo.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/backend/BackendGameStateProvider.h"
#include "game/services/backend/BackendLoginProvider.h"
#include "game/services/utilities/JsonFilesManager.h"
#include "tests/framework/backend/sync/RecordingCommandQueue.h"
#include "tests/support/FakeHttpClient.h"

namespace KT::Common::Services::Providers {
namespace {

using Quarrow::Login::ErrorType;
using testing::ElementsAre;
using testing::IsEmpty;

class GameState : public testing::Test, public Watched {
 protected:
  GameState() {
    Device.AppInfo->ShortVersion = "1.0.0";
    Service.SetGameStateService(&State);
    State.GameStateParsingError.Add(
        {this, [this](const auto& e) { Heard.push_back(e.GameDataFailed ? "game" : "user"); }});
    State.GameStateLoaded.Add({this, [this] { Heard.push_back("loaded"); }});
  }

  /// As a login hands it over.
  bool Read(std::string document) {
    Quarrow::Attributes::JsonStreamReader reader(std::move(document));
    reader.Read();
    return Login.NewUserStreamEvent(reader);
  }

  static std::string Config() {
    return R"("config":)" +
           Engine::ReadFile(Engine::Folders::Get().Assets / "practice/gamedata.json").value();
  }
  static std::string User() {
    return R"("user":)" + Model::Persistence::JsonFilesManager().GetInitialUserDataJsonContents();
  }

  Engine::ManualClock Clock;
  Engine::World World{Clock};
  Provided<Quarrow::AppEvents::IAppEvents> AppEvents{
      Engine::Create("app")->Add<Quarrow::AppEvents::EmptyAppEvents>()};
  Quarrow::ScriptEvents::EventDispatcher Dispatcher;
  Quarrow::Login::EmptyLogin Login{"http://backend/"};
  Quarrow::ServerSync::RecordingCommandQueue Queue;
  Testing::FakeHttpClient Http;
  Quarrow::Hardware::EmptyDeviceInfo Device;
  BackendLoginProvider Service{"http://backend/", Login, Dispatcher};
  BackendGameStateProvider State{Dispatcher, Service, Queue, Http, Device};
  std::vector<std::string> Heard;
};

TEST_F(GameState, ThePlayerMayComeBeforeTheConfigurationAndABeginnerHasNoTrophies) {
  ASSERT_TRUE(Read("{" + User() + R"(,"trophies":900,"extra":[{"a":1}],"extra_mana":"7",)" + Config() + "}"));
  EXPECT_THAT(Heard, ElementsAre("loaded"));
  EXPECT_EQ(ServiceLocator::GetUserData().Get(), &State.GetUserData());
  EXPECT_EQ(State.GetUserData().GetTrophies(), 0);
  EXPECT_EQ(State.GetUserData().ExtraMana, 7);
}

TEST_F(GameState, WhatANewerClientHasSavedIsSavedAgain) {
  std::string user = User();
  user.insert(user.find('{') + 1, R"("Later":{"Rows":[1]},)");
  ASSERT_TRUE(Read("{" + Config() + "," + user + "}"));
  const auto later = State.GetSerializedUserData()->AsDic()->Get("Later")->AsDic();
  EXPECT_THAT(later->Get("Rows")->AsList()->ToList<int>(), ElementsAre(1));
}

TEST_F(GameState, NothingIsSavedOfADocumentThatFailedAndTheNextOneStartsAfresh) {
  const std::pair<std::string, std::string> cases[] = {
      {"[]", "game"},
      {R"({"config":{1:2}})", "game"},
      {"{" + Config() + "}", "user"},
      {"{" + Config() + R"(,"user":{}})", "user"},
      {"{" + Config() + "," + User().substr(0, User().find(',')), "user"},
      {"{" + Config() + "," + User(), "user"},
  };
  for (const auto& [document, failed] : cases) {
    EXPECT_FALSE(Read(document));
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre(failed));
    State.ForceSaveUserData({this, [this] { Heard.push_back("called back"); }});
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("called back"));
    EXPECT_THAT(Queue.Commands, IsEmpty());
  }
  EXPECT_TRUE(Read("{" + Config() + "," + User() + "}"));
  EXPECT_NE(State.GetSerializedUserData(), nullptr);
}

TEST_F(GameState, WhoeverWasToldOfAPlayerKeepsItWhileLaterLoginsFail) {
  const std::string good = "{" + Config() + "," + User() + "}";
  ASSERT_TRUE(Read(good));
  const Ref told = &State.GetUserData();
  for (int i = 0; i < 2; i++) {
    EXPECT_FALSE(Read("[]"));
    World.RunFrame();
  }
  EXPECT_TRUE(told);
  EXPECT_TRUE(Read(good));
  EXPECT_TRUE(told);
  World.RunFrame();
  EXPECT_FALSE(told);
}

TEST_F(GameState, APauseSavesOnlyOnesOwnTrainedPlayerOverANetwork) {
  using Status = Quarrow::Hardware::INetworkInfoStatus;
  ASSERT_TRUE(Read("{" + Config() + "," + User() + "}"));
  EXPECT_FALSE(State.SaveUserData());
  State.GetUserData().SkipTutorial(1);
  Device.NetworkInfo->Connectivity = Status::NotReachable;
  EXPECT_FALSE(State.SaveUserData());
  Device.NetworkInfo->Connectivity = Status::ReachableViaWiFi;
  {
    Owned<Model::User::UserData> visited;
    visited.Make(State.GetGameData(), Dispatcher);
    EXPECT_FALSE(State.SaveUserData());
  }
  State.ProvideUserData();
  EXPECT_TRUE(State.SaveUserData());
  State.StopSaving();
  EXPECT_FALSE(State.SaveUserData());
  EXPECT_TRUE(Queue.GetAutoSync()()) << "the last packet before a restart";
  EXPECT_EQ(Queue.Commands.size(), 1u);
}

TEST_F(GameState, LoginErrorsEndTheLoginButThoseOfALinkOrInTheGameDoNot) {
  Service.LoginError.Add({this, [this](const auto&...) { Heard.push_back("error"); }});
  Service.ForceUpgrade.Add({this, [this](const auto&) { Heard.push_back("upgrade"); }});
  for (const ErrorType type : {ErrorType::LinkLogin, ErrorType::Upgrade, ErrorType::Connection}) {
    Read("[]");
    Heard.pop_back();
    Login.ErrorEvent(type, {}, nullptr);
    EXPECT_EQ(Service.IsLoggedIn(), type == ErrorType::LinkLogin);
  }
  Login.NewUserEvent(nullptr, false);
  Login.ErrorEvent(ErrorType::Connection, {}, nullptr);
  EXPECT_TRUE(Service.IsLoggedIn());
  Service.Dispose();
  Login.ErrorEvent(ErrorType::Upgrade, {}, nullptr);
  EXPECT_THAT(Heard, ElementsAre("upgrade", "error"));
}

TEST_F(GameState, ALoginThatWaitsForTheLastChangesTellsWhatKeepsThemBack) {
  struct RefusedQueue final : Quarrow::ServerSync::EmptyCommandQueue {
    void SendLeftovers(Quarrow::Base::ErrorDelegate then) override { then({476, "A refused certificate"}); }
  } queue;
  const Provided<Quarrow::ServerSync::ICommandQueue> provided{&queue};
  Service.LoginError.Add({this, [this](ErrorType type, const auto&, const auto& details) {
                            Heard.push_back(Engine::GetEnumName(type) + ' ' +
                                            details->AsDic()->template Get<std::string>("http_code"));
                          }});
  Service.TryLogin();
  EXPECT_THAT(Heard, ElementsAre("Connection 476"));
}

}  // namespace
}  // namespace KT::Common::Services::Providers
