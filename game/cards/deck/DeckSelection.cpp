#include "game/cards/deck/DeckSelection.h"

#include "engine/ui/Pointer.h"
#include "engine/ui/TweenPlayer.h"
#include "game/cards/deck/DeckRules.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"

namespace KT::BuildMap::UI::Vuzazozuzar::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<DeckSelection>("KT.BuildMap.UI.Vuzazozuzar.Presenters.DeckSelection");
});

const Vector3 kCardScaleUp{0.9f, 0.9f, 1};
const Vector3 kDefenseOffsetOnClick{0, 40, 0};
constexpr float kScrollTime = 0.5f;
constexpr DeckSlotType kRows[] = {DeckSlotType::Defense, DeckSlotType::Card};

Engine::TweenTiming GetMoveTiming() {
  return {.Seconds = 0.2f, .Ease = Engine::Ease::InOutCubic};
}

Tween::Handle MoveTo(const Component& card, const Component& place) {
  Tween::StopAll(*card.GetObject());
  return Tween::Move(*card.GetObject(), place.GetTransform().GetPosition(), GetMoveTiming());
}

}  // namespace

void DeckSelection::Init() {
  _floating = _panelSelectedUnit->FindBelow<UnitCardViewPresenter>();
  _returning = _panelReturnSelectedUnit->FindBelow<UnitCardViewPresenter>();
  GetDeck().GetWrapGrid().GetScrollView().DragStarted.Add({this, &DeckSelection::OnGroundTouch});
}

void DeckSelection::OnLateFrame() {
  if (_selectedCell && !_selectedCell->IsDeckSlot() && !IsBusy())
    _floating->GetTransform().SetPosition(_selectedCell->GetTransform().GetPosition());
}

void DeckSelection::OnDisable() {
  // The routine that would have ended it has stopped.
  if (IsBusy() && !IsGone()) Reset();
}

// ---- selecting ----

void DeckSelection::OnCardTouch(UnitCardViewPresenter& widget) {
  if (IsBusy()) return;
  if (FindTarget(widget.GetObject())) {
    Run(Place(&widget, false));
    return Raise(Events::DeckSlotSelectedEvent());
  }
  if (!widget.GetUnitModel()) {
    // The grid's free places look like the ground.
    if (!widget.IsDeckSlot()) OnGroundTouch();
    return;
  }
  // The second tap on a slot would lift the card that the first has put there.
  if (Engine::Pointer::Get().IsSecondClick()) return;
  RaiseButtonSound();
  if (_selectedCell && _selectedCell->GetUnitModel() == widget.GetUnitModel()) return DeSelectCard();
  SelectCardClicked(widget);
  Raise(Events::DeckCardSelectedEvent());
}

void DeckSelection::TakePlaceOf(UnitCardViewPresenter& widget) {
  if (_selectedCell) _selectedCell->ShowWithoutTransition();
  _floating->HideWithoutTransition();
  _selectedCell = &widget;
  Engine::Transform& place = _floating->GetTransform();
  place.SetPosition(widget.GetTransform().GetPosition());
  if (widget.IsDefenseSlot()) place.SetLocalPosition(place.GetLocalPosition() + kDefenseOffsetOnClick);
  _floating->Setup(widget.GetUnitCardData(), ShowType::Deck, true);
  _floating->ShowUnitName(true);
  ShowSelectionEffects(!widget.IsDeckSlot());
}

void DeckSelection::SelectCardClicked(UnitCardViewPresenter& widget) {
  TakePlaceOf(widget);
  MoveSelectedCellToBeShown();
  _floating->SelectCard();
  widget.IsDeckSlot() ? _floating->EnableDragAndDrop(false)
                      : _floating->InitializeDragAndDrop(Engine::DragRestriction::None, false);
  _floating->Show({this, [this] {
                     if (_selectedCell) _selectedCell->HideWithoutTransition();
                   }});
}

void DeckSelection::MoveSelectedCellToBeShown() {
  if (!_selectedCell || IsBusy()) return;
  UIWrapGrid& grid = GetDeck().GetWrapGrid();
  const Widget* frame = _selectedCell->GetSelectionWidget();
  if (_selectedCell->IsDeckSlot() || !frame || grid.GetPanel().GetVisibleShare(*frame) >= 1) return;
  grid.ScrollToElement(_selectedCell->GetUnitCardData()->IndexInList, {.MaxTime = kScrollTime});
}

void DeckSelection::DeSelectCard() {
  if (const Ref cell = std::exchange(_selectedCell, nullptr)) cell->ShowWithoutTransition();
  if (!_floating) return;
  _floating->ShowUnitName(false);
  _floating->HideWithoutTransition();
  ShowSelectionEffects(false);
}

void DeckSelection::OnGroundTouch() {
  if (!IsBusy()) DeSelectCard();
}

void DeckSelection::OnPaperTouch() {
  if (_selectedCell && _selectedCell->IsDeckSlot()) OnGroundTouch();
}

void DeckSelection::Reset() {
  DeSelectCard();
  if (_returning) _returning->HideWithoutTransition();
  SetState(State::Idle);
}

void DeckSelection::UpdateFloatingCard() {
  if (_selectedCell) _floating->UpdateCardView(_selectedCell->GetUnitCardData());
}

