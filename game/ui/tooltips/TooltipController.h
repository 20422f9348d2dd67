#pragma once

#include "game/ui/tooltips/TooltipRequests.h"
#include "game/ui/tooltips/TooltipViewPresenter.h"

namespace KT::BuildMap::UI::Common::Presenters {
class TooltipViewPresenterAllianceChest;
class TooltipViewPresenterTournamentLevelCards;
class TooltipViewPresenterUnitStats;
}  // namespace KT::BuildMap::UI::Common::Presenters

namespace KT::Common::UI::Popups::Presenters {

/// Answers the requests for tooltips, with one open at a time. Every host that is enabled hears them; the
/// interface root has one.
class TooltipController final : public Component {
 public:
  /// The newest host that is left, or null.
  static TooltipController* GetInstance();

  /// At each request and each close, whether a tooltip was open or not. Whoever wants to know when their own
  /// closes, listens after raising the request.
  Event<> OnEventClose;

  /// Makes the tooltips anew.
  void Init();
  /// Also after the tooltip has closed by time.
  bool TooltipIsShown() const { return static_cast<bool>(_currentItemTooltip); }
  /// Set by a screen while it shows a tooltip of its own, so that `TouchEvent` is raised for that too.
  bool IsTooltipExteralShown() const { return _isTooltipExteralShown; }
  void SetIsTooltipExteralShown(bool isShown) { _isTooltipExteralShown = isShown; }

  void ShowTooltip(bool forceShowTooltip, bool closeByTime);
  void HideTooltip();
  void HideTooltipWithoutTransition() { HideTooltip(); }
  void ForceCloseInfoText() { HideTooltip(); }
  /// Neither opens, closes nor moves the tooltip.
  void UpdateInfoText(bool isInverse, std::string text);

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  template <class Tooltip>
  void Create(Ref<Tooltip>& tooltip, const char* name, bool isWanted);
  template <class Tooltip, class Request>
  void Open(const Ref<Tooltip>& tooltip, const Request& request);
  void OnShowTooltipOnlyText(const ShowTooltipBasic& request);
  void OnShowTooltipUnitStats(const ShowTooltipUnitStats& request);
  void OnShowTooltipAllianceChest(const ShowTooltipAllianceChest& request);
  void OnShowTooltipTournamentLevelCards(const ShowTooltipTournamentLevelCards& request);
  void OnViewTouch(const TouchEvent&) { HideTooltip(); }

  bool _useTextOnlyTooltip = true;
  bool _useUnitStatsTooltip = true;
  bool _useAllianceChestTooltip = true;
  bool _useTournamentLevelCardsTooltip = true;
  Ref<TooltipViewPresenter> _onlyText;
  Ref<TooltipViewPresenter> _onlyTextInverse;
  Ref<BuildMap::UI::Common::Presenters::TooltipViewPresenterUnitStats> _unitStats;
  Ref<BuildMap::UI::Common::Presenters::TooltipViewPresenterUnitStats> _twoUnitStats;
  Ref<BuildMap::UI::Common::Presenters::TooltipViewPresenterAllianceChest> _allianceChest;
  Ref<BuildMap::UI::Common::Presenters::TooltipViewPresenterTournamentLevelCards> _tournamentLevelCards;
  Ref<TooltipViewPresenter> _currentItemTooltip;
  bool _isTooltipExteralShown = false;

  BOOST_DESCRIBE_CLASS(TooltipController, (), (), (),
                       (_useTextOnlyTooltip, _useUnitStatsTooltip, _useAllianceChestTooltip,
                        _useTournamentLevelCardsTooltip))
};

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT {
using Common::UI::Popups::Presenters::TooltipController;
}
