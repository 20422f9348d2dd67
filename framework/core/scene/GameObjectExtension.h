#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/World.h"
#include "framework/core/Log.h"
#include "framework/core/text/Format.h"

/// Small helpers on scene objects. Searches go depth-first, the object itself first, and may ask for a class
/// or an interface.
namespace Quarrow::Base {

using Engine::SceneObject;
using Engine::Search;

inline namespace GameObjectExtension {

/// The component that is there, or a new one; `configurator` gets either.
template <class T>
T* AddComponentIfNotFound(SceneObject* target, const Engine::Callback<void(T*)>& configurator = {}) {
  T* component = target->GetOrAdd<T>();
  configurator(component);
  return component;
}

/// The nearest object upwards, itself included, that has a T; null without one.
template <class T>
SceneObject* GetParentWithComponent(SceneObject* obj) {
  for (; obj; obj = obj->GetParent()) {
    if (obj->Get<T>()) return obj;
  }
  return nullptr;
}
template <class T>
T* GetObjectOfTypeRecursiveUp(SceneObject* obj) {
  return obj ? obj->FindAbove<T>() : nullptr;
}
template <class T>
void GetObjectsOfTypeRecursiveUp(SceneObject* obj, std::vector<T*>& outList) {
  for (; obj; obj = obj->GetParent()) {
    if (T* found = obj->Get<T>()) outList.push_back(found);
  }
}

/// The first T of the object and of each object below, inactive ones included.
template <class T>
void GetObjectsOfTypeRecursiveDown(SceneObject* obj, std::vector<T*>& outList) {
  if (T* found = obj->Get<T>()) outList.push_back(found);
  for (SceneObject* child = obj->GetFirstChild(); child; child = child->GetNextSibling()) {
    GetObjectsOfTypeRecursiveDown(child, outList);
  }
}
template <class T>
T* GetObjectOfTypeRecursiveDown(SceneObject* obj) {
  return obj->FindBelow<T>(Search::Everything);
}

/// Whether a component is the program's own rather than one that the engine brings.
bool IsScript(const Engine::Component& component);

/// For each script, the first T of its object: an object counts as often as it has scripts.
template <class T>
std::vector<T*> GetInterfacesBeside(const std::vector<Engine::Component*>& components) {
  std::vector<T*> found;
  for (Engine::Component* component : components) {
    if (T* one = component->Get<T>(); one && IsScript(*component)) found.push_back(one);
  }
  return found;
}
/// On the active objects of a tree.
template <class T>
std::vector<T*> GetInterfaceComponentsInChildren(SceneObject* obj) {
  return GetInterfacesBeside<T>(obj->FindAllBelow<Engine::Component>());
}
template <class T>
std::vector<T*> FindObjectsOfInterface() {
  return GetInterfacesBeside<T>(Engine::FindAll<Engine::Component>());
}

/// Writes an error where there is none.
template <class T>
T* GetSafeComponent(SceneObject* obj) {
  if (T* found = obj->Get<T>()) return found;
  LOG_E("Expected to find component of type " + Engine::Readable(typeid(T).name()) + " but found none." +
        obj->GetName());
  return nullptr;
}

/// The own switches of all objects of a tree.
void SetRecursiveActive(SceneObject* obj, bool active);
/// Box colliders only.
void SetRecursiveColliderActive(SceneObject* obj, bool active);
inline void SetLayerRecursively(SceneObject* gameObject, int layer) {
  gameObject->SetLayerBelow(layer);
}

inline SceneObject* GetChildRecursive(SceneObject* gameObject, std::string_view name) {
  return gameObject->FindBelow(name);
}
void GetChildrenRecursive(SceneObject* gameObject, std::string_view name, std::vector<SceneObject*>& outList);
void GetChildrenWithTagRecursive(SceneObject* gameObject, std::string_view tag,
                                 std::vector<SceneObject*>& outList);
/// "/root/child/object"
std::string GetFullPath(const SceneObject* gameObject);
/// On an inactive object only with `includeInactive`.
void RemoveChildren(SceneObject* gameObject, bool includeInactive);

}  // namespace GameObjectExtension

inline namespace EngineObjectExtensions {

SceneObject* InstantiateWithName(const SceneObject& obj, std::string name);
SceneObject* InstantiateWithName(const SceneObject& obj, std::string name, const Engine::Vector3& position,
                                 const Engine::Quaternion& rotation);
/// A copy with exactly the same name.
SceneObject* Copy(const SceneObject& obj);
/// These copy a component's object, and give the copy's component.
template <std::derived_from<Engine::Component> T, class... Place>
T* InstantiateWithName(const T& component, std::string name, const Place&... place) {
  return InstantiateWithName(*component.GetObject(), std::move(name), place...)->template Get<T>();
}
template <std::derived_from<Engine::Component> T>
T* Copy(const T& component) {
  return InstantiateWithName(component, component.GetObject()->GetName());
}

/// Keeps the child's place in the world.
SceneObject* AddAsChild(SceneObject* parent, SceneObject* child);
/// What was the child's place in the world becomes its place relative to the parent.
SceneObject* AddAsChildRelative(SceneObject* parent, SceneObject* child);
SceneObject* FindOrCreateChildGameObject(SceneObject* obj, const std::string& name);

/// Writes an error for a pointer that is null, and gives it back. Something destroyed counts as present.
template <class T, class... Values>
T* BreakIfNull(T* obj, std::string_view format = {}, const Values&... values) {
  if (obj) return obj;
  const std::string message = Utils::Format(format, values...);
  LOG_E("[ERROR] [" + std::to_string(Engine::World::Get().GetTime().GetFrame()) + "] object [" +
        Engine::Readable(typeid(T).name()) + "] is null" + (message.empty() ? message : " --> " + message));
  return nullptr;
}
template <class T>
T* GetComponentBreakIfNull(SceneObject* obj) {
  return BreakIfNull(obj->Get<T>(),
                     "The object requires a component of type " + Engine::TypeOf<T>().ShortName);
}

void DestroyAfterThisSeconds(SceneObject* obj, double delaySeconds);
void DestroyAfterThisSeconds(Engine::Component* component, double delaySeconds);
/// Only editors may do this; here it throws.
[[noreturn]] void NukeItFromOrbit(SceneObject* obj);

}  // namespace EngineObjectExtensions

}  // namespace Quarrow::Base
