#pragma once

#include "framework/core/Error.h"
#include "game/social/screen/AllianceContentController.h"

namespace KT::BuildMap::UI::Alliance::Presenters {
class AllianceViewLobbyPresenter;
}

namespace KT::BuildMap::UI::Alliance::Controllers {

/// The tab of the player's own alliance. When a chest's time is over, it has the backend hand it out.
class AllianceLobbyController final : public AllianceContentController {
 public:
  AllianceLobbyController(AllianceViewController& screen, Presenters::AllianceViewLobbyPresenter& presenter);

  void ReloadData() override { Reload(false); }
  void HideContent() override;
  void RegisterListeners() override;
  void UnregisterListeners() override;

  /// A member has come or gone.
  void ReloadContributions();

 private:
  using Error = Quarrow::Base::Error;

  /// After the end of a chest, a missing one isn't asked for again at once.
  void Reload(bool isReloadAfterEmptyChest);
  void OnReloadAfterEmptyChest(const Error& error);
  void ReloadLobbyScreen(const Error& error);
  void ReloadScreen();

  Presenters::AllianceViewLobbyPresenter& _presenter;
};

}  // namespace KT::BuildMap::UI::Alliance::Controllers

namespace KT {
using BuildMap::UI::Alliance::Controllers::AllianceLobbyController;
}
