#include "game/ui/cards/CardBodies.h"

#include "game/events/Dispatch.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/ui/helpers/Extensions.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {
namespace {

ENGINE_REGISTER([] {
  const std::string space = "KT.BuildMap.UI.DragonCard.Presenters.";
  Engine::Register<UnitsCardsViewPresenter>(space + "UnitsCardsViewPresenter");
  Engine::Register<EmptyCardViewPresenter>(space + "EmptyCardViewPresenter");
  Engine::Register<MoreCardsCardViewPresenter>(space + "MoreCardsCardViewPresenter");
});

constexpr float kArrowRotation = -45;

}  // namespace

void UnitsBaseCardsViewPresenter::Setup(SharedCard, ShowType, bool showBar) {
  _showBar = showBar;
  UpdateArrow();
}

SharedCard UnitsBaseCardsViewPresenter::GetUnitCardDataView() const {
  return _unitCardView ? _unitCardView->GetUnitCardData() : nullptr;
}

void UnitsBaseCardsViewPresenter::UpdateCardView(const SharedCard& unit) {
  if (_unitCardView) _unitCardView->UpdateCardView(unit);
  SetupProgressBar(unit);
  UpdateSelectedLabel();
}

void UnitsBaseCardsViewPresenter::SetupProgressBar(const SharedCard& unit) {
  if (!_cardProgressBar || !_showBar) return;
  _cardProgressBar->GetObject()->SetIsActive(true);
  _cardProgressBar->SetInfo(unit);
}

void UnitsBaseCardsViewPresenter::UpdateArrow() {
  const SharedCard card = GetUnitCardDataView();
  card && card->ShowArrow ? _arrow.Show(*GetObject(), kArrowRotation) : _arrow.Hide();
}

void UnitsBaseCardsViewPresenter::ShowNewBadge(bool show) {
  const SharedCard card = GetUnitCardDataView();
  SetActiveIfThere(_newBadge, show && card && card->UnitInstance && card->UnitInstance->IsNew);
}

void UnitsBaseCardsViewPresenter::SelectUnit(bool enable) {
  SetActiveIfThere(_selectedMode, enable);
  UpdateSelectedLabel();
}

void UnitsBaseCardsViewPresenter::UpdateSelectedLabel() {
  if (!_selectedMode || !_selectedMode->IsActive() || !_labelInfoButton) return;
  const bool canUpgrade =
      CardHelper::CalcState(GetUnitCardDataView().get()) == CardHelper::CardStates::UpgradeAvailable;
  _labelInfoButton->SetText(Localize(canUpgrade ? Keys::HUD_CARD_VIEW_INFO_BUTTON_UPGRADE_KEY
                                                : Keys::HUD_CARD_VIEW_INFO_BUTTON_INFO_KEY));
}

void UnitsBaseCardsViewPresenter::OnSelectedCardTouch() {
  Events::CardInfoTouch touch;
  touch.UnitCardData = GetUnitCardDataView();
  Raise(touch);
}

void UnitsCardsViewPresenter::Setup(SharedCard unit, ShowType showType, bool showBar) {
  _showBar = showBar;
  SetActiveIfThere(_fullMode, showBar);
  SetupProgressBar(unit);
  SelectUnit(false);
  const bool showMana =
      showType == ShowType::Normal || showType == ShowType::Deck || showType == ShowType::Profile;
  if (_unitCardView) _unitCardView->ShowWithUnitCardData(unit, showBar, showType, showMana);
  UnitsBaseCardsViewPresenter::Setup(std::move(unit), showType, showBar);
}

void MoreCardsCardViewPresenter::Setup(SharedCard unit, ShowType showType, bool showBar) {
  _label->SetText(unit->Text);
  EmptyCardViewPresenter::Setup(std::move(unit), showType, showBar);
}

}  // namespace KT::BuildMap::UI::DragonCard::Presenters
