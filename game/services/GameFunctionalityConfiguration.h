#pragma once

#include <boost/describe.hpp>
#include <set>

namespace KT::Common::Services {

// clang-format off
enum class GameFunctionalityType : int {
  InfoPopup, UpgradePopup, RemoveBuilding, HatchPopup, ShopButton, FeedBackButton, ForceShopHabitatTab,
  TopLeftHudWidget, MapNotification, VuzazozuzarNavegation, NewDragonVuzazozuzar, HUD, PurchaseChest,
  GemsShopClickable, GoldShopClickable, VuzazozuzarNavigation, BottomBuildingPanel, CloseButton, InboxTabs,
  UpgradeHQPopup, ZIZBattleButton, Last
};
BOOST_DESCRIBE_ENUM(GameFunctionalityType,
  InfoPopup, UpgradePopup, RemoveBuilding, HatchPopup, ShopButton, FeedBackButton, ForceShopHabitatTab,
  TopLeftHudWidget, MapNotification, VuzazozuzarNavegation, NewDragonVuzazozuzar, HUD, PurchaseChest,
  GemsShopClickable, GoldShopClickable, VuzazozuzarNavigation, BottomBuildingPanel, CloseButton, InboxTabs,
  UpgradeHQPopup, ZIZBattleButton, Last)
// clang-format on

/// The features that a tutorial switches off while it guides the player. Screens ask before they offer one.
class GameFunctionalityConfiguration {
 public:
  bool IsFunctionalityEnabled(GameFunctionalityType functionality) const {
    return !_disabled.contains(functionality);
  }

  void SetFunctionalityEnabled(GameFunctionalityType functionality, bool value) {
    if (value) {
      _disabled.erase(functionality);
    } else {
      _disabled.insert(functionality);
    }
  }

 private:
  std::set<GameFunctionalityType> _disabled{GameFunctionalityType::ForceShopHabitatTab};
};

}  // namespace KT::Common::Services

namespace KT {
using Common::Services::GameFunctionalityType;
}
