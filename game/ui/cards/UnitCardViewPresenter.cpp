#include "game/ui/cards/UnitCardViewPresenter.h"

#include "engine/ui/UIRoot.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/GlobalsModel.h"
#include "game/player/cards/UnitBaseInstance.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::DragonCard::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<UnitCardViewPresenter>("KT.BuildMap.UI.DragonCard.Presenters.UnitCardViewPresenter");
});

bool ShareBody(TypeCard a, TypeCard b) {
  const auto isUnit = [](TypeCard type) {
    return type == TypeCard::DragonCard || type == TypeCard::SpellCard;
  };
  return (isUnit(a) && isUnit(b)) || (a == TypeCard::TowerDefenseCard && b == a);
}

const SceneObject* GetCardToInstantiate(TypeCard type, bool isComingSoon) {
  switch (type) {
    case TypeCard::DragonCard:
    case TypeCard::SpellCard:
      return isComingSoon ? CardHelper::LoadUnitComingSoonPrefab() : CardHelper::LoadCardUnitPrefab();
    case TypeCard::TowerDefenseCard:
      return isComingSoon ? CardHelper::LoadDefenseComingSoonPrefab() : CardHelper::LoadCardDefensePrefab();
    case TypeCard::MoreCards:
      return CardHelper::LoadCardMessagePrefab();
    case TypeCard::EmptyCard:
      return CardHelper::LoadCardEmptyPrefab();
    case TypeCard::None:
      break;
  }
  return nullptr;
}

}  // namespace

UnitCardViewPresenter& UnitCardViewPresenter::Create(SceneObject& parent) {
  const SceneObject* widget = Engine::AddChild(parent, *Engine::Require(CardHelper::LoadUIWrapGridCard()));
  return Views::GetPresenter<UnitCardViewPresenter>(*widget);
}

UnitCardViewPresenter& UnitCardViewPresenter::Create(SceneObject& parent, SharedCard unit, ShowType showType,
                                                     bool showBar) {
  UnitCardViewPresenter& card = Create(parent);
  card.Setup(std::move(unit), showType, showBar);
  card.ShowWithoutTransition();
  return card;
}

// ---- the card ----

void UnitCardViewPresenter::Setup(SharedCard unit, ShowType showType, bool showBar, int deckIndex,
                                  DeckSlotType slotType) {
  InitializeValues(std::move(unit), showType, deckIndex, slotType);
  if (!_presenter) return;
  _presenter->Setup(_unitCardData, showType, showBar);
  // Walks find a card by its type.
  if (GetUnitModel()) _presenter->GetObject()->SetName(GetUnitModel()->Type);
  _presenter->GetObject()->SetIsActive(true);
  _presenter->ShowWithoutTransition();
}

void UnitCardViewPresenter::InitializeValues(SharedCard unit, ShowType showType, int deckIndex,
                                             DeckSlotType slotType) {
  _ignoreInput = false;
  _showType = showType;
  _deckIndex = deckIndex;
  _deckSlotType = slotType;
  _unitCardData = std::move(unit);
  InitCorrectTypeCard();
  ShowNewBadge(false);
}

void UnitCardViewPresenter::InitCorrectTypeCard() {
  const TypeCard type = Engine::Require(_unitCardData)->TypeCard;
  const bool wasComingSoon = std::exchange(_isComingSoon, UseComingSoonCards(GetUnitModel()));
  if (ShareBody(_typeCard, type) && wasComingSoon == _isComingSoon) return;
  _typeCard = type;
  if (_presenter) Engine::Destroy(_presenter->GetObject());
  const SceneObject* body = GetCardToInstantiate(type, _isComingSoon);
  if (!body) return;
  _presenter = &Views::GetPresenter<UnitsBaseCardsViewPresenter>(*Engine::AddChild(*GetObject(), *body));
  SetupButtonDelegate();
  FindChildPresenters();
}

void UnitCardViewPresenter::SetupButtonDelegate() {
  Button* button = _presenter->GetButton();
  if (!button) return;
  button->Clicked.Remove({this, &UnitCardViewPresenter::OnElementClicked});
  button->Clicked.Add({this, &UnitCardViewPresenter::OnElementClicked});
}

