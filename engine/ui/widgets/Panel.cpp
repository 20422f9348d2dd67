#include "engine/ui/widgets/Panel.h"

#include "engine/render/Camera.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Panel>("Panel"); });

/// So much of a widget may stick out and count as inside: coordinates lose their last digits on the way.
constexpr float kTolerance = 0.05f;

constexpr int kFirstQueue = 3000;
constexpr int kQueuesOfPanel = 10;

}  // namespace

void Panel::SetDepth(int depth) {
  _isDepthRelative = false;
  _depth = depth;
  if (IsRunning()) Interface::Get().SortPanels();
}

int Panel::GetDepthAbove() const {
  const SceneObject* parent = GetObject()->GetParent();
  const Panel* above = parent ? parent->FindAbove<Panel>() : nullptr;
  return above ? above->GetDepth() : 0;
}

void Panel::SetAlpha(float alpha) {
  if (_alpha == alpha) return;
  _alpha = alpha;
  MarkAllChanged();
}

void Panel::SetClipping(Clipping clipping) {
  _clipping = clipping;
  MarkAllChanged();
}

Rect Panel::GetRect() const {
  const Vector2 size = GetViewSize();
  const Vector2 center = _clipping == Clipping::None ? Vector2() : _center - _scroll;
  return {center.X - size.X / 2, center.Y - size.Y / 2, size.X, size.Y};
}

Rect Panel::GetHomeRect() const {
  const Rect rect = GetRect();
  return _clipping == Clipping::None ? rect
                                     : Rect{rect.X + _scroll.X, rect.Y + _scroll.Y, rect.Width, rect.Height};
}

Vector2 Panel::GetViewSize() const {
  return _clipping == Clipping::None ? UIRoot::GetScreenSize() : _size;
}

void Panel::SetWindow(const Rect& window) {
  _center = window.GetCenter() + _scroll;
  _size = {window.Width, window.Height};
  MarkAllChanged();
  MarkResized();
}

void Panel::Fill(float left, float bottom, float right, float top) {
  const Vector2 position = GetTransform().GetLocalPosition().Flat();
  SetWindow({left - position.X, bottom - position.Y, right - left, top - bottom});
}

float Panel::GetVisibleShare(const Widget& widget) const {
  const Rect window = GetRect();
  const Rect rect = widget.GetBoundsIn(GetTransform());
  const auto share = [](float from, float length, float windowFrom, float windowLength) {
    const float before = std::max(0.f, windowFrom - from);
    const float behind = std::max(0.f, from + length - windowFrom - windowLength);
    if (before + behind <= kTolerance) return 1.f;
    return length <= 0 ? 0.f : std::max(0.f, 1 - (before + behind) / length);
  };
  return share(rect.X, rect.Width, window.X, window.Width) *
         share(rect.Y, rect.Height, window.Y, window.Height);
}

bool Panel::Fills(const Camera& camera) const {
  if (!_isOpaque || _widgets.empty() || !(camera.GetMask() & Layers::MaskOf(GetObject()->GetLayer())))
    return false;
  const Widget& back = *_widgets.front();
  if (back.GetAppearance().Alpha < 1) return false;
  Corners corners = back.GetWorldCorners();
  for (Vector3& corner : corners) corner = camera.WorldToView(corner);
  const auto& [bottomLeft, topLeft, topRight, bottomRight] = corners;
  return std::max(bottomLeft.X, topLeft.X) <= 0 && std::min(topRight.X, bottomRight.X) >= 1 &&
         std::max(bottomLeft.Y, bottomRight.Y) <= 0 && std::min(topLeft.Y, topRight.Y) >= 1;
}

void Panel::Refresh() {
  Interface::Get().Refresh();
}

int Panel::GetQueue() const {
  const bool isShown = std::any_of(_widgets.begin(), _widgets.end(),
                                   [](const Widget* widget) { return widget->GetAppearance().IsVisible; });
  if (!isShown) return 0;
  const std::vector<Panel*>& panels = Interface::Get().GetPanels();
  const auto place = std::find(panels.begin(), panels.end(), this) - panels.begin();
  return kFirstQueue + static_cast<int>(place) * kQueuesOfPanel;
}

int Panel::GetQueueOf(const SceneObject& object, int queue) {
  const Panel* panel = queue <= kFirstQueue ? object.FindAbove<Panel>() : nullptr;
  const int behind = panel ? panel->GetQueue() : 0;
  return behind == 0 ? queue : behind + 1;
}

std::vector<Panel*> Panel::GetAll() {
  return Interface::Get().GetPanels();
}

void Panel::OnBuilt(const GivenFields& given) {
  _isDepthRelative = true;
  Area::OnBuilt(given);
}

void Panel::OnWake() {
  Area::OnWake();
  ListenToMoves();
}

void Panel::SetIsScrolled(bool isScrolled) {
  _isScrolled = isScrolled;
  ListenToMoves();
}

void Panel::ListenToMoves() {
  if (_lastPosition) return;
  _lastPosition = GetTransform().GetLocalPosition().Flat();
  GetTransform().Moved.Add({this, &Panel::HearMove});
}

void Panel::HearMove() {
  const Vector2 position = GetTransform().GetLocalPosition().Flat();
  const Vector2 move = position - std::exchange(*_lastPosition, position);
  if (!_isScrolled || move == Vector2()) return;
  const Vector3& scale = GetTransform().GetLocalScale();
  _scroll += {scale.X == 0 ? 0 : move.X / scale.X, scale.Y == 0 ? 0 : move.Y / scale.Y};
  WindowMoved(*this);
}

void Panel::OnEnable() {
  Interface::Get().Add(*this);
  MarkAllChanged();
  Area::OnEnable();
}

void Panel::OnDisable() {
  Area::OnDisable();
  Interface::Get().Remove(*this);
}

}  // namespace Engine
