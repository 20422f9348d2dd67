#pragma once

#include "game/hud/HudScreens.h"
#include "game/rewards/bar/ChestFlights.h"
#include "game/rewards/opening/ChestOpening.h"
#include "game/ui/views/BaseViewController.h"

namespace KT::BuildMap::UI::Leagues {

class BattleChestButtonViewPresenter;
class BattleChestViewPresenter;

/// The player's chests, at the foot of the map and of the leagues screen, which share one bar. A tap opens a
/// chest, offers to unlock it, or says why it has to wait.
class BattleChestViewController final : public BaseViewController, public HUD::IChestBar {
 public:
  enum class Type : int { LeagueNReaguards, MainHud };

  BattleChestViewController();

  /// Counts from the next refresh on.
  void Init(Type type) { _type = type; }
  void ShowView() override;
  void HideView() override { BaseViewController::HideView(); }
  // These refresh it, and make its view where that is gone.
  void ShowUpdated() override;
  void ShowUpdatedWithoutTransition();
  void ReturnToMainHud() override;
  // The view stays.
  void HideUpdated() override;
  void OpenMysteryChest() override;
  void OpenDragonChest() override;
  void HideUpdatedWithoutTransition();
  void ActivatePresenter(bool activate);

  /// The chest that was just won has no button until this brings it in. False where there is none.
  bool BringInNewChest(const ChestArrival& arrival);
  void PlayAnimationDragonChest(const FlagFlight& flight);

  BaseViewPresenter* GetPresenter() const override;
  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;
  /// The first chest in a slot, or null.
  SceneObject* GetViewElementChest() const;

 private:
  using Chest = ChestUtils::Chest;

  void InitViewData() override;
  void CleanViewData() override;
  /// Makes the buttons anew.
  void Refresh();
  /// Lets the buttons that are there show how their chests stand.
  void UpdateChestsState();
  /// Null for a chest without a slot.
  BattleChestButtonViewPresenter* CreateButton(const Chest& chest);
  ChestUtils::OpenedFrom GetOrigin() const;

  void OnChestClicked(const Chest& chest);
  void OnAllianceChestButtonClicked();
  void OpenAllianceGift();
  /// Whether nothing covers the chests.
  bool IsInFront() const;
  void Open(const Chest& chest, int withGems);
  void OnOpeningStarted();
  void OnOpeningEnded();

  Type _type = Type::MainHud;
  Ref<BattleChestViewPresenter> _viewPresenter;
  std::vector<Ref<BattleChestButtonViewPresenter>> _buttons;
  bool _isOpeningAllianceChest = false;
};

}  // namespace KT::BuildMap::UI::Leagues

namespace KT {
using BuildMap::UI::Leagues::BattleChestViewController;
}
