#pragma once

#include "engine/ui/controls/DragItem.h"
#include "game/events/CardEvents.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Lets a card be dragged, once the main tutorial is over. It raises `CardDragStart`, `CardDragOverContainer`
/// and `CardDragEnd`, and leaves it to their listeners to arrange the cards.
class KTDragDropDeckCard final : public Engine::DragItem {
 public:
  using CardView = Common::Events::CardView;

  /// `cardObject` is that of the card's presenter, which the finger moves. With `useClone` the card stays,
  /// and whoever hears of the start makes another one and calls `InitializeDragForClonedObject` on it.
  void InitDragAndDrop(CardView baseCardUnit, SceneObject* cardObject, Engine::DragRestriction restriction,
                       bool useClone);
  /// Takes over the finger of the card that raised the event.
  void InitializeDragForClonedObject(CardView clone, SceneObject* cloneObject,
                                     const Common::Events::CardDragStart& e);
  /// The end of each drag does this too.
  void ReleaseReferences();

  /// The drop target that an object belongs to, or null.
  static SceneObject* GetDragContainer(const SceneObject* surface);

 private:
  void OnBuilt(const Engine::GivenFields& given) override;
  void CacheTransform() override;
  void RegisterCallbacks() override;
  void StartDragging() override;
  void OnDragDropMove(const Vector3& move) override;
  void OnDragDropRelease(SceneObject* surface) override;

  CardView _baseCardUnit;
  Ref<SceneObject> _cardObject;

  BOOST_DESCRIBE_CLASS(KTDragDropDeckCard, (DragItem), (), (), ())
};

/// Marks a place of the deck.
class KTDragDropDeckContainer final : public Engine::DropContainer {
  BOOST_DESCRIBE_CLASS(KTDragDropDeckContainer, (DropContainer), (), (), ())
};

}  // namespace KT
