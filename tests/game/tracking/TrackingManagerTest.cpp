#include "game/tracking/TrackingManager.h"

#include "engine/scene/World.h"
#include "framework/backend/tracking/QuarrowEventTracker.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/services/appevents/BaseAppEvents.h"
#include "game/events/AchievementEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ShopEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/tracking/BattleIds.h"
#include "tests/framework/backend/tracking/RecordingEventTracker.h"
#include "tests/framework/realtime/FakeWebSocket.h"
#include "tests/support/PracticePlayer.h"

namespace KT {
namespace {

using namespace Common::Events;
using Quarrow::ScriptEvents::AnyEvent;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

/// An event with some of its fields set.
template <class T>
AnyEvent Made(std::type_identity_t<void (*)(T&)> fill) {
  const auto event = std::make_shared<T>();
  fill(*event);
  return event;
}

class TrackingManagerTest : public Model::User::PracticePlayer, public Tracking::IConnectAttempt {
 protected:
  TrackingManagerTest() { manager.Init(gameStateLoaded, Dispatcher, recorder); }
  std::string GetConnectAttemptUID() const override { return attempt; }

  Texts Raise(const AnyEvent& event) {
    Dispatcher.Raise(event);
    return TakeTracked();
  }
  Texts TakeTracked() {
    Texts tracked = recorder.Describe();
    recorder.Events.clear();
    return tracked;
  }

  /// The real tracker, whose shortcuts end as commands in the queue.
  void UseRealTracker() {
    tracker.SetServices({.CommandQueue = &Queue});
    manager.Init(gameStateLoaded, Dispatcher, tracker);
  }
  /// The names of those commands' events; for a funnel, the step.
  Texts TakeQueued() {
    Texts names;
    for (const auto& entry : std::exchange(Queue.Commands, {})) {
      const auto event = entry.Command.GetArguments()->AsDic();
      const auto step = event->Get("data")->AsDic()->Get("funnel")->AsDic()->Get<std::string>("step");
      names.push_back(step.empty() ? event->Get<std::string>("type") : step);
    }
    return names;
  }

