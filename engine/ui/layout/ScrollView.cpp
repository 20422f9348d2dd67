/*
 * Moves a panel so that its content slides through a window, by finger, wheel or scroll bar.
 * `DragScroll` components pass their events to `Press`, `Drag` and `Scroll` of a view above them.
 * A drag moves the panel and gathers momentum; letting go sets `_isGliding`, and `OnLateFrame`
 * then uses up the momentum, waits for a spring that pulls the content back, and calls `Stopped`.
 * Content and bars drive each other, so `_isUpdatingBars` keeps one change from coming back as
 * another.
 */
#include "engine/ui/layout/ScrollView.h"

#include "engine/scene/World.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/layout/Spring.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<ScrollView>("ScrollView");
  Register<DragScroll>("DragScroll");
});

constexpr float kBrake = 9;               // of the momentum
constexpr float kLastMoveCounts = 0.67f;  // for the momentum; the moves before it make up the rest
constexpr float kSpringBack = 13;         // of what was dragged too far
constexpr float kElasticity = 0.5f;       // of drags beyond the end
constexpr float kSlowest = 0.005f;        // world units a second
constexpr float kInside = 0.5f;           // units that may stick out

}  // namespace

// ---- the panel and its content ----

void ScrollView::OnWake() {
  // `MoveBy` doesn't touch the bars itself; they follow through this event.
  GetPanel().WindowMoved.Add({this, [this](Panel&) { UpdateBars(); }});
  for (ScrollBar* bar : {_horizontalBar.Get(), _verticalBar.Get()}) {
    if (bar) bar->Changed.Add({this, &ScrollView::HearBar});
  }
  Interface::Get().ScreenResized.Add({this, &ScrollView::FollowScreen});
}

/// A window that has grown may show a gap beside its content.
void ScrollView::FollowScreen() {
  if (!GetObject()->IsActiveInHierarchy()) return;
  if (_isRestricted && !_centering) RestrictToWindow(true);
  UpdateBars();
}

void ScrollView::OnStart() {
  UpdateBars();
}

void ScrollView::OnDisable() {
  // The state is cleared before `DragFinished` is called, so a listener finds the view already
  // released.
  _isPressed = _isGliding = false;
  _momentum = {};
  if (std::exchange(_isDragging, false)) DragFinished();
}

Panel& ScrollView::GetPanel() const {
  Panel* panel = GetObject()->GetOrAdd<Panel>();
  // Here and not at the waking, since a list may be moved before.
  panel->SetIsScrolled(true);
  return *panel;
}

Vector2 ScrollView::GetAxes() const {
  switch (_movement) {
    case Movement::Horizontal:
      return {1, 0};
    case Movement::Vertical:
      return {0, 1};
    case Movement::Unrestricted:
      return {1, 1};
    case Movement::Custom:
      return _customMovement;
  }
  return {};
}

Rect ScrollView::GetContentBounds() const {
  return GetBounds(*GetObject(), GetTransform());
}

Rect ScrollView::GetClearWindow() const {
  const Panel& panel = GetPanel();
  Rect window = panel.GetRect();
  if (panel.GetClipping() != Clipping::Soft) return window;
  const Vector2 edge = panel.GetSoftness();
  // The soft edge is taken off both sides: a width of 400 with a softness of 10 leaves 380.
  return {window.X + edge.X, window.Y + edge.Y, window.Width - 2 * edge.X, window.Height - 2 * edge.Y};
}

void ScrollView::MoveBy(const Vector3& move) {
  Transform& transform = GetPanel().GetTransform();
  transform.SetLocalPosition(transform.GetLocalPosition() + move);
}

void ScrollView::ResetPosition() {
  const Vector2 shares = GetShares(_contentPivot);
  // Drag amounts count from the top, the pivot's shares from the bottom.
  SetDragAmount(shares.X, 1 - shares.Y);
}

