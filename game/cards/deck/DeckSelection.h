#pragma once

#include "game/cards/deck/DeckViewPresenter.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {

/// The card that the player has chosen in the deck editor, and its way into a slot by a tap or a drag.
///
/// A floating copy stands in for the chosen widget, in front of the grid's window. A second one carries the
/// card that it replaces back to the grid.
class DeckSelection final : public Component {
 public:
  void Init();

  /// Places the selected card if the tapped widget is a slot for it; else selects that one, or drops it.
  void OnCardTouch(UnitCardViewPresenter& widget);
  void OnDragStart(const Events::CardDragStart& e);
  void OnDragOverContainer(const Events::CardDragOverContainer& e);
  void OnDragDropRelease(const Events::CardDragEnd& e);

  /// A tap beside all cards, or a scroll, drops the selected one, unless that is on its way.
  void OnGroundTouch();
  /// Between the deck's slots: a finger that missed one keeps the card that it was to take.
  void OnPaperTouch();
  void DeSelectCard();
  /// Also lets all cards take touches again.
  void Reset();
  void UpdateFloatingCard();
  /// Scrolls the grid until the selected card is in sight as a whole.
  void MoveSelectedCellToBeShown();

  bool StandsInFor(const UnitCardViewPresenter& widget) const { return _selectedCell.Get() == &widget; }
  /// While a card is dragged or on its way, the others take no touches.
  bool IsBusy() const { return _state != State::Idle; }
  bool HasCard() const { return _selectedCell || IsBusy(); }

  /// The floating copy scrolls with the grid.
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  enum class State { Idle, Dragging, Settling };

  DeckViewPresenter& GetDeck() const { return *Engine::Require(Get<DeckViewPresenter>()); }
  /// Puts the floating copy in the widget's place, still hidden.
  void TakePlaceOf(UnitCardViewPresenter& widget);
  void SelectCardClicked(UnitCardViewPresenter& widget);
  /// Hints at the row of slots that takes the selected card.
  void ShowSelectionEffects(bool show);
  /// They shake. In a full row, a sign on each card says that it would be swapped.
  void ShowTargets(DeckSlotType row, bool isShown);
  /// The slot's widget, if the selected card may go there.
  UnitCardViewPresenter* FindTarget(const SceneObject* slot) const;
  /// All others go back to their size.
  void ScaleSlotUp(SceneObject* slot);
  Routine Place(Ref<UnitCardViewPresenter> slot, bool isDragged);
  Routine ReturnDraggedCardToOrigin();
  void SetState(State state);

  Ref<SceneObject> _panelSelectedUnit;
  Ref<SceneObject> _panelReturnSelectedUnit;
  Ref<SceneObject> _infoSelectedCard;
  Ref<SceneObject> _infoSelectedDefense;

  Ref<UnitCardViewPresenter> _selectedCell;
  Ref<UnitCardViewPresenter> _floating;
  Ref<UnitCardViewPresenter> _returning;
  Ref<SceneObject> _currentSlotDragged;
  State _state = State::Idle;

  BOOST_DESCRIBE_CLASS(DeckSelection, (), (OnGroundTouch, OnPaperTouch), (),
                       (_panelSelectedUnit, _panelReturnSelectedUnit, _infoSelectedCard,
                        _infoSelectedDefense))
};

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
