#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "framework/core/collections/OrderedMap.h"

/// Copies of view templates that wait to be used again, so that play makes and destroys nothing.
namespace Quarrow::Pooling {

using Engine::Quaternion;
using Engine::SceneObject;
using Engine::Vector3;

/// Components on the copy's own object hear of both: after it was handed out, and before it is taken back.
struct IRecyclable {
  virtual ~IRecyclable() = default;
  virtual void OnSpawn() = 0;
  virtual void OnRecycle() = 0;
};

enum class StartupPoolModeEnum : int { OnCreated = 0, OnFirstFrame = 1, CallManually = 2 };
BOOST_DESCRIBE_ENUM(StartupPoolModeEnum, OnCreated, OnFirstFrame, CallManually)

/// A pool that is there from the start: how many copies of which template, by its path.
struct StartupPool {
  int Size = 0;
  std::string Template;
};
BOOST_DESCRIBE_STRUCT(StartupPool, (), (Size, Template))

/// The pools of all templates; everything is reached through static calls, which find or make the one
/// component.
///
/// Idle copies are inactive and stand below a child named "Pool_" and the template's name; they are handed
/// out in the order in which they came back. Places are relative to the parent.
class ObjectPool final : public Engine::Component {
 public:
  using IdleCopies = std::vector<Engine::Ref<SceneObject>>;

  static ObjectPool& GetInstance();
  /// By the id of the template. Clearing it forgets every pool.
  static Utils::OrderedMap<int, IdleCopies>& GetPooledObjects() { return GetInstance()._pooledObjects; }
  static void CreateStartupPools();

  /// Makes a pool, or adds so many copies to it. Null for a size of 0.
  static IdleCopies* CreatePool(SceneObject* template_, int initialPoolSize = 0);
  /// An active copy; null without a template. Where the template has no pool, the copy isn't the pool's own.
  static SceneObject* Spawn(SceneObject* template_, SceneObject* parent = nullptr,
                            const Vector3& position = {}, const Quaternion& rotation = {});
  /// Gives a copy back. What was never the pool's is destroyed; what came back already is left alone.
  static void Recycle(SceneObject* obj);
  static void RecycleAll(const SceneObject* template_);
  static void RecycleAll();

  static bool IsSpawned(const SceneObject* obj);
  /// Whether a template has a pool.
  static bool IsPooled(const SceneObject* template_);
  static int CountPooled(const SceneObject* template_);
  static int CountSpawned(const SceneObject* template_) {
    return static_cast<int>(GetSpawned(template_).size());
  }
  static int CountAllPooled();
  static std::vector<SceneObject*> GetPooled(const SceneObject* template_);
  static std::vector<SceneObject*> GetSpawned(const SceneObject* template_);

  /// Destroys the idle copies; the pool stays.
  static void DestroyPooled(const SceneObject* template_);
  /// Destroys every copy.
  static void DestroyAll(const SceneObject* template_);

 private:
  struct Spawned {
    Engine::Ref<SceneObject> Copy;
    int Template;
    std::string PoolName;
  };
  struct Shown {
    Vector3 Position;
    bool IsActive;
  };

  void OnWake() override;
  void OnStart() override;
  void Restore(const Spawned& spawned);
  Engine::Routine Show(Engine::Ref<SceneObject> template_);

  bool _allowAutoPoolCreation = false;
  StartupPoolModeEnum _startupPoolMode = StartupPoolModeEnum::OnCreated;
  std::vector<StartupPool> _startupPools;
  bool _startupPoolsCreated = false;

  Utils::OrderedMap<int, IdleCopies> _pooledObjects;
  std::map<int, Spawned> _spawnedObjects;  // by the id of the copy
  std::map<int, Shown> _shown;             // templates before the camera, and where they belong

  BOOST_DESCRIBE_CLASS(ObjectPool, (), (), (), (_allowAutoPoolCreation, _startupPoolMode, _startupPools))
};

/// The same for whoever holds a component of the template.
template <class T>
T* Spawn(const T* template_, SceneObject* parent = nullptr, const Vector3& position = {},
         const Quaternion& rotation = {}) {
  SceneObject* copy =
      template_ ? ObjectPool::Spawn(template_->GetObject(), parent, position, rotation) : nullptr;
  return copy ? copy->Get<T>() : nullptr;
}
inline void Recycle(const Engine::Component& component) {
  ObjectPool::Recycle(component.GetObject());
}

inline ObjectPool::IdleCopies* CreatePool(const Engine::Component& template_, int initialPoolSize = 0) {
  return ObjectPool::CreatePool(template_.GetObject(), initialPoolSize);
}
inline void RecycleAll(const Engine::Component& template_) {
  ObjectPool::RecycleAll(template_.GetObject());
}
inline int CountPooled(const Engine::Component& template_) {
  return ObjectPool::CountPooled(template_.GetObject());
}
inline int CountSpawned(const Engine::Component& template_) {
  return ObjectPool::CountSpawned(template_.GetObject());
}
inline void DestroyPooled(const Engine::Component& template_) {
  ObjectPool::DestroyPooled(template_.GetObject());
}
inline void DestroyAll(const Engine::Component& template_) {
  ObjectPool::DestroyAll(template_.GetObject());
}

namespace Detail {
template <class T>
std::vector<T*>& List(std::vector<SceneObject*> (*getCopies)(const SceneObject*), const T& template_,
                      std::vector<T*>& list, bool appendList) {
  if (!appendList) list.clear();
  if constexpr (std::is_same_v<T, SceneObject>) {
    for (SceneObject* copy : getCopies(&template_)) list.push_back(copy);
  } else {
    for (SceneObject* copy : getCopies(template_.GetObject())) list.push_back(copy->Get<T>());
  }
  return list;
}
}  // namespace Detail

/// Fill a list with a template's copies or, for a component of the template, with that component of each.
template <class T>
std::vector<T*>& GetPooled(const T& template_, std::vector<T*>& list, bool appendList = false) {
  return Detail::List(ObjectPool::GetPooled, template_, list, appendList);
}
template <class T>
std::vector<T*>& GetSpawned(const T& template_, std::vector<T*>& list, bool appendList = false) {
  return Detail::List(ObjectPool::GetSpawned, template_, list, appendList);
}

}  // namespace Quarrow::Pooling
