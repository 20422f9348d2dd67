/*
 * Models points, sizes and axis-aligned rectangles as small values compared by exact equality. A
 * rectangle stores its top-left corner and a size, and works out the other edges on each call, so
 * moving the corner keeps the extent. Being empty is a state of the size, distinct from having no
 * area.
 */
#pragma once

#include <limits>

#include "engine/core/Errors.h"

/// Places and areas on a map: x grows to the east, y to the south. Sizes are never negative.
namespace Quarrow::Utils {

struct QuadTreePoint {
  double X = 0;
  double Y = 0;
  friend bool operator==(const QuadTreePoint&, const QuadTreePoint&) = default;
};

class QuadTreeSize {
 public:
  QuadTreeSize() = default;
  QuadTreeSize(double width, double height);

  double GetWidth() const { return _width; }
  double GetHeight() const { return _height; }
  void SetWidth(double width);
  void SetHeight(double height);
  /// Marks that there is no size; it can't be changed.
  static QuadTreeSize Empty();
  // A size of 0 by 0 is not empty. The constructor and setters refuse negatives, so this holds
  // just for Empty() and its copies.
  bool IsEmpty() const { return _width < 0 && _height < 0; }
  friend bool operator==(const QuadTreeSize&, const QuadTreeSize&) = default;

 private:
  double _width = 0;
  double _height = 0;
};

class QuadTreeRect {
 public:
  QuadTreeRect() = default;
  QuadTreeRect(double x, double y, double width, double height);
  QuadTreeRect(QuadTreePoint location, QuadTreeSize size) : _corner(location), _size(size) {}

  double GetX() const { return _corner.X; }
  double GetY() const { return _corner.Y; }
  double GetWidth() const { return _size.GetWidth(); }
  double GetHeight() const { return _size.GetHeight(); }
  void SetX(double x);
  void SetY(double y);
  void SetWidth(double width);
  void SetHeight(double height);

  double GetLeft() const { return GetX(); }
  double GetTop() const { return GetY(); }
  // For the empty rectangle this is infinity plus minus infinity, which gives NaN. Comparisons
  // with NaN are false, so that rectangle contains nothing and intersects nothing.
  double GetRight() const { return GetX() + GetWidth(); }
  double GetBottom() const { return GetY() + GetHeight(); }
  QuadTreePoint GetTopLeft() const { return _corner; }
  QuadTreePoint GetTopRight() const { return {GetRight(), GetTop()}; }
  QuadTreePoint GetBottomLeft() const { return {GetLeft(), GetBottom()}; }
  QuadTreePoint GetBottomRight() const { return {GetRight(), GetBottom()}; }

  /// Edges belong to the area …
  bool Contains(const QuadTreeRect& rect) const {
    // Two opposite corners are enough, since both areas are aligned to the axes.
    return Contains(rect.GetTopLeft()) && Contains(rect.GetBottomRight());
  }
  bool Contains(QuadTreePoint point) const { return Contains(point.X, point.Y); }
  bool Contains(double x, double y) const {
    return GetLeft() <= x && x <= GetRight() && GetTop() <= y && y <= GetBottom();
  }
  /// … but areas that only touch don't intersect.
  bool IntersectsWith(const QuadTreeRect& rect) const {
    // With x from 0 to 10 here and from 10 to 20 there, 10 < 10 fails, although Contains accepts x
    // = 10 in both.
    return rect.GetLeft() < GetRight() && GetLeft() < rect.GetRight() && rect.GetTop() < GetBottom() &&
           GetTop() < rect.GetBottom();
  }

  static QuadTreeRect Empty();
  bool IsEmpty() const { return _size.IsEmpty(); }
  friend bool operator==(const QuadTreeRect&, const QuadTreeRect&) = default;

 private:
  void CheckChange() const;

  QuadTreePoint _corner;
  QuadTreeSize _size;
};

}  // namespace Quarrow::Utils
