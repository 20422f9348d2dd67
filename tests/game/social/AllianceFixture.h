#pragma once

#include <regex>

#include "engine/scene/World.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/dependency/DependencyContainer.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "framework/services/locale/Localization.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/chat/ChatRoom.h"
#include "framework/social/players/SocialManager.h"
#include "game/events/Dispatch.h"
#include "game/services/ServiceLocator.h"
#include "game/social/donations/DonationsController.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/AllianceServices.h"
#include "game/social/service/SocialService.h"
#include "tests/framework/realtime/FakeWebSocket.h"
#include "tests/support/FakeLoginService.h"
#include "tests/support/PracticePlayer.h"

namespace KT {

/// The alliance's services of player 42, with a test at the other end of the connection. JSON may be written
/// with ' for ".
class AllianceFixture : public Model::User::PracticePlayer {
 protected:
  using Error = Quarrow::Base::Error;

  using TypeDonation = DonationsController::TypeDonation;

  static constexpr char kAlliance[] = "{'id': '7', 'name': 'Flock', 'avatar': 2, 'role': 3}";
  static constexpr char kMembers[] =
      R"({'alliance_info': {'name': 'Flock', 'avatarId': 2, 'level': 3, 'members': [
      {'id': '5', 'name': 'Ann', 'league': 'league_01', 'memberType': 0, 'power': 900},
      {'id': '6', 'name': 'Ben', 'league': 'league_01', 'memberType': 2, 'power': 500},
      {'id': '42', 'name': 'Me', 'league': 'league_01', 'memberType': 3, 'power': 100}],
      'donations': {'cards': [{'user_id': '42', 'card_id': 1101, 'time': 1700000000},
                              {'user_id': '5', 'card_id': 1101, 'time': 1700000000}]}}})";

  AllianceFixture() {
    Login.User.emplace(42, "");
    _user.SetUserId(42);
    Connection.SetLoginData(&_user);
    Connection.SetScheduler(&_scheduler);
    Alliances.SetLoginData(&_user);
    using Quarrow::Dependency::Bind;
    Bind<Quarrow::Social::SocialManager>(_container).ToInstance(&Players);
    Bind<Quarrow::Social::ChatManager>(_container).ToInstance(&_chat);
    Bind<Quarrow::Social::AlliancesManager>(_container).ToInstance(&Alliances);
    Bind<Quarrow::Locale::Localization>(_container).ToInstance(&_localization);
    Graduate();
  }

  static std::shared_ptr<Quarrow::Attributes::AttrDic> Read(std::string json) {
    std::ranges::replace(json, '\'', '"');
    return Parse(std::move(json))->AsDic();
  }

  /// As a login does, with what it says of the alliance and of donations.
  SocialService& Start(const std::string& alliance = {}, const std::string& donations = "{}") {
    _services = std::make_unique<Common::Services::AllianceServices>(
        _container, Config, *Player, alliance.empty() ? nullptr : Read(alliance), Read(donations), 0);
    return *ServiceLocator::GetSocialService();
  }

  /// Lets the socket connect. The welcome names the player's own topic as 1, and the alliance's chat as 2.
  void Connect() {
    _scheduler.Update(60, 60);
    Socket.Accept();
    Socket.RaiseMessage(
        R"([2,9,{"services":{"notification":{"topics":[{"subscription_id":1}]},)"
        R"("chat":{"topics":[{"type":"alliance","id":"a","name":"Flock","subscription_id":2}]}}}])");
    Pump();
  }
  void Disconnect() {
    Pump();
    Socket.Lose();
    _calls.clear();
  }

  /// Answers the oldest call of that procedure, which must be there, and gives its arguments.
  std::shared_ptr<Quarrow::Attributes::AttrDic> Answer(const std::string& procedure,
                                                       const std::string& result = "{}") {
    const auto [id, arguments] = TakeCall(procedure);
    Socket.RaiseMessage("[50," + id + ",{},[],{\"result\":" + ToJson(result) + "}]");
    Pump();
    return arguments;
  }
  void Refuse(const std::string& procedure, int code = 409) {
    Socket.RaiseMessage("[8,48," + TakeCall(procedure).first + ",{\"code\":" + std::to_string(code) +
                        "},\"refused\"]");
    Pump();
  }
  /// On the player's own topic, or on the alliance's.
  void Notify(const std::string& content, int subscription = 2) {
    Socket.RaiseMessage("[36," + std::to_string(subscription) + ",1,{},[]," + ToJson(content) + "]");
    Pump();
  }

  /// Answers what follows a connection, for an alliance of the player, who asks for a card, and two mates.
  void LoadAlliance(const std::string& id = "7") {
    Answer("alliance.id", "{'alliance_id': '" + id + "'}");
    Answer("alliance.info", kMembers);
    Answer("alliance_chest.info", "{'id': 'chest', 'finish_time': 1700000100}");
  }
  SocialService& StartAsMember() {
    SocialService& service = Start(kAlliance);
    Connect();
    LoadAlliance();
    return service;
  }

  void Pass(int seconds) {
    Now += seconds;
    _clock.Advance(seconds);
    _world.RunFrame();
  }

  /// The procedures that wait for an answer.
  std::vector<std::string> GetCalls() {
    Pump();
    std::vector<std::string> names;
    for (const Call& call : _calls) names.push_back(call.Procedure);
    return names;
  }

  FakeLoginService Login;
  Quarrow::WebSockets::FakeWebSocket Socket;
  Quarrow::Connection::ConnectionManager Connection{Socket};
  Quarrow::Social::SocialManager Players;

 private:
  struct Call {
    std::string Id;
    std::string Procedure;
    std::shared_ptr<Quarrow::Attributes::AttrDic> Arguments;
  };

  static std::string ToJson(std::string text) {
    std::ranges::replace(text, '\'', '"');
    return text;
  }
  void Pump() {
    Connection.Update();
    // One message follows the other.
    const std::string sent =
        "[" + std::regex_replace(Socket.Take(), std::regex(R"(\]\[(?=\d))"), "],[") + "]";
    for (const auto& element : Parse(sent)->AsList()->GetElements()) {
      const auto message = element->AsList();
      if (message->Get<int>(0) == 48)
        _calls.push_back(
            {message->Get<std::string>(1), message->Get<std::string>(3), message->Get(5)->AsDic()});
    }
  }
  std::pair<std::string, std::shared_ptr<Quarrow::Attributes::AttrDic>> TakeCall(
      const std::string& procedure) {
    Pump();
    const auto call = std::ranges::find(_calls, procedure, &Call::Procedure);
    if (call == _calls.end()) throw std::runtime_error("Nobody has called " + procedure);
    std::pair taken{call->Id, call->Arguments};
    _calls.erase(call);
    return taken;
  }

  Engine::ManualClock _clock;
  Engine::World _world{_clock};
  Provided<Quarrow::Utils::EngineUpdateRunner> _runner{
      Engine::Create("runner")->Add<Quarrow::Utils::EngineUpdateRunner>()};
  Quarrow::AppEvents::IAppEvents* _appEvents =
      Engine::Create("events")->Add<Quarrow::AppEvents::EmptyAppEvents>();
  Quarrow::Utils::UpdateScheduler _scheduler;
  Quarrow::Login::EmptyLogin _user;
  Quarrow::Locale::Localization _localization;
  Quarrow::Social::ChatManager _chat{Connection, Players};

 protected:
  Quarrow::Social::AlliancesManager Alliances{Connection, Players, &_chat};

 private:
  std::vector<Call> _calls;
  Quarrow::Dependency::DependencyContainer _container;
  Provided<Common::Services::ILoginService> _loginService{&Login};
  Provided<Quarrow::Connection::ConnectionManager> _connection{&Connection};
  Provided<Quarrow::AppEvents::IAppEvents> _events{_appEvents};
  std::unique_ptr<Common::Services::AllianceServices> _services;
};

}  // namespace KT
