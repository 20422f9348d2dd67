#include "engine/ui/widgets/Widget.h"

#include "engine/physics/Collider.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Panel.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Widget>("Widget"); });

}  // namespace

void Widget::SetSize(int width, int height) {
  width = std::max(width, GetSmallestWidth());
  height = std::max(height, GetSmallestHeight());
  if (width == _width && height == _height) return;
  _width = width;
  _height = height;
  if (_fitsCollider) FitCollider();
  MarkChanged();
  MarkResized();
  OnResized();
}

void Widget::SetPivot(Pivot pivot) {
  const Rect before = GetRect();
  _pivot = pivot;
  const Rect after = GetRect();
  Transform& transform = GetTransform();
  const Vector3 move = Scale({before.X - after.X, before.Y - after.Y, 0}, transform.GetLocalScale());
  transform.SetLocalPosition(transform.GetLocalPosition() + transform.GetLocalRotation() * move);
  if (_fitsCollider) FitCollider();
  MarkChanged();
  OnResized();
}

void Widget::SetDepth(int depth) {
  _isDepthRelative = false;
  if (_depth == depth) return;
  _depth = depth;
  if (_place >= 0) Interface::Get().SortWidgets(*this);
}

int Widget::GetDepthAbove() const {
  for (const SceneObject* object = GetObject(); !object->Get<Panel>() && object->GetParent();) {
    object = object->GetParent();
    if (const Widget* above = object->Get<Widget>()) return above->GetDepth();
  }
  return 0;
}

void Widget::SetColor(const Color& color) {
  if (_color == color) return;
  const bool isFade = _color.A != color.A;
  _color = color;
  if (isFade && GetObject()->GetFirstChild()) {
    MarkAllChanged();
  } else {
    MarkChanged();
  }
}

Rect Widget::GetRect() const {
  const Vector2 shares = GetShares(_pivot);
  const auto width = static_cast<float>(_width);
  const auto height = static_cast<float>(_height);
  return {-width * shares.X, -height * shares.Y, width, height};
}

Panel* Widget::GetPanel() const {
  return GetObject()->FindAbove<Panel>();
}

void Widget::SetFitsCollider(bool fits) {
  _fitsCollider = fits;
  if (fits) FitCollider();
}

void Widget::FitCollider() {
  auto* collider = Get<BoxCollider>();
  if (!collider) return;
  const Rect rect = GetRect();
  collider->SetCenter(rect.GetCenter());
  collider->SetSize({rect.Width, rect.Height, 0});
}

void BringCollider(const Component& control) {
  Widget* widget = control.Get<Widget>();
  if (!widget || control.Get<Collider>()) return;
  control.GetObject()->Add<BoxCollider>();
  widget->SetFitsCollider(true);
}

void Widget::OnBuilt(const GivenFields& given) {
  if (const std::optional<Vector2> size = std::exchange(_size, std::nullopt)) {
    if (!given.Has("width")) _width = static_cast<int>(std::lround(size->X));
    if (!given.Has("height")) _height = static_cast<int>(std::lround(size->Y));
  }
  _isDepthRelative = true;
  const auto* collider = Get<BoxCollider>();
  if (collider && collider->GetSize() == Vector3::One() && !given.Has("fitsCollider")) _fitsCollider = true;
  Area::OnBuilt(given);
}

void Widget::OnWake() {
  SetDepth(GetDepth());
  Area::OnWake();
  if (_fitsCollider) FitCollider();
}

void Widget::OnEnable() {
  Interface::Get().Add(*this);
  Area::OnEnable();
}

void Widget::OnDisable() {
  Area::OnDisable();
  Interface::Get().Remove(*this);
}

void Widget::Fill(float left, float bottom, float right, float top) {
  Transform& transform = GetTransform();
  const Vector3& scale = transform.GetLocalScale();
  const auto whole = [](float length, float scale) {
    return static_cast<int>(std::max(0.f, std::floor(length / scale + 0.5f)));
  };
  // One that is about to grow from nothing keeps its size.
  if (scale.X != 0 && scale.Y != 0) SetSize(whole(right - left, scale.X), whole(top - bottom, scale.Y));
  const Vector2 shares = GetShares(_pivot);
  transform.SetLocalPosition(
      {Lerp(left, right, shares.X), Lerp(bottom, top, shares.Y), transform.GetLocalPosition().Z});
}

void Widget::MarkChanged() {
  if (_place >= 0) Interface::Get().MarkChanged(*this);
}

}  // namespace Engine
