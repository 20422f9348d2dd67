#pragma once

#include "engine/scene/World.h"
#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/backend/login/QuarrowLogin.h"
#include "framework/backend/sync/CommandQueue.h"
#include "framework/backend/sync/MessageCenter.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/sync/CommandReceiver.h"
#include "game/player/shop/ShopModel.h"
#include "tests/server/BackendTest.h"
#include "tests/support/PracticePlayer.h"

namespace Server::Testing {

using namespace Quarrow::ServerSync;
using Quarrow::Base::Error;
using Quarrow::Utils::EngineUpdateRunner;

/// The client's own classes on a backend with its books in memory.
class Client : public KT::Model::User::PracticePlayer {
 protected:
  static constexpr std::uint64_t kUserId = 3'650'722'201'600'000'123;

  Client() {
    Login.SetUserId(kUserId);
    Login.SetSecurityToken("token");
    Login.NewUserEvent.Add({this, [this](const Node& data, bool) { GameData = data->AsDic(); }});
    Commands.SetLoginData(&Login);
    Commands.SetCommandReceiver(&_receiver);
    Commands.GeneralError.Add(
        {this, [](CommandQueueErrorType, const Error& error) { ADD_FAILURE() << error.Msg; }});
  }

  /// Runs frames, without moving the clock, until the condition holds.
  void Await(const std::function<bool()>& isDone) {
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > deadline) throw std::runtime_error("It never happened");
      Server.Poll();
      _world.RunFrame();
    }
  }

  void Enter(Progress stage) {
    if (stage != Progress::New) Server.Prepare({kUserId, "token", stage});
    Enter();
  }

  /// Logs in, and reads the player as the game does.
  void Enter() {
    std::optional<Error> result;
    Login.Login({this, [&](const Error& error) { result = error; }});
    Await([&] { return result.has_value(); });
    ASSERT_EQ(result->Msg, "");
    Replace(Load(*GameData->Get("user")));
    Player->ParseChests(*GameData->Get("chests"));
    Player->GetShopDataModel().ParseOffers(*GetDic(*GameData, "offers"));
    Commands.Start();
  }

  Node Send(const Command& command) {
    Node reply;
    Commands.Add(command, {this, [&](const Node& response, const Error& error) {
                             EXPECT_EQ(error.Msg, "") << command.GetName();
                             reply = response;
                           }});
    Commands.Flush();
    Commands.Send();
    Await([&] { return reply != nullptr; });
    return reply;
  }

 private:
  Engine::ManualClock _clock;
  Engine::World _world{_clock};
  CommandReceiver _receiver;

 protected:
  Backend Server{{.Clock = [] { return Quarrow::Utils::TimeUtils::GetDateTime(Now); }, .Seed = 7}};
  EngineUpdateRunner& Runner = *Engine::Create("runner")->Add<EngineUpdateRunner>();
  Quarrow::Network::CurlHttpClient Http{Runner};
  Quarrow::Login::QuarrowLogin Login{Http, {.BaseUrl = Server.GetUrl()}};
  CommandQueue Commands{nullptr, Http};
  Quarrow::ServerMessaging::MessageCenter Inbox{
      Commands, _receiver, *Engine::Create("events")->Add<Quarrow::AppEvents::EmptyAppEvents>()};
  Dic GameData;
};

}  // namespace Server::Testing
