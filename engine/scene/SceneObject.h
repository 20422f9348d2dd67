#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

class Scene;

enum class Search : int { Active, Everything };

/// A thing in a scene: a place in the hierarchy and what its components make of it.
///
/// It is active in the hierarchy when it and all its ancestors are active and it belongs to a loaded scene; a
/// template belongs to none. Searches run depth-first, the object itself first, children in order.
class SceneObject final : public Watched {
 public:
  /// Use `Create` or `Copy`.
  explicit SceneObject(std::string name);
  ~SceneObject() override;
  SceneObject(const SceneObject&) = delete;
  SceneObject& operator=(const SceneObject&) = delete;

  const std::string& GetName() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& GetTag() const { return _tag; }
  void SetTag(std::string tag) { _tag = std::move(tag); }
  /// From 0 to 31. An object that was never given a layer is on that of its parent.
  int GetLayer() const {
    const SceneObject* object = this;
    while (object->_layer < 0 && object->_parent) object = object->_parent;
    return object->_layer < 0 ? 0 : object->_layer;
  }
  bool HasOwnLayer() const { return _layer >= 0; }
  void SetLayer(int layer) { _layer = layer; }
  /// Also for those below that have a layer of their own.
  void SetLayerBelow(int layer);
  /// Different for every object of a run.
  int GetId() const { return _id; }

  Transform& GetTransform() { return _transform; }
  const Transform& GetTransform() const { return _transform; }

  /// Its own switch.
  bool IsActive() const { return _isActive; }
  void SetIsActive(bool isActive);
  bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }

  // ---- the hierarchy ----

  /// Null at the top of a scene.
  SceneObject* GetParent() const;
  /// Puts the object last among the children of another, or at the top of the active scene.
  void SetParent(SceneObject* parent, bool keepsWorldPlace = true);
  Scene* GetScene() const;
  /// The ancestor at the top of the scene, or the object itself.
  SceneObject* GetTop();

  int GetChildCount() const { return _childCount; }
  /// A copy, so that a loop may destroy what it walks.
  std::vector<SceneObject*> GetChildren() const;
  /// Throws where there is none.
  SceneObject* GetChild(int index) const;
  SceneObject* GetFirstChild() const { return _firstChild; }
  SceneObject* GetNextSibling() const { return _next; }
  int GetSiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling();

  /// A child by name, or a descendant by path: "a/b".
  SceneObject* FindChild(std::string_view path) const;
  /// The first object with this name: itself or a descendant, active or not.
  SceneObject* FindBelow(std::string_view name);

  // ---- components, by class or by interface ----

  template <class T>
  T* Add() {
    static_assert(std::is_base_of_v<Component, T>);
    return static_cast<T*>(Add(TypeOf<T>()));
  }
  /// Its `OnWake` and `OnEnable` have run on return, if the object is active.
  Component* Add(const TypeInfo& type);
  template <class T>
  T* GetOrAdd() {
    T* present = Get<T>();
    return present ? present : Add<T>();
  }

  template <class T>
  T* Get() const {
    for (const auto& component : _components) {
      if (T* found = Is<T>(*component)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> found;
    for (const auto& component : _components) {
      if (T* one = Is<T>(*component)) found.push_back(one);
    }
    return found;
  }
  std::vector<Component*> GetComponents() const;

  /// On this object or its descendants; inactive ones only when asked for.
  template <class T>
  T* FindBelow(Search search = Search::Active) const {
    if (search == Search::Active && !_isActiveInHierarchy) return nullptr;
    if (T* found = Get<T>()) return found;
    for (SceneObject* child = _firstChild; child; child = child->_next) {
      if (T* found = child->FindBelow<T>(search)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindAllBelow(Search search = Search::Active) const {
    std::vector<T*> found;
    CollectBelow(search, found);
    return found;
  }
  /// On this object or its nearest ancestor that has one.
  template <class T>
  T* FindAbove() const {
    for (const SceneObject* object = this; object; object = object->GetParent()) {
      if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
  }

  // ---- messages ----

  /// Calls the method of this name on every component that lists it; false when none takes the call. An
  /// argument that is an object or a component becomes whichever of that object and its components the
  /// method asks for.
  bool Send(std::string_view method, const Argument& argument = {});
  /// Whether `Send` would reach anybody.
  bool Takes(std::string_view method, const Argument& argument = {}) const;
  /// To this object and all above it.
  void SendUpwards(std::string_view method, const Argument& argument = {});

 private:
  friend class Component;
  friend class Copier;
  friend class Scene;
  friend class Scenes;
  friend class World;
  friend void Destroy(SceneObject* object);
  friend void Destroy(Component* component);

  template <class T>
  static T* Is(Component& component) {
    if (component.IsGone()) return nullptr;
    if constexpr (std::is_same_v<T, Component>) return &component;
    return dynamic_cast<T*>(&component);
  }
  template <class T>
  void CollectBelow(Search search, std::vector<T*>& found) const {
    if (search == Search::Active && !_isActiveInHierarchy) return;
    for (const auto& component : _components) {
      if (T* one = Is<T>(*component)) found.push_back(one);
    }
    for (SceneObject* child = _firstChild; child; child = child->_next) child->CollectBelow(search, found);
  }

  void Link(SceneObject* parent, SceneObject* before = nullptr);
  void Unlink();
  Component* Attach(const TypeInfo& type);
  void UpdateActivity();
  void SetActivityBelow(bool isActive);
  void End();
  void MarkTreeGone();

  std::string _name;
  std::string _tag;
  Transform _transform{*this};
  std::vector<std::unique_ptr<Component>> _components;
  // Children are a linked list: adding, removing and destroying one of very many takes no longer than of few.
  // A parent owns its children.
  SceneObject* _parent = nullptr;
  SceneObject* _firstChild = nullptr;
  SceneObject* _lastChild = nullptr;
  SceneObject* _previous = nullptr;
  SceneObject* _next = nullptr;
  Scene* _scene = nullptr;  // set on the hidden object above a scene's top ones
  int _childCount = 0;
  int _layer = -1;
  int _id;
  bool _isActive = true;
  bool _isActiveInHierarchy = false;
  bool _isEnding = false;
  bool _isKept = false;  // survives scene loads
};

/// An empty object, under a parent or at the top of the active scene.
SceneObject* Create(std::string name, SceneObject* parent = nullptr);

/// Copies an object with all below it: a template, or an object in its present state. References within the
/// original lead into the copy. The copy keeps the local placement, the layer and the active flag, and its
/// name gains "(Clone)"; its hooks run inside this call.
SceneObject* Copy(const SceneObject& original, SceneObject* parent = nullptr);
SceneObject* Copy(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                  SceneObject* parent = nullptr);

/// A copy outside any scene, under the same name; nothing runs in it until it gets a parent.
std::unique_ptr<SceneObject> CopyDetached(const SceneObject& original);

/// Destroys at once: all `OnDisable` of the tree run, then all `OnDestroy`. After them references read null,
/// the parent no longer counts the object, and its routines and callbacks are dead. The memory lives until
/// the end of the frame. Destroying nothing, or something twice, is harmless; what is put below a destroyed
/// object goes with it.
void Destroy(SceneObject* object);
void Destroy(Component* component);
template <class T>
void Destroy(const Ref<T>& reference) {
  Destroy(reference.Get());
}
/// Destroys after so many seconds of game time.
void Destroy(SceneObject* object, double seconds);

inline Transform& Component::GetTransform() const {
  return _object->GetTransform();
}

template <class T>
T* Component::Get() const {
  return _object->Get<T>();
}

}  // namespace Engine
