#pragma once

#include <span>

#include "engine/core/Event.h"
#include "engine/ui/widgets/Area.h"

namespace Engine {

class Camera;
class Widget;

enum class Clipping : int { None, Hard, Soft };
BOOST_DESCRIBE_ENUM(Clipping, None, Hard, Soft)

/// Shows the widgets on its object and below, down to the next panels.
///
/// It may show them through a window only. A panel that is scrolled moves behind its window, which stays
/// where it is on the screen: whoever scrolls it, a finger, a tween or a call, just moves the object.
class Panel : public Area {
 public:
  /// Of all panels that one camera shows, those of higher depth lie in front, wherever they stand in the
  /// tree; of equal ones, the one that was made later. A template's depth counts from that of the panel
  /// above, and follows it until the panel is given a depth of its own.
  int GetDepth() const { return _isDepthRelative ? GetDepthAbove() + _depth : _depth; }
  void SetDepth(int depth);
  float GetAlpha() const override { return _alpha; }
  void SetAlpha(float alpha) override;

  Clipping GetClipping() const { return _clipping; }
  void SetClipping(Clipping clipping);
  /// In the coordinates of its object; without clipping, the size of the screen around the object.
  Rect GetRect() const override;
  void SetWindow(const Rect& window);
  Vector2 GetViewSize() const;
  /// How far within the window a soft one fades out, to the sides and to the top and bottom.
  const Vector2& GetSoftness() const { return _softness; }
  void SetSoftness(const Vector2& softness) { _softness = softness; }

  bool IsScrolled() const { return _isScrolled; }
  void SetIsScrolled(bool isScrolled);
  /// Inside the call that moves a scrolled panel.
  Event<Panel&> WindowMoved;

  /// The share of a widget that its window shows, from 0 to exactly 1; the panels above don't count.
  float GetVisibleShare(const Widget& widget) const;
  bool IsVisible(const Widget& widget) const { return GetVisibleShare(widget) > 0; }

  /// Says that its hindmost widget is opaque, and seen through no window. Nobody looks whether that is true.
  void SetIsOpaque(bool isOpaque) { _isOpaque = isOpaque; }
  /// Whether that widget has faded in and takes up the camera's whole view, so that nothing behind is seen.
  bool Fills(const Camera& camera) const;

  /// What it shows, from back to front, as of the last frame or refresh.
  std::span<Widget* const> GetWidgets() const { return _widgets; }
  /// Brings what it shows up to date now.
  void Refresh();
  /// Where its widgets come in the order of drawing, for a 3D object between them and the next panel's: that
  /// object's material takes a number up to 9 higher. 0 while it shows nothing.
  int GetQueue() const;
  /// The queue in which a 3D object is drawn whose material has this one: below a panel, it comes right after
  /// the panel's widgets, unless its material was given a place among the panels.
  static int GetQueueOf(const SceneObject& object, int queue);
  /// The panels that run, from back to front.
  static std::vector<Panel*> GetAll();

  void OnBuilt(const GivenFields& given) override;
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void Fill(float left, float bottom, float right, float top) override;
  Rect GetHomeRect() const override;

 private:
  friend class Interface;

  int GetDepthAbove() const;
  void ListenToMoves();
  void HearMove();

  int _depth = 0;
  bool _isDepthRelative = false;
  float _alpha = 1;
  Clipping _clipping = Clipping::None;
  Vector2 _center;
  Vector2 _size{300, 200};
  Vector2 _softness{4, 4};
  bool _isOpaque = false;
  bool _isScrolled = false;
  Vector2 _scroll;                       // how far the object has moved behind the window
  std::optional<Vector2> _lastPosition;  // known once it listens to moves
  std::vector<Widget*> _widgets;
  bool _isSorted = true;

  BOOST_DESCRIBE_CLASS(Panel, (Area), (), (),
                       (_depth, _isDepthRelative, _alpha, _clipping, _center, _size, _softness, _isOpaque,
                        _isScrolled, _scroll))
};

}  // namespace Engine
