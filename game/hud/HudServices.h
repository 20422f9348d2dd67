#pragma once

#include <memory>

#include "game/events/ShopEvents.h"
#include "game/player/PlayerServices.h"
#include "game/utils/EngineNames.h"
#include "game/utils/Service.h"

namespace KT::Model::Shop {
struct OfferPackModel;
}

/// What the HUD asks of the services around it. Each implementer holds a `Provided` of its interface.
namespace KT::BuildMap::UI::HUD {

/// Without one no tutorial runs.
struct IHudTutorials {
  virtual ~IHudTutorials() = default;
  virtual bool IsTutorialRunning() const = 0;
  /// One is running, or could begin now.
  virtual bool CheckPendingTutorials() const = 0;
  /// The next part of the main tutorial. True where that is a lesson about chests.
  virtual bool TryToStartNextMiniTutorial() = 0;
  virtual void TryToStartSomeAllianceTutorial() = 0;
  virtual bool CanStartAlliancesTutorial() const = 0;
  /// One of them is running.
  virtual bool IsAllianceTutorialEnabled() const = 0;
};

/// The home map, while its scene is loaded.
struct IHudMap {
  virtual ~IHudMap() = default;
  /// Whether fingers may drag the map.
  virtual void EnablePanZoomCamera(bool panEnabled) = 0;
  /// Lets the selected building go.
  virtual void Unselect() = 0;
};

/// What plays on the home map and over it.
struct IMapSequences {
  virtual ~IMapSequences() = default;
  virtual bool IsAnyAnimationActivated() const = 0;
  /// A new league's island or a new card's home is being shown, or about to be.
  virtual bool IsRevealingOnTheMap() const = 0;
};

struct IHudShop {
  using OpenSource = KT::Common::Events::ShopOpenedEvent::OpenSource;

  virtual ~IHudShop() = default;
  virtual void ShowShop() = 0;
  virtual void ShowGemsShop(OpenSource source, Callback<void()> afterPurchase, int neededGems,
                            bool hideTabs) = 0;
  /// Without its tabs.
  virtual void ShowGemsAndFillsShop(OpenSource source) = 0;
  /// With its tabs, scrolled to an item unless that is `ICardShop::kNoItem`.
  virtual void ShowChestShop(OpenSource source, int centeredItemId) = 0;
  /// The popup of the calendar offers. It keeps the title that it was first shown with.
  virtual void ShowOfferPacks(const std::string& title,
                              const std::vector<std::shared_ptr<Model::Shop::OfferPackModel>>& offers) = 0;
};

/// Opened from the map, and paid for already.
struct IHudChests {
  using Chest = std::shared_ptr<Model::User::Chests::ChestInstance>;

  virtual ~IHudChests() = default;
  /// Its cards take every tap.
  virtual bool IsChestOpen() const = 0;
  virtual void OpenPendingShopChest(Chest chest, Callback<void()> finished) = 0;
};

/// Without one nothing waits for a connection.
struct IHudSocial {
  virtual ~IHudSocial() = default;
  virtual bool CanOpenAlliance() const = 0;
  virtual bool IsWebSocketConnected() const = 0;
  /// Those of the alliance's message center.
  virtual int GetAllianceMessageCount() const = 0;
  // It tells the player what happens to the alliance while the map is there.
  virtual void OnMapEntered() = 0;
  virtual void OnMapLeft() = 0;

  /// The connection has opened or closed, or the app is back from the background.
  Event<> ConnectionChanged;
  Event<> AllianceLoaded;
};

/// Without one there is nothing to claim.
struct IHudAchievements {
  virtual ~IHudAchievements() = default;
  virtual int GetTotalPendentClaims() const = 0;
  virtual bool AreAchievementsDisabled() const = 0;
};

bool IsTutorialRunning();
using Model::User::HasAlliance;
int GetLevelToUnlockAlliances();
bool AreAlliancesUnlocked();
/// Also tells the player which level is missing.
bool CheckAlliancesUnlocked();

}  // namespace KT::BuildMap::UI::HUD

namespace KT {
namespace HUD = BuildMap::UI::HUD;
}
