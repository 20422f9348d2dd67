#pragma once

#include "framework/services/rating/IAppRater.h"
#include "game/popups/rate/RatePopupController.h"

namespace KT::Common::UI::Popups::Controllers {

/// Asks the player to rate the game, after a run of victories that ended with one. `KTAppRater` decides
/// when, and how often.
class PopupRateViewQueryController final : public RatePopupController, public Quarrow::Rating::IAppRaterGUI {
 public:
  PopupRateViewQueryController();
  /// Has the app rater ask through this popup. Not for constructors.
  void RegisterAtRater();

  /// The player has come back to the map, which is a chance to ask.
  void TryToShowViewAutomatically();
  /// The player has asked for it, and goes straight to the store.
  void ShowViewManually();
  void ShowView() override;

  bool Show(bool showLaterButton) override;
  void SetAppRater(Quarrow::Rating::IAppRater*) override {}

 private:
  bool AreConditionSuccessFulToShowRate() const;
  void OnRateButtonClicked();

  // Victories before the first question, and between later ones.
  int _victoriesUntilPromptNoRateFirstTime;
  int _victoriesUntilPromptNoRateNextTimes;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupRateViewQueryController;
}
