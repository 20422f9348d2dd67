#pragma once

#include "engine/ui/text/Label.h"
#include "engine/ui/widgets/Picture.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Model::Game::Season {
struct MilestoneReward;
struct SeasonMilestonesModel;
}  // namespace KT::Model::Game::Season

namespace KT::BuildMap::UI::Alliance::Presenters {

inline constexpr char kallianceTournamentTexture[] = "gr-alliance-tournament";

/// One reward of a milestone.
class MilestoneRewardItemViewPresenter final : public BaseViewPresenter {
 public:
  /// With a check mark, if the alliance's best score reaches the milestone's.
  void Init(const Model::Game::Season::MilestoneReward& milestoneReward, int trophiesMilestone,
            int maxTrophiesWon);

 private:
  Ref<Picture> _rewardIcon;
  Ref<Label> _descriptionLabel;
  Ref<SceneObject> _checkSprite;

  BOOST_DESCRIBE_CLASS(MilestoneRewardItemViewPresenter, (BaseViewPresenter), (), (),
                       (_rewardIcon, _descriptionLabel, _checkSprite))
};

/// A milestone of the alliances' season: the trophies that it takes, and its rewards.
class MilestonesitemViewPresenter final : public BaseViewPresenter {
 public:
  /// Adds one to a parent, filled and shown.
  static MilestonesitemViewPresenter& Create(SceneObject& parent,
                                             const Model::Game::Season::SeasonMilestonesModel& milestone,
                                             int maxTrophiesWon, bool showsTrophies);

 private:
  void Init(const Model::Game::Season::SeasonMilestonesModel& milestone, int maxTrophiesWon,
            bool showsTrophies);

  Ref<SceneObject> _grid;
  Ref<Picture> _tournamentIcon;
  Ref<SceneObject> _trophiesGroup, _plus;
  Ref<Label> _trophiesNeededLabel;

  BOOST_DESCRIBE_CLASS(MilestonesitemViewPresenter, (BaseViewPresenter), (), (),
                       (_grid, _tournamentIcon, _trophiesGroup, _plus, _trophiesNeededLabel))
};

}  // namespace KT::BuildMap::UI::Alliance::Presenters

namespace KT {
using BuildMap::UI::Alliance::Presenters::MilestonesitemViewPresenter;
}
