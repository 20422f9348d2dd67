#pragma once

#include "engine/net/rooms/RoomService.h"
#include "engine/scene/Time.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/core/text/Format.h"
#include "framework/realtime/lockstep/LockstepNetworkServer.h"
#include "framework/realtime/rooms/HostedRoomServer.h"
#include "game/battle/net/BattleMessages.h"
#include "tests/support/Line.h"
#include "tests/support/WebSocketServer.h"

namespace Game::Network {

inline constexpr int kFrameMillis = 100;

/// The least that a live battle needs of a backend: a router that matches the players 1 and 2, and their room
/// with its host behind a link that can be disturbed.
class MatchBackend final : public Quarrow::Network::INetworkMessageReceiver, public Engine::Watched {
 public:
  /// With one seat, player 1 is matched at once and plays alone.
  explicit MatchBackend(int seats) : _seats(seats) {
    Router.OnMessage = [this](int connection, const std::string& message) { Answer(connection, message); };
    Rooms.OnRoomCreated = [this](Engine::Room& room) { return HostMatch(room); };
  }

  void RunFrame() {
    _clock.Advance(kFrameMillis / 1000.0);
    Router.Poll();
    Link.Poll(_clock.GetSeconds());
    if (Host) Host->Update(kFrameMillis);
    Rooms.Poll();
    Link.Poll(_clock.GetSeconds());
  }

  /// As notification 502 has it, and a login while the match runs.
  std::string DescribeMatch(int player) const {
    return Quarrow::Utils::Format(
        R"({{"type":502,"match_id":"duel","token":"token{0}","game_info":{{"id":{1}}},)"
        R"("connect_id":"first try","server":{{"addr":"{2}:{3}","app_id":"game"}}}})",
        player, 3 - player, Link.GetHost(), Rooms.GetPort());
  }

  /// Takes the place of the match where it isn't empty.
  std::string Notification;

 private:
  Engine::ManualClock _clock;

 public:
  Testing::WebSocketServer Router;
  Engine::RoomService Rooms{_clock};
  Testing::Line Link{0, Rooms.GetPort()};
  std::shared_ptr<Quarrow::Network::HostedRoomServer> Transport;
  std::shared_ptr<Quarrow::Lockstep::LockstepNetworkServer> Host;

 private:
  void Answer(int connection, const std::string& text) {
    const auto message = Quarrow::Attributes::JsonAttrParser().ParseString(text)->AsList();
    if (message->Get<int>(0) == 1)
      return Router.Send(connection,
                         R"([2,9,{"services":{"notification":{"topics":[{"subscription_id":5}]}}}])");
    if (message->Get<int>(0) != 48) return;
    Router.Send(connection, "[50," + message->Get<std::string>(1) +
                                R"(,{},[],{"result":{"found":false,"status":"waiting","success":true}}])");
    if (message->Get<std::string>(3) != "matchmaking.match.start") return;
    _searching[message->Get(5)->AsDic()->Get<int>("user_id")] = connection;
    if (std::ssize(_searching) < _seats) return;
    for (const auto& [player, line] : std::exchange(_searching, {}))
      Router.Send(line,
                  "[36,5,1,{},[]," + (Notification.empty() ? DescribeMatch(player) : Notification) + "]");
  }

  bool HostMatch(Engine::Room& room) {
    Transport = Engine::Make<Quarrow::Network::HostedRoomServer>(room);
    Host = Engine::Make<Quarrow::Lockstep::LockstepNetworkServer>(*Transport, nullptr, nullptr);
    Quarrow::Lockstep::LockstepConfig lengths;
    lengths.SimulationStepDuration = 33;
    lengths.CommandStepDuration = 198;
    Host->SetConfig(lengths);
    Quarrow::Lockstep::LockstepServerConfig rules;
    rules.MaxPlayers = static_cast<std::uint8_t>(_seats);
    rules.AllowBattleStartWithOnePlayerReady = rules.AllowBattleStartWithOnePlayerConnected = false;
    Host->SetServerConfig(rules);
    Host->SetHasBattleEnded({this, [this] { return Host->GetFinishedPlayerCount() == _seats; }});
    Host->RegisterReceiver(this);
    Transport->Start();
    return true;
  }

  /// Each player's results go on to the other.
  void OnMessageReceived(const Quarrow::Network::NetworkMessageData& data,
                         Quarrow::IO::IReader& reader) override {
    if (data.MessageType != Messages::EndBattleMessage::MessageType) return;
    const auto results = Quarrow::IO::Read<Messages::EndBattleMessage>(reader);
    for (const int actor : Rooms.FindRoom("duel")->GetActors()) {
      if (actor != data.ClientId)
        SendMessage(*Transport,
                    {.MessageType = data.MessageType, .ClientId = static_cast<std::uint8_t>(actor)}, results);
    }
  }

  int _seats;
  /// Each player's connection.
  std::map<int, int> _searching;
};

}  // namespace Game::Network
