/*
 * Translates the drag steps of DragItem into card events and keeps track of which card is being
 * dragged. InitDragAndDrop has to name the card before a drag starts, because the start event
 * carries it. A drag without a clone moves this card itself; with one, the drag passes to a copy,
 * which finds the source card and takes over its finger. The release clears the references, so a
 * card needs another InitDragAndDrop before its next drag.
 */
#include "game/ui/cards/KTDragDropDeckCard.h"

#include "engine/scene/World.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/events/Dispatch.h"
#include "game/player/UserData.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/helpers/Extensions.h"

namespace KT {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<KTDragDropDeckCard>("KT.KTDragDropDeckCard");
  Engine::Register<KTDragDropDeckContainer>("KT.KTDragDropDeckContainer");
});

}  // namespace

void KTDragDropDeckCard::OnBuilt(const Engine::GivenFields& given) {
  DragItem::OnBuilt(given);
  // The restriction comes later, and with it the drags that are meant for the list.
  GetObject()->GetOrAdd<Engine::DragScroll>();
}

void KTDragDropDeckCard::InitDragAndDrop(CardView baseCardUnit, SceneObject* cardObject,
                                         Engine::DragRestriction restriction, bool useClone) {
  _baseCardUnit = std::move(baseCardUnit);
  _cardObject = cardObject;
  SetRestriction(restriction);
  SetClonesOnDrag(useClone);
}

void KTDragDropDeckCard::InitializeDragForClonedObject(CardView clone, SceneObject* cloneObject,
                                                       const Events::CardDragStart& e) {
  InitDragAndDrop(std::move(clone), cloneObject, Engine::DragRestriction::None, false);
  for (KTDragDropDeckCard* source : Engine::FindAll<KTDragDropDeckCard>()) {
    // The source is another card that has a finger on it and shows the same presenter as the
    // event. The clone has to be set up while that finger is still down; if no card matches, it
    // takes over nothing.
    if (source == this || !source->GetFinger() || source->_baseCardUnit != e.UnitCardViewPresenter) continue;
    if (Get<Button>() && source->Get<Button>())
      Get<Button>()->SetNormalColor(source->Get<Button>()->GetNormalColor());
    return TakeOver(*source);
  }
}

void KTDragDropDeckCard::ReleaseReferences() {
  _baseCardUnit = nullptr;
  _cardObject = nullptr;
}

SceneObject* KTDragDropDeckCard::GetDragContainer(const SceneObject* surface) {
  const auto* container = surface ? surface->FindAbove<Engine::DropContainer>() : nullptr;
  return container ? container->GetObject() : nullptr;
}

void KTDragDropDeckCard::CacheTransform() {
  // Without a card object the component moves its own object.
  SetMoved(_cardObject ? _cardObject.Get() : GetObject());
}

// While the list scrolls, the card isn't interactable, and StartDragging refuses to begin, so one
// gesture can't do both. A card outside a list needs no such guard.
void KTDragDropDeckCard::RegisterCallbacks() {
  Engine::ScrollView* list = GetDragScroll() ? GetDragScroll()->FindScrollView() : nullptr;
  if (!list) return;
  list->DragStarted.Add({this, [this] { SetIsInteractable(false); }});
  list->DragFinished.Add({this, [this] { SetIsInteractable(true); }});
}

void KTDragDropDeckCard::StartDragging() {
  if (!IsInteractable() || IsDragging() || !ServiceLocator::GetUserData()->IsMainTutorialCompleted()) return;
  Events::CardDragStart start;
  start.UnitCardViewPresenter = _baseCardUnit;
  start.UseClone = ClonesOnDrag();
  Raise(start);
  // With a clone this card never enters the dragging state. The second test is there because a
  // listener may have destroyed the card during the event.
  if (start.UseClone || IsGone()) return;
  SetIsDragging(true);
  OnDragDropStart();
}

void KTDragDropDeckCard::OnDragDropMove(const Vector3& move) {
  DragItem::OnDragDropMove(move);
  Events::CardDragOverContainer over;
  // The finger can be missing, and then the event goes out with a null container.
  over.Container = GetDragContainer(GetFinger() ? GetFinger()->Current.Get() : nullptr);
  Raise(over);
}

void KTDragDropDeckCard::OnDragDropRelease(SceneObject* surface) {
  // The card may come to lie in another list.
  for (auto* scroll : GetObject()->FindAllBelow<Engine::DragScroll>()) scroll->SetScrollView(nullptr);
  SetTakesTouches(true);
  Events::CardDragEnd end;
  end.Container = GetDragContainer(surface);
  // Before the listeners, who may make this card ready for its next drag.
  ReleaseReferences();
  Raise(end);
  if (IsGone()) return;
  // For an active card EnableDragScrollView runs 0.001 seconds later, and so after OnDragDropEnd;
  // for an inactive one it runs at once, before it.
  if (GetObject()->IsActiveInHierarchy()) {
    ExecuteAfterDelay(*this, 0.001f, {this, &DragItem::EnableDragScrollView});
  } else {
    EnableDragScrollView();
  }
  OnDragDropEnd();
}

}  // namespace KT
