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

  void RegisterListeners() override;
  void UnregisterListeners() override;

 private:
  void Show(const TournamentPtr& data);
  /// What mates do changes the season, of which no news tells.
  void UpdateSoon();
  void OnForceSeasonEnd();
  void OnForceSeasonUpdate();
  void OnShowMilestonesPopup() const;

  Presenters::AllianceViewTournamentPresenter& _presenter;
  TournamentPtr _data;
  std::unique_ptr<Watched> _listening;
  std::shared_ptr<RunningRoutine> _update;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceTournamentController;
}
