/*
 * Turns game events into achievement progress and pays gems for claims. Init stores the player's
 * data, registers the listeners and then brings the castle achievement, the badge and the social
 * service up to date. From then on most events end in Advance, which sets a value on the
 * achievement's state and reports it socially. Claims take their own path: the state decides the
 * gems, the city receives them, and the badge is counted again.
 */
#include "game/goals/achievements/AchievementsManager.h"

#include "framework/events/EventDispatcher.h"
#include "game/events/AchievementEvents.h"
#include "game/events/CardEvents.h"
#include "game/events/HudEvents.h"
#include "game/events/MapEvents.h"
#include "game/events/ProgressEvents.h"
#include "game/events/TutorialEvents.h"
#include "game/model/GameData.h"
#include "game/player/UserData.h"
#include "game/player/cards/Vuzazozuzar.h"
#include "game/player/city/City.h"
#include "game/player/city/Stats.h"
#include "game/player/progress/AchievementStateModel.h"

namespace KT::BuildMap::Services {

namespace Events = KT::Common::Events;

namespace {

// The achievements that this advances, as the configuration names them.
constexpr char kCollectGold[] = "collect_gold";
constexpr char kUpgradeCastle[] = "upgrade_th";
constexpr char kCardsDiscovered[] = "cards_discovered";
constexpr char kReachLeague[] = "reach_league";

}  // namespace

// Ties the listener to _listening and not to the manager, so that replacing or dropping that one
// object ends all of them together.
template <class Event, class Listener>
void AchievementsManager::Listen(Listener listener) {
  AddListener<Event>(_dispatcher, {_listening.get(), std::move(listener)});
}

void AchievementsManager::Init(const Model::Game::GameData& gameData, Model::User::UserData& userData) {
  // Drops the listeners of an earlier Init before the pointers change, so a repeated call doesn't
  // count events twice.
  Uninitialize();
  _gameData = &gameData;
  _userData = &userData;
  if (AreAchievementsDisabled()) return;
  RegisterEvents();
  // A level that was due when the game ended came with the login, which raises no event.
  if (auto* castle = userData.GetAchievementStates().FindByName(kUpgradeCastle))
    castle->SetValue(userData.GetLevel(), false);
  UpdateClaimsBadge();
  UpdateAllSocialAchievements();
}

void AchievementsManager::RegisterEvents() {
  // Has to exist before the first Listen, which passes its pointer on.
  _listening = std::make_unique<Watched>();
  Listen<Events::AchievementClaimEvent>([this](const auto& claim) { Claim(claim); });
  Listen<Model::User::Achievements::NewPendentClaimEvent>([this](const auto&) { UpdateClaimsBadge(); });
  // Until then, new claims aren't announced.
  Listen<Events::MainTutorialFinishedEvent>([this](const auto&) { UpdateClaimsBadge(); });
  // Advance reads the total from the city's stats here, so the gold must already be counted there
  // when this event is raised.
  Listen<Events::CollectGoldEvent>([this](const auto&) { Advance(kCollectGold); });
  Listen<Events::LevelUpEvent>([this](const auto& e) { Advance(kUpgradeCastle, e.Level); });
  Listen<Events::CardDiscoveredEvent>([this](const auto&) { Advance(kCardsDiscovered); });
  // A new league is announced when its screen shows it, and until then only counted.
  Listen<Events::ReachLeagueEvent>([this](const auto& e) { Advance(kReachLeague, e.League, false); });
  Listen<Events::ForceReachLeagueEvent>([this](const auto& e) { Advance(kReachLeague, e.League); });
  Listen<Events::ReachLeagueNotifyEvent>([this](const auto& e) {
    auto* leagues = _userData->GetAchievementStates().FindByName(kReachLeague);
    if (leagues && leagues->GetPendentClaims() > 0) leagues->ForceNotifyPendingClaimDelayed(e.League);
  });
}

bool AchievementsManager::AreAchievementsDisabled() const {
  return !_gameData || _gameData->GetAchievements().IsEmpty();
}

// These are totals from the player's data, not sums of events.
std::int64_t AchievementsManager::GetAchievementCurrentValue(std::string_view name) const {
  if (name == kCollectGold) return _userData->GetCity().GetStats().CollectedGold;
  return name == kCardsDiscovered ? _userData->GetVuzazozuzar().GetNumCardsOwned() : -1;
}

void AchievementsManager::Advance(std::string_view name, std::optional<std::int64_t> value,
                                  bool notifyClaim) {
  AchievementStateModel* achievement = _userData->GetAchievementStates().FindByName(name);
  if (!achievement) return;
  // The fallback is evaluated even if the event brought a value. For a castle level of 7 it yields
  // -1, which value_or discards in favour of 7. An achievement that GetAchievementCurrentValue
  // doesn't know must therefore be advanced with a value.
  achievement->SetValue(value.value_or(GetAchievementCurrentValue(name)), notifyClaim);
  NotifySocialAchievement(*achievement);
}

void AchievementsManager::Claim(const Events::AchievementClaimEvent& claim) {
  AchievementStateModel* achievement = _userData->GetAchievementStates().FindByName(claim.AchievementName);
  // The state determines the amount; the tier in the event only labels the payment, as in
  // "collect_gold_2". An unknown name or a claim worth nothing gives 0 and ends here, without
  // payment or badge update.
  const int gems = achievement ? achievement->Claim() : 0;
  if (gems < 1) return;
  _userData->GetCity().AddResources(
      Model::Game::Resource::Type::GEMS, gems,
      {"CompleteAchievement", claim.AchievementName + "_" + std::to_string(claim.AchievementTier)});
  UpdateClaimsBadge();
}

void AchievementsManager::UpdateClaimsBadge() {
  int total = 0;
  for (const auto& achievement : _userData->GetAchievementStates()) {
    // The popup leaves out achievements whose current tier is invisible, so their claims mustn't
    // show up in the badge either.
    if (achievement->GetTierCurrent().IsVisible) total += achievement->GetPendentClaims();
  }
  // Stores the new total before raising, so listeners that ask GetTotalPendentClaims get the new
  // number. Going from 3 to 2 raises the event; 3 to 3 doesn't, nor does a first count of 0.
  if (std::exchange(_totalPendentClaims, total) == total) return;
  Events::UpdatePendentClaimsBadgeEvent badge;
  badge.TotalPendentClaims = total;
  _dispatcher.Raise(badge);
}

void AchievementsManager::UpdateAllSocialAchievements() const {
  if (AreAchievementsDisabled()) return;
  for (const auto& achievement : _userData->GetAchievementStates()) NotifySocialAchievement(*achievement);
}

void AchievementsManager::NotifySocialAchievement(const AchievementStateModel& achievement) const {
  // Each tier is an achievement of its own for the service. With a value of 120 and tiers at 100
  // and 500, it hears 120 of 100 and 120 of 500, so completed tiers are reported again each time.
  for (const auto* tier : achievement.GetAchievementTierGroup()) {
    KT::Common::Services::Social::SocialAchivementUpdatedEvent update;
    update.Achievement = {tier->GooglePlayeId, achievement.GetCurrentValue(), tier->Value};
    _dispatcher.Raise(update);
  }
}

}  // namespace KT::BuildMap::Services
