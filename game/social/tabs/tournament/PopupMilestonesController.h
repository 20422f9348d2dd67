#pragma once

#include "game/social/Forward.h"
#include "game/social/popups/AlliancePopupController.h"

namespace KT::Common::UI::Popups::Controllers {

/// All milestones of the alliances' season with their rewards.
class PopupMilestonesController final : public AlliancePopupController {
 public:
  explicit PopupMilestonesController(TournamentPtr data);

 private:
  void InitViewData() override;

  TournamentPtr _data;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupMilestonesController;
}
