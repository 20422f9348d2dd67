#pragma once

// The parts of the home map's HUD, by name only.
namespace KT::BuildMap::UI {
namespace Common::Controllers {
class HUDRightElementsViewController;
}
namespace HUD::Controllers {
class BottomPanelViewController;
class HUDBuildMapController;

/// Where a card's details were opened, which is where closing them leads.
enum class OpenedDetailViewFrom : int { MAP, DECK, VUZAZOZUZAR, LEAGUES };
}  // namespace HUD::Controllers
namespace HUD::Presenters {
class HUDBuildMapBarsViewPresenter;
class HUDPanelXPViewPresenter;
class ResourceHUDWidgetViewPresenter;

/// How the experience panel comes and goes.
enum class TypeTransition : int {
  NONE,
  /// It slides.
  ANIMATION_MOVE,
  /// It slides in, and out by itself once its bar has filled.
  ANIMATION_MOVE_AUTO_CLOSE,
  /// It jumps.
  DIRECT_MOVE,
  /// It stays where it is, in front of the screens or behind them.
  CHANGE_LAYER_PANEL
};
}  // namespace HUD::Presenters
}  // namespace KT::BuildMap::UI

namespace KT {
using BuildMap::UI::Common::Controllers::HUDRightElementsViewController;
using BuildMap::UI::HUD::Controllers::BottomPanelViewController;
using BuildMap::UI::HUD::Controllers::HUDBuildMapController;
using BuildMap::UI::HUD::Controllers::OpenedDetailViewFrom;
using BuildMap::UI::HUD::Presenters::HUDBuildMapBarsViewPresenter;
using BuildMap::UI::HUD::Presenters::HUDPanelXPViewPresenter;
using BuildMap::UI::HUD::Presenters::ResourceHUDWidgetViewPresenter;
using BuildMap::UI::HUD::Presenters::TypeTransition;
}  // namespace KT