void ScrollView::SetDragAmount(float x, float y, bool updatesBars) {
  // A spring or momentum still at work would carry the content away from the place set here.
  StopSpring();
  _momentum = {};
  const Rect content = GetContentBounds();
  const Rect window = GetClearWindow();
  const Vector2 axes = GetAxes();
  // Content of 1000 in a window of 400 has 600 to travel: at 0 the left edges meet, at 1 the
  // content begins 600 further left and the right edges meet. The same holds for y, with 0 at the
  // top.
  const float left = window.X - x * (content.Width - window.Width);
  const float top = window.Y + window.Height + y * (content.Height - window.Height);
  Transform& transform = GetTransform();
  const Vector3 move{axes.X == 0 ? 0 : left - content.X, axes.Y == 0 ? 0 : top - content.Y - content.Height,
                     0};
  // Keeps the move from updating the bars through `WindowMoved`. The earlier state is put back,
  // not plain false, since this may be called in the midst of a bar update.
  const bool keptBars = std::exchange(_isUpdatingBars, true);
  // The bounds are in the panel's own units, its position in those of the parent; the scale leads
  // from one to the other.
  transform.SetLocalPosition(transform.GetLocalPosition() + Scale(move, transform.GetLocalScale()));
  _isUpdatingBars = keptBars;
  if (updatesBars) UpdateBars();
}

void ScrollView::UpdateBars() {
  if (_isUpdatingBars || (!_horizontalBar && !_verticalBar)) return;
  _isUpdatingBars = true;
  const Rect content = GetContentBounds();
  const Rect window = GetClearWindow();
  const auto update = [](ScrollBar* bar, float size, float view, float before) {
    if (!bar) return;
    // With 1000 of content, a view of 400 and 300 hidden before it, the bar shows a share of 0.4
    // at the value 300 / 600 = 0.5. Content that fits fills the bar and puts it at 0, which also
    // avoids dividing by nothing.
    bar->SetViewShare(size > view ? view / size : 1);
    bar->SetValue(size > view ? before / (size - view) : 0);
  };
  update(_horizontalBar.Get(), content.Width, window.Width, window.X - content.X);
  update(_verticalBar.Get(), content.Height, window.Height,
         content.Y + content.Height - window.Y - window.Height);
  _isUpdatingBars = false;
}

void ScrollView::HearBar() {
  if (_isUpdatingBars) return;
  // The bars aren't updated in return, since one of them is where the change came from.
  SetDragAmount(_horizontalBar ? _horizontalBar->GetValue() : 0, _verticalBar ? _verticalBar->GetValue() : 0,
                false);
}

/// How far the content, moved by so much, has to move to show no gap that can be closed.
Vector2 ScrollView::GetWayBack(const Vector2& moved) const {
  const Rect content = GetContentBounds();
  const Rect window = GetClearWindow();
  const Vector2 shares = GetShares(_contentPivot);
  const auto way = [](float from, float length, float windowFrom, float windowLength, float share) {
    const float room = windowLength - length;
    // Content that fits has one right place, which the pivot decides. Longer content may begin
    // anywhere between `windowFrom + room` and `windowFrom`: with a window from 0 to 400 and a
    // length of 1000, that is from -600 to 0, and content beginning at 50 has to go back by 50.
    if (room >= 0) return windowFrom + room * share - from;
    return std::clamp(from, windowFrom + room, windowFrom) - from;
  };
  const Vector2 axes = GetAxes();
  return {axes.X == 0 ? 0 : way(content.X + moved.X, content.Width, window.X, window.Width, shares.X),
          axes.Y == 0 ? 0 : way(content.Y + moved.Y, content.Height, window.Y, window.Height, shares.Y)};
}

Vector3 ScrollView::KeepWithin(const Vector3& position) const {
  if (!_isRestricted || _centering) return position;
  const Vector3 scale = GetTransform().GetLocalScale();
  const Vector3 move = position - GetTransform().GetLocalPosition();
  // The way back is measured in the panel's units, so the move is divided by the scale on the way
  // in and the result multiplied by it on the way out.
  return position + Scale(GetWayBack({move.X / scale.X, move.Y / scale.Y}), scale);
}