  Engine::ManualClock clock;
  Engine::World world{clock};
  Quarrow::AppEvents::IAppEvents* app = Engine::Create("events")->Add<Quarrow::AppEvents::EmptyAppEvents>();
  Provided<Quarrow::AppEvents::IAppEvents> providedApp{app};
  std::string attempt = "c";
  Provided<IConnectAttempt> providedAttempt{this};
  Engine::Event<> gameStateLoaded;
  Quarrow::ServerEvents::RecordingEventTracker recorder;
  Quarrow::ServerEvents::QuarrowEventTracker tracker{nullptr, false};
  TrackingManager manager;
};

TEST_F(TrackingManagerTest, GameEventsBecomeTheirAnalyticsEvents) {
  const std::string card =
      R"({"game":{},"card":{"name":"","id":7,"type_name":"unit","rarity_name":"","rarity_id":0,)";
  const std::string chest = R"("chest":{"unique_id":"","source":"","type_name":"","open_time":0}})";
  const std::pair<AnyEvent, Texts> cases[] = {
      {Made<AchievementClaimEvent>([](auto& e) { e.AchievementTier = 3; }),
       {R"(game.achievement_claim {"achievement":{"name":"","tier":2}})"}},
      {Made<CardsUpdateEvent>([](auto& e) {
         e.CardId = 7, e.CardTypeName = "unit", e.OperationAmount = -2, e.IsDiscover = true;
       }),
       {"economy.cards_spending " + card +
            R"("is_discover":true},"operation":{"category":"","subcategory":"","amount":2},"item":{"reference":""}})",
        "game.card_level_up " + card + R"("level":1}})"}},
      {Made<OpenFakeChest>([](auto& e) { e.Rewards = Parse(R"({"cards": {"7": 3}, "gems": 20})")->AsDic(); }),
       {R"(game.chest_open_detail {"reward":{"id":"gems","amount":20},)" + chest,
        R"(game.chest_open_detail {"reward":{"id":"card_7","amount":3},)" + chest}},
      {Made<OpenFakeChest>(
           [](auto& e) { e.TrackObtain = true, e.Rewards = Parse(R"({"cards": [1]})")->AsDic(); }),
       {"game.chest_obtain {" + chest}},
      {Made<ShopCardOpenedEvent>(
           [](auto& e) { e.Source = ShopOpenedEvent::OpenSource::DetailView, e.Category = "GOLD"; }),
       {R"(game.open_shop_card_detail {"game":{"open_shop_origin":"DetailView"},"card":{"id":0,"rarity_name":""},)"
        R"("operation":{"amount":0,"category":"gold"}})"}},
      {Made<BattlePerformanceEvent>([](auto& e) {
         e.Report = {7, {}, {1.5, 6.5, 2.5, 3.5, 4.5, 0.5}};
       }),
       {R"(battle.end_tech_info {"battle":{"unique_id":"","min_ping":1.5,"max_ping":6.5,"average_ping":3.5,)"
        R"("mode_ping":4.5,"median_ping":2.5,"deviation_ping":0.5,"server_country":"south-america"}})"}},
      {Made<StepCompletedEvent>([](auto& e) { e.Step = "2100", e.TutorialAnalyticsId = "chat"; }),
       {R"(game.mini_tutorial {"tutorial":{"step":"2100","name":"chat"}})"}},
      {Made<StepCompletedEvent>([](auto& e) { e.Step = "2100"; }), {}},
      {Made<NetworkConnectionErrorEvent>([](auto& e) { e.ErrorDetail = "1\n2\n3\n4\n5"; }),
       {R"(battle.error {"battle":{"connect_id":"c","error_code":0,"error_desc":"","error_detail":"1\n2\n3\n4\n5"}})"}},
      {Made<EventLog>(
           [](auto& e) { e.Type = Engine::LogKind::Exception, e.StackTrace = "1\n2\n3\n4\n5\n6"; }),
       {R"(battle.exception {"battle":{"connect_id":"c","error_desc":"","error_detail":"1\n2\n3\n4\n5\n...\n"}})"}},
      {Made<EventLog>([](auto& e) { e.Type = Engine::LogKind::Error; }), {}}};
  for (const auto& [event, tracked] : cases) EXPECT_EQ(Raise(event), tracked);

  attempt.clear();
  EXPECT_THAT(Raise(NetworkConnectionErrorEvent()), IsEmpty());
  app->TriggerGameWillRestart();
  EXPECT_THAT(Raise(FacebookUnlinkEvent()), IsEmpty());
}

TEST_F(TrackingManagerTest, EveryEventSaysWhereThePlayerStands) {
  UseRealTracker();
  Player->SetLevel(4);
  Player->SetTrophies(120);
  Home().InitResources(1, 2, 3);
  Dispatcher.Raise(FacebookUnlinkEvent());
  Replace(nullptr);
  Dispatcher.Raise(FacebookUnlinkEvent());
  EXPECT_THAT(Queue.Describe(),
              ElementsAre(AllOf(HasSubstr(R"({"facebook":{},"user":{"trophies":120,)"),
                                HasSubstr(R"("alliance":{"tier_id":0},"game":{"basic":{"level":4},)"
                                          R"("resources":{"gold":1,"cash":2,"xp":0,"hammers":3}},"client")")),
                          HasSubstr(R"("game":{"basic":{"level":0},"resources":{}})")));
}

TEST_F(TrackingManagerTest, LevelsAndTutorialsShareAFunnelThatNeverGoesBack) {
  UseRealTracker();
  Dispatcher.Raise(Made<StepCompletedEvent>([](auto& e) { e.Step = "1500", e.Type = "tutorial"; }));
  Dispatcher.Raise(Made<LevelUpEvent>([](auto& e) { e.Level = 5; }));
  Dispatcher.Raise(Made<StepCompletedEvent>([](auto& e) { e.Step = "1600", e.Type = "tutorial"; }));
  Dispatcher.Raise(Made<StepCompletedEvent>([](auto& e) { e.Step = "00-5000", e.Type = "initial"; }));
  EXPECT_FALSE(manager.TrackFunnel({.Step = "3004", .Type = "levels"}));
  EXPECT_THAT(TakeQueued(), ElementsAre("1500", "game.level_up", "3005", "00-5000"));
}

TEST_F(TrackingManagerTest, ANewPlayersStartIsReportedOnce) {
  UseRealTracker();
  const auto& buildings = Record<BuildingUpgradeEvent>();
  Player->IsFirstLoad = true;
  gameStateLoaded();
  const Texts start = TakeQueued();
  EXPECT_THAT(Texts(start.begin(), start.begin() + 8),
              ElementsAre("00-1000", "economy.gold_earning", "economy.cash_earning", "economy.xp_earning",
                          "economy.hammers_earning", "economy.cards_earning", "game.card_level_up",
                          "game.building_level_up"));
  EXPECT_EQ(buildings.size(), Player->GetInitialDragonInstances().size());

  for (int scene = 0; scene < 2; scene++) {
    Dispatcher.Raise(PreFirstSceneLoadedEvent());
    Dispatcher.Raise(SceneLoadedEvent());
    gameStateLoaded();
  }
  EXPECT_THAT(TakeQueued(), ElementsAre("00-2000", "00-4000"));
}

TEST_F(TrackingManagerTest, TheFirstLoadIsTimedByTheDevicesClock) {
  const AnyEvent gameDataEnd =
      Made<EndParsingEvent>([](auto& e) { e.Element = ParsingEvent::ParsedElement::GameData; });
  const auto after = [this](int seconds, const AnyEvent& event) {
    Now += seconds;
    Dispatcher.Raise(event);
  };
  after(0, TryLoginEvent());
  Quarrow::Utils::TimeUtils::SetOffset(std::chrono::hours(1));
  after(1, StartParsingEvent());
  after(2, gameDataEnd);
  after(9, StartParsingEvent());
  after(3, EndParsingEvent());
  after(4, PostFirstSceneLoadedEvent());
  after(5, MapStartPreloadAssetsEvent());
  after(6, SceneLoadedEvent());
  after(7, SceneLoadedEvent());
  Quarrow::Utils::TimeUtils::SetOffset({});

  ASSERT_EQ(recorder.Events.size(), 6u);
  for (int step = 1; const auto& event : recorder.Events) {
    EXPECT_EQ(event.Data->Get("step")->AsDic()->Get<int>("id"), step * 100);
    EXPECT_EQ(event.Data->Get("step")->AsDic()->Get<double>("time_between_steps"), step++);
  }
}

TEST_F(TrackingManagerTest, TheBattleStepAtWhichThePlayerLeavesIsRepeated) {
  const auto step = [](const std::string& name, int elapsed) {
    return R"(battle.steps {"battle":{"unique_id":"-1","connect_id":"c"},"step":{"id":1130,"name":")" + name +
           R"(","elapsed":)" + std::to_string(elapsed) + "}}";
  };
  const MatckmakerStateChangedEvent ready(MatchmakerSteps::PlayerReady);
  Dispatcher.Raise(ready);
  Now += 2;
  app->TriggerWillGoBackground();
  app->TriggerWillGoBackground();
  Now += 9;
  EXPECT_THAT(Raise(ready), ElementsAre(step("player_ready", 0), step("player_ready_background", 2000),
                                        step("player_ready", 0)));
}

