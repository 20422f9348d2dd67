/*
 * Finds where rays meet boxes and spheres. Enabled colliders stand on a list kept by the world,
 * and the `Physics` casts try those in the asked layers one after the other. `Collider::Cast`
 * brings the ray into the object's coordinates, lets the shape solve it there in `CastLocal`, and
 * brings the hit back to the world.
 */
#include "engine/physics/Collider.h"

#include "engine/scene/Layers.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<BoxCollider>("BoxCollider");
  Register<SphereCollider>("SphereCollider");
});

struct Colliders final : Watched {
  explicit Colliders(World&) {}
  std::vector<Collider*> Running;
};

std::vector<Collider*>& GetRunning() {
  return World::Get().GetPart<Colliders>().Running;
}

bool IsNearer(const RayHit& a, const RayHit& b) {
  return a.Distance < b.Distance;
}

template <class Take>
void ForEachHit(const Ray& ray, float maxDistance, unsigned mask, const Take& take) {
  for (const Collider* collider : GetRunning()) {
    RayHit hit;
    const bool isAsked = (Layers::MaskOf(collider->GetObject()->GetLayer()) & mask) != 0;
    if (isAsked && collider->Cast(ray, hit, maxDistance)) take(hit);
  }
}

}  // namespace

SceneObject* RayHit::GetObject() const {
  return Of ? Of->GetObject() : nullptr;
}

void Collider::OnEnable() {
  GetRunning().push_back(this);
}

void Collider::OnDisable() {
  std::erase(GetRunning(), this);
}

bool Collider::Cast(const Ray& ray, RayHit& hit, float maxDistance) const {
  const Transform& transform = GetTransform();
  // The inverse is worked out again only after the transform has changed. The flag covers the
  // first cast, where the version could match by chance.
  if (!_isKnown || _version != transform.GetVersion()) {
    _toLocal = transform.GetMatrix().Inverse();
    _version = transform.GetVersion();
    _isKnown = true;
  }
  // Not made to length 1 again, the direction keeps the world's measure of distance.
  const Ray local{_toLocal.TransformPoint(ray.Origin), _toLocal.TransformDirection(ray.Direction)};
  float distance = 0;
  Vector3 normal;
  // Below 0 the shape lies behind the beginning of the ray or around it. A miss leaves `hit`
  // untouched.
  if (!CastLocal(local, distance, normal) || distance < 0 || distance > maxDistance) return false;
  hit = {const_cast<Collider*>(this), distance, ray.At(distance),
         (transform.GetRotation() * normal).Normalized()};
  return true;
}

bool BoxCollider::CastLocal(const Ray& ray, float& lengths, Vector3& normal) const {
  const std::array origin{ray.Origin.X - _center.X, ray.Origin.Y - _center.Y, ray.Origin.Z - _center.Z};
  const std::array direction{ray.Direction.X, ray.Direction.Y, ray.Direction.Z};
  const std::array half{std::abs(_size.X) / 2, std::abs(_size.Y) / 2, std::abs(_size.Z) / 2};
  // The ray is in the box while it is between the planes of all three axes: from the last entry to
  // the first exit. From z = -3 towards +z, a centred box of size 1 gives 2.5 and 3.5, so it
  // enters at 2.5, through the face with normal -z.
  float enters = -kEndless, leaves = kEndless;
  std::size_t face = 0;
  for (std::size_t i = 0; i < 3; i++) {
    // The ray never moves along this axis, so there is nothing to divide by: it stays between the
    // two planes or misses the box.
    if (direction[i] == 0) {
      if (std::abs(origin[i]) > half[i]) return false;
      continue;
    }
    const float a = (-half[i] - origin[i]) / direction[i];
    const float b = (half[i] - origin[i]) / direction[i];
    if (std::min(a, b) > enters) {
      enters = std::min(a, b);
      face = i;
    }
    leaves = std::min(leaves, std::max(a, b));
  }
  if (enters > leaves || enters == -kEndless) return false;
  lengths = enters;
  const float side = direction[face] > 0 ? -1.f : 1.f;
  normal = {face == 0 ? side : 0, face == 1 ? side : 0, face == 2 ? side : 0};
  return true;
}

bool SphereCollider::CastLocal(const Ray& ray, float& lengths, Vector3& normal) const {
  const Vector3 origin = ray.Origin - _center;
  const float a = Dot(ray.Direction, ray.Direction);
  const float b = Dot(origin, ray.Direction);
  // A quarter of the usual discriminant, as `b` lacks its factor 2. For radius 0.5, from z = -3
  // with direction +z of length 1, it is 9 - 8.75 = 0.25, and the nearer root is 3 - 0.5 = 2.5.
  const float root = b * b - a * (Dot(origin, origin) - _radius * _radius);
  if (a == 0 || root < 0) return false;
  lengths = (-b - std::sqrt(root)) / a;
  normal = (origin + ray.Direction * lengths).Normalized();
  return true;
}

std::size_t Physics::Cast(const Ray& ray, std::span<RayHit> hits, float maxDistance, unsigned mask) {
  std::size_t count = 0;
  ForEachHit(ray, maxDistance, mask, [&](const RayHit& hit) {
    // A full buffer takes only a hit nearer than its last, and one without room takes none.
    // Holding 3 and 7, it lets 5 replace 7 but drops 8.
    if (count == hits.size() && (count == 0 || !IsNearer(hit, hits[count - 1]))) return;
    if (count < hits.size()) count++;
    std::size_t place = count - 1;
    for (; place > 0 && IsNearer(hit, hits[place - 1]); place--) hits[place] = hits[place - 1];
    hits[place] = hit;
  });
  std::fill(hits.begin() + static_cast<std::ptrdiff_t>(count), hits.end(), RayHit());
  return count;
}

bool Physics::Cast(const Ray& ray, RayHit& hit, float maxDistance, unsigned mask) {
  return Cast(ray, std::span(&hit, 1), maxDistance, mask) == 1;
}

std::vector<RayHit> Physics::CastAll(const Ray& ray, float maxDistance, unsigned mask) {
  std::vector<RayHit> hits;
  ForEachHit(ray, maxDistance, mask, [&hits](const RayHit& hit) { hits.push_back(hit); });
  std::stable_sort(hits.begin(), hits.end(), IsNearer);
  return hits;
}

Bounds GetColliderBounds(const SceneObject& object) {
  Bounds bounds;
  for (const Collider* collider : object.FindAllBelow<Collider>()) {
    if (collider->IsEnabled()) bounds.Add(collider->GetBounds());
  }
  return bounds;
}

}  // namespace Engine
