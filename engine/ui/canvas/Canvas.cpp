#include "engine/ui/canvas/Canvas.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<CanvasRect>("CanvasRect");
  Register<Canvas>("Canvas");
  Register<CanvasGroup>("CanvasGroup");
  Register<CanvasGraphic>("CanvasGraphic");
  Register<ScrollRect>("ScrollRect");
  Register<StackItem>("StackItem");
  Register<Stack>("Stack");
});

Vector2 GetCorner(const Rect& rect) {
  return {rect.X, rect.Y};
}

}  // namespace

void CanvasRect::SetSize(const Vector2& size) {
  if (size == _size) return;
  std::vector<std::tuple<CanvasRect*, Vector2, Vector2>> offsets;
  for (const SceneObject* child : GetObject()->GetChildren()) {
    if (auto* inner = child->Get<CanvasRect>())
      offsets.emplace_back(inner, inner->GetOffsetMin(), inner->GetOffsetMax());
  }
  _size = size;
  for (const auto& [inner, min, max] : offsets)
    inner->SetAnchors(inner->_anchorMin, inner->_anchorMax, min, max);
}

Rect CanvasRect::GetPlace() const {
  const Vector2 corner = GetTransform().GetLocalPosition().Flat() + GetCorner(GetRect());
  return {corner.X, corner.Y, _size.X, _size.Y};
}

CanvasRect* CanvasRect::GetOuter() const {
  const SceneObject* parent = GetObject()->GetParent();
  return parent ? parent->Get<CanvasRect>() : nullptr;
}

Vector2 CanvasRect::GetOuterPoint(const Vector2& shares) const {
  const Rect outer = GetOuter() ? GetOuter()->GetRect() : Rect();
  return {outer.X + outer.Width * shares.X, outer.Y + outer.Height * shares.Y};
}

Vector2 CanvasRect::GetOffsetMin() const {
  return GetCorner(GetPlace()) - GetOuterPoint(_anchorMin);
}

Vector2 CanvasRect::GetOffsetMax() const {
  return GetCorner(GetPlace()) + _size - GetOuterPoint(_anchorMax);
}

void CanvasRect::SetAnchors(Vector2 anchorMin, Vector2 anchorMax, Vector2 offsetMin, Vector2 offsetMax) {
  _anchorMin = anchorMin;
  _anchorMax = anchorMax;
  const Vector2 corner = GetOuterPoint(anchorMin) + offsetMin;
  SetSize(GetOuterPoint(anchorMax) + offsetMax - corner);
  GetTransform().SetLocalPosition({corner - GetCorner(GetRect()), GetTransform().GetLocalPosition().Z});
}

void ScrollRect::OnPointerDrag(PointerEvent& event) {
  const Vector2 excess = GetExcess();
  Vector2 share = GetShare();
  if (_isHorizontal && excess.X > 0) share.X = std::clamp(share.X - event.Delta.X / excess.X, 0.f, 1.f);
  if (_isVertical && excess.Y > 0) share.Y = std::clamp(share.Y - event.Delta.Y / excess.Y, 0.f, 1.f);
  SetShare(share);
}

Vector2 ScrollRect::GetExcess() const {
  const CanvasRect* window = Get<CanvasRect>();
  if (!window || !_content) return {};
  const Vector2 excess = _content->GetSize() - window->GetSize();
  return {std::max(0.f, excess.X), std::max(0.f, excess.Y)};
}

Vector2 ScrollRect::GetBegin() const {
  return GetCorner(Get<CanvasRect>()->GetRect()) - GetCorner(_content->GetRect());
}

Vector2 ScrollRect::GetShare() const {
  const Vector2 excess = GetExcess();
  if (excess == Vector2()) return {0, 1};
  const Vector2 moved = GetBegin() - _content->GetTransform().GetLocalPosition().Flat();
  return {excess.X > 0 ? moved.X / excess.X : 0, excess.Y > 0 ? moved.Y / excess.Y : 1};
}

void ScrollRect::SetShare(const Vector2& share) {
  const Vector2 excess = GetExcess();
  if (excess == Vector2()) return;
  Transform& content = _content->GetTransform();
  const Vector2 begin = GetBegin();
  Vector3 position = content.GetLocalPosition();
  if (excess.X > 0) position.X = begin.X - excess.X * share.X;
  if (excess.Y > 0) position.Y = begin.Y - excess.Y * share.Y;
  if (position == content.GetLocalPosition()) return;
  content.SetLocalPosition(position);
  Moved(GetShare());
}

void Stack::Reposition() {
  const CanvasRect* own = Get<CanvasRect>();
  if (!own) return;
  const Rect area = own->GetRect();
  Vector2 at{area.X + _padding.Left, area.Y + area.Height - _padding.Top};
  for (SceneObject* child = GetObject()->GetFirstChild(); child; child = child->GetNextSibling()) {
    CanvasRect* rect = child->IsActive() ? child->Get<CanvasRect>() : nullptr;
    if (!rect) continue;
    Vector2 size = rect->GetSize();
    if (const StackItem* item = child->Get<StackItem>()) {
      if (item->GetPreferred().X >= 0) size.X = item->GetPreferred().X;
      if (item->GetPreferred().Y >= 0) size.Y = item->GetPreferred().Y;
      rect->SetSize(size);
    }
    const Vector2 topLeft{rect->GetRect().X, rect->GetRect().Y + size.Y};
    const Vector3 place{at - topLeft, child->GetTransform().GetLocalPosition().Z};
    if (place != child->GetTransform().GetLocalPosition()) child->GetTransform().SetLocalPosition(place);
    (_isVertical ? at.Y : at.X) += _isVertical ? -(size.Y + _spacing) : size.X + _spacing;
  }
}

}  // namespace Engine
