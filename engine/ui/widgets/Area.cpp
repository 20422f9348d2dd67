#include "engine/ui/widgets/Area.h"

#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

constexpr std::array kSides{Side::Left, Side::Right, Side::Bottom, Side::Top};

std::size_t Place(Side side) {
  return static_cast<std::size_t>(side);
}

/// Turning into other coordinates and back blurs the last digits; less than this is no move.
constexpr float kSmallestMove = 0.01f;

/// From the coordinates of an object into others, by the local places between them where the one lies below
/// the other.
Matrix GetMatrixBetween(const SceneObject& from, const Transform& to) {
  Matrix matrix;
  for (const SceneObject* object = &from; object; object = object->GetParent()) {
    const Transform& place = object->GetTransform();
    if (&place == &to) return matrix;
    matrix =
        Matrix::Place(place.GetLocalPosition(), place.GetLocalRotation(), place.GetLocalScale()) * matrix;
  }
  return to.GetMatrix().Inverse() * matrix;
}

/// The same for any two objects of one tree; null stands for the world.
Matrix GetMatrixBetween(const SceneObject& from, const SceneObject* to) {
  if (!to) return from.GetTransform().GetMatrix();
  for (const SceneObject* above = to; above; above = above->GetParent()) {
    for (const SceneObject* object = &from; object; object = object->GetParent()) {
      if (object != above) continue;
      const Transform& common = above->GetTransform();
      return GetMatrixBetween(*to, common).Inverse() * GetMatrixBetween(from, common);
    }
  }
  return GetMatrixBetween(from, to->GetTransform());
}

Rect Unite(const Rect& a, const Rect& b) {
  const float left = std::min(a.X, b.X), bottom = std::min(a.Y, b.Y);
  return {left, bottom, std::max(a.X + a.Width, b.X + b.Width) - left,
          std::max(a.Y + a.Height, b.Y + b.Height) - bottom};
}

Corners GetCorners(const Rect& rect, const Matrix& matrix) {
  const auto corner = [&](float x, float y) { return matrix.TransformPoint({x, y, 0}); };
  return {corner(rect.X, rect.Y), corner(rect.X, rect.Y + rect.Height),
          corner(rect.X + rect.Width, rect.Y + rect.Height), corner(rect.X + rect.Width, rect.Y)};
}

/// What surrounds a rectangle that has gone through a matrix.
Rect Surround(const Rect& rect, const Matrix& matrix) {
  const Corners corners = GetCorners(rect, matrix);
  Rect bounds{corners[0].X, corners[0].Y, 0, 0};
  for (const Vector3& corner : corners) bounds = Unite(bounds, {corner.X, corner.Y, 0, 0});
  return bounds;
}

void AddBounds(const SceneObject& object, const Transform& relativeTo, std::optional<Rect>& bounds) {
  for (const Widget* widget : object.GetAll<Widget>()) {
    if (!widget->IsEnabled()) continue;
    const Rect one = widget->GetBoundsIn(relativeTo);
    bounds = bounds ? Unite(*bounds, one) : one;
  }
  for (const SceneObject* child = object.GetFirstChild(); child; child = child->GetNextSibling()) {
    if (child->IsActive()) AddBounds(*child, relativeTo, bounds);
  }
}

}  // namespace

Vector2 GetShares(Pivot pivot) {
  const int place = static_cast<int>(pivot);  // row by row from the top left
  return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

void ReadValue(Margins& margins, const Data& data, FieldReader& reader) {
  margins = {};
  if (data.GetKind() == Data::Kind::Number) {
    margins.Left = margins.Right = margins.Bottom = margins.Top = data.AsInt();
  } else if (data) {
    ReadFields(FieldsOf<Margins>(), &margins, data, reader);
  }
}

float GetAlphaOf(const SceneObject& object) {
  const Panel* panel = object.Get<Panel>();
  const Widget* widget = object.Get<Widget>();
  return (panel ? panel->GetAlpha() : 1) * (widget ? widget->GetAlpha() : 1);
}

float Area::GetShownAlpha() const {
  float alpha = 1;
  for (const SceneObject* object = GetObject(); object; object = object->GetParent()) {
    alpha *= GetAlphaOf(*object);
  }
  return alpha;
}

Corners Area::GetWorldCorners() const {
  return GetCorners(GetRect(), GetTransform().GetMatrix());
}

Rect Area::GetBoundsIn(const Matrix& toLocal) const {
  return Surround(GetRect(), toLocal * GetTransform().GetMatrix());
}

Rect Area::GetBoundsIn(const Transform& other) const {
  return Surround(GetRect(), GetMatrixBetween(*GetObject(), other));
}

void Area::OnBuilt(const GivenFields&) {
  Settle();
}

void Area::OnWake() {
  Settle();
}

void Area::OnEnable() {
  if (!IsAnchored() && !_anchor) return;
  Interface::Get().WatchAnchors(*this);
  FollowAnchors(true);
}

void Area::OnDisable() {
  Interface::Get().ForgetAnchors(*this);
}

void Area::MarkAllChanged() {
  if (!IsRunning()) return;
  Interface& interface = Interface::Get();
  for (Widget* widget : GetObject()->FindAllBelow<Widget>()) interface.MarkChanged(*widget);
}

void Area::MarkResized() {
  if (IsRunning()) Interface::Get().MarkResized();
}

// ---- anchors ----

Area* Area::FindOuter() const {
  const SceneObject* parent = GetObject()->GetParent();
  return parent ? parent->FindAbove<Area>() : nullptr;
}

/// Takes the place that the template asks for. The top of a template finds its outer area only when a copy
/// wakes.
void Area::Settle() {
  FollowPoint();
  const std::array margins{_fill.Left, _fill.Right, _fill.Bottom, _fill.Top};
  const Area* outer = margins == decltype(margins){} ? nullptr : FindOuter();
  if (!outer) return;
  _fill = {};
  for (const Side side : kSides) {
    const std::optional<int>& margin = margins[Place(side)];
    const bool isFar = side == Side::Right || side == Side::Top;
    if (margin)
      SetAnchor(side, outer->GetObject(), isFar ? 1 : 0, static_cast<float>(isFar ? -*margin : *margin));
  }
  UpdateAnchors();
}

/// Moves by as much as the point has, so that what a tween or the code has done to the position stays.
void Area::FollowPoint() {
  const Area* outer = _anchor ? FindOuter() : nullptr;
  if (!outer) return;
  const Rect rect = outer->GetHomeRect();
  const Vector2 shares = GetShares(*_anchor);
  const Vector2 point{rect.X + rect.Width * shares.X, rect.Y + rect.Height * shares.Y};
  if (point == _anchorPoint) return;
  const Vector2 move = point - std::exchange(_anchorPoint, point);
  GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + Vector3(move));
}

