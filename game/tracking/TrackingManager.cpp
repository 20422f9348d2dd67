/*
 * Reports how a new player gets through the first start and how the game goes on, for as long as
 * one `Session` exists. `Init` builds the session, whose constructor hooks it and its helper
 * trackers to the events; `Deinit` drops it, and with it the listening. Funnel steps pass through
 * `Session::TrackFunnel`, which refuses numbered steps that go back. The steps of a first start
 * hang on the player's `IsFirstLoad`, which `OnSceneReady` clears after the last of them. Cards
 * and buildings owned from the start take the same path as later ones, through the translations.
 */
#include "game/tracking/TrackingManager.h"

#include "engine/core/Enums.h"
#include "framework/attributes/MakeDic.h"
#include "framework/core/text/NumberText.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/tracking/IEventTracker.h"
#include "game/events/CardEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/player/PlayerServices.h"
#include "game/player/UserData.h"
#include "game/player/cards/BattleTowerInstance.h"
#include "game/player/cards/DragonInstance.h"
#include "game/player/cards/SpellInstance.h"
#include "game/player/city/City.h"
#include "game/player/city/MapBuildings.h"
#include "game/services/ServiceLocator.h"
#include "game/tracking/BattleErrorTracker.h"
#include "game/tracking/StepTrackers.h"
#include "game/tracking/Translations.h"

namespace KT {

using namespace Common::Events;
using namespace Tracking;
using Model::Game::Resource;
using Model::User::UserData;
using Quarrow::Attributes::MakeDic;
using Quarrow::ScriptEvents::AddListener;
using Quarrow::ServerEvents::FunnelOperation;

namespace {

constexpr char kInitialFunnel[] = "initial";
constexpr char kLevelsFunnel[] = "levels";
/// The category of what a new player starts with.
constexpr char kInitData[] = "InitData";
/// Tutorial steps from here on are no part of the funnel.
constexpr int kFirstMiniTutorialStep = 2000;
/// The funnel's step for a level is this plus the level.
constexpr int kLevelSteps = 3000;
// Serves both the data added to events and the starting resources of a new player. A type added
// here needs a case in `GetResourceToAttrKey` too, or it is reported under an empty key.
constexpr Resource::Type kResourceTypes[] = {Resource::Type::GOLD, Resource::Type::GEMS, Resource::Type::XP,
                                             Resource::Type::HAMMER};

// Text that isn't a number counts as 0, so `OnTutorialStep` takes it for a funnel step, and
// `TrackFunnel` refuses it once a higher step has been counted.
int ToStepNumber(const std::string& step) {
  return Quarrow::Utils::NumberText::ParseInteger<int>(step).value_or(0);
}

/// Null unless the player has started the game for the first time, and its first scene isn't ready yet.
UserData* FindNewPlayer() {
  UserData* player = ServiceLocator::GetUserData();
  return player && player->IsFirstLoad ? player : nullptr;
}

// Without a player the same keys are still there: level, trophies, league and tier are 0, and
// `resources` is empty.
void AddCommonData(AttrDic& data) {
  const UserData* player = ServiceLocator::GetUserData();
  // An event may bring a `game` of its own, as the shop's do with `open_shop_origin`. That
  // dictionary is extended, so its facts stay beside `basic` and `resources`. A `game` that is no
  // dictionary is replaced.
  const auto own = data.Get("game");
  const auto game = own && own->IsDic() ? own->AsDic() : MakeDic();
  const auto resources = MakeDic();
  if (player) {
    for (const Resource::Type type : kResourceTypes) {
      resources->SetValue(GetResourceToAttrKey(type), player->GetCity().GetCurrentCapacityForResource(type));
    }
  }
  SetAll(*game, {{"basic", MakeDic({{"level", player ? player->GetLevel() : 0}})}, {"resources", resources}});
  const auto user = MakeDic({{"trophies", player ? player->GetTrophies() : 0},
                             {"league_id", player ? player->GetCurrentLeagueId() : 0},
                             {"league_step", player ? player->GetCurrentLeagueRankingId() : 0}});
  const int allianceTier = player ? Model::User::GetLoadedAllianceLevel().value_or(0) : 0;
  SetAll(data, {{"user", user}, {"alliance", MakeDic({{"tier_id", allianceTier}})}, {"game", game}});
}

}  // namespace

/// Everything from `Init` to `Deinit`. All listeners fall silent with it.
class TrackingManager::Session final : public Engine::Watched {
 public:
  Session(Engine::Event<>& gameStateLoaded, IEventDispatcher& dispatcher, IEventTracker& tracker,
          IAppEvents& app)
      : _dispatcher(dispatcher),
        _tracker(tracker),
        _loadingSteps(tracker, dispatcher),
        _battleSteps(tracker, dispatcher, app),
        _websocketSteps(tracker, app, ServiceLocator::GetConnectionManager()),
        _battleErrors(tracker, dispatcher) {
    // The lambda uses nothing of the session. `this` is there as the guard that ends the
    // listening.
    tracker.DataSetup.Add({this, [](AttrDic& data) { AddCommonData(data); }});
    gameStateLoaded.Add({this, &Session::TrackNewPlayer});
    // `AnnounceStartingBuilding` relies on this: the event it raises reaches the tracker through
    // the translation of `BuildingUpgradeEvent`.
    AddTranslations(dispatcher, tracker, *this);
    AddInitialStep<GameDataLoadedEvent>("00-1000");
    AddInitialStep<PreFirstSceneLoadedEvent>("00-2000");
    AddInitialStep<PostFirstSceneLoadedEvent>("00-3000");
    AddListener<SceneLoadedEvent>(dispatcher, {this, &Session::OnSceneReady});
    AddListener<LevelUpEvent>(dispatcher, {this, &Session::OnLevelUp});
    AddListener<StepCompletedEvent>(dispatcher, {this, &Session::OnTutorialStep});
  }

