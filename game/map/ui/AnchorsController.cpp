#include "game/map/ui/AnchorsController.h"

#include <array>

#include "engine/scene/World.h"
#include "engine/ui/layout/ScreenAnchor.h"

namespace KT {

ENGINE_REGISTER([] { Engine::Register<AnchorsController>("AnchorsController"); });

void AnchorsController::AddAnchorsInChildren(const SceneObject& t) {
  _anchors.clear();
  for (auto* anchor : t.FindAllBelow<Engine::ScreenAnchor>())
    _anchors.push_back({anchor, anchor->GetRelativeOffset()});
}

void AnchorsController::StartInitState(MoveDirection mDirection) {
  _moveDirection = mDirection;
  _hasDirection = true;
  StartTransitState();
}

void AnchorsController::StartTransitState() {
  _isSliding = _hasDirection;
  _elapsed = 0;
}

void AnchorsController::StartEndState() {
  _isSliding = false;
  MovePanelEvent();
}

void AnchorsController::SetAllAnchor(Vector2 newAnchor) {
  for (auto& [anchor, base] : _anchors) {
    if (anchor) anchor->SetRelativeOffset(base = anchor->GetRelativeOffset() + newAnchor);
  }
}

void AnchorsController::OnFixedStep() {
  if (!_isSliding) return;
  _elapsed += static_cast<float>(Engine::kFixedStep);
  const bool isOver = _elapsed >= TransitTime;
  const std::array<Vector2, 4> ways{
      {{0, YoffsetValue}, {0, -YoffsetValue}, {-XoffsetValue, 0}, {XoffsetValue, 0}}};
  const Vector2 way = Engine::At(ways, _moveDirection) * (isOver ? 1 : _elapsed / TransitTime);
  for (auto& [anchor, base] : _anchors) {
    if (anchor) anchor->SetRelativeOffset(base + way);
    if (isOver) base += way;
  }
  if (isOver) StartEndState();
}

}  // namespace KT
