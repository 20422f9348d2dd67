#pragma once

#include "game/social/Forward.h"

// The screen of alliances, by name only.

namespace KT::BuildMap::UI::Alliance {
namespace Controllers {
class AllianceContentController;
class AllianceViewController;
}  // namespace Controllers
namespace Presenters {
class AllianceViewContentPresenter;
class AllianceViewInfoPresenter;
class AllianceViewPresenter;
class SwitchControllerAlliance;
}  // namespace Presenters

/// The tabs of the screen. Whatever is listed by tab keeps this order.
enum class ScreenAlliance : int {
  ALLIANCE_INFO,
  CREATE_ALLIANCE,
  MEMBERS,
  TOURNAMENT,
  GIFTS,
  SEARCH_ALLIANCE,
  SIZE
};

}  // namespace KT::BuildMap::UI::Alliance

namespace KT {

using BuildMap::UI::Alliance::ScreenAlliance;
using BuildMap::UI::Alliance::Controllers::AllianceContentController;
using BuildMap::UI::Alliance::Controllers::AllianceViewController;
using BuildMap::UI::Alliance::Presenters::AllianceViewContentPresenter;
using BuildMap::UI::Alliance::Presenters::AllianceViewInfoPresenter;
using BuildMap::UI::Alliance::Presenters::AllianceViewPresenter;
using BuildMap::UI::Alliance::Presenters::SwitchControllerAlliance;

}  // namespace KT
