#pragma once

#include <memory>

#include "game/model/resources/Resource.h"
#include "game/player/Forward.h"
#include "game/utils/Service.h"

namespace KT::Common::UI::Popups::Controllers {
class PopupOutOfResourcesViewController;
}
namespace KT {
using Common::UI::Popups::Controllers::PopupOutOfResourcesViewController;
}

/// What the city asks of the home map and of the screens. Implementers hold a `Provided` of the interface.
namespace KT::Model::User {

/// A building as it stands on the map. Implementers are `Engine::Watched`.
struct IMapBuilding {
  virtual ~IMapBuilding() = default;
  virtual Buildings::BuildingInstance& GetBuildingInstance() const = 0;
  virtual void FinishConstructOrUpgrade() = 0;
};

/// Without one the map has no buildings.
struct IMapBuildingFinder {
  virtual ~IMapBuildingFinder() = default;
  /// By the id of its instance; null where there is none.
  virtual IMapBuilding* FindMapBuilding(int id) const = 0;
};

/// The popups that offer a player what is missing. They must be there when something is.
struct IShortagePrompts {
  struct MissingResource {
    Resource::Type Type = Resource::Type::NONE;
    int Quantity = 0;
    int GemsCost = 0;
    /// What the buy button does.
    Action Buy;
    bool HandleMapHUD = false;
    /// Runs after `Buy`, and in place of opening the shop.
    Action ButtonPressed;
  };

  virtual ~IShortagePrompts() = default;
  virtual std::shared_ptr<PopupOutOfResourcesViewController> ShowOutOfResources(MissingResource missing) = 0;
  virtual void ShowOutOfWorkers(int gemsCost, Action accept) = 0;

  /// The popup for missing gems, dressed up to finish a work early: these texts, a gems button with the cost
  /// in place of the shop button, and neither picture nor quantity where it is free.
  struct SpeedUp {
    int GemsCost = 0;
    std::string Title;
    std::string Question;
    std::string Button;
    Action Accept;
  };
  virtual void ShowSpeedUp(SpeedUp speedUp) = 0;

  /// Opens the shop with nothing but its gems, as opened for missing gems.
  virtual void ShowGemsShop(Action afterPurchase, int neededGems) = 0;
};

}  // namespace KT::Model::User
