#pragma once

#include "engine/ui/widgets/Panel.h"
#include "game/ui/bars/ValueIncreasers.h"
#include "game/ui/cards/UnitCardViewPresenter.h"
#include "game/ui/cards/VuzazozuzarDetailStatPresenter.h"

namespace Engine {
class Viewport;
}

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

/// A card's texts and stats, and what it takes to get it or to raise its level. The stage shows through a
/// gap.
class VuzazozuzarDragonDetailViewPresenter : public BaseViewPresenter {
 public:
  using CardStates = CardHelper::CardStates;

  Event<> NextDragonButtonTouch;
  Event<> PrevDragonButtonTouch;
  Event<> BackButtonTouch;
  Event<> CloseButtonTouch;
  Event<> DragonPointsTouch;
  Event<> ShopCoinsButtonTouch;
  Event<> ShopButtonTouch;
  Event<> OpenChestShopTouch;
  Event<> EvolveButtonTouch;

  void InitData(SharedCard currentUnit);
  /// The dragons that the card brings into a battle, for the stats that name them.
  void SetChildrenData(SharedCards childrenUnits) { _unitChildrenElementData = std::move(childrenUnits); }
  void SetViewport(Engine::Viewport& viewport) const;
  void SetIsLoading(bool isLoading);

  /// Shows the view, with all but the buttons.
  void ShowCard();
  /// The box that fits the card's state.
  virtual void ShowButtons();
  /// The copies that the player has now.
  void ShowProgress();
  /// The button to the shop; it is only there for a card that lacks copies.
  void EnableBuyCards(bool areInShop);
  /// Shows the card at its new level.
  void DoLevelUp();
  void ReloadStatsInfo(bool showTournamentLevel);
  bool ShowsTournamentLevel() const { return _tournamentShown->IsActive(); }

  // ---- gold and gems ----

  /// The counters count to what the player has.
  void UpdateResources();
  /// Notes the layer and depth that the next two restore.
  void InitResourceBarParameters();
  void RestoreDepthResourceBar();
  void RestoreLayerResourceBar();
  /// Null where the template has none.
  Panel* GetPanelResources() const { return _panelResources.Get(); }

  const SharedCard& GetUnitCardData() const { return _unitCardData; }
  std::vector<VuzazozuzarDetailStatPresenter*> GetStats() const;
  const std::string& GetUnitName() const { return _unitName->GetText(); }
  /// The place of the boxes and the upgrade button.
  Widget& GetContainerAllStates() const { return *Engine::Require(_containerAllStates->Get<Widget>()); }
  /// For the tooltip of one of several things in a row: the last ones are near the screen's edge.
  static Vector3 GetSpikeDisplacement(int count, int index);
  SceneObject* GetBackButton() const { return _backBtn.Get(); }
  SceneObject* GetTryToUpgradeButton() const { return _tryToUpgradeBtn.Get(); }

 protected:
  /// The key of what kind of dragon, spell or tower it is.
  virtual std::string GetTypeKey() const = 0;
  virtual const char* GetKeyUnlockByLeague() const;
  /// Says what unlocks the card.
  virtual void ShowLocked();
  void AwakeEngineMsg() override;

  const Model::User::UnitBaseModel& GetModel() const { return *Engine::Require(_unitCardData->UnitModel); }

  Ref<SceneObject> _containerNotDiscovered;

 private:
  void OnNextDragonButtonTouch() { Press(NextDragonButtonTouch); }
  void OnPrevDragonButtonTouch() { Press(PrevDragonButtonTouch); }
  void OnBackButtonTouch() { Press(BackButtonTouch, "Exit"); }
  void OnCloseButtonTouch() { Press(CloseButtonTouch, "Exit"); }
  void OnDragonPointsTouch() { Press(DragonPointsTouch); }
  void OnShopCoinsButtonTouch() { Press(ShopCoinsButtonTouch); }
  void OnShopButtonTouch() { Press(ShopButtonTouch); }
  void OnGoChestShop() { Press(OpenChestShopTouch); }
  void OnEvolveButtonTouch() { Press(EvolveButtonTouch); }
  void OnShowTournamentLevels();
  void OnHideTournamentLevelsButtonTouch();
  void OnButtonDisabledClicked();
  static void Press(const Event<>& event, const char* sound = "Default");

