#pragma once

#include "game/battle/net/live/LiveBattleInterfaces.h"
#include "game/utils/Service.h"

namespace KT::Common::Services {

/// Shows what a battle's network has to say: the sign in the corner, errors, and the progress of loading.
class ConnectionScreens final : public ::Game::Network::Controllers::IConnectionScreens {
 public:
  void PrepareForBattle() override;
  void RenewIndicator() override;
  bool IsIndicatorShown() const override;
  void ShowConnectedIcon() override;
  void ShowNotConnectedIcon(bool showErrorMessageIfTimesOut) override;
  void ShowError(const ErrorPopup& popup) override;
  void ReturnToLeagues() override;
  void SetLoadingProgress(const std::string& text, float progress) override;

 private:
  Provided<IConnectionScreens> _provided{this};
};

}  // namespace KT::Common::Services