TEST_F(TrackingManagerTest, TheConnectionIsFollowedOnceItHasJoined) {
  Quarrow::WebSockets::FakeWebSocket socket;
  Quarrow::Connection::ConnectionManager connection(socket);
  const Provided<Quarrow::Connection::ConnectionManager> providedConnection(&connection);
  manager.Init(gameStateLoaded, Dispatcher, recorder);

  connection.OnClosed();
  app->TriggerWillGoBackground();
  connection.OnConnected();
  Now += 3;
  // The attempts to connect again fail.
  for (int i = 0; i < 3; i++) connection.OnClosed();
  EXPECT_THAT(
      TakeTracked(),
      ElementsAre(R"(websocket.steps {"step":{"id":1030,"name":"websocket_disconnected","duration":3.0},)"
                  R"("websocket":{"unique_id":""}})"));

  app->TriggerWillGoBackground();
  Now += 12;
  app->TriggerWasOnBackground();
  const auto id = recorder.Events.at(0).Data->Get("websocket")->AsDic()->Get<std::string>("unique_id");
  EXPECT_EQ(id.size(), 36u);
  EXPECT_THAT(TakeTracked().at(1), AllOf(HasSubstr(R"("went_to_foreground","duration":12)"), HasSubstr(id)));
}

}  // namespace
}  // namespace KT
