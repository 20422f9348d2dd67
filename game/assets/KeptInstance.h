#pragma once

#include "engine/scene/World.h"

namespace KT {

/// The one component of a class, on an object of its own that survives scene loads. It is made at first use,
/// and again for a new world.
template <class T>
T& GetKeptInstance(const char* objectName) {
  static Engine::Ref<T> instance;
  if (!instance) {
    Engine::SceneObject* object = Engine::Create(objectName);
    Engine::World::Get().GetScenes().Keep(*object);
    instance = object->Add<T>();
  }
  return *instance;
}

}  // namespace KT
