#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/widgets/Picture.h"
#include "game/utils/EngineNames.h"

namespace KT::Leagues {

class TrainingLeagueRankingViewPresenter;

/// The training league while the main tutorial runs: a bar that grows from battle to battle, with a milestone
/// for each.
class BegginersLeagueController final : public Component {
 public:
  void StartMilestones();
  /// Where the prize of the last battle starts its flight; null before the first one.
  SceneObject* GetAnimationOrigin() const;

 private:
  /// In battles, of which the first stands at the bar's beginning and the last at its end.
  void SetProgress(float played, int battles);
  Routine GrowProgress(int played, int battles);

  Ref<Engine::Picture> _arena;
  Ref<Label> _leagueName;
  Ref<Sprite> _progressBarFill;
  Ref<SceneObject> _milestoneGrid;

  int _fullWidth = 0;
  Ref<TrainingLeagueRankingViewPresenter> _currentMilestone;

  BOOST_DESCRIBE_CLASS(BegginersLeagueController, (), (), (),
                       (_arena, _leagueName, _progressBarFill, _milestoneGrid))
};

}  // namespace KT::Leagues
