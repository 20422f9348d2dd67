/*
 * Turns each of the game's events listed in `AddTranslations` into calls to the event tracker.
 * There is one `Track` overload per event type; it arranges the event's fields into nested
 * dictionaries, one per subject, and picks the name and the kind of call. `Translate` registers a
 * listener for each type, and overload resolution finds the function that belongs to it. No state
 * is kept between events: what an event lacks, such as the connect id or the player's match, is
 * read when it arrives. `TrackCardsUpdate` opens one of these functions to callers that don't want
 * to raise an event.
 */
#include "game/tracking/Translations.h"

#include "engine/core/Text.h"
#include "framework/attributes/MakeDic.h"
#include "framework/tracking/IEventTracker.h"
#include "game/events/AchievementEvents.h"
#include "game/events/AppEvents.h"
#include "game/events/BattleEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/ChestEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/ShopEvents.h"
#include "game/player/UserData.h"
#include "game/player/progress/AchievementStateModel.h"
#include "game/services/ServiceLocator.h"
#include "game/tracking/BattleIds.h"

namespace KT::Tracking {

using namespace Common::Events;
using Model::Game::Resource;
using Model::User::Achievements::NewPendentClaimEvent;
using Quarrow::Attributes::DicEntry;
using Quarrow::Attributes::MakeDic;

// The keys don't all follow the enum: GEMS is reported as "cash". A type without a case gets an
// empty key, not an error, so a new resource has to be added here.
const char* GetResourceToAttrKey(Resource::Type type) {
  switch (type) {
    case Resource::Type::GOLD:
      return "gold";
    case Resource::Type::GEMS:
      return "cash";
    case Resource::Type::XP:
      return "xp";
    case Resource::Type::HAMMER:
      return "hammers";
    default:
      return "";
  }
}

namespace {

/// The data of an event that has a single subject.
std::shared_ptr<AttrDic> About(std::string_view subject, std::initializer_list<DicEntry> facts) {
  // `About("goal", {{"id", 7}})` gives `{goal: {id: 7}}`. Callers with a second subject set it on
  // the result, beside the first.
  return MakeDic({{subject, MakeDic(facts)}});
}

// ---- the player's progress ----

void Track(IEventTracker& tracker, const BuildingUpgradeEvent& e) {
  tracker.TrackEvent("game.building_level_up", About("building", {{"id", e.BuildingId},
                                                                  {"name", e.BuildingName},
                                                                  {"type", e.BuildingType},
                                                                  {"level", e.BuildingLevel}}));
}

// Takes the common base of both goal events, so a goal is described alike when completed and when
// claimed.
std::shared_ptr<AttrDic> AboutGoal(const GoalEvent& e) {
  return About("goal", {{"id", e.Id}, {"order_id", e.Order}, {"type", e.GoalGiver}});
}
void Track(IEventTracker& tracker, const GoalClaimedEvent& e) {
  tracker.TrackEvent("game.goal_claim", AboutGoal(e));
}
void Track(IEventTracker& tracker, const GoalCompletedEvent& e) {
  tracker.TrackEvent("game.goal_completed", AboutGoal(e));
}

void Track(IEventTracker& tracker, const NewPendentClaimEvent& e) {
  tracker.TrackEvent("game.achievement_completed",
                     About("achievement", {{"name", e.AchievementName}, {"tier", e.AchievementTier}}));
}
// The tier goes out one lower than the event has it, unlike in "game.achievement_completed": an
// `AchievementTier` of 3 is reported as 2.
void Track(IEventTracker& tracker, const AchievementClaimEvent& e) {
  tracker.TrackEvent("game.achievement_claim",
                     About("achievement", {{"name", e.AchievementName}, {"tier", e.AchievementTier - 1}}));
}

void Track(IEventTracker& tracker, const MissionCompletedEvent& e) {
  tracker.TrackEvent(
      "game.mission_complete",
      About("mission", {{"group_name", e.GroupName}, {"name", e.Name}, {"all_completed", e.AllCompleted}}));
}

// There are only two outcomes: whatever isn't a promotion is reported as "demote".
void Track(IEventTracker& tracker, const LeagueHasChanged& e) {
  tracker.TrackEvent("game.league_change",
                     About("league", {{"change", e.IsPromoted ? "promote" : "demote"}}));
}

// Goes out as a resource, not as a named event. The amount is passed on with its sign, unlike that
// of cards, where the sign chooses the event's name.
void Track(IEventTracker& tracker, const ResourcesEvent& e) {
  tracker.TrackResource({.ResourceName = GetResourceToAttrKey(e.ResourceType),
                         .ResourceTrackName = e.ResourceTrackName,
                         .ResourceId = e.ResourceId,
                         .ResourceRarityName = e.ResourceRarityName,
                         .ResourceRarityId = e.ResourceRarityId,
                         .Amount = e.Amount,
                         .Category = e.Category,
                         .Subcategory = e.Subcategory,
                         .ItemId = e.ItemId});
}

// ---- cards ----

/// What every event says of its card, with some facts of its own behind that.
template <class CardEvent>
std::shared_ptr<AttrDic> DescribeCard(const CardEvent& e, const std::string& typeName,
                                      std::initializer_list<DicEntry> more) {
  // The type name is a parameter because the events don't agree on the field: `LevelUpCardEvent`
  // has `CardType`, the others `CardTypeName`. The remaining four fields must exist under these
  // names in every event used with this template.
  auto card = MakeDic({{"name", e.CardName},
                       {"id", e.CardId},
                       {"type_name", typeName},
                       {"rarity_name", e.CardRarityName},
                       {"rarity_id", e.CardRarityId}});
  SetAll(*card, more);
  return card;
}

// Shared by real level-ups and by newly discovered cards, which are reported as reaching level 1.
template <class CardEvent>
void TrackCardLevel(IEventTracker& tracker, const CardEvent& e, const std::string& typeName, int level) {
  tracker.TrackEvent("game.card_level_up",
                     MakeDic({{"game", MakeDic()}, {"card", DescribeCard(e, typeName, {{"level", level}})}}));
}

void Track(IEventTracker& tracker, const LevelUpCardEvent& e) {
  TrackCardLevel(tracker, e, e.CardType, e.CardLevel);
}

void Track(IEventTracker& tracker, const CardsUpdateEvent& e) {
  // The amount goes out without its sign: -5 becomes "economy.cards_spending" with 5. It is
  // widened before `std::abs`, since the lowest 32-bit value has no positive counterpart of its
  // own width.
  const auto operation = MakeDic({{"category", e.OperationCategory},
                                  {"subcategory", e.OperationSubcategory},
                                  {"amount", std::abs(std::int64_t{e.OperationAmount})}});
  // An amount of 0 counts as earning.
  tracker.TrackEvent(e.OperationAmount < 0 ? "economy.cards_spending" : "economy.cards_earning",
                     MakeDic({{"game", MakeDic()},
                              {"card", DescribeCard(e, e.CardTypeName, {{"is_discover", e.IsDiscover}})},
                              {"operation", operation},
                              {"item", MakeDic({{"reference", e.OperationItemId}})}}));
  // A discovery gives two events, first the earning or spending, then the level-up.
  if (e.IsDiscover) TrackCardLevel(tracker, e, e.CardTypeName, 1);
}

// ---- chests and the shop ----

void Track(IEventTracker& tracker, const SpeedUpConsumedEvent& e) {
  const auto data = About(
      "operation", {{"category", e.Category}, {"subcategory", e.Subcategory}, {"amount", e.OperationAmount}});
  data->Set("chest", MakeDic({{"unique_id", e.ChestUniqueId}, {"source", e.ChestSource}}));
  tracker.TrackEvent("game.speed_up_consumed", data);
}

// One event may become several: "game.chest_obtain" if `TrackObtain` is set, then a
// "game.chest_open_detail" for each reward. Rewards of 10 gems and 3 of card 12 give two details,
// "gems" with 10 and "card_12" with 3, both with the same chest.
void Track(IEventTracker& tracker, const OpenFakeChest& e) {
  const auto chest =
      MakeDic({{"unique_id", e.ChestID}, {"source", e.Source}, {"type_name", e.ChestType}, {"open_time", 0}});
  const auto trackReward = [&](const std::string& id, int amount) {
    tracker.TrackEvent("game.chest_open_detail",
                       MakeDic({{"reward", MakeDic({{"id", id}, {"amount", amount}})}, {"chest", chest}}));
  };
  if (e.TrackObtain) tracker.TrackEvent("game.chest_obtain", MakeDic({{"chest", chest}}));
  // The chest has been reported as obtained by now, so missing rewards cost only the details.
  if (!e.Rewards) return;
  if (e.Rewards->ContainsKey("gems")) trackReward("gems", e.Rewards->Get<int>("gems"));
  // Cards are a dictionary from id to count. If the entry is missing or of another kind, the gems
  // reported before it still stand.
  if (const auto cards = e.Rewards->Get("cards"); cards && cards->IsDic()) {
    for (const auto& [id, count] : cards->AsDic()->ToDictionary<int>()) trackReward("card_" + id, count);
  }
}

// The position in the list is the value of `Source`, so 3 gives "MissingGems". Inserting a name
// anywhere but at the end would shift those behind it.
std::shared_ptr<AttrDic> AboutShopOrigin(const ShopOpenedEvent& e) {
  static constexpr const char* kSources[] = {"None",       "PlusGold",  "PlusGems",  "MissingGems",
                                             "ShopButton", "PlusCards", "DetailView"};
  return About("game", {{"open_shop_origin", Engine::At(kSources, e.Source)}});
}
void Track(IEventTracker& tracker, const ShopOpenedEvent& e) {
  tracker.TrackSystemEvent("game.open_shop", AboutShopOrigin(e));
}
// `ShopCardOpenedEvent` is also a `ShopOpenedEvent`, so the origin is described by the same
// function, and the card and the operation are added beside it.
void Track(IEventTracker& tracker, const ShopCardOpenedEvent& e) {
  const auto data = AboutShopOrigin(e);
  SetAll(*data, {{"card", MakeDic({{"id", e.CardId}, {"rarity_name", e.RarityName}})},
                 {"operation", MakeDic({{"amount", e.Amount}, {"category", Engine::ToLower(e.Category)}})}});
  tracker.TrackSystemEvent("game.open_shop_card_detail", data);
}

void Track(IEventTracker& tracker, const ShowOfferEvent& e) {
  const auto data =
      About("offer",
            {{"type", e.TypeShownOffer}, {"currency", e.TypeCurrency}, {"id", e.ShopId}, {"value", e.Price}});
  data->Set("order", MakeDic({{"offer", e.Offer}, {"suboffer", e.Suboffer}, {"product_id", e.ProductId}}));
  // Both names carry the same data; the flag decides only whether the offer is reported as
  // available or as shown.
  tracker.TrackEvent(e.IsAvailableCommand ? "game.offer_available" : "game.offer_show", data);
}

// ---- the app ----

void Track(IEventTracker& tracker, const RateAppEvent& e) {
  tracker.TrackEvent("game.rate_app",
                     About("rate", {{"order", e.Order}, {"action", e.Action}, {"open_popup", e.OpenPopup}}));
}

void Track(IEventTracker& tracker, const ActivePushNotificationEvent& e) {
  tracker.TrackEvent("game.notification_popup",
                     About("notification", {{"order", e.Order}, {"result", e.Result}, {"action", e.Action}}));
}

// The event has nothing to tell beyond its name, so its subject is an empty dictionary.
void Track(IEventTracker& tracker, const FacebookUnlinkEvent&) {
  tracker.TrackEvent("user.link_facebook_cancel", About("facebook", {}));
}

void Track(IEventTracker& tracker, const VisitEvent& e) {
  tracker.TrackEvent("game.visit", About("visit", {{"host_uid", e.HostUid},
                                                   {"host_ranking", e.HostRanking},
                                                   {"user_ranking", e.UserRanking},
                                                   {"is_friend", e.IsFriend}}));
}

void Track(IEventTracker& tracker, const GameConfigErrorEvent& e) {
  const auto data = About("item", {{"id", e.ItemId}, {"type", e.ItemType}});
  data->Set("error", MakeDic({{"game_config.error_type", e.ErrorType}}));
  tracker.TrackSystemEvent("errors.game_config", data);
}

// ---- battles: as system events, since no packet leaves during one ----

void Track(IEventTracker& tracker, const DropUnitEvent& e) {
  // `connect_id` isn't part of the event. It is asked for at the moment of the deployment and ties
  // this event to the heartbeats and reconnections that carry the same id.
  const auto battle = MakeDic({{"unique_id", e.UniqueId},
                               {"deploy_order", e.DeployOrder},
                               {"is_ai", e.IsAI},
                               {"connect_id", GetConnectAttemptUID()}});
  const auto card = DescribeCard(e, e.CardTypeName, {{"level", e.CardLevel}, {"mana_cost", e.CardManaCost}});
  tracker.TrackSystemEvent("battle.card_deploy",
                           MakeDic({{"game", MakeDic()}, {"battle", battle}, {"card", card}}));
}

void Track(IEventTracker& tracker, const BattleHeartbeatEvent&) {
  tracker.TrackSystemEvent("battle.heartbeat", About("battle", {{"connect_id", GetConnectAttemptUID()}}));
}

// Takes the battle's id from the event itself and sends no `connect_id`, unlike
// "battle.reconnection" below.
void Track(IEventTracker& tracker, const BattleReconnectionEvent& e) {
  tracker.TrackSystemEvent(
      "game.battle_reconnection",
      About("battle", {{"unique_id", e.BattleId}, {"reconnect_with_login", e.ReconnectWithLogin}}));
}

void Track(IEventTracker& tracker, const ReconnectionEvent& e) {
  // `ReconnectionEvent` is translated without a battle id of its own, so the id is the player's
  // current `MatchID`, or empty if there is no player.
  const auto player = ServiceLocator::GetUserData();
  tracker.TrackSystemEvent("battle.reconnection",
                           About("battle", {{"reconnect_with_login", e.ReconnectWithLogin},
                                            {"unique_id", player ? player->Player.MatchID : ""},
                                            {"connect_id", GetConnectAttemptUID()}}));
}

void AddMeasurements(AttrDic& battle, const std::string& quantity,
                     const ::Game::ZIZ::BattlePerformanceReport::ValueReport& report) {
  // A highest value of 0 or less counts as nothing measured. All six keys are then left out, so
  // that zeros don't pass for measurements.
  if (report.Max <= 0) return;
  SetAll(battle, {{"min_" + quantity, report.Min},
                  {"max_" + quantity, report.Max},
                  {"average_" + quantity, report.Average},
                  {"mode_" + quantity, report.Mode},
                  {"median_" + quantity, report.Median},
                  {"deviation_" + quantity, report.Deviation}});
}

// The code is the position in the list: 3 is "japan", 5 is "au". The empty name at 4 keeps the
// later ones in place, so it mustn't be removed.
const char* GetRegionName(int code) {
  static constexpr const char* kRegions[] = {"eu",      "us-east",       "asia",    "japan", "",     "au",
                                             "us-west", "south-america", "ca-east", "korea", "india"};
  // Codes outside 0 to 10 give an empty name, as 4 does. `std::ssize` is signed, which keeps the
  // comparison with `code` free of a conversion.
  return code >= 0 && code < std::ssize(kRegions) ? kRegions[code] : "";
}

// Frame rate and ping can each be missing from the result, but `server_country` is set in any
// case, if need be to an empty string.
void Track(IEventTracker& tracker, const BattlePerformanceEvent& e) {
  const auto battle = MakeDic({{"unique_id", e.BattleID}});
  AddMeasurements(*battle, "fps", e.Report.FPSReport);
  AddMeasurements(*battle, "ping", e.Report.PingReport);
  battle->SetValue("server_country", GetRegionName(e.Report.CloudRegionCode));
  tracker.TrackSystemEvent("battle.end_tech_info", MakeDic({{"battle", battle}}));
}

// A type without a fitting `Track` doesn't compile. One derived from another translated event
// does, through its base: without its own overload, `ShopCardOpenedEvent` would be tracked as a
// plain "game.open_shop".
template <class... Events>
void Translate(Quarrow::ScriptEvents::IEventDispatcher& dispatcher, IEventTracker& tracker,
               Engine::Watched& guard) {
  // Each listener holds a reference to the tracker, which therefore has to outlive `guard`.
  const auto track = [&tracker](const auto& event) { Track(tracker, event); };
  (Quarrow::ScriptEvents::AddListener<Events>(dispatcher, {&guard, track}), ...);
}

}  // namespace

// Gives access to an overload that is hidden in the unnamed namespace. Starting cards are tracked
// this way, so the dispatcher's other listeners don't hear of them.
void TrackCardsUpdate(IEventTracker& tracker, const CardsUpdateEvent& event) {
  Track(tracker, event);
}

void AddTranslations(Quarrow::ScriptEvents::IEventDispatcher& dispatcher, IEventTracker& tracker,
                     Engine::Watched& guard) {
  // A new translation needs both its `Track` overload and its place in this list; an overload that
  // isn't listed is never called by the dispatcher. List a type once, since a second entry would
  // add a second listener and track the event twice.
  Translate<BuildingUpgradeEvent, GoalClaimedEvent, GoalCompletedEvent, NewPendentClaimEvent,
            AchievementClaimEvent, MissionCompletedEvent, LeagueHasChanged, ResourcesEvent, LevelUpCardEvent,
            CardsUpdateEvent, SpeedUpConsumedEvent, OpenFakeChest, ShopOpenedEvent, ShopCardOpenedEvent,
            ShowOfferEvent, RateAppEvent, ActivePushNotificationEvent, FacebookUnlinkEvent, VisitEvent,
            GameConfigErrorEvent, DropUnitEvent, BattleHeartbeatEvent, BattleReconnectionEvent,
            ReconnectionEvent, BattlePerformanceEvent>(dispatcher, tracker, guard);
}

}  // namespace KT::Tracking
