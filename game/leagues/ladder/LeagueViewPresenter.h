#pragma once

#include "game/leagues/ladder/NormalLeagueController.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Leagues {

class BegginersLeagueController;

/// A cell of the ladder. It has a page for each kind of league, and shows the one that fits.
class LeagueViewPresenter final : public BaseViewPresenter {
 public:
  Event<> InfoPopupOpen;
  Event<> InfoPopupClosed;
  /// That of whichever page is shown.
  Event<> Unlocked;

  /// The training league shows its milestones until the main tutorial is over, or its first promotion runs.
  void Initialize(const LeagueModel& league, LeagueState state, bool isFirstPromotion);
  const LeagueModel* GetLeagueShown() const { return _leagueShown; }
  /// Null while it shows the milestones, or nothing.
  NormalLeagueController* GetPage() const { return _page.Get(); }
  /// Where what was won starts its flight; null where there is no such place.
  SceneObject* GetLeagueIconTrans() const;

 private:
  void AwakeEngineMsg() override;
  void OnGetMoreInfoButtonTouch();
  void OnSelectLeague();

  Ref<BegginersLeagueController> _begginersLeagueController;
  Ref<NormalLeagueController> _normalLeagueController;
  Ref<NormalLeagueController> _legendaryLeagueController;
  Ref<SceneObject> _buttonInfo;

  const LeagueModel* _leagueShown = nullptr;
  Ref<NormalLeagueController> _page;

  BOOST_DESCRIBE_CLASS(LeagueViewPresenter, (BaseViewPresenter), (), (),
                       (_begginersLeagueController, _normalLeagueController, _legendaryLeagueController,
                        _buttonInfo, OnGetMoreInfoButtonTouch, OnSelectLeague))
};

}  // namespace KT::Leagues
