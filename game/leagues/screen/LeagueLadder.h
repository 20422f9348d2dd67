#pragma once

#include "engine/scene/Component.h"
#include "engine/tween/Curve.h"
#include "game/leagues/ladder/LeagueViewPresenter.h"

namespace KT {
class UIWrapGrid;
}

namespace KT::BuildMap::UI::Leagues {

using KT::Leagues::LeagueModel;
using KT::Leagues::LeagueState;
using KT::Leagues::LeagueViewPresenter;

/// The leagues side by side, the training league first, with one of them in focus. It stands on a wrap grid,
/// so a few cells serve them all, and it plays the moves from one league to the next.
class LeagueLadder final : public Component {
 public:
  /// A promotion or demotion has come to rest, or there was none to play.
  Event<> Settled;
  /// A new league has been shown; this takes the place of `Settled`.
  Event<> Unlocked;

  /// Until the main tutorial is over, only the training league is seen. In turn, the neighbours of the league
  /// in focus follow it a frame after the other, so that a press is answered at once.
  void Show(const LeagueModel& focus, bool isInTurn);
  /// The state of a cell is that of its league against the one that the player has been shown to be in.
  LeagueState GetLeagueStateToShow(const LeagueModel& league, bool forcePromote) const;
  /// The cell of the league in focus; null where it has none.
  LeagueViewPresenter* GetFocusCell() const { return GetLeagueViewPresenter(*_focus); }
  /// While a finger or the paging moves the ladder.
  bool IsMoving() const;
  /// Scrolls there, unless the ladder is being dragged.
  void Select(const LeagueModel& league);
  void UpdateCards();

  // From the league in focus.
  void PromoteNextLeague(bool unlockLeague);
  void DemoteLeague();
  /// From the training league to the first one, by way of the top of the ladder, so that all are seen once.
  void DoFirstPromoteAnimation();

 private:
  UIWrapGrid& GetGrid() const;
  int FindIndexInList(const LeagueModel& league) const;
  int GetLastIndex() const { return static_cast<int>(_leagues.size()) - 1; }
  LeagueViewPresenter* GetLeagueViewPresenter(const LeagueModel& league) const;
  KT::Leagues::NormalLeagueController* GetPage(const LeagueModel& league) const;

  void CreateCells();
  void StartPaging();
  void OnInitializeCard(SceneObject& item, int index);
  void MoveTo(int index, float seconds, Callback<void()> arrived = {}, bool wantDelay = false,
              Engine::Easing ease = Engine::Ease::InOutCubic);
  /// Moves the player's league as well.
  void TravelTo(const LeagueModel& league, float seconds, bool unlockLeague);
  Routine ShowAllLeagues();

  float _timeToShowAllLeagues = 10;
  float _timeToCenterCell = 0.5f;
  Engine::Easing _scrollAnimationCurve = Engine::Ease::OutCubic;

  std::vector<const LeagueModel*> _leagues;
  const LeagueModel* _focus = nullptr;
  const LeagueModel* _reference = nullptr;
  bool _showsTrainingOnly = false;
  bool _isFirstPromotion = false;

  BOOST_DESCRIBE_CLASS(LeagueLadder, (), (), (),
                       (_timeToShowAllLeagues, _timeToCenterCell, _scrollAnimationCurve))
};

}  // namespace KT::BuildMap::UI::Leagues