bool ScrollView::RestrictToWindow(bool isInstant) {
  const Vector2 way = GetWayBack();
  // Small remains count as in place, otherwise rounding could start a new spring again and again.
  // False means that nothing had to move.
  if (std::abs(way.X) < kInside && std::abs(way.Y) < kInside) return false;
  // Ends a glide that has run past the end; from here on the spring alone moves the content.
  _momentum = {};
  const Vector3 move = Scale(way, GetTransform().GetLocalScale());
  if (isInstant || _dragEffect != DragEffect::MomentumAndSpring) {
    MoveBy(move);
  } else {
    SpringTo(GetTransform().GetLocalPosition() + move, kSpringBack);
  }
  return true;
}

void ScrollView::SpringTo(const Vector3& position, float strength, Callback<void()> finished) {
  Spring::Begin(*GetObject(), position, strength, std::move(finished));
}

void ScrollView::StopSpring() {
  if (Spring* spring = Get<Spring>()) spring->Stop();
}

// ---- fingers ----

void ScrollView::Press(bool isPressed) {
  // `Drag` calls this with true on each move, so a repeated press must not stop the spring or
  // clear the momentum again.
  if (_isPressed == isPressed) return;
  const std::shared_ptr<Finger> finger = Pointer::Get().GetCurrent();
  // One that only taps doesn't take the list from another one that drags it.
  if (_isDragging && finger && !finger->IsDragging) return;
  _isPressed = isPressed;
  // `_isGliding` is left as it is, which lets the release tell whether this press caught moving
  // content.
  if (isPressed) {
    StopSpring();
    _momentum = {};
    return;
  }
  const bool isTap = !std::exchange(_isDragging, false);
  // A tap on resting content ends here. One that caught a glide goes on, so that the content is
  // put in place and `Stopped` still follows.
  if (isTap && !(finger && _isGliding)) return;
  _isGliding = true;
  if (_dragEffect == DragEffect::Stop) _momentum = {};
  // A tap may have stopped the content on its way back. What it opens beside an item finds that in its place.
  if (_isRestricted && !_centering) RestrictToWindow(isTap);
  if (!isTap) DragFinished();
}

void ScrollView::Drag() {
  const std::shared_ptr<Finger> finger = Pointer::Get().GetCurrent();
  if (!IsRunning() || !finger) return;
  if (_dragsOnlyIfNeeded) {
    const Rect content = GetContentBounds(), window = GetClearWindow();
    // The drag is refused only if the content fits along each axis that it can move on.
    if ((!MovesHorizontally() || content.Width <= window.Width) &&
        (!MovesVertically() || content.Height <= window.Height)) {
      return;
    }
  }
  // Another finger may have let go of the list since this one came down.
  Press(true);
  const bool isFirst = !std::exchange(_isDragging, true);
  if (isFirst) DragStarted();
  if (isFirst && std::exchange(_startsSmoothly, false)) return;

  // As seen from the panel's parent, behind which nothing moves.
  const SceneObject* parent = GetObject()->GetParent();
  const Transform& plane = parent ? parent->GetTransform() : GetTransform();
  const Vector2 axes = GetAxes();
  Vector3 move = Scale(finger->GetMoveOn(plane), {axes.X, axes.Y, 0});
  // Measured before this move, so the resistance begins with the move after the one that crossed
  // the end.
  const Vector2 way = GetWayBack();
  if (_isRestricted && _dragEffect == DragEffect::MomentumAndSpring) {
    // Beyond the end the content follows at half the finger's pace, separately for each axis.
    if (std::abs(way.X) >= kInside) move.X *= kElasticity;
    if (std::abs(way.Y) >= kInside) move.Y *= kElasticity;
  }
  MoveBy(move);
  if (const float seconds = finger->State.DeltaTime; seconds > 0) {
    // Kept in world units a second, so that it doesn't depend on the parent's scale. The newest
    // move weighs 0.67: a momentum of 1 followed by a move at 4 gives 3.01.
    _momentum = Lerp(_momentum, Scale(move, plane.GetScale()) / seconds, kLastMoveCounts);
  }
  // `OnLateFrame` compares this with its own frame to notice a finger that is held still.
  _lastDrag = World::Get().GetTime().GetFrame();
  if (_isRestricted && _dragEffect != DragEffect::MomentumAndSpring) RestrictToWindow(true);
}

