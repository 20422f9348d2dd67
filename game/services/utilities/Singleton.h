#pragma once

#include "engine/scene/World.h"
#include "framework/core/Log.h"

namespace KT {

/// Base of a component that is found in the scene, or made on first use and kept. Once one of its class has
/// been destroyed, the program is taken to be ending and there is none any more.
template <class T>
class Singleton : public Engine::Component {
 public:
  static T* GetInstance() {
    if (s_applicationIsQuitting) return nullptr;
    if (!s_instance) s_instance = FindOrCreate();
    return s_instance.Get();
  }

  void OnDestroy() override { s_applicationIsQuitting = true; }

 private:
  static T* FindOrCreate() {
    const std::vector<T*> found = Engine::FindAll<T>();
    if (found.size() > 1) {
      LOG_E(
          "[Singleton] Something went really wrong  - there should never be more than 1 singleton! "
          "Reopenning the "
          "scene might fix it.");
    }
    if (!found.empty()) return found.front();
    Engine::SceneObject* object = Engine::Create(Engine::Readable(typeid(T).name()));
    Engine::World::Get().GetScenes().Keep(*object);
    return object->Add<T>();
  }

  static inline Engine::Ref<T> s_instance;
  static inline bool s_applicationIsQuitting = false;
};

}  // namespace KT
