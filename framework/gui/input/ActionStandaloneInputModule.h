#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Layers.h"
#include "engine/ui/canvas/EventSystem.h"

namespace Quarrow::EventSystems {

class ForcedGameObjectRaycaster;

/// What pointers do to whatever lies behind the interface.
struct IPointerEventDispatcher {
  using PointerEvents = Engine::Event<const Engine::PointerEvent&>;
  virtual ~IPointerEventDispatcher() = default;

  PointerEvents OnBeginDrag;
  PointerEvents OnEndDrag;
  PointerEvents OnDrag;
  /// Before `OnDrag`, for the oldest drag that goes on.
  PointerEvents OnDragMain;
  /// Only while the app has the focus.
  PointerEvents OnScroll;
  PointerEvents OnPointerEnter;
  PointerEvents OnPointerExit;
  PointerEvents OnPointerDown;
  PointerEvents OnPointerUp;
  PointerEvents OnPointerClick;
};

/// Hands the pointers out twice in a frame: first to what is below them, as usual, and then to itself, which
/// raises them as events. The second pass is left out for a touch that began on an ignored layer and is still
/// over one.
class ActionStandaloneInputModule final : public Engine::PointerInput,
                                          public Engine::PointerListener,
                                          public IPointerEventDispatcher {
 public:
  /// The handlers below hide the events of the same names.
  IPointerEventDispatcher& GetDispatcher() { return *this; }
  void SetIgnoreDispatcherMask(unsigned mask) { _ignoreDispatcherMask.Bits = mask; }

  void Activate() override;
  void Process() override;
  /// False where the object or one above it is on an ignored layer.
  bool ValidateLastEventMask(const Engine::SceneObject* object) const;
  bool ValidateLastPointerEventData(const Engine::PointerEvent* event) const;

 private:
  void OnFocus(bool hasFocus) override { _hasFocus = hasFocus; }
  void OnBeginDrag(Engine::PointerEvent& event) override;
  void OnPointerDrag(Engine::PointerEvent& event) override;
  void OnEndDrag(Engine::PointerEvent& event) override;
  void OnPointerScroll(Engine::PointerEvent& event) override;
  void OnPointerEnter(Engine::PointerEvent& event) override { GetDispatcher().OnPointerEnter(event); }
  void OnPointerExit(Engine::PointerEvent& event) override { GetDispatcher().OnPointerExit(event); }
  void OnPointerDown(Engine::PointerEvent& event) override { GetDispatcher().OnPointerDown(event); }
  void OnPointerUp(Engine::PointerEvent& event) override { GetDispatcher().OnPointerUp(event); }
  void OnPointerClick(Engine::PointerEvent& event) override { GetDispatcher().OnPointerClick(event); }

  Engine::LayerMask _ignoreDispatcherMask{0};
  /// The second pass follows presses and drags by itself.
  std::shared_ptr<Table> _actionEventDispatcherPointerData = std::make_shared<Table>();
  Engine::Ref<ForcedGameObjectRaycaster> _newActionRaycaster;
  bool _hasFocus = true;
  /// Those that drag, the oldest first.
  std::vector<int> _pointerIds;

  BOOST_DESCRIBE_CLASS(ActionStandaloneInputModule, (), (), (), (_ignoreDispatcherMask))
};

}  // namespace Quarrow::EventSystems
