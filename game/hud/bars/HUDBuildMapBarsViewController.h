#pragma once

#include "game/events/ProgressEvents.h"
#include "game/hud/bars/HUDBuildMapBarsViewPresenter.h"

namespace KT::BuildMap::UI::HUD::Controllers {

/// Keeps the HUD's counters and the experience panel up to date. On a visited island they stand still.
class HUDBuildMapBarsViewController final : public Watched {
 public:
  HUDBuildMapBarsViewController(Model::User::UserData& userData, bool isVisitingOtherPlayers);
  /// Destroys the view.
  void Kill();

  void Show();
  void ShowWithoutTransition();
  void Hide() { _presenter->Hide(); }
  void HideWithoutTransition() { _presenter->HideWithoutTransition(); }
  void CollectEffect(Model::Game::Resource::Type type) { _presenter->CollectEffect(type); }

 private:
  using Tip = HUDBuildMapBarsViewPresenter::Tip;

  void ListenToThePlayer();
  void OnResourceUpdate(const KT::Common::Events::ResourceUpdateEvent& e);
  void OnXPUpdate(const KT::Common::Events::XPUpdateEvent& e);
  void OnTooltipRequested(Tip tip);
  int GetGoldPerHour() const;

  Model::User::UserData& _userData;
  bool _isVisitingOtherPlayers;
  Ref<HUDBuildMapBarsViewPresenter> _presenter;
};

}  // namespace KT::BuildMap::UI::HUD::Controllers
