/*
 * Walks, copies, reparents and destroys scene objects. The recursive helpers share `ForEach`,
 * which takes an object before its children, so the start object is affected or found like those
 * below it. Copies get their name right after they are made, and delayed destruction runs as a
 * routine of the world.
 */
#include "framework/core/scene/GameObjectExtension.h"

#include "engine/physics/Collider.h"

namespace Quarrow::Base {
namespace {

/// Calls something for every object of a tree.
template <class F>
void ForEach(SceneObject* top, const F& call) {
  call(top);
  for (SceneObject* child : top->GetChildren()) ForEach(child, call);
}

template <class T>
Engine::Routine DestroyAfter(Engine::Ref<T> target, double seconds) {
  // For a delay of 0 or less the routine doesn't wait at all.
  if (seconds > 0) co_yield Engine::Seconds{seconds};
  Engine::Destroy(target);
}

}  // namespace

bool GameObjectExtension::IsScript(const Engine::Component& component) {
  // Goes by the namespace of the object's actual type: `Engine::BoxCollider` is no script,
  // `Quarrow::Pooling::ObjectPool` is one.
  return !Engine::Readable(typeid(component).name()).starts_with("Engine::");
}

void GameObjectExtension::SetRecursiveActive(SceneObject* obj, bool active) {
  // Each object's own switch is overwritten, so children that were switched off one by one don't
  // keep that state.
  ForEach(obj, [active](SceneObject* one) { one->SetIsActive(active); });
}

void GameObjectExtension::SetRecursiveColliderActive(SceneObject* obj, bool active) {
  ForEach(obj, [active](SceneObject* one) {
    if (auto* collider = one->Get<Engine::BoxCollider>()) collider->SetIsEnabled(active);
  });
}

void GameObjectExtension::GetChildrenRecursive(SceneObject* gameObject, std::string_view name,
                                               std::vector<SceneObject*>& outList) {
  ForEach(gameObject, [&](SceneObject* one) {
    // Matches are added behind what the list already holds; the caller clears it if needed.
    if (one->GetName() == name) outList.push_back(one);
  });
}

void GameObjectExtension::GetChildrenWithTagRecursive(SceneObject* gameObject, std::string_view tag,
                                                      std::vector<SceneObject*>& outList) {
  ForEach(gameObject, [&](SceneObject* one) {
    if (one->GetTag() == tag) outList.push_back(one);
  });
}

std::string GameObjectExtension::GetFullPath(const SceneObject* gameObject) {
  std::string path;
  // Climbs to the root and puts each name in front: "/c", then "/b/c", then "/a/b/c". Null gives
  // an empty text.
  for (; gameObject; gameObject = gameObject->GetParent()) path = "/" + gameObject->GetName() + path;
  return path;
}

void GameObjectExtension::RemoveChildren(SceneObject* gameObject, bool includeInactive) {
  // Without `includeInactive` nothing happens below an object that is inactive in the hierarchy,
  // even if its children's own switches are on.
  if (!includeInactive && !gameObject->IsActiveInHierarchy()) return;
  for (SceneObject* child : gameObject->GetChildren()) {
    if (includeInactive || child->IsActive()) Engine::Destroy(child);
  }
}

SceneObject* EngineObjectExtensions::InstantiateWithName(const SceneObject& obj, std::string name) {
  SceneObject* copy = Engine::Copy(obj);
  copy->SetName(std::move(name));
  return copy;
}

SceneObject* EngineObjectExtensions::InstantiateWithName(const SceneObject& obj, std::string name,
                                                         const Engine::Vector3& position,
                                                         const Engine::Quaternion& rotation) {
  SceneObject* copy = Engine::Copy(obj, position, rotation);
  copy->SetName(std::move(name));
  return copy;
}

SceneObject* EngineObjectExtensions::Copy(const SceneObject& obj) {
  return InstantiateWithName(obj, obj.GetName());
}

SceneObject* EngineObjectExtensions::AddAsChild(SceneObject* parent, SceneObject* child) {
  child->SetParent(parent);
  return child;
}

SceneObject* EngineObjectExtensions::AddAsChildRelative(SceneObject* parent, SceneObject* child) {
  Engine::Transform& transform = AddAsChild(parent, child)->GetTransform();
  // Read after the change of parent, which keeps the place in the world, and then written as local
  // values. A child at (5, 0, 0) put below an unrotated, unscaled parent at (10, 0, 0) ends at
  // (15, 0, 0) in the world.
  const Engine::Vector3 position = transform.GetPosition();
  const Engine::Quaternion rotation = transform.GetRotation();
  transform.SetLocalPosition(position);
  transform.SetLocalRotation(rotation);
  return child;
}

SceneObject* EngineObjectExtensions::FindOrCreateChildGameObject(SceneObject* obj, const std::string& name) {
  // Searches the whole tree, not only direct children; a new object is made directly below `obj`.
  SceneObject* found = obj->FindBelow(name);
  return found ? found : AddAsChild(obj, Engine::Create(name));
}

void EngineObjectExtensions::DestroyAfterThisSeconds(SceneObject* obj, double delaySeconds) {
  // The type is spelled out because it can't be deduced from a plain pointer for a `Ref`
  // parameter.
  Engine::World::Get().GetRoutines().Start(DestroyAfter<SceneObject>(obj, delaySeconds));
}

void EngineObjectExtensions::DestroyAfterThisSeconds(Engine::Component* component, double delaySeconds) {
  // The target is the component, not the object that carries it.
  Engine::World::Get().GetRoutines().Start(DestroyAfter<Engine::Component>(component, delaySeconds));
}

void EngineObjectExtensions::NukeItFromOrbit(SceneObject*) {
  throw Engine::NotSupportedError("This destroys an object immediately and belongs to editor tools only");
}

}  // namespace Quarrow::Base