  // Levels count from 3000 up, so after level 5 (step 3005) a tutorial step 120 is refused, while
  // 3005 itself would pass again. Steps of the type "initial", such as "00-1000", are never read
  // as numbers and leave the count alone.
  bool TrackFunnel(const FunnelOperation& op) {
    if (op.Type != kInitialFunnel) {
      const int step = ToStepNumber(op.Step);
      // With nothing counted yet, the first step is taken whatever its number, even -1.
      if (_lastFunnelStep && (step == -1 || step < *_lastFunnelStep)) return false;
      _lastFunnelStep = step;
    }
    _tracker.TrackFunnel(op);
    return true;
  }

 private:
  template <class Event>
  void AddInitialStep(const char* step) {
    // The listener keeps the bare pointer, so `step` has to outlive the session, as a string
    // literal does.
    AddListener<Event>(_dispatcher, {this, [this, step](const Event&) {
                                       if (FindNewPlayer())
                                         TrackFunnel({.Step = step, .Type = kInitialFunnel});
                                     }});
  }

  void OnSceneReady(const SceneLoadedEvent&) {
    UserData* player = FindNewPlayer();
    if (!player) return;
    // Has to come before the flag is cleared. From then on `FindNewPlayer` returns null, so later
    // scenes don't repeat this step or the ones before it.
    TrackFunnel({.Step = "00-4000", .Type = kInitialFunnel, .AutoCompleted = true});
    player->IsFirstLoad = false;
  }

  void OnLevelUp(const LevelUpEvent& event) {
    _tracker.TrackLevelUp(event.Level);
    TrackFunnel({.Step = std::to_string(kLevelSteps + event.Level), .Type = kLevelsFunnel});
  }

  void OnTutorialStep(const StepCompletedEvent& event) {
    if (event.Step.empty()) return;
    // Steps from 2000 on become an event of their own, named by `TutorialAnalyticsId`; without
    // that id they leave no trace. The type is tested first, so an "initial" step goes to the
    // funnel whatever its text.
    if (event.Type == kInitialFunnel || ToStepNumber(event.Step) < kFirstMiniTutorialStep) {
      TrackFunnel({.Step = event.Step, .Type = event.Type, .AutoCompleted = event.Autocompleted});
    } else if (!event.TutorialAnalyticsId.empty()) {
      const auto tutorial = MakeDic({{"step", event.Step}, {"name", event.TutorialAnalyticsId}});
      if (!event.TutorialOrder.empty()) tutorial->SetValue("order", event.TutorialOrder);
      _tracker.TrackEvent("game.mini_tutorial", MakeDic({{"tutorial", tutorial}}));
    }
  }

