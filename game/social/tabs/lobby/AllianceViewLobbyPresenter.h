#pragma once

#include "game/social/screen/AllianceViewContentPresenter.h"
#include "game/social/tabs/AllianceList.h"
#include "game/social/tabs/lobby/AllianceChestBarPresenter.h"
#include "game/social/tabs/lobby/AllianceTiersPresenter.h"
#include "game/ui/presenters/MemberContributionPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The player's own alliance at work: the chest of the day, who has filled it, and what the tiers unlock.
/// Between two chests it says so, and asks for the next one every few minutes.
class AllianceViewLobbyPresenter final : public AllianceViewContentPresenter {
 public:
  /// The chest's time is over, or it is time to look for the next one.
  Event<> ReloadNeeded;

  /// `timeIsValid` tells that a chest is being filled.
  void InitTournament(bool timeIsValid);
  void ShowMemberContributions();
  void HideContentPresenter() override { _contributorsGrid->Clear(); }
  void OnFrame() override;

 private:
  Ref<SceneObject> _chestGroup, _noChestGroup;
  Ref<AllianceChestBarPresenter> _chest;
  Ref<AllianceTiersPresenter> _tiers;
  Ref<AllianceList> _contributorsGrid;
  /// Shown while one's own row is scrolled out of sight.
  Ref<MemberContributionPresenter> _myContribution;
  Ref<Widget> _ownRow;
  Ref<Label> _totalContributed;

  /// What is shown of the time that the chest has left; none while there is no chest.
  std::optional<std::int64_t> _timeLeft;
  /// When to look for the next chest, in Unix seconds.
  std::optional<std::int64_t> _finishReloadTime;

  BOOST_DESCRIBE_CLASS(AllianceViewLobbyPresenter, (AllianceViewContentPresenter), (), (),
                       (_chestGroup, _noChestGroup, _chest, _tiers, _contributorsGrid, _myContribution,
                        _totalContributed))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewLobbyPresenter;
}
