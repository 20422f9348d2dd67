#pragma once

#include "engine/ui/controls/ProgressBar.h"
#include "engine/ui/widgets/Picture.h"
#include "game/social/tabs/members/AllianceViewMemberPresenter.h"

namespace KT::BuildMap::UI::Alliance::Presenters {

/// The alliance's season: its place and prize, the next milestone, and what each member has won for it.
/// Nothing but an emblem is there until the tournament has been loaded.
class AllianceViewTournamentPresenter final : public AllianceViewMemberPresenter {
 public:
  /// The season has ended while the tab was open.
  Event<> OnForceSeasonEndEvent;
  Event<> OnShowMilestonesPopupEvent;

  void Init(const AlliancePtr& alliance) override;
  void InitTournament(TournamentPtr data);
  void OnFrame() override;

  /// Counts from what the player has last seen of the alliance's trophies to what they are now.
  void InitTrophiesMilestoneAnimation();

 private:
  void UpdateMember(AllianceCellMemberPresenter& row, int index) override;
  void InitPosition(int position);
  void ShowEndTimeCurrentTournament(std::int64_t secondsLeft);
  void InitCurrentMilestone();
  void ShowMilestoneProgressBarInfo(int contributed, int maxValue);
  Routine AnimateTrophies(int start, int end);
  void ShowMilestonesPopup() { OnShowMilestonesPopupEvent(); }

  Ref<SceneObject> _season;
  Ref<Label> _nameSeasonLabel, _endSeasonLabel, _gemsRewardLabel, _positionLabel, _nextMilestoneLabel;
  /// For the first three places.
  std::vector<Ref<SceneObject>> _positions;
  Ref<Picture> _tournamentIcon, _tournamentIconComingSoon;
  Ref<SceneObject> _currentMilestone, _animationNewMilestoneReached;
  Ref<Engine::ProgressBar> _milestoneProgressBar;
  Ref<Label> _progressLabel;

  TournamentPtr _data;
  /// As it is shown, while it is being counted down.
  std::optional<std::int64_t> _secondsToFinishSeason;

  BOOST_DESCRIBE_CLASS(AllianceViewTournamentPresenter, (AllianceViewMemberPresenter),
                       (InitTrophiesMilestoneAnimation), (),
                       (_season, _nameSeasonLabel, _endSeasonLabel, _gemsRewardLabel, _positionLabel,
                        _nextMilestoneLabel, _positions, _tournamentIcon, _tournamentIconComingSoon,
                        _currentMilestone, _animationNewMilestoneReached, _milestoneProgressBar,
                        _progressLabel, ShowMilestonesPopup))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::AllianceViewTournamentPresenter;
}
