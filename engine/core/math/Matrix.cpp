#include "engine/core/math/Matrix.h"

#include <numbers>

namespace Engine {

Matrix Matrix::Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  const Vector3 columns[] = {rotation * Vector3(scale.X, 0, 0), rotation * Vector3(0, scale.Y, 0),
                             rotation * Vector3(0, 0, scale.Z), position};
  Matrix result;
  for (int column = 0; column < 4; column++) {
    result(0, column) = columns[column].X;
    result(1, column) = columns[column].Y;
    result(2, column) = columns[column].Z;
  }
  return result;
}

Matrix Matrix::Perspective(float degrees, float aspect, float near, float far) {
  const float scale = 1 / std::tan(degrees * std::numbers::pi_v<float> / 360);
  Matrix result;
  result(0, 0) = scale / aspect;
  result(1, 1) = scale;
  result(2, 2) = (far + near) / (far - near);
  result(2, 3) = -2 * far * near / (far - near);
  result(3, 2) = 1;
  result(3, 3) = 0;
  return result;
}

Matrix Matrix::Orthographic(float halfHeight, float aspect, float near, float far) {
  Matrix result;
  result(0, 0) = 1 / (halfHeight * aspect);
  result(1, 1) = 1 / halfHeight;
  result(2, 2) = 2 / (far - near);
  result(2, 3) = -(far + near) / (far - near);
  return result;
}

Matrix operator*(const Matrix& a, const Matrix& b) {
  Matrix result;
  for (int column = 0; column < 4; column++) {
    for (int row = 0; row < 4; row++) {
      float sum = 0;
      for (int i = 0; i < 4; i++) sum += a(row, i) * b(i, column);
      result(row, column) = sum;
    }
  }
  return result;
}

Vector4 Matrix::Transform(const Vector4& v) const {
  const auto row = [&](int r) {
    return (*this)(r, 0) * v.X + (*this)(r, 1) * v.Y + (*this)(r, 2) * v.Z + (*this)(r, 3) * v.W;
  };
  return {row(0), row(1), row(2), row(3)};
}

Vector3 Matrix::TransformPoint(const Vector3& point) const {
  const Vector4 moved = Transform({point.X, point.Y, point.Z, 1});
  return {moved.X, moved.Y, moved.Z};
}

Vector3 Matrix::TransformDirection(const Vector3& direction) const {
  const Vector4 turned = Transform({direction.X, direction.Y, direction.Z, 0});
  return {turned.X, turned.Y, turned.Z};
}

Matrix Matrix::Inverse() const {
  // Gauss and Jordan, with the largest pivot of each column.
  Matrix left = *this;
  Matrix right;
  for (int column = 0; column < 4; column++) {
    int pivot = column;
    for (int row = column + 1; row < 4; row++) {
      if (std::abs(left(row, column)) > std::abs(left(pivot, column))) pivot = row;
    }
    if (left(pivot, column) == 0) return {};
    for (int i = 0; i < 4; i++) {
      std::swap(left(column, i), left(pivot, i));
      std::swap(right(column, i), right(pivot, i));
    }
    const float scale = 1 / left(column, column);
    for (int i = 0; i < 4; i++) {
      left(column, i) *= scale;
      right(column, i) *= scale;
    }
    for (int row = 0; row < 4; row++) {
      const float factor = row == column ? 0 : left(row, column);
      for (int i = 0; i < 4; i++) {
        left(row, i) -= factor * left(column, i);
        right(row, i) -= factor * right(column, i);
      }
    }
  }
  return right;
}

}  // namespace Engine