  /// Reports what a new player starts with as if it had just been earned.
  void TrackNewPlayer() {
    const UserData* player = FindNewPlayer();
    if (!player) return;
    TrackFunnel({.Step = "00-1000", .Type = kInitialFunnel});
    for (const Resource::Type type : kResourceTypes) {
      _tracker.TrackResource({.ResourceName = GetResourceToAttrKey(type),
                              .Amount = player->GetCity().GetCurrentCapacityForResource(type),
                              .Category = kInitData});
    }
    for (const auto* dragon : player->GetInitialDragonInstances()) {
      TrackStartingCard(*dragon, "unit");
      // `TrackStartingCard` has just passed this `BaseModelRef` through `Require`, so keep the
      // order. A dragon whose building isn't in the city announces none.
      if (const auto* home = player->GetCity().GetBuildings().FindById(dragon->BaseModelRef->BuildingId))
        AnnounceStartingBuilding(*Engine::Require(home->ModelRef));
    }
    for (const auto* spell : player->GetInitialSpellInstances()) TrackStartingCard(*spell, "spell");
    for (const auto* defence : player->GetInitialDefenseInstances()) TrackStartingCard(*defence, "defense");
  }

  void TrackStartingCard(const Model::User::UnitBaseInstance& card, const char* typeName) {
    const auto& model = *Engine::Require(card.BaseModelRef);
    CardsUpdateEvent event;
    event.CardName = model.TrackingName;
    event.CardId = model.Id;
    event.CardTypeName = typeName;
    event.CardRarityName = Engine::GetEnumName(model.Rarity);
    event.CardRarityId = static_cast<int>(model.Rarity);
    event.OperationCategory = event.OperationSubcategory = kInitData;
    // Makes `TrackCardsUpdate` send a "game.card_level_up" with level 1 after the earning.
    event.IsDiscover = true;
    TrackCardsUpdate(_tracker, event);
  }

  /// Everybody hears this one, not only the analytics.
  void AnnounceStartingBuilding(const Model::User::BuildingModel& model) {
    BuildingUpgradeEvent event;
    event.BuildingId = model.Id;
    event.BuildingName = model.Name;
    event.BuildingType = Engine::GetEnumName(model.Type);
    event.BuildingLevel = 1;
    _dispatcher.Raise(event);
  }

  IEventDispatcher& _dispatcher;
  IEventTracker& _tracker;
  LoadingStepsTracker _loadingSteps;
  BattleStepsTracker _battleSteps;
  WebsocketTracksController _websocketSteps;
  BattleErrorTracker _battleErrors;
  // Empty until the first step outside the "initial" funnel has been accepted.
  std::optional<int> _lastFunnelStep;
};

TrackingManager::TrackingManager() = default;
TrackingManager::~TrackingManager() = default;

void TrackingManager::Init(Engine::Event<>& gameStateLoaded, IEventDispatcher& eventDispatcher,
                           IEventTracker& eventTracker) {
  IAppEvents& app = *ServiceLocator::GetAppEvents();
  // Calling `Init` again replaces the session: the new one is built first, then the old one is
  // released.
  _session = Engine::Make<Session>(gameStateLoaded, eventDispatcher, eventTracker, app);
  // The guard is the session, not the manager, so this listener goes with the session it ends and
  // each `Init` adds its own.
  app.GetGameWillRestart().Add(0, {_session.get(), [this] { Deinit(); }});
}

void TrackingManager::Deinit() {
  _session = nullptr;
}

// Before `Init` and after `Deinit` the answer is false, and nothing is tracked.
bool TrackingManager::TrackFunnel(const FunnelOperation& op) {
  return _session && _session->TrackFunnel(op);
}

}  // namespace KT