void Area::SetAnchor(Side side, SceneObject* target, float relative, float offset) {
  _anchors[Place(side)] = {target, relative, static_cast<int>(std::floor(offset + 0.5f))};
  if (IsRunning()) Interface::Get().WatchAnchors(*this);
}

void Area::FillTarget(SceneObject* target) {
  for (const Side side : kSides) {
    SetAnchor(side, target, side == Side::Right || side == Side::Top ? 1.f : 0.f);
  }
  UpdateAnchors();
}

void Area::ClearAnchors() {
  for (Anchor& anchor : _anchors) anchor.Target = nullptr;
  _anchor.reset();
  _fill = {};
  if (IsRunning()) Interface::Get().ForgetAnchors(*this);
}

bool Area::IsAnchored() const {
  return std::any_of(_anchors.begin(), _anchors.end(), [](const Anchor& anchor) { return anchor.Target; });
}

bool Area::IsFullyAnchored() const {
  return std::all_of(_anchors.begin(), _anchors.end(), [](const Anchor& anchor) { return anchor.Target; });
}

void Area::UpdateAnchors() {
  FollowAnchors(true);
}

/// Changes with everything that the anchored edges depend on.
std::uint32_t Area::GetAnchorVersion() const {
  std::uint32_t version = 1;
  const SceneObject* parent = GetObject()->GetParent();
  if (parent) version += parent->GetTransform().GetVersion();
  for (const Anchor& anchor : _anchors) {
    const SceneObject* target = anchor.Target.Get();
    if (!target || target == parent) continue;
    version = version * 31 + target->GetTransform().GetVersion();
  }
  return version;
}

/// In the coordinates of the parent, by the places of the sides.
Area::Edges Area::GetEdges() const {
  const Rect rect = GetRect();
  const Vector3& position = GetTransform().GetLocalPosition();
  const Vector3& scale = GetTransform().GetLocalScale();
  const float left = position.X + rect.X * scale.X;
  const float bottom = position.Y + rect.Y * scale.Y;
  return {left, left + rect.Width * scale.X, bottom, bottom + rect.Height * scale.Y};
}

Area::Edges Area::GetAnchoredEdges() const {
  Edges edges = GetEdges();
  const SceneObject* parent = GetObject()->GetParent();
  const SceneObject* last = nullptr;
  Rect rect;
  for (const Side side : kSides) {
    const Anchor& anchor = GetAnchor(side);
    const SceneObject* target = anchor.Target.Get();
    if (!target) continue;
    if (target != last) {
      const Area* area = target->Get<Area>();
      rect = area ? area->GetRect() : Rect();
      if (target != parent) rect = Surround(rect, GetMatrixBetween(*target, parent));
      last = target;
    }
    const bool isAcross = side == Side::Left || side == Side::Right;
    edges[Place(side)] = (isAcross ? rect.X : rect.Y) +
                         (isAcross ? rect.Width : rect.Height) * anchor.Relative +
                         static_cast<float>(anchor.Offset);
  }
  return edges;
}

void Area::FollowAnchors(bool isForced) {
  FollowPoint();
  if (!IsAnchored()) return;
  const Edges edges = GetAnchoredEdges();
  bool hasMoved = isForced;
  for (const Side side : kSides) {
    const std::size_t i = Place(side);
    if (GetAnchor(side).Target && std::abs(edges[i] - _lastAnchored[i]) > kSmallestMove) hasMoved = true;
  }
  if (!hasMoved) return;
  _lastAnchored = edges;
  Fill(edges[0], edges[2], edges[1], edges[3]);
}

// ---- bounds ----

Rect GetBounds(const SceneObject& object, const Transform& relativeTo) {
  std::optional<Rect> bounds;
  AddBounds(object, relativeTo, bounds);
  if (bounds) return *bounds;
  const Vector3 place = GetMatrixBetween(object, relativeTo).TransformPoint({});
  return {place.X, place.Y, 0, 0};
}

}  // namespace Engine
