#pragma once

#include "game/hud/DetailOpener.h"
#include "game/ui/views/BackAction.h"

namespace KT::Common::Events {
struct CardSelected;
struct CollectChestEvent;
}  // namespace KT::Common::Events

namespace KT::BuildMap::UI::Leagues {

class BattleChestViewController;
class LeagueNRewardsViewPresenter;
class OpponentSearch;

/// The screen from which battles start: the ladder of leagues, the chests, the battle button and the deck.
/// Whenever it opens, it first shows what the last battle has left to show: prizes, and a change of league.
///
/// One lives with the map's HUD, whose chest bar it borrows while it is shown.
class LeagueNRewardsViewController final : public DetailOpener {
 public:
  /// The back button has closed the screen.
  Event<> BackAction;

  explicit LeagueNRewardsViewController(std::shared_ptr<BattleChestViewController> chestBar)
      : _chestBar(std::move(chestBar)) {}

  void ShowView() override;
  void HideView() override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  bool IsBlocking3dView() const override { return true; }

 private:
  void InitViewData() override;
  void CleanViewData() override;
  void ListenToPlayer();
  SceneObject* GetViewObject() const override;
  void RegisterListeners(Watched& guard) override;
  void UpdateCards() override;
  /// The chest bar comes and goes with the view.
  void SetIsInSight(bool isInSight) override;
  /// Takes the chest bar over from the map's HUD, too.
  void CoverMap();
  /// Closes the screen for another one, which keeps the HUD hidden.
  void Leave();

  void OnBackButtonClicked();
  void OnBattleButtonTouch();
  void OnEditDeckButtonClicked();
  void OnGemsButtonClicked();
  void OnCollectionCardTouch(const Events::CardSelected& event);
  void OnCollectChest(const Events::CollectChestEvent& event);
  void UpdateResources();

  // What a battle has left to show.
  static bool IsLeagueAnimationPending();
  void PerformAnimations();
  Routine ShowAnimationsIfNeeded();
  Routine ShowPrizes(Ref<SceneObject> origin);
  void FinishAnimation();
  void ChangeLeague();
  void OnNextLeagueButtonEvent();
  void OnLadderSettled();
  void OnLeagueUnlocked();
  void GetRewardIfNeeded();

  std::shared_ptr<BattleChestViewController> _chestBar;
  std::shared_ptr<OpponentSearch> _search;
  Ref<LeagueNRewardsViewPresenter> _viewPresenter;
  KT::BackAction _backKey;
  /// Guards listeners.
  std::unique_ptr<Watched> _listening;
  bool _keepsHudHidden = false;
};

}  // namespace KT::BuildMap::UI::Leagues

namespace KT {
using BuildMap::UI::Leagues::LeagueNRewardsViewController;
}
