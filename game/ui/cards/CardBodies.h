#pragma once

#include "engine/ui/controls/Button.h"
#include "game/ui/cards/CardFaces.h"
#include "game/ui/cards/KTDragDropDeckCard.h"
#include "game/ui/tooltips/ArrowRequest.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {

/// What lies around a card's face: its bar, its badge, the frame of a selection, and what takes touches.
class UnitsBaseCardsViewPresenter : public BaseViewPresenter {
 public:
  virtual void Setup(SharedCard unit, ShowType showType, bool showBar);
  virtual SharedCard GetUnitCardDataView() const;
  void UpdateCardView(const SharedCard& unit);

  /// Only an owned card that is marked as new gets it.
  void ShowNewBadge(bool show);
  void SelectUnit(bool enable);
  /// The button of a selected card.
  void OnSelectedCardTouch();

  /// Null for captions and free places, as are the next three where the template has none.
  UnitBaseCardUnitViewPresenter* GetUnitCardView() const { return _unitCardView.Get(); }
  Widget* GetSelectedWidget() const { return _selectedUI.Get(); }
  KTDragDropDeckCard* GetDragAndDropScript() const { return Get<KTDragDropDeckCard>(); }
  Button* GetButton() const { return Get<Button>(); }
  int GetLevel() const { return _unitCardView ? _unitCardView->GetLevel() : 1; }

  void OnEnable() override { UpdateArrow(); }
  void OnDisable() override { _arrow.Hide(); }

 protected:
  void SetupProgressBar(const SharedCard& unit);

  OptionalRef<SceneObject> _fullMode;
  OptionalRef<UnitBaseCardUnitViewPresenter> _unitCardView;
  bool _showBar = true;

 private:
  void UpdateArrow();
  void UpdateSelectedLabel();

  OptionalRef<BaseCardProgressBar> _cardProgressBar;
  OptionalRef<SceneObject> _selectedMode;
  OptionalRef<Widget> _selectedUI;
  OptionalRef<Label> _labelInfoButton;
  OptionalRef<SceneObject> _newBadge;
  ArrowRequest _arrow;

  BOOST_DESCRIBE_CLASS(UnitsBaseCardsViewPresenter, (BaseViewPresenter), (OnSelectedCardTouch),
                       (_fullMode, _unitCardView),
                       (_cardProgressBar, _selectedMode, _selectedUI, _labelInfoButton, _newBadge))
};

/// The body of a dragon, a spell or a tower.
class UnitsCardsViewPresenter final : public UnitsBaseCardsViewPresenter {
 public:
  void Setup(SharedCard unit, ShowType showType, bool showBar) override;

  BOOST_DESCRIBE_CLASS(UnitsCardsViewPresenter, (UnitsBaseCardsViewPresenter), (), (), ())
};

/// A free place of a grid or of the deck.
class EmptyCardViewPresenter : public UnitsBaseCardsViewPresenter {
 public:
  void Setup(SharedCard unit, ShowType, bool) override { _unitCardData = std::move(unit); }
  SharedCard GetUnitCardDataView() const override { return _unitCardData; }

 private:
  SharedCard _unitCardData;

  BOOST_DESCRIBE_CLASS(EmptyCardViewPresenter, (UnitsBaseCardsViewPresenter), (), (), ())
};

/// The caption above the cards that are still to be found.
class MoreCardsCardViewPresenter final : public EmptyCardViewPresenter {
 public:
  void Setup(SharedCard unit, ShowType showType, bool showBar) override;

 private:
  Ref<Label> _label;

  BOOST_DESCRIBE_CLASS(MoreCardsCardViewPresenter, (EmptyCardViewPresenter), (), (), (_label))
};

}  // namespace KT::BuildMap::UI::DragonCard::Presenters
