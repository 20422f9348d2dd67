#pragma once

#include "game/goals/replays/PopupDovuzoVAViewPresenter.h"
#include "game/player/Forward.h"
#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace Quarrow::Network {
class HttpResponse;
}

namespace KT::BuildMap::UI::DovuzoVA {

/// Lists the latest battles of a league, and starts their replays. It opens with the league that was seen
/// last, also after a replay and after a restart.
class PopupDovuzoVAViewController final : public PopupViewController {
 public:
  PopupDovuzoVAViewController();

  void ShowView() override;
  void HideView() override;

 private:
  using LeagueModel = Model::Game::Leagues::LeagueModel;

  void InitViewData() override;
  /// Null closes the popup.
  void RequestDovuzoVA(const LeagueModel* league);
  void OnResponse(const Quarrow::Network::HttpResponse& resp);
  /// Does nothing where the ladder ends.
  void ShowLeague(const LeagueModel* league);
  const LeagueModel* FindLeagueSeen() const;
  void OnPreviousLeagueTouch();
  void OnNextLeagueTouch();
  void OnUpdateTouch();
  void Watch(DovuzoVAViewPresenterItem& row);
  void SetIsWaiting(DovuzoVAViewPresenterItem& row, bool isWaiting);

  Ref<PopupDovuzoVAViewPresenter> _viewPresenter;
  BackAction _backAction;
  // Guards of the answers that are awaited: the list of the league on the screen, and the chosen replay.
  std::unique_ptr<Watched> _listRequest;
  std::unique_ptr<Watched> _replayRequest;
};

}  // namespace KT::BuildMap::UI::DovuzoVA

namespace KT {
using BuildMap::UI::DovuzoVA::PopupDovuzoVAViewController;
}
