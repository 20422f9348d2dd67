#pragma once

#include "engine/core/math/Color.h"
#include "engine/ui/widgets/Area.h"

namespace Engine {

class Panel;

/// How a widget shows in its panel; the panel keeps it up to date, frame by frame.
struct Appearance {
  /// Null while it isn't shown at all.
  Panel* On = nullptr;
  /// With all areas above.
  float Alpha = 0;
  /// Not transparent, and at least partly inside the windows of its panels.
  bool IsVisible = false;
  /// Another number after each change, moves included.
  std::uint32_t Version = 0;
};

/// A rectangle with something in it: a text, a picture, or nothing, to be touched or measured.
/// A widget is shown by the nearest panel on its object or above.
class Widget : public Area {
 public:
  int GetWidth() const { return _width; }
  int GetHeight() const { return _height; }
  void SetWidth(int width) { SetSize(width, _height); }
  void SetHeight(int height) { SetSize(_width, height); }
  /// Not below the smallest size that its content allows.
  void SetSize(int width, int height);
  virtual int GetSmallestWidth() const { return 0; }
  virtual int GetSmallestHeight() const { return 0; }
  float GetAspect() const {
    return _height > 0 ? static_cast<float>(_width) / static_cast<float>(_height) : 1;
  }

  Pivot GetPivot() const { return _pivot; }
  /// The widget stays where it is: its object moves.
  void SetPivot(Pivot pivot);

  /// Within its panel, widgets of higher depth lie in front, and of equal ones the one that was made later.
  /// A template's depth counts from that of the widget above.
  int GetDepth() const { return _isDepthRelative ? GetDepthAbove() + _depth : _depth; }
  void SetDepth(int depth);

  /// The colour tints the content; its alpha is that of the widget.
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color);
  float GetAlpha() const override { return _color.A; }
  void SetAlpha(float alpha) override { SetColor(_color.WithAlpha(alpha)); }

  Rect GetRect() const override;
  /// Null where there is no panel above.
  Panel* GetPanel() const;
  const Appearance& GetAppearance() const { return _appearance; }

  /// Whether the box collider on its object takes its size.
  bool FitsCollider() const { return _fitsCollider; }
  void SetFitsCollider(bool fits);
  /// Gives the box collider on its object, if any, the size of the widget.
  void FitCollider();

  void OnBuilt(const GivenFields& given) override;
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void MarkChanged();
  void Fill(float left, float bottom, float right, float top) override;
  /// After each change of the size or the pivot.
  virtual void OnResized() {}

 private:
  friend class Interface;

  int GetDepthAbove() const;

  std::optional<Vector2> _size;  // a template's short way to give width and height
  int _width = 100;
  int _height = 100;
  Pivot _pivot = Pivot::Center;
  int _depth = 0;
  bool _isDepthRelative = false;  // until it wakes
  Color _color;
  bool _fitsCollider = false;
  Appearance _appearance;
  int _place = -1;  // among the widgets that the interface watches

  BOOST_DESCRIBE_CLASS(Widget, (Area), (), (),
                       (_size, _width, _height, _pivot, _depth, _isDepthRelative, _color, _fitsCollider))
};

/// Lets fingers reach a control: gives its object, if that has a widget and no collider, one of the widget's
/// size.
void BringCollider(const Component& control);

}  // namespace Engine
