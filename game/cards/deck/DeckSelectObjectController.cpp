#include "game/cards/deck/DeckSelectObjectController.h"

#include "game/services/audio/AudioManager.h"
#include "game/utils/texts/Localize.h"

namespace KT {
namespace {

ENGINE_REGISTER([] { Engine::Register<DeckSelectObjectController>("KT.DeckSelectObjectController"); });

constexpr float kScrollTime = 0.5f;
constexpr float kFadeTime = 0.2f;

}  // namespace

void DeckSelectObjectController::SetInfo(int indexID, Body& cell, DeckViewController& deckViewController) {
  _cell = &cell;
  _deckViewController = &deckViewController;
  _container->SetIsActive(true);
  _unitCard->HideWithoutTransition();
  _unitCard->Setup(cell.GetUnitCardDataView(), ShowType::Deck, true);
  _unitCard->SetIgnoreInput(true);
  MoveGridToCenter(indexID);
}

UIWrapGrid& DeckSelectObjectController::GetGrid() const {
  return Engine::Require(_deckViewController->GetViewPresenter())->GetWrapGrid();
}

void DeckSelectObjectController::MoveGridToCenter(int index) {
  UIWrapGrid& grid = GetGrid();
  const bool isInView = grid.GetPanel().GetVisibleShare(*_cell->Get<Widget>()) >= 1;
  Tween::StopAll(*_unitCard->GetObject());
  ShowCard();
  _unitCard->GetTransform().SetPosition(_cell->GetTransform().GetPosition());
  const Callback<void()> holdStill(&grid, [&grid] { grid.GetScrollView().SetIsEnabled(false); });
  if (isInView) return holdStill();
  grid.ScrollToElement(index, {.ForceCenter = _center, .MaxTime = kScrollTime, .Arrived = holdStill});
  Tween::MoveLocal(*_unitCard->GetObject(), Engine::By(Vector3::Up() * grid.GetScrollEndPos().Y),
                   {.Seconds = kScrollTime, .Ease = Engine::Ease::InOutCubic});
}

void DeckSelectObjectController::ShowCard() {
  _cell->SetAlpha(0);
  _unitCard->ShowWithoutTransition();
  _buttonsObj->SetIsActive(true);
  _onUseObj->SetIsActive(false);
  _blackBackground->SetIsActive(true);
  _halfBlocker->SetIsActive(false);
}

void DeckSelectObjectController::OnUse() {
  _buttonsObj->SetIsActive(false);
  _onUseObj->SetIsActive(true);
  _onUseObj->FindBelow<Label>()->SetText(Localize(Keys::HUD_DECK_CHOOSE_UNIT_KEY));
  Tween::MoveLocal(*_unitCard->GetObject(), _placeToGo->GetTransform().GetLocalPosition(),
                   {.Seconds = 1,
                    .Ease = Engine::Ease::InOutCubic,
                    .Completed = {this, [] { Raise(Events::DeckWaitAnimation()); }}});
  _halfBlocker->SetIsActive(true);
  _blackBackground->SetIsActive(false);
  Raise(Events::DeckTapUse());
  Tween::Fade(GetGrid().GetPanel(), Engine::Between(1.f, 0.f), {kFadeTime});
  RaiseSound("SelectDragonCard");
}

void DeckSelectObjectController::OnPlayerCancel() {
  _deckViewController->ClearCardOnUse();
  HideCard(false);
}

void DeckSelectObjectController::HideCard(bool instant) {
  if (_deckViewController) {
    Engine::ScrollView& list = GetGrid().GetScrollView();
    list.SetIsEnabled(true);
    list.SetDragAmount(0, -0.2f);
    Panel& panel = list.GetPanel();
    Tween::StopAll(panel);
    if (instant) panel.SetAlpha(1);
    if (panel.GetAlpha() < 1) Tween::Fade(panel, Engine::Between(0.f, 1.f), {kFadeTime});
  }
  if (_cell) _cell->SetAlpha(1);
  _unitCard->HideWithoutTransition();
  _blackBackground->SetIsActive(true);
  _halfBlocker->SetIsActive(false);
  _container->SetIsActive(false);
}

}  // namespace KT
