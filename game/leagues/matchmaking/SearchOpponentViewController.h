#pragma once

#include "game/ui/views/BaseViewController.h"

namespace KT::Model::Game::Leagues {
struct MatchMakingCountdownLeagueModel;
}

namespace KT::BuildMap::UI::Leagues {

class SearchOpponentViewPresenter;

/// What is seen while the matchmaker looks for an opponent. It keeps the device's screen on.
class SearchOpponentViewController final : public BaseViewController {
 public:
  Event<> CancelAction;

  void ShowView() override;
  void ShowEstimatedTime(int seconds, const Model::Game::Leagues::MatchMakingCountdownLeagueModel* tuning);

 private:
  void InitViewData() override;
  void CleanViewData() override;
  void OnCancelButtonClicked();

  Ref<SearchOpponentViewPresenter> _viewPresenter;
};

}  // namespace KT::BuildMap::UI::Leagues
