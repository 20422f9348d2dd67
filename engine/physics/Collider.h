#pragma once

#include <limits>
#include <span>

#include "engine/core/math/Bounds.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Collider;

/// Where a ray meets a collider.
struct RayHit {
  Collider* Of = nullptr;
  /// From the beginning of the ray.
  float Distance = 0;
  Vector3 Point;
  Vector3 Normal;

  /// Null without a hit.
  SceneObject* GetObject() const;
};

inline constexpr float kEndless = std::numeric_limits<float>::infinity();

/// A shape that rays and fingers meet. It moves, turns and is stretched with its object, and counts from the
/// moment it is added.
class Collider : public Component {
 public:
  /// Whether a ray meets this collider, running or not. One that begins inside doesn't.
  bool Cast(const Ray& ray, RayHit& hit, float maxDistance = kEndless) const;

  /// In the world.
  Bounds GetBounds() const { return GetLocalBounds().In(GetTransform().GetMatrix()); }

  void OnEnable() override;
  void OnDisable() override;

 protected:
  virtual Bounds GetLocalBounds() const = 0;
  /// In the coordinates of the object, for a direction of any length: in how many lengths the ray meets the
  /// shape, and the normal there.
  virtual bool CastLocal(const Ray& ray, float& lengths, Vector3& normal) const = 0;

 private:
  mutable Matrix _toLocal;
  mutable std::uint32_t _version = 0;
  mutable bool _isKnown = false;

  BOOST_DESCRIBE_CLASS(Collider, (), (), (), ())
};

class BoxCollider : public Collider {
 public:
  const Vector3& GetCenter() const { return _center; }
  void SetCenter(const Vector3& center) { _center = center; }
  const Vector3& GetSize() const { return _size; }
  void SetSize(const Vector3& size) { _size = size; }

 protected:
  Bounds GetLocalBounds() const override { return {_center - _size / 2, _center + _size / 2}; }
  bool CastLocal(const Ray& ray, float& lengths, Vector3& normal) const override;

 private:
  Vector3 _center;
  Vector3 _size = Vector3::One();

  BOOST_DESCRIBE_CLASS(BoxCollider, (Collider), (), (), (_center, _size))
};

class SphereCollider : public Collider {
 public:
  const Vector3& GetCenter() const { return _center; }
  void SetCenter(const Vector3& center) { _center = center; }
  float GetRadius() const { return _radius; }
  void SetRadius(float radius) { _radius = radius; }

 protected:
  Bounds GetLocalBounds() const override {
    const Vector3 radius = Vector3::One() * _radius;
    return {_center - radius, _center + radius};
  }
  bool CastLocal(const Ray& ray, float& lengths, Vector3& normal) const override;

 private:
  Vector3 _center;
  float _radius = 0.5f;

  BOOST_DESCRIBE_CLASS(SphereCollider, (Collider), (), (), (_center, _radius))
};

/// What surrounds the running colliders on an object and below it.
Bounds GetColliderBounds(const SceneObject& object);

/// Rays through the running colliders of the layers in a mask.
namespace Physics {

/// Fills the buffer with the nearest hits, nearest first, and clears the rest of it. Gives how many there
/// are.
std::size_t Cast(const Ray& ray, std::span<RayHit> hits, float maxDistance = kEndless, unsigned mask = ~0u);
/// The nearest one.
bool Cast(const Ray& ray, RayHit& hit, float maxDistance = kEndless, unsigned mask = ~0u);
/// All of them, nearest first.
std::vector<RayHit> CastAll(const Ray& ray, float maxDistance = kEndless, unsigned mask = ~0u);

}  // namespace Physics

}  // namespace Engine
