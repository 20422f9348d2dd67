#pragma once

#include "game/ui/popups/PopupViewController.h"

namespace KT::Model::Game::Leagues {
struct LeagueRankingModel;
}

namespace KT::Common::UI::Popups::Controllers {

/// Announces the chest for a step of the ladder. Only its button closes it, and the callback opens the chest.
class PopupRewardChestController final : public PopupViewController {
 public:
  PopupRewardChestController(Callback<void()> callbackOpenChest,
                             const Model::Game::Leagues::LeagueRankingModel& step);
  void ShowView() override;

 private:
  void HandleExitButtonClicked() override;

  Callback<void()> _callbackOpenChest;
  const Model::Game::Leagues::LeagueRankingModel& _leagueRankingModel;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupRewardChestController;
}