bool UnitCardViewPresenter::UseComingSoonCards(const Model::User::UnitBaseModel* unit) {
  return unit && unit->IsComingSoon &&
         ServiceLocator::GetGameData()->GetGlobals().GetBool(
             KT::Common::Services::GlobalsModel::kGlobalEnableComingSoon, false);
}

void UnitCardViewPresenter::UpdateCardView(SharedCard unitCardData) {
  _unitCardData = std::move(unitCardData);
  if (_presenter) _presenter->UpdateCardView(_unitCardData);
}

// ---- its parts ----

UnitBaseCardUnitViewPresenter* UnitCardViewPresenter::GetFace() const {
  return _presenter ? _presenter->GetUnitCardView() : nullptr;
}

Widget* UnitCardViewPresenter::GetSelectionWidget() const {
  return _presenter ? _presenter->GetSelectedWidget() : nullptr;
}

void UnitCardViewPresenter::SelectCard() {
  if (_presenter) _presenter->SelectUnit(true);
}

void UnitCardViewPresenter::UnSelectCard() {
  if (_presenter) _presenter->SelectUnit(false);
}

void UnitCardViewPresenter::ShowNewBadge(bool show) {
  if (_presenter) _presenter->ShowNewBadge(show);
}

void UnitCardViewPresenter::ShowUnitName(bool show) {
  if (auto* face = GetFace()) face->ShowUnitName(show);
}

void UnitCardViewPresenter::SetManaInfo(bool showMana) {
  if (auto* face = GetFace()) face->SetManaInfo(showMana);
}

void UnitCardViewPresenter::SetLevel(const UnitCardData& elementData) {
  if (auto* face = GetFace()) face->SetLevel(elementData.Level);
}

void UnitCardViewPresenter::ShowChildCardCopy() {
  if (!_presenter) return;
  SetupButtonDelegate();
  _presenter->ShowWithoutTransition();
  if (auto* face = GetFace()) face->ShowWithoutTransition();
}

void UnitCardViewPresenter::SetPivotToBottom() {
  using enum Engine::Pivot;
  Widget* root = Get<Widget>();
  const Widget* body = _presenter ? _presenter->Get<Widget>() : nullptr;
  if (!root || !body) return;
  const bool isLeft = body->GetPivot() == Left || body->GetPivot() == TopLeft;
  const bool isRight = body->GetPivot() == Right || body->GetPivot() == TopRight;
  root->SetPivot(isLeft ? BottomLeft : isRight ? BottomRight : Bottom);
  const Engine::Rect rect = root->GetRect();
  const float x = isLeft ? -rect.Width / 2 : isRight ? rect.Width / 2 : 0;
  body->GetTransform().SetLocalPosition({x, rect.Height / 2, 0});
}

// ---- touches ----

void UnitCardViewPresenter::OnElementClicked() {
  if (_ignoreInput || !_unitCardData) return;
  if (_typeCard != TypeCard::EmptyCard && (!GetUnitModel() || _isComingSoon)) return;
  UseCard();
  Events::CardSelected selected;
  selected.Index = _deckIndex;
  selected.TypeCard = _typeCard;
  selected.DeckSlotType = _deckSlotType;
  selected.UnitCardViewPresenter = this;
  Raise(selected);
}

void UnitCardViewPresenter::UseCard() {
  if (!GetUnitModel() || _isComingSoon || !_unitCardData->UnitInstance) return;
  _unitCardData->UnitInstance->IsNew = false;
  ShowNewBadge(false);
}

void UnitCardViewPresenter::EnableDragAndDrop(bool enable) {
  if (auto* drag = _presenter ? _presenter->GetDragAndDropScript() : nullptr) drag->SetIsEnabled(enable);
}

void UnitCardViewPresenter::InitializeDragAndDrop(Engine::DragRestriction restriction, bool useClone) {
  EnableDragAndDrop(true);
  if (auto* drag = _presenter ? _presenter->GetDragAndDropScript() : nullptr)
    drag->InitDragAndDrop(this, GetObject(), restriction, useClone);
}

void UnitCardViewPresenter::InitializeDragAndDropForClonedObject(const Events::CardDragStart& e) {
  EnableDragAndDrop(true);
  if (auto* drag = _presenter ? _presenter->GetDragAndDropScript() : nullptr)
    drag->InitializeDragForClonedObject(this, GetObject(), e);
}

}  // namespace KT::BuildMap::UI::DragonCard::Presenters
