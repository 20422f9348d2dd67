#pragma once

#include "game/social/Forward.h"
#include "game/social/tabs/members/AllianceMemberController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceViewTournamentPresenter;
}

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab of the alliances' season. When that ends under the player's eyes, it has the backend close it and
/// shows the next one.
class AllianceTournamentController final : public AllianceMemberController {
 public:
  AllianceTournamentController(AllianceViewController& screen,
                               Presenters::AllianceViewTournamentPresenter& presenter);

  void Init(const TournamentPtr& data);

 private:
  void OnForceSeasonEnd();
  void OnForceSeasonUpdate();
  void OnShowMilestonesPopup() const;

  Presenters::AllianceViewTournamentPresenter& _presenter;
  TournamentPtr _data;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceTournamentController;
}