void ScrollView::Scroll(float turn) {
  if (!IsRunning()) return;
  StopSpring();
  const Vector2 axes = GetAxes();
  // Down the list, or to the right where there is no down.
  const Vector3 direction = axes.Y != 0 ? Vector3(0, -axes.Y, 0) : Vector3(axes.X, 0, 0);
  const Vector2 view = GetPanel().GetViewSize();
  // The step grows with the window: a turn of 1 with a factor of 0.1 moves a view of 500 by 50
  // units.
  MoveBy(direction * (turn * _wheelFactor * (axes.Y != 0 ? view.Y : view.X)));
  if (_isRestricted) RestrictToWindow(true);
}

void ScrollView::OnLateFrame() {
  const Time& time = World::Get().GetTime();
  if (_isPressed && _lastDrag != time.GetFrame()) {
    // A finger that rests before it leaves gives no swing.
    _momentum *= 1 - kLastMoveCounts;
  }
  if (_isPressed || !_isGliding) return;
  // Unscaled, so that the glide doesn't depend on the speed of the game's time.
  const float seconds = time.GetUnscaledDelta();
  if (_momentum.GetLength() > kSlowest) {
    const SceneObject* parent = GetObject()->GetParent();
    const Vector3 scale = parent ? parent->GetTransform().GetScale() : Vector3::One();
    // `_momentumAmount` is a percentage: 50 gives half the way.
    const Vector3 way = Dampen(_momentum, kBrake, seconds) * (_momentumAmount / 100);
    // Back from world units to those of the parent. An axis that is scaled to 0 doesn't move,
    // instead of dividing by 0.
    MoveBy({scale.X == 0 ? 0 : way.X / scale.X, scale.Y == 0 ? 0 : way.Y / scale.Y, 0});
    // If the content has left its bounds, this clears the momentum, and the next frames go on
    // below with waiting for the spring.
    if (_isRestricted && !_centering) RestrictToWindow(false);
    MomentumMoved();
    return;
  }
  const Spring* spring = Get<Spring>();
  // The glide lasts until the spring rests, so `Stopped` is called once, after all movement.
  if (spring && spring->IsMoving()) return;
  _isGliding = false;
  Stopped();
}

// ---- forwarding ----

ScrollView* DragScroll::FindScrollView() {
  _scrollView = GetObject()->FindAbove<ScrollView>();
  return _scrollView.Get();
}

void DragScroll::OnEnable() {
  if (!_scrollView) FindScrollView();
}

void DragScroll::OnDisable() {
  // Without this release the view would stay pressed, and a pressed view neither glides nor
  // reports that it stopped.
  if (_isPressed) OnPress(false);
}

void DragScroll::OnPress(bool isPressed) {
  // Only a press needs a running component. A release gets through in any state, so that each
  // press passed on can be ended.
  if (isPressed && !IsRunning()) return;
  _isPressed = isPressed;
  if (isPressed && !_scrollView) FindScrollView();
  if (_scrollView) _scrollView->Press(isPressed);
}

void DragScroll::OnDrag() {
  if (IsRunning() && _scrollView) _scrollView->Drag();
}

void DragScroll::OnScroll(double turn) {
  if (IsRunning() && _scrollView) _scrollView->Scroll(static_cast<float>(turn));
}

}  // namespace Engine
