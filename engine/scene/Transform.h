#pragma once

#include "engine/core/Event.h"
#include "engine/core/math/Matrix.h"

namespace Engine {

class SceneObject;

/// Where a scene object stands, turned and sized, relative to its parent.
class Transform {
 public:
  explicit Transform(SceneObject& object) : _object(object) {}
  Transform(const Transform&) = delete;
  Transform& operator=(const Transform&) = delete;

  const Vector3& GetLocalPosition() const { return _position; }
  const Quaternion& GetLocalRotation() const { return _rotation; }
  const Vector3& GetLocalScale() const { return _scale; }
  Vector3 GetLocalEuler() const { return _rotation.GetEuler(); }
  void SetLocalPosition(const Vector3& position);
  void SetLocalRotation(const Quaternion& rotation);
  void SetLocalScale(const Vector3& scale);
  void SetLocalEuler(const Vector3& degrees) { SetLocalRotation(Quaternion::FromEuler(degrees)); }

  Vector3 GetPosition() const;
  const Quaternion& GetRotation() const;
  Vector3 GetEuler() const { return GetRotation().GetEuler(); }
  /// The scales of all ancestors multiplied: exact as long as none is turned against a stretched parent.
  const Vector3& GetScale() const;
  void SetPosition(const Vector3& position);
  void SetRotation(const Quaternion& rotation);
  void SetEuler(const Vector3& degrees) { SetRotation(Quaternion::FromEuler(degrees)); }
  /// Sets the local scale so that `GetScale` gives this.
  void SetScale(const Vector3& scale);

  Vector3 GetForward() const { return GetRotation() * Vector3::Forward(); }
  Vector3 GetRight() const { return GetRotation() * Vector3::Right(); }
  Vector3 GetUp() const { return GetRotation() * Vector3::Up(); }
  void LookAt(const Vector3& point, const Vector3& up = Vector3::Up());

  /// From local to world coordinates.
  const Matrix& GetMatrix() const;
  Vector3 ToWorld(const Vector3& localPoint) const { return GetMatrix().TransformPoint(localPoint); }
  Vector3 ToLocal(const Vector3& worldPoint) const {
    return GetMatrix().Inverse().TransformPoint(worldPoint);
  }

  /// Another number after each move of the object or an ancestor, provided the matrix was read between two
  /// moves.
  std::uint32_t GetVersion() const { return _version; }

  /// After each change of the local position, rotation or scale, inside the call that makes it. Moves of
  /// ancestors don't raise it.
  Event<> Moved;

  /// Called when a parent changed.
  void MarkMoved();

 private:
  void Refresh() const;

  SceneObject& _object;
  Vector3 _position;
  Quaternion _rotation;
  Vector3 _scale = Vector3::One();
  std::uint32_t _version = 0;
  // Of the world; stale until read. What is stale has only stale descendants.
  mutable bool _isStale = true;
  mutable Matrix _matrix;
  mutable Quaternion _worldRotation;
  mutable Vector3 _worldScale;
};

}  // namespace Engine
