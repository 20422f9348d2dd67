#pragma once

#include "engine/scene/World.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/backend/login/GenericData.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/scene/SceneBehaviourSingleton.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "game/battle/net/live/LiveBattleInterfaces.h"
#include "game/battle/net/live/NetworkConnectionsController.h"
#include "game/battle/sim/BattleUtils.h"
#include "game/events/BattleEvents.h"
#include "game/events/Dispatch.h"
#include "tests/game/battle/net/Match.h"
#include "tests/game/battle/net/live/MatchBackend.h"
#include "tests/support/MemoryStorage.h"

namespace Game::Network {

/// A client without screens, of which a process has room for one. In the place of the battle's scene it sets
/// the map up, plays a card now and then, and reports the end.
class LivePlayer final : public Controllers::IBattleScene,
                         public Controllers::IConnectionScreens,
                         public Engine::Watched {
 public:
  using MapController = DeterministicBattle::Controller::MapController;

  /// The id is 1 or 2.
  LivePlayer(int id, const std::string& routerUrl) : _team(2 - id), _socket({routerUrl}, _runner) {
    Quarrow::Utils::TimeUtils::SetDeviceClock([] {
      return Quarrow::Utils::TimeUtils::GetDateTime(
          std::llround(Engine::World::Get().GetTime().GetRealNow()));
    });
    _login.SetUserId(static_cast<std::uint64_t>(id));
    _connection.SetLoginData(&_login);
    _connection.SetScheduler(_runner);
    _appEvents->GetGameWillRestart().Add(0, Engine::Callback<void()>(this, [this] { Log += "restart;"; }));
    KT::Listen<Events::PlayerInfoReceivedEvent>({this, &LivePlayer::SetUpBattle});
    KT::Listen<KT::Events::ReconnectionEvent>({this, [this](const auto& event) {
                                                 Log +=
                                                     event.ReconnectWithLogin ? "back after login;" : "back;";
                                               }});
    KT::Listen<Events::BattleResultReceived>(
        {this, [this](const auto& event) {
           Result = Quarrow::Attributes::JsonAttrSerializer().SerializeString(*event.result);
           Network.StopClient();
         }});
  }
  ~LivePlayer() override { Quarrow::Utils::TimeUtils::SetDeviceClock(nullptr); }

  void Search() {
    Network.GenerateConnectID();
    Network.StartClient(
        {.MatchFound{this, [this] { _isLoading = true; }},
         .MatchmakingStopped{this, [this](bool) { Log += "stopped;"; }},
         .Timeout{this, [this](bool fallsBack) { Log += fallsBack ? "computer;" : "nobody;"; }}});
  }
  void ReturnTo(const std::string& match) {
    const auto data = std::make_shared<Quarrow::Login::GenericData>();
    data->MatchData = Quarrow::Attributes::JsonAttrParser().ParseString(match)->AsDic();
    _login.SetData(data);
    Network.Reconnect(data->MatchData);
    _isLoading = true;
  }
  void RunFrame() {
    _clock.Advance(kFrameMillis / 1000.0);
    _world.RunFrame();
    if (_loads && std::exchange(_isLoading, false)) KT::Raise(KT::Events::BattleSceneIsReadyEvent());
    if (_map && ++_frames % 40 == 0 && Network.IsClientConnected()) PlayCard();
  }
  void StayOutOfTheScene() { _loads = false; }
  /// In the background, where no frame runs.
  void StayAway(double seconds) { _clock.Advance(seconds); }
  std::string Take() { return std::exchange(Log, {}); }

  std::string Log;
  /// The battle's steps so far, and the hash of the states after them all.
  int Steps = 0;
  std::uint32_t Hash = 0;
  int CardsPlayed = 0;
  std::string Result;
  ErrorPopup Popup;
  Testing::MemoryStorage Storage;

 private:
  void SetUpBattle(const Events::PlayerInfoReceivedEvent&) {
    _map = Network.GetNetworkMap();
    _scene.Reset(this);
    const BattleDataModel battle = MakeBattle();
    for (const int team : {0, 1}) {
      const auto& player = battle.Players[static_cast<std::size_t>(team)];
      _map->SetDefenses(player.Defenses, team);
      _map->SetDeck(player.Deck.Cards, team);
      DeterministicBattle::DeterministicBattleUtils::SetPlayerHealth(*_map, team, 30);
    }
    Network.GetLockstepClient()->Simulate.Add({this, &LivePlayer::OnStep});
    KT::Listen<Events::DroppedCardReceivedEvent>({this, [this](const auto&) { ++CardsPlayed; }});
    KT::Raise(Events::SendReadyEvent());
  }

  void PlayCard() {
    for (const auto& card : _map->GetTeams()[static_cast<std::size_t>(_team)]->GetHand()) {
      if (GetPracticeData().GetSpells().FindById(card.ID)) continue;
      return KT::Raise(Events::SendDroppedCardEvent({card.ID, 1, _team == 0 ? 1 : 8, _team, card.Level, -1}));
    }
  }

  void OnStep(int) {
    ++Steps;
    Hash = Hash * 31 + static_cast<std::uint32_t>(_map->GetHashCode());
    if (!_map->IsBattleEnded()) return;
    const auto banners = [this](std::size_t team) {
      return static_cast<std::uint8_t>(_map->GetTeams()[team]->GetObtainedBanners());
    };
    KT::Raise(Events::SendBattleResultsEvent(banners(0), banners(1), Steps, 0));
  }

  MapController* GetMap() override { return _map.get(); }
  void PauseGame() override { Log += "paused;"; }
  void CancelUnitsDeployment() override { Log += "lost;"; }
  void ChargeDeployment(int, int, bool) override {}
  void PrepareForBattle() override {}
  void RenewIndicator() override {}
  bool IsIndicatorShown() const override { return false; }
  void ShowConnectedIcon() override {}
  void ShowNotConnectedIcon(bool) override {}
  void ShowError(const ErrorPopup& popup) override { Log += (Popup = popup).Description + ";"; }
  void ReturnToLeagues() override { Log += "leagues;"; }
  void SetLoadingProgress(const std::string&, float) override {}

  int _team;
  int _frames = 0;
  bool _loads = true;
  bool _isLoading = false;
  /// The next world gets a service registry of its own.
  struct SingletonReset {
    SingletonReset() { Quarrow::Utils::SingletonState::ResetAll(); }
    ~SingletonReset() { Quarrow::Utils::SingletonState::ResetAll(); }
  } _singletons;
  Engine::ManualClock _clock;
  Engine::World _world{_clock};
  Quarrow::Utils::EngineUpdateRunner* _runner =
      Engine::Create("runner")->Add<Quarrow::Utils::EngineUpdateRunner>();
  Quarrow::AppEvents::IAppEvents* _appEvents =
      Engine::Create("events")->Add<Quarrow::AppEvents::EmptyAppEvents>();
  Quarrow::ScriptEvents::EventDispatcher _dispatcher;
  Quarrow::Login::EmptyLogin _login;
  Quarrow::WebSockets::WebSocketClient _socket;
  Quarrow::Connection::ConnectionManager _connection{_socket};
  std::shared_ptr<MapController> _map;
  KT::Provided<KT::Model::Game::GameData> _data{const_cast<KT::Model::Game::GameData*>(&GetPracticeData())};
  KT::Provided<Quarrow::Utils::EngineUpdateRunner> _providedRunner{_runner};
  KT::Provided<Quarrow::AppEvents::IAppEvents> _providedAppEvents{_appEvents};
  KT::Provided<Quarrow::ScriptEvents::EventDispatcher> _providedDispatcher{&_dispatcher};
  KT::Provided<Quarrow::Attributes::IAttrStorage> _providedStorage{&Storage};
  KT::Provided<Quarrow::Connection::ConnectionManager> _providedConnection{&_connection};
  KT::Provided<Controllers::IConnectionScreens> _screens{this};
  KT::Provided<Controllers::IBattleScene> _scene;

 public:
  Controllers::NetworkConnectionsController Network;
};

}  // namespace Game::Network