  void SetCardInfoBar();
  void ShowUpgradeButton();
  /// By whether the player has the gold for the next level.
  void TintPrice();
  void ShowStatsInfo(bool tournamentLevel);
  int GetTournamentLevel() const;

  Ref<Label> _unitDescription;
  Ref<Label> _unitName;
  Ref<Label> _unitType;
  Ref<Label> _unitRarity;
  Ref<Sprite> _rarityBg;
  /// The rows are its children.
  Ref<SceneObject> _stats;
  Ref<SceneObject> _containerAllStates;
  Ref<SceneObject> _containerMaxLevelReached;
  Ref<SceneObject> _containerLockedByLeague;
  Ref<SceneObject> _containerEvolve;
  Ref<SceneObject> _containerXP;
  Ref<SceneObject> _tournamentGrp;
  Ref<SceneObject> _tournamentShown;
  Ref<Label> _lockedByLeagueLbl;
  Ref<Label> _trophiesRequiredLbl;
  Ref<SceneObject> _tryToUpgradeBtn;
  Ref<SceneObject> _tryToUpgradeBtnDisabled;
  Ref<Label> _costEvolveLbl;
  Ref<Label> _costEvolveLblDisabled;
  Ref<Label> _infoXPValue;
  Ref<DragonProgressBar> _evolveUnitProgressBar;
  Ref<SceneObject> _backBtn;
  Ref<SceneObject> _cardAnchorPoint;
  Ref<SceneObject> _topLeftAnchor;
  Ref<SceneObject> _bottomRightAnchor;
  OptionalRef<Panel> _panelResources;
  OptionalRef<UILabelValueIncreaser> _gemsLbl;
  OptionalRef<UILabelValueIncreaser> _goldLbl;
  OptionalRef<SceneObject> _spriteLoading;

  SharedCard _unitCardData;
  SharedCards _unitChildrenElementData;
  CardStates _currentUnitState = CardStates::None;
  Ref<UnitCardViewPresenter> _card2D;
  int _originalLayerResourceBar = 0;
  int _originalDepthResourceBar = 0;

  BOOST_DESCRIBE_CLASS(VuzazozuzarDragonDetailViewPresenter, (BaseViewPresenter), (),
                       (_containerNotDiscovered),
                       (_unitDescription, _unitName, _unitType, _unitRarity, _rarityBg, _stats,
                        _containerAllStates, _containerMaxLevelReached, _containerLockedByLeague,
                        _containerEvolve, _containerXP, _tournamentGrp, _tournamentShown, _lockedByLeagueLbl,
                        _trophiesRequiredLbl, _tryToUpgradeBtn, _tryToUpgradeBtnDisabled, _costEvolveLbl,
                        _costEvolveLblDisabled, _infoXPValue, _evolveUnitProgressBar, _backBtn,
                        _cardAnchorPoint, _topLeftAnchor, _bottomRightAnchor, _panelResources, _gemsLbl,
                        _goldLbl, _spriteLoading, OnNextDragonButtonTouch, OnPrevDragonButtonTouch,
                        OnBackButtonTouch, OnShopCoinsButtonTouch, OnShopButtonTouch, OnCloseButtonTouch,
                        OnDragonPointsTouch, OnGoChestShop, OnEvolveButtonTouch, OnShowTournamentLevels,
                        OnHideTournamentLevelsButtonTouch, OnButtonDisabledClicked))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters

namespace KT {
using BuildMap::UI::Vuzazozuzar::Presenters::VuzazozuzarDragonDetailViewPresenter;
}
