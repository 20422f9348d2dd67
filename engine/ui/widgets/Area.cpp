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

}  // namespace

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
  const Rect rect = GetRect();
  const Matrix& matrix = GetTransform().GetMatrix();
  const auto corner = [&](float x, float y) { return matrix.TransformPoint({x, y, 0}); };
  return {corner(rect.X, rect.Y), corner(rect.X, rect.Y + rect.Height),
          corner(rect.X + rect.Width, rect.Y + rect.Height), corner(rect.X + rect.Width, rect.Y)};
}

Rect Area::GetBoundsIn(const Matrix& toLocal) const {
  const Corners corners = GetWorldCorners();
  Vector2 least = toLocal.TransformPoint(corners[0]).Flat();
  Vector2 most = least;
  for (const Vector3& corner : corners) {
    const Vector2 point = toLocal.TransformPoint(corner).Flat();
    least = {std::min(least.X, point.X), std::min(least.Y, point.Y)};
    most = {std::max(most.X, point.X), std::max(most.Y, point.Y)};
  }
  return {least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

void Area::OnEnable() {
  if (!IsAnchored()) return;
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
      const Matrix toParent = parent ? parent->GetTransform().GetMatrix().Inverse() : Matrix();
      const Area* area = target->Get<Area>();
      if (area) {
        rect = target == parent ? area->GetRect() : area->GetBoundsIn(toParent);
      } else {
        const Vector3 point = toParent.TransformPoint(target->GetTransform().GetPosition());
        rect = {point.X, point.Y, 0, 0};
      }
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
  const Matrix toLocal = relativeTo.GetMatrix().Inverse();
  std::optional<Rect> bounds;
  for (const Widget* widget : object.FindAllBelow<Widget>()) {
    if (!widget->IsEnabled()) continue;
    const Rect one = widget->GetBoundsIn(toLocal);
    if (!bounds) bounds = one;
    const float right = std::max(bounds->X + bounds->Width, one.X + one.Width);
    const float top = std::max(bounds->Y + bounds->Height, one.Y + one.Height);
    const float left = std::min(bounds->X, one.X);
    const float bottom = std::min(bounds->Y, one.Y);
    bounds = {left, bottom, right - left, top - bottom};
  }
  if (bounds) return *bounds;
  const Vector3 place = toLocal.TransformPoint(object.GetTransform().GetPosition());
  return {place.X, place.Y, 0, 0};
}

}  // namespace Engine
