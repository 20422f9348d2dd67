#pragma once

#include "game/hud/HudScreens.h"
#include "game/hud/bottom/ButtonData.h"

namespace KT::BuildMap::UI::HUD::Presenters {
class BottomPanelViewPresenter;
}

namespace KT::BuildMap::UI::HUD::Controllers {

/// Runs the HUD's bottom bar. Whenever that comes to rest with nothing over the map, it is the moment for
/// whatever has waited: a bought chest that wasn't opened, or the next tutorial.
class BottomPanelViewController final : public BaseViewController {
 public:
  BottomPanelViewController(Model::User::UserData& userData, bool isVisitingOtherPlayers);
  void Uninitialize();
  Presenters::BottomPanelViewPresenter* GetViewPresenter() const { return _viewPresenter.Get(); }
  const BottomScreens& GetScreens() const { return *_screens; }

  /// One that is shown already refreshes its chests.
  void ShowViewWithoutTransition();
  void HideView() override;
  /// Full screens clear it while they lie over the map.
  bool CanShowTutorials() const { return _canShowTutorials; }
  void SetCanShowTutorials(bool canShow) { _canShowTutorials = canShow; }

  // ---- the selected building ----

  void ShowButtons(ButtonDataList buttonData, SelectedBuilding building,
                   std::optional<BuildingProgress> progress = {});
  void HideButtons();
  void UpdateResourceBarData(std::int64_t startTS, float startProgress, std::int64_t endTS);
  /// Those that were last shown, from the left.
  const ButtonDataList& GetCurrentButtons() const { return _currentButtons; }

  // ---- what it opens ----

  void ShowBattleChest();
  /// Hidden chests stay deaf.
  void SetAreChestsTouchable(bool areTouchable);
  void OpenLeagues();
  std::shared_ptr<BaseViewController> OpenLeagueWithDetail(const Model::User::UnitBaseModel* unit,
                                                           OpenedDetailViewFrom from);
  void CheckOpenScreenAfterComingFromBattle();
  /// Celebrates a tier that the alliance has reached since the player last looked.
  void OnTryToShowAllianceLevelUp();

  SceneObject* GetViewElement(UIElementType type, const Quarrow::Attributes::AttrDic* data) override;

 private:
  void InitViewData() override;
  void CleanViewData() override { _whileShown.reset(); }
  void WireButtons();
  void RefreshSpinner();
  void ApplyGameFunctionalityConfiguration();
  void ShowRestingButtons();
  void RefreshChestBar();
  void SetIsChestBarShown(bool isShown);

  /// Nothing lies over the map, and no sequence plays on it.
  bool IsMapAtRest() const;
  void TryToStartTutorials(bool staysFromTutorial);
  std::shared_ptr<Model::User::Chests::ChestInstance> FindPendingShopChest() const;
  void AwaitPendingShopChest();
  void OpenPendingShopChest();
  void SetIsHudShown(bool isShown);
  void SetIsRightColumnActive(bool isActive);

  void OpenShop();
  void OpenAlliances();

  Model::User::UserData& _userData;
  bool _isVisitingOtherPlayers;
  Ref<Presenters::BottomPanelViewPresenter> _viewPresenter;
  std::optional<BottomScreens> _screens;
  ButtonDataList _currentButtons;
  bool _visibleButtons = false;
  bool _canShowTutorials = true;
  // Guards of the listeners: until `Uninitialize`, and while it is shown.
  std::unique_ptr<Watched> _listening = std::make_unique<Watched>();
  std::unique_ptr<Watched> _whileShown;
};

}  // namespace KT::BuildMap::UI::HUD::Controllers
