#pragma once

#include "engine/ui/controls/BoundEvent.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/widgets/Panel.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

enum class Movement : int { Horizontal, Vertical, Unrestricted, Custom };
BOOST_DESCRIBE_ENUM(Movement, Horizontal, Vertical, Unrestricted, Custom)

/// What becomes of a content that a finger lets go of.
enum class DragEffect : int {
  Stop,
  /// It glides on for a while.
  Momentum,
  /// The same, and what was dragged too far springs back.
  MomentumAndSpring
};
BOOST_DESCRIBE_ENUM(DragEffect, Stop, Momentum, MomentumAndSpring)

/// Scrolls the panel on its object. It gets the drags and wheel turns that its items don't take, and those of
/// the `DragScroll` components that name it, such as one behind the gaps between the items. Disabled it can't
/// be dragged, but still be moved by calls.
class ScrollView : public Component {
 public:
  Panel& GetPanel() const;
  Movement GetMovement() const { return _movement; }
  void SetMovement(Movement movement) { _movement = movement; }
  bool MovesHorizontally() const { return GetAxes().X != 0; }
  bool MovesVertically() const { return GetAxes().Y != 0; }
  /// Whether the content is kept from leaving the window.
  bool IsRestricted() const { return _isRestricted; }
  void SetIsRestricted(bool isRestricted) { _isRestricted = isRestricted; }
  /// Whether a content that fits into the window can't be dragged.
  void SetDragsOnlyIfNeeded(bool onlyIfNeeded) { _dragsOnlyIfNeeded = onlyIfNeeded; }
  /// Where the content begins, and where a smaller one lies.
  void SetContentPivot(Pivot pivot) { _contentPivot = pivot; }

  /// What surrounds the content now, in the coordinates of the panel.
  Rect GetContentBounds() const;
  /// The content's begin comes to that of the window.
  void ResetPosition();
  /// 0 shows the left or upper end of the content, 1 the right or lower one.
  void SetDragAmount(float x, float y, bool updatesBars = true);
  void UpdateBars();
  /// Brings back what is outside; false when nothing is.
  bool RestrictToWindow(bool isInstant);
  /// The nearest local position of the panel at which a finger could leave the content.
  Vector3 KeepWithin(const Vector3& position) const;
  /// In the units of the panel's parent.
  void MoveBy(const Vector3& move);
  /// Glides to a local position of the panel.
  void SpringTo(const Vector3& position, float strength = 8, Callback<void()> finished = {});
  void StopSpring();

  // ---- fingers ----

  bool IsDragging() const { return _isDragging; }
  /// A finger comes down or leaves; also called to let go of a drag.
  void Press(bool isPressed);
  void Drag();
  void Scroll(float turn);
  /// The next drag begins where the finger is and not where it came down.
  void StartSmoothly() { _startsSmoothly = true; }

  /// What is left of the last drag, in world units a second, and how much of it counts, in per cent.
  const Vector3& GetMomentum() const { return _momentum; }
  void SetMomentum(const Vector3& momentum) { _momentum = momentum; }
  float GetMomentumAmount() const { return _momentumAmount; }

  ScrollBar* GetHorizontalBar() const { return _horizontalBar.Get(); }
  ScrollBar* GetVerticalBar() const { return _verticalBar.Get(); }
  /// Another component that decides where the content comes to rest.
  void SetCentering(Component* centering) { _centering = centering; }

  Event<> DragStarted;
  Event<> DragFinished;
  /// In every frame in which the content glides on, and when it rests.
  Event<> MomentumMoved;
  Event<> Stopped;

  void OnWake() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  Vector2 GetAxes() const;
  /// The window without the parts where it fades out.
  Rect GetClearWindow() const;
  Vector2 GetWayBack(const Vector2& moved = {}) const;
  void FollowScreen();
  void HearBar();

  Movement _movement = Movement::Vertical;
  Vector2 _customMovement{1, 0};
  DragEffect _dragEffect = DragEffect::MomentumAndSpring;
  bool _isRestricted = true;
  bool _dragsOnlyIfNeeded = false;
  Pivot _contentPivot = Pivot::TopLeft;
  float _momentumAmount = 100;
  float _wheelFactor = 0.25f;
  OptionalRef<ScrollBar> _horizontalBar;
  OptionalRef<ScrollBar> _verticalBar;

  Ref<Component> _centering;
  Vector3 _momentum;
  std::int64_t _lastDrag = 0;  // the frame
  bool _isPressed = false;
  bool _isDragging = false;
  bool _isGliding = false;
  bool _startsSmoothly = false;
  bool _isUpdatingBars = false;

  BOOST_DESCRIBE_CLASS(ScrollView, (), (ResetPosition), (),
                       (_movement, _customMovement, _dragEffect, _isRestricted, _dragsOnlyIfNeeded,
                        _contentPivot, _momentumAmount, _wheelFactor, _horizontalBar, _verticalBar))
};

/// Lets a finger on its object scroll a scroll view: the one that it names, or else the one above.
class DragScroll : public Component {
 public:
  ScrollView* GetScrollView() const { return _scrollView.Get(); }
  void SetScrollView(ScrollView* view) { _scrollView = view; }
  /// Looks upwards for it.
  ScrollView* FindScrollView();

  void OnPress(bool isPressed);
  void OnDrag();
  void OnScroll(double turn);

  void OnBuilt(const GivenFields&) override { BringCollider(*this); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  OptionalRef<ScrollView> _scrollView;
  bool _isPressed = false;

  BOOST_DESCRIBE_CLASS(DragScroll, (), (OnPress, OnDrag, OnScroll), (), (_scrollView))
};

}  // namespace Engine
