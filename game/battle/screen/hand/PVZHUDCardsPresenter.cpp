#include "game/battle/screen/hand/PVZHUDCardsPresenter.h"

#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Panel.h"
#include "game/battle/screen/hand/PVZHUDPlayerPresenter.h"
#include "game/services/audio/AudioManager.h"
#include "game/services/audio/Sounds.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

constexpr float kMovingAnimTime = 1.1f;
constexpr float kScaleAnimTime = 0.3f;
/// A drawn card waits so long before its flight, and as long again before it takes touches.
constexpr float kDrawDelay = 0.5f;

ENGINE_REGISTER([] { Engine::Register<PVZHUDCardsPresenter>("KT.BuildMap.UI.ZIZ.PVZHUDCardsPresenter"); });

}  // namespace

void PVZHUDCardsPresenter::Initialize(PVZHUDPlayerPresenter& zizHUDPlayer) {
  _zizHUDPlayer = &zizHUDPlayer;
  ShowWithoutTransition();
}

void PVZHUDCardsPresenter::CreateNextCard(UnitCard dragon, bool showOnTop, int currentCardPosition) {
  SceneObject& parent = showOnTop ? *_panelNextCardTop->GetObject() : *_nextCardTrans;
  Card& card = Views::GetPresenter<Card>(*Engine::AddChild(parent, *_cardTemplate));
  _cards.emplace_back(&card);
  card.SetCurrentDeckPosition(currentCardPosition);
  _zizHUDPlayer->InitDragonCardViewPresenter(std::move(dragon), card);
  card.ShowWriting(false, !_isSmall);
  card.GetTransform().SetScale(_nextCardTrans->GetTransform().GetScale());
  card.GetTransform().SetPosition(_nextCardTrans->GetTransform().GetPosition());
}

void PVZHUDCardsPresenter::RemoveCard(Card& card) {
  Engine::Destroy(card.GetObject());
  std::erase(_cards, nullptr);
}

void PVZHUDCardsPresenter::ResetCards() {
  for (const Ref<Card>& card : std::exchange(_cards, {})) {
    if (card) Engine::Destroy(card->GetObject());
  }
}

SceneObject* PVZHUDCardsPresenter::FindSlot(int index) const {
  return index >= 0 && index < std::ssize(_slots) ? Engine::At(_slots, index).Get() : nullptr;
}

void PVZHUDCardsPresenter::MoveNewCardToDestination(Card& card, int index, bool isFirstCards) {
  card.SetCurrentDeckPosition(index);
  if (SceneObject* slot = FindSlot(index)) Run(DoCardAnimation(&card, slot, isFirstCards));
}

Routine PVZHUDCardsPresenter::DoCardAnimation(Ref<Card> card, Ref<SceneObject> slot, bool isFirstCards) {
  if (!isFirstCards) co_yield Seconds{kDrawDelay};
  if (!card) co_return;
  RaiseSound(Sounds::BattleAddCards);
  card->ShowWriting(!_isSmall, true);
  card->GetObject()->SetParent(slot.Get());
  card->ChangeSize(_cardFinalScale, kScaleAnimTime, Engine::Ease::InOutQuad);
  Tween::MoveLocal(*card->GetObject(), Vector3(), {.Seconds = kMovingAnimTime, .Ease = _flightEase});
  if (!isFirstCards) {
    co_yield Seconds{kDrawDelay};
    if (!card) co_return;
    card->StartActive = true;
  }
  card->ReduceCardDepth();
  card->SetCanBeClicked(card->StartActive && _zizHUDPlayer->IsDeployEnabled());
  card->StartActive = true;
}

void PVZHUDCardsPresenter::SetCardColliders(bool active, const Card* selectedCard) {
  if (active && !_zizHUDPlayer->GetForcedDeployID().empty()) return;
  for (const Ref<Card>& card : _cards) {
    if (card.Get() != selectedCard) card->SetCanBeClicked(active);
  }
}

void PVZHUDCardsPresenter::ResetCardPosition(Card& card) {
  if (const SceneObject* slot = FindSlot(card.GetCurrentDeckPosition()))
    card.GetTransform().SetPosition(slot->GetTransform().GetPosition());
  card.SetSize(1);
  card.ForceCardDepth(false);
}

void PVZHUDCardsPresenter::RestorePosition(Card& card) {
  ResetCardPosition(card);
  card.SetSize(card.GetSelectedSize());
  card.PlayRebound();
}

}  // namespace KT::BuildMap::UI::ZIZ
