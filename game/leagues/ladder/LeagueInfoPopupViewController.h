#pragma once

#include "game/ui/popups/PopupViewController.h"
#include "game/ui/views/BackAction.h"

namespace KT::Model::Game::Leagues {
struct LeagueModel;
}

namespace KT::BuildMap::UI::Leagues {

/// What a league gives: the cards in its chests, scrolls for victories, and how much members of an alliance
/// may ask for and give.
class LeagueInfoPopupViewController final : public PopupViewController {
 public:
  Event<> OnClose;

  LeagueInfoPopupViewController() : PopupViewController("BuildMap/GUI/Leagues/LeagueInfoPopup") {}
  void ShowWithLeague(const Model::Game::Leagues::LeagueModel& league);
  void HideView() override;

 private:
  BackAction _backAction;
};

}  // namespace KT::BuildMap::UI::Leagues
