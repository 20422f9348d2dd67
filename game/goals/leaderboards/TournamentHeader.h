#pragma once

#include "engine/scene/SceneObject.h"
#include "game/goals/leaderboards/Leaderboard.h"
#include "game/utils/EngineNames.h"

namespace KT::Leaderboards {

/// Beside a ranking: the tournament for which it counts, and the best three of the one before.
class TournamentHeader final : public Component {
 public:
  /// For the players' or the alliances' tab. The ranking is null until it has come.
  void Show(TabType tabType, const std::string& tournamentName, const Leaderboard* ranking);
  void ShowTimeLeft(std::int64_t seconds);

 private:
  void OnWake() override;
  void ShowPodium(const Leaderboard& ranking);

  /// The season's part, and the one for the time between seasons.
  Ref<SceneObject> _tournamentActiveObject;
  Ref<SceneObject> _tournamentCommingObject;
  Ref<Picture> _tournamentTexture;
  Ref<Label> _headingLabel;
  Ref<Label> _currentTournamentTitleLabel;
  Ref<Label> _currentTournamentTimeEndLabel;
  Ref<Label> _infoLabel;
  Ref<SceneObject> _currentTournamentRewardsObject;
  Ref<SceneObject> _podium;
  Ref<Label> _previousTournamentTitleLabel;
  /// From the first to the third.
  std::vector<Ref<Label>> _nameLabels;
  std::vector<Ref<Picture>> _flagTextures;
  std::int64_t _shownSeconds = -1;

  BOOST_DESCRIBE_CLASS(TournamentHeader, (), (), (),
                       (_tournamentActiveObject, _tournamentCommingObject, _tournamentTexture, _headingLabel,
                        _currentTournamentTitleLabel, _currentTournamentTimeEndLabel, _infoLabel,
                        _currentTournamentRewardsObject, _podium, _previousTournamentTitleLabel, _nameLabels,
                        _flagTextures))
};

}  // namespace KT::Leaderboards
