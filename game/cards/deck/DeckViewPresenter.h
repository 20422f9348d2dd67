#pragma once

#include "game/cards/CardGrid.h"
#include "game/cards/CardOrder.h"
#include "game/events/Dispatch.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

class DeckSelection;

/// The deck's eight cards and three towers, beside a grid of all other cards. Choosing one and putting it
/// into a slot is up to the `DeckSelection` on the same object.
class DeckViewPresenter final : public BaseViewPresenter {
 public:
  using UnitBaseModel = Model::User::UnitBaseModel;
  static inline const Vector3 kCardScale{0.82f, 0.82f, 1};

  Event<> BackButtonTouch;
  Event<> TrainingCampTouch;
  Event<> FilterTouch;

  /// The discovered cards come first in the grid, and stay hidden until each is revealed.
  void ShowDeck(SharedCards cardDiscovered, Callback<void()> callback);
  /// Lists the cards anew, and drops the selection.
  void RefreshView();
  /// Fills slots and grid from the present list.
  void ShowElements();
  void OnFrame() override;
  /// After a level-up.
  void UpdateCardsInfo();
  void ShowAverageCost();

  void SetIgnoreInput(bool ignores);
  /// A tutorial holds the grid still.
  void SetIsScrollLocked(bool isLocked);

  // ---- revealing new cards ----

  /// Null where the card has no hidden widget.
  SceneObject* ShowDiscoveredCard(const UnitCardData& unitcardData);
  void CleanDiscoveredCards();
  bool IsRevealingCards() const { return !_cardDiscovered.empty(); }
  /// The card that the editor is opened for. Its widget is remembered, for `RefreshCardSummon` to show.
  void AddCardToDiscover(const UnitBaseModel* model) { _unitDiscoveredModel = model; }
  UnitCardViewPresenter* GetUnitDiscovered() const { return _unitDiscoveredPresenter.Get(); }
  void RefreshCardSummon();
  /// Nothing happens for a card that the grid doesn't list.
  void ScrollToUnlockCard(const UnitBaseModel* unitBaseModel, Callback<void()> callback, float scrollTime);
  /// Zero where the card has no widget now.
  Vector3 GetPositionUnlockedCard(const UnitBaseModel* model) const;
  /// A widget of its own below the presenter; null for a card that the grid doesn't list.
  SceneObject* CopyCard(const UnitBaseModel* model);
  void DisableDrag();

  // ---- its parts ----

  DeckSelection& GetSelection() const;
  UIWrapGrid& GetWrapGrid() const { return *_wrapGrid.Get(); }
  /// Each stands below the object of its slot.
  const std::vector<Ref<UnitCardViewPresenter>>& GetSlotWidgets(DeckSlotType type) const {
    return type == DeckSlotType::Defense ? _deckDefenses : _deckCards;
  }
  /// The card takes the place of the entry at that index.
  void ReplaceEntry(int index, SharedCard card);
  void OnInitializeCard(SceneObject& elementGO, int index);
  SceneObject* GetDragonCard(int idx) const { return _wrapGrid->GetRealElementForIndex(idx); }
  SceneObject* GetFirstFreeSlot() const;
  SceneObject* GetBackButton() const { return _backButtonObj.Get(); }

 private:
  void OnBackButtonTouch();
  void OnTrainingCampTouch();
  void OnFilterTouch();
  void OnInfoButtonTouch();

  void SetCurrentDeck();
  void ChangeFilterButton(DeckSortType sort);
  void UpdateScrolling();
  void FillGrid();
  Routine AnnounceReload();

  Ref<SceneObject> _backButtonObj;
  Ref<SceneObject> _infoButtonObj;
  Ref<Label> _averageDeckCostLabel;
  Ref<Label> _labelDiscoveredCards;
  Ref<Label> _buttonFilterLabel;
  Ref<UIWrapGrid> _wrapGrid;
  // Their children are the slots.
  Ref<SceneObject> _defensesSlots;
  Ref<SceneObject> _cardsSlots;

  SharedCards _unitList;
  SharedCards _cardDiscovered;
  std::vector<Ref<UnitCardViewPresenter>> _deckDefenses;
  std::vector<Ref<UnitCardViewPresenter>> _deckCards;
  std::vector<const UnitBaseModel*> _hiddenModels;
  const UnitBaseModel* _unitDiscoveredModel = nullptr;
  Ref<UnitCardViewPresenter> _unitDiscoveredPresenter;
  bool _needForceRefresh = false;
  bool _isScreenNew = false;
  bool _ignoreInput = false;
  bool _isScrollLocked = false;

  BOOST_DESCRIBE_CLASS(DeckViewPresenter, (BaseViewPresenter), (), (),
                       (_backButtonObj, _infoButtonObj, _averageDeckCostLabel, _labelDiscoveredCards,
                        _buttonFilterLabel, _wrapGrid, _defensesSlots, _cardsSlots, OnBackButtonTouch,
                        OnTrainingCampTouch, OnFilterTouch, OnInfoButtonTouch))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters

namespace KT {
using BuildMap::UI::Vuzazozuzar::Presenters::DeckViewPresenter;
}
