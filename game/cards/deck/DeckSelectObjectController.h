#pragma once

#include "game/cards/deck/DeckViewController.h"

namespace KT {

/// An overlay for the deck editor that lifts one card out of the grid, and on "use" carries it to the deck
/// while the grid fades. Its template is "BuildMap/GUI/Deck/KTDeckFocus".
class DeckSelectObjectController final : public Component {
 public:
  using Body = BuildMap::UI::DragonCard::Presenters::UnitsBaseCardsViewPresenter;

  /// `cell` is the body of the grid's widget for that entry. It comes before all else.
  void SetInfo(int indexID, Body& cell, DeckViewController& deckViewController);
  void OnUse();
  void OnPlayerCancel();
  void HideCard(bool instant);

 private:
  void MoveGridToCenter(int index);
  void ShowCard();
  UIWrapGrid& GetGrid() const;

  Ref<SceneObject> _container;
  Ref<UnitCardViewPresenter> _unitCard;
  Ref<SceneObject> _blackBackground;
  Ref<SceneObject> _halfBlocker;
  Ref<SceneObject> _buttonsObj;
  Ref<SceneObject> _onUseObj;
  Ref<SceneObject> _placeToGo;
  /// Whether the grid scrolls the card to its middle, even beyond its ends.
  bool _center = false;
  Ref<Body> _cell;
  Ref<DeckViewController> _deckViewController;

  BOOST_DESCRIBE_CLASS(DeckSelectObjectController, (), (OnUse, OnPlayerCancel), (),
                       (_container, _unitCard, _blackBackground, _halfBlocker, _buttonsObj, _onUseObj,
                        _placeToGo, _center))
};

}  // namespace KT
