/*
 * Guards the map's sizes and rectangles against bad values. Constructors and setters refuse
 * negative extents, and setters also refuse to touch the empty value. That value has extents of
 * minus infinity, which the constructor would reject, so it is made by writing the fields of a
 * default size directly.
 */
#include "framework/core/toolkit/QuadTreeGeometry.h"

namespace Quarrow::Utils {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();

void CheckSign(double value, const char* message) {
  if (value < 0) throw Engine::ArgumentError(message);
}

}  // namespace

QuadTreeSize::QuadTreeSize(double width, double height) : _width(width), _height(height) {
  CheckSign(std::min(width, height), "Width and Height must be non-negative.");
}

QuadTreeSize QuadTreeSize::Empty() {
  QuadTreeSize empty;
  // Both extents have to be below zero, as IsEmpty tests the two together.
  empty._width = empty._height = -kInfinity;
  return empty;
}

void QuadTreeSize::SetWidth(double width) {
  if (IsEmpty()) throw Engine::InvalidOperationError("Cannot modify this property on the Empty Size.");
  CheckSign(width, "width must be non-negative.");
  _width = width;
}

void QuadTreeSize::SetHeight(double height) {
  if (IsEmpty()) throw Engine::InvalidOperationError("Cannot modify this property on the Empty Size.");
  CheckSign(height, "height must be non-negative.");
  _height = height;
}

QuadTreeRect::QuadTreeRect(double x, double y, double width, double height) : _corner{x, y} {
  // Checked before the size is built, so that the error speaks for the rectangle; zero passes.
  CheckSign(std::min(width, height), "width and height must be non-negative.");
  _size = {width, height};
}

QuadTreeRect QuadTreeRect::Empty() {
  return {QuadTreePoint{kInfinity, kInfinity}, QuadTreeSize::Empty()};
}

void QuadTreeRect::CheckChange() const {
  if (IsEmpty()) throw Engine::InvalidOperationError("Cannot modify this property on the Empty Rect.");
}

void QuadTreeRect::SetX(double x) {
  CheckChange();
  _corner.X = x;
}

void QuadTreeRect::SetY(double y) {
  CheckChange();
  _corner.Y = y;
}

void QuadTreeRect::SetWidth(double width) {
  // Comes before the size's own check for emptiness, so that the error names the Rect; the sign is
  // left to the size.
  CheckChange();
  _size.SetWidth(width);
}

void QuadTreeRect::SetHeight(double height) {
  CheckChange();
  _size.SetHeight(height);
}

}  // namespace Quarrow::Utils
