#pragma once

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/ui/canvas/EventSystem.h"
#include "engine/ui/controls/BoundEvent.h"

/// A second, smaller toolkit: rectangles of any size on canvases. Screens are built from widgets; this is for
/// what comes with canvases of its own.
namespace Engine {

/// The rectangle of an object on a canvas.
class CanvasRect final : public Component {
 public:
  const Vector2& GetSize() const { return _size; }
  /// The rectangles of its children follow their anchors.
  void SetSize(const Vector2& size);
  /// The point that stands where the object does, in shares from the bottom left.
  const Vector2& GetPivot() const { return _pivot; }
  void SetPivot(const Vector2& pivot) { _pivot = pivot; }
  /// In the coordinates of the object.
  Rect GetRect() const { return {-_size.X * _pivot.X, -_size.Y * _pivot.Y, _size.X, _size.Y}; }
  /// In the coordinates of the parent, whatever its own scale.
  Rect GetPlace() const;
  /// The rectangle of the parent, or null.
  CanvasRect* GetOuter() const;

  // Its bottom left and top right corner keep their offsets from two points of the outer rectangle, which are
  // given in shares of that.
  const Vector2& GetAnchorMin() const { return _anchorMin; }
  const Vector2& GetAnchorMax() const { return _anchorMax; }
  Vector2 GetOffsetMin() const;
  Vector2 GetOffsetMax() const;
  void SetAnchors(Vector2 anchorMin, Vector2 anchorMax, Vector2 offsetMin, Vector2 offsetMax);

 private:
  Vector2 GetOuterPoint(const Vector2& shares) const;

  Vector2 _anchorMin{0.5f, 0.5f};
  Vector2 _anchorMax{0.5f, 0.5f};
  Vector2 _size{100, 100};
  Vector2 _pivot{0.5f, 0.5f};

  BOOST_DESCRIBE_CLASS(CanvasRect, (), (), (), (_size, _pivot, _anchorMin, _anchorMax))
};

enum class CanvasMode : int { Overlay, Camera, World };
BOOST_DESCRIBE_ENUM(CanvasMode, Overlay, Camera, World)

/// Shows the rectangles below it.
class Canvas final : public Component {
 public:
  CanvasMode GetMode() const { return _mode; }
  void SetMode(CanvasMode mode) { _mode = mode; }
  /// That shows it, and whose rays touch it.
  Camera* GetCamera() const { return _camera.Get(); }
  void SetCamera(Camera* camera) { _camera = camera; }
  /// Canvases of higher order lie in front.
  int GetOrder() const { return _order; }
  void SetOrder(int order) { _order = order; }

 private:
  CanvasMode _mode = CanvasMode::Overlay;
  Ref<Camera> _camera;
  int _order = 0;

  BOOST_DESCRIBE_CLASS(Canvas, (), (), (), (_mode, _camera, _order))
};

/// All of its object and below is seen through it.
class CanvasGroup final : public Component {
 public:
  float GetAlpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = alpha; }

 private:
  float _alpha = 1;
  BOOST_DESCRIBE_CLASS(CanvasGroup, (), (), (), (_alpha))
};

/// How the rectangle of its object looks.
class CanvasGraphic final : public Component {
 public:
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }
  const std::shared_ptr<Material>& GetMaterial() const { return _material; }
  void SetMaterial(std::shared_ptr<Material> material) { _material = std::move(material); }

 private:
  Color _color;
  std::shared_ptr<Material> _material;
  BOOST_DESCRIBE_CLASS(CanvasGraphic, (), (), (), (_color, _material))
};

/// Shows a part of a larger rectangle within its own. A pointer drags that, a unit for each pixel.
class ScrollRect final : public Component, public PointerListener {
 public:
  CanvasRect* GetContent() const { return _content.Get(); }
  void SetContent(CanvasRect* content) { _content = content; }

  /// Which part is shown: 0 for the left or the bottom end of the content, 1 for the right or the top.
  Vector2 GetShare() const;
  void SetShare(const Vector2& share);
  /// In which a pointer can drag it.
  void SetDirections(bool isHorizontal, bool isVertical) {
    _isHorizontal = isHorizontal, _isVertical = isVertical;
  }
  void OnPointerDrag(PointerEvent& event) override;
  Event<const Vector2&> Moved;

 private:
  /// By how much the content is larger than the window.
  Vector2 GetExcess() const;
  /// Where the content lies against the window when it shows its bottom left.
  Vector2 GetBegin() const;

  Ref<CanvasRect> _content;
  bool _isHorizontal = true;
  bool _isVertical = true;
  BOOST_DESCRIBE_CLASS(ScrollRect, (), (), (), (_content, _isHorizontal, _isVertical))
};

/// The size that an object wants in a stack; below 0 it takes that of its rectangle.
class StackItem final : public Component {
 public:
  const Vector2& GetPreferred() const { return _preferred; }
  void SetPreferred(const Vector2& size) { _preferred = size; }

 private:
  Vector2 _preferred{-1, -1};
  BOOST_DESCRIBE_CLASS(StackItem, (), (), (), (_preferred))
};

/// Lays the active children of its rectangle out one after the other: downwards, or to the right.
class Stack final : public Component {
 public:
  struct Edges {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
  };

  bool IsVertical() const { return _isVertical; }
  float GetSpacing() const { return _spacing; }
  void SetSpacing(float spacing) { _spacing = spacing; }
  const Edges& GetPadding() const { return _padding; }
  void SetPadding(const Edges& padding) { _padding = padding; }

  void Reposition();
  void OnLateFrame() override { Reposition(); }

 private:
  bool _isVertical = true;
  float _spacing = 0;
  Edges _padding;
  BOOST_DESCRIBE_CLASS(Stack, (), (Reposition), (), (_isVertical, _spacing, _padding))
};
BOOST_DESCRIBE_STRUCT(Stack::Edges, (), (Left, Right, Top, Bottom))

}  // namespace Engine
