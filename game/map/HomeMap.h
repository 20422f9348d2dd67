#pragma once

#include "game/events/ShopEvents.h"
#include "game/hud/DetailOpener.h"
#include "game/model/resources/Resource.h"
#include "game/player/cards/UnitCardData.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::Events {
struct CardSelected;
}

/// What the leagues, the chests and other screens ask of the home map below them: its state, its sequences,
/// and the screens that its HUD opens. `MapCover` takes the map away and gives it back. `MapScreens` is the
/// other way round.
namespace KT::HomeMap {

using Card = std::shared_ptr<Model::User::UnitCardData>;

// ---- the map and its HUD ----

/// No screen is open and nothing plays; a building may be selected.
bool IsFree();
/// It would stay in front of a chest that opens, and pass its taps on.
bool IsPopupOpen();
/// The map's camera gives way to the one that shows the stage behind a chest.
void LookAtRewardStage();
void ShowExperienceAtOnce();
/// From a point of the interface to their counter.
void FlyHammers(const Vector3& origin, int hammers, int layer, float spread);

// ---- sequences ----

/// Other celebrations wait, until `PutUnitsInMap` has played or the league isn't coming after all.
void AnnounceLeague(bool isComing);
/// Shows the cards of a new league arriving on its island.
void PutUnitsInMap(const std::vector<Card>& cards);
/// Holds tutorials back until `ShowDiscoveredUnits` has played.
void AnnounceDiscoveredUnits();
void ShowDiscoveredUnits(const std::vector<Card>& cards);

// ---- tutorials ----

bool IsAllianceTutorialRunning();
bool IsAllianceTutorialDue();
void StartAllianceTutorial();

// ---- other screens ----

void OpenLeagues();
void OpenLeaderboards();
void OpenGemsShop(Common::Events::ShopOpenedEvent::OpenSource source, bool hideTabs = true);
/// Says that a price is too high. One of the two callbacks runs when that popup closes.
void ShowShortage(Model::Game::Resource::Type currency, int price, Callback<void()> accepted,
                  Callback<void()> closed);
void OpenCardDetail(const Common::Events::CardSelected& selection, DetailOpener& opener);

}  // namespace KT::HomeMap
