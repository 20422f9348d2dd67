#pragma once

#include "game/ui/cards/CardBodies.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {

/// A card, wherever the game shows one outside a battle:
///
///     UnitCardViewPresenter::Create(*_place, card, ShowType::Shop).SetIgnoreInput(true);
///
/// It is 132 by 168 around its object, and its bar reaches 34 further down. A tap raises `CardSelected`.
/// Lists use one for card after card; it makes a body for the card's kind, and keeps that while it fits.
class UnitCardViewPresenter final : public BaseViewPresenter {
 public:
  static constexpr int DeckSlotNotSetted = -1;

  /// Below the parent, hidden and without a card.
  static UnitCardViewPresenter& Create(SceneObject& parent);
  /// Set up and shown.
  static UnitCardViewPresenter& Create(SceneObject& parent, SharedCard unit, ShowType showType,
                                       bool showBar = false);

  /// It takes taps again. Whether it is shown stays as it is.
  void Setup(SharedCard unit, ShowType showType, bool showBar, int deckIndex = DeckSlotNotSetted,
             DeckSlotType slotType = DeckSlotType::None);
  /// The same without filling the body.
  void InitializeValues(SharedCard unit, ShowType showType, int deckIndex, DeckSlotType slotType);
  /// Draws the level, the bar and the button of a selection anew.
  void UpdateCardView(SharedCard unitCardData);

  void SelectCard();
  void UnSelectCard();
  void ShowNewBadge(bool show);
  void ShowUnitName(bool show);
  void SetManaInfo(bool showMana);
  /// Without drawing it.
  void SetLevel(const UnitCardData& elementData);
  /// The player has seen the card: it is no longer new.
  void UseCard();
  void OnElementClicked();

  void EnableDragAndDrop(bool enable);
  void InitializeDragAndDrop(Engine::DragRestriction restriction, bool useClone);
  /// Takes over the finger of the card that raised the event.
  void InitializeDragAndDropForClonedObject(const KT::Common::Events::CardDragStart& e);

  /// For a copy of the widget, whose presenters have woken hidden.
  void ShowChildCardCopy();
  void SetPivotToBottom();
  static bool UseComingSoonCards(const Model::User::UnitBaseModel* unit);

  const SharedCard& GetUnitCardData() const { return _unitCardData; }
  /// Null for captions and free places.
  const Model::User::UnitBaseModel* GetUnitModel() const {
    return _unitCardData ? _unitCardData->UnitModel : nullptr;
  }
  /// That for which the body was made: dragons and spells share one.
  TypeCard GetTypeCard() const { return _typeCard; }
  ShowType GetShowType() const { return _showType; }
  int GetDeckIndex() const { return _deckIndex; }
  DeckSlotType GetDeckSlotType() const { return _deckSlotType; }
  bool IsDeckSlot() const { return _deckSlotType != DeckSlotType::None; }
  bool IsDefenseSlot() const { return _deckSlotType == DeckSlotType::Defense; }
  bool IgnoresInput() const { return _ignoreInput; }
  void SetIgnoreInput(bool ignores) { _ignoreInput = ignores; }

  // Null before the first setup, and where the body has none.
  UnitsBaseCardsViewPresenter* GetPresenter() const { return _presenter.Get(); }
  UnitBaseCardUnitViewPresenter* GetFace() const;
  Widget* GetSelectionWidget() const;

 private:
  void InitCorrectTypeCard();
  void SetupButtonDelegate();

  OptionalRef<UnitsBaseCardsViewPresenter> _presenter;
  SharedCard _unitCardData;
  TypeCard _typeCard = TypeCard::None;
  ShowType _showType = ShowType::Normal;
  DeckSlotType _deckSlotType = DeckSlotType::None;
  int _deckIndex = DeckSlotNotSetted;
  bool _isComingSoon = false;
  bool _ignoreInput = false;

  BOOST_DESCRIBE_CLASS(UnitCardViewPresenter, (BaseViewPresenter), (OnElementClicked), (), (_presenter))
};

}  // namespace KT::BuildMap::UI::DragonCard::Presenters

namespace KT {
using BuildMap::UI::DragonCard::Presenters::UnitCardViewPresenter;
}
