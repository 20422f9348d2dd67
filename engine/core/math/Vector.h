#pragma once

#include <boost/describe.hpp>
#include <cmath>

namespace Engine {

/// Right, up and forward are the positive directions, in a left-handed space.
struct Vector2 {
  float X = 0;
  float Y = 0;

  friend bool operator==(const Vector2&, const Vector2&) = default;
  friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend Vector2 operator-(Vector2 a) { return {-a.X, -a.Y}; }
  friend Vector2 operator*(Vector2 a, float factor) { return {a.X * factor, a.Y * factor}; }
  friend Vector2 operator*(float factor, Vector2 a) { return a * factor; }
  friend Vector2 operator/(Vector2 a, float divisor) { return {a.X / divisor, a.Y / divisor}; }
  Vector2& operator+=(Vector2 other) { return *this = *this + other; }
  Vector2& operator-=(Vector2 other) { return *this = *this - other; }
  Vector2& operator*=(float factor) { return *this = *this * factor; }

  float GetLength() const { return std::hypot(X, Y); }
};
BOOST_DESCRIBE_STRUCT(Vector2, (), (X, Y))

struct Vector3 {
  float X = 0;
  float Y = 0;
  float Z = 0;

  Vector3() = default;
  Vector3(float x, float y, float z) : X(x), Y(y), Z(z) {}
  Vector3(Vector2 flat, float z = 0) : X(flat.X), Y(flat.Y), Z(z) {}

  static Vector3 One() { return {1, 1, 1}; }
  static Vector3 Forward() { return {0, 0, 1}; }
  static Vector3 Right() { return {1, 0, 0}; }
  static Vector3 Up() { return {0, 1, 0}; }

  friend bool operator==(const Vector3&, const Vector3&) = default;
  friend Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend Vector3 operator-(const Vector3& a) { return {-a.X, -a.Y, -a.Z}; }
  friend Vector3 operator*(const Vector3& a, float factor) {
    return {a.X * factor, a.Y * factor, a.Z * factor};
  }
  friend Vector3 operator*(float factor, const Vector3& a) { return a * factor; }
  friend Vector3 operator/(const Vector3& a, float divisor) {
    return {a.X / divisor, a.Y / divisor, a.Z / divisor};
  }
  Vector3& operator+=(const Vector3& other) { return *this = *this + other; }
  Vector3& operator-=(const Vector3& other) { return *this = *this - other; }
  Vector3& operator*=(float factor) { return *this = *this * factor; }

  Vector2 Flat() const { return {X, Y}; }
  float GetLength() const { return std::sqrt(X * X + Y * Y + Z * Z); }
  /// Of length 1, or zero where there is no direction.
  Vector3 Normalized() const {
    const float length = GetLength();
    return length > 1e-12f ? *this / length : Vector3();
  }
};
BOOST_DESCRIBE_STRUCT(Vector3, (), (X, Y, Z))

struct Vector4 {
  float X = 0;
  float Y = 0;
  float Z = 0;
  float W = 0;
  friend bool operator==(const Vector4&, const Vector4&) = default;
};
BOOST_DESCRIBE_STRUCT(Vector4, (), (X, Y, Z, W))

inline float Dot(const Vector3& a, const Vector3& b) {
  return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}
inline Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
/// The product of each pair of coordinates.
inline Vector3 Scale(const Vector3& a, const Vector3& b) {
  return {a.X * b.X, a.Y * b.Y, a.Z * b.Z};
}

inline float Lerp(float a, float b, float share) {
  return a + (b - a) * share;
}
inline Vector2 Lerp(Vector2 a, Vector2 b, float share) {
  return a + (b - a) * share;
}
inline Vector3 Lerp(const Vector3& a, const Vector3& b, float share) {
  return a + (b - a) * share;
}

/// A line that begins somewhere; its direction has length 1.
struct Ray {
  Vector3 Origin;
  Vector3 Direction = Vector3::Forward();
  Vector3 At(float distance) const { return Origin + Direction * distance; }
};

struct Rect {
  float X = 0;
  float Y = 0;
  float Width = 0;
  float Height = 0;
  friend bool operator==(const Rect&, const Rect&) = default;
  Vector2 GetCenter() const { return {X + Width / 2, Y + Height / 2}; }
  bool Contains(Vector2 point) const {
    return point.X >= X && point.X < X + Width && point.Y >= Y && point.Y < Y + Height;
  }
};
BOOST_DESCRIBE_STRUCT(Rect, (), (X, Y, Width, Height))

}  // namespace Engine