void DeckSelection::ShowSelectionEffects(bool show) {
  const bool isDefense = show && _selectedCell->GetUnitCardData()->IsDefenseCard();
  const bool isCard = show && !isDefense;
  const bool givesHints = ServiceLocator::GetUserData()->IsBattleTrainingFinished();
  _infoSelectedCard->SetIsActive(isCard && givesHints);
  _infoSelectedDefense->SetIsActive(isDefense && givesHints);
  ShowTargets(DeckSlotType::Card, isCard);
  ShowTargets(DeckSlotType::Defense, isDefense);
}

void DeckSelection::ShowTargets(DeckSlotType row, bool isShown) {
  const bool swaps = isShown && DeckRules::IsFull(*ServiceLocator::GetUserData(), row);
  for (const auto& widget : GetDeck().GetSlotWidgets(row)) {
    const SceneObject& slot = *widget->GetObject()->GetParent();
    auto& shake = *Engine::Require(slot.Get<Engine::TweenRotation>());
    shake.SetIsEnabled(isShown);
    if (!isShown) shake.SetValue({});
    Engine::Require(slot.FindChild("swap"))->SetIsActive(swaps);
  }
}

// ---- placing ----

UnitCardViewPresenter* DeckSelection::FindTarget(const SceneObject* slot) const {
  auto* widget = slot ? slot->FindBelow<UnitCardViewPresenter>() : nullptr;
  if (!widget || !_selectedCell || _selectedCell->IsDeckSlot()) return nullptr;
  const bool fits = DeckRules::WeCanChangeDeck(*ServiceLocator::GetUserData(), *_selectedCell->GetUnitModel(),
                                               widget->GetDeckSlotType());
  return fits ? widget : nullptr;
}

Routine DeckSelection::Place(Ref<UnitCardViewPresenter> slot, bool isDragged) {
  Model::User::UserData& player = *ServiceLocator::GetUserData();
  DeckViewPresenter& deck = GetDeck();
  const SharedCard placed = _selectedCell->GetUnitCardData();
  const SharedCard replaced = slot->GetUnitCardData();
  const bool swaps = replaced->UnitModel && DeckRules::IsFull(player, slot->GetDeckSlotType());
  SetState(State::Settling);
  DeckRules::ChangeDeck(player, *placed->UnitModel, slot->GetDeckSlotType(), slot->GetDeckIndex());
  deck.ShowAverageCost();
  if (swaps) deck.ReplaceEntry(placed->IndexInList, replaced);

  if (isDragged) {
    if (swaps) {
      _returning->Setup(replaced, ShowType::Deck, true);
      _returning->GetTransform().SetPosition(slot->GetTransform().GetPosition());
      _returning->ShowWithoutTransition();
      slot->HideWithoutTransition();
      MoveTo(*_returning.Get(), *_selectedCell.Get());
    }
    const auto arrival = MoveTo(*_floating.Get(), *slot.Get());
    co_yield arrival;
  }
  Reset();
  swaps ? deck.UpdateCardsInfo() : deck.RefreshView();
}

// ---- dragging ----

void DeckSelection::OnDragStart(const Events::CardDragStart& e) {
  if (IsBusy() || !e.UnitCardViewPresenter) return;
  UnitCardViewPresenter& dragged = *e.UnitCardViewPresenter.Get();
  dragged.UseCard();
  if (e.UseClone) {
    TakePlaceOf(dragged);
    _floating->ShowWithoutTransition();
    dragged.HideWithoutTransition();
    _floating->InitializeDragAndDropForClonedObject(e);
  } else {
    _floating->UnSelectCard();
  }
  SetState(State::Dragging);
}

void DeckSelection::OnDragOverContainer(const Events::CardDragOverContainer& e) {
  ScaleSlotUp(FindTarget(e.Container.Get()) ? e.Container.Get() : nullptr);
}

void DeckSelection::OnDragDropRelease(const Events::CardDragEnd& e) {
  if (_state != State::Dragging) return;
  ScaleSlotUp(nullptr);
  UnitCardViewPresenter* slot = FindTarget(e.Container.Get());
  Run(slot ? Place(slot, true) : ReturnDraggedCardToOrigin());
}

Routine DeckSelection::ReturnDraggedCardToOrigin() {
  SetState(State::Settling);
  if (_selectedCell) {
    const auto arrival = MoveTo(*_floating.Get(), *_selectedCell.Get());
    co_yield arrival;
  }
  Reset();
  // Mates may have given copies during the drag.
  GetDeck().UpdateCardsInfo();
}

void DeckSelection::ScaleSlotUp(SceneObject* slot) {
  if (slot == _currentSlotDragged.Get()) return;
  const auto scale = [](SceneObject* object, const Vector3& to) {
    if (!object) return;
    Tween::StopAll(*object);
    Tween::Scale(*object, to, GetMoveTiming());
  };
  scale(std::exchange(_currentSlotDragged, slot).Get(), DeckViewPresenter::kCardScale);
  scale(slot, kCardScaleUp);
}

void DeckSelection::SetState(State state) {
  _state = state;
  _floating->SetIgnoreInput(IsBusy());
  for (UnitCardViewPresenter* widget : CardGrid::GetWidgets(GetDeck().GetWrapGrid()))
    widget->SetIgnoreInput(IsBusy());
  for (const DeckSlotType row : kRows) {
    for (const auto& widget : GetDeck().GetSlotWidgets(row)) widget->SetIgnoreInput(IsBusy());
  }
}

}  // namespace KT::BuildMap::UI::Vuzazozuzar::Presenters
