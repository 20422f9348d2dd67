#include "engine/scene/Transform.h"

#include "engine/scene/SceneObject.h"

namespace Engine {
namespace {

Vector3 Divide(const Vector3& a, const Vector3& b) {
  const auto part = [](float x, float y) { return y == 0 ? x : x / y; };
  return {part(a.X, b.X), part(a.Y, b.Y), part(a.Z, b.Z)};
}

}  // namespace

void Transform::SetLocalPosition(const Vector3& position) {
  if (_position == position) return;
  _position = position;
  MarkMoved();
  Moved();
}

void Transform::SetLocalRotation(const Quaternion& rotation) {
  if (_rotation == rotation) return;
  _rotation = rotation;
  MarkMoved();
  Moved();
}

void Transform::SetLocalScale(const Vector3& scale) {
  if (_scale == scale) return;
  _scale = scale;
  MarkMoved();
  Moved();
}

void Transform::MarkMoved() {
  if (_isStale) return;
  _isStale = true;
  _version++;
  for (SceneObject* child = _object.GetFirstChild(); child; child = child->GetNextSibling()) {
    child->GetTransform().MarkMoved();
  }
}

void Transform::Refresh() const {
  if (!_isStale) return;
  const Matrix local = Matrix::Place(_position, _rotation, _scale);
  if (const SceneObject* parent = _object.GetParent()) {
    const Transform& above = parent->GetTransform();
    above.Refresh();
    _matrix = above._matrix * local;
    _worldRotation = above._worldRotation * _rotation;
    _worldScale = Engine::Scale(above._worldScale, _scale);
  } else {
    _matrix = local;
    _worldRotation = _rotation;
    _worldScale = _scale;
  }
  _isStale = false;
}

const Matrix& Transform::GetMatrix() const {
  Refresh();
  return _matrix;
}

Vector3 Transform::GetPosition() const {
  const Matrix& matrix = GetMatrix();
  return {matrix(0, 3), matrix(1, 3), matrix(2, 3)};
}

const Quaternion& Transform::GetRotation() const {
  Refresh();
  return _worldRotation;
}

const Vector3& Transform::GetScale() const {
  Refresh();
  return _worldScale;
}

void Transform::SetPosition(const Vector3& position) {
  const SceneObject* parent = _object.GetParent();
  SetLocalPosition(parent ? parent->GetTransform().ToLocal(position) : position);
}

void Transform::SetRotation(const Quaternion& rotation) {
  const SceneObject* parent = _object.GetParent();
  SetLocalRotation(parent ? (parent->GetTransform().GetRotation().Inverse() * rotation).Normalized()
                          : rotation);
}

void Transform::SetScale(const Vector3& scale) {
  const SceneObject* parent = _object.GetParent();
  SetLocalScale(parent ? Divide(scale, parent->GetTransform().GetScale()) : scale);
}

void Transform::LookAt(const Vector3& point, const Vector3& up) {
  SetRotation(Quaternion::LookAlong(point - GetPosition(), up));
}

}  // namespace Engine
