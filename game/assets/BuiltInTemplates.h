#pragma once

#include "engine/resources/Assets.h"
#include "game/utils/Paths.h"

/// Templates that are built into the app, by their folder. One that is missing gives null, and no line in the
/// log. The caller copies what it gets.
namespace KT::ResourceManagement::BuiltInTemplates {

/// `T` is a resource, or `SceneObject` for a template.
template <class T>
auto LoadResourceAtPath(std::string_view pathToResource) {
  if constexpr (std::is_same_v<T, Engine::SceneObject>) {
    return Engine::Assets::Get().LoadTemplate(pathToResource);
  } else {
    return Engine::Assets::Get().Load<T>(pathToResource);
  }
}

inline Engine::SceneObject* GetFx(const std::string& fxName) {
  return LoadResourceAtPath<Engine::SceneObject>("Prefabs/Fxs/" + fxName);
}
inline Engine::SceneObject* GetCFX(const std::string& fxName) {
  return GetFx("CFX/" + fxName);
}
inline Engine::SceneObject* GetParticle(const std::string& particleName) {
  return LoadResourceAtPath<Engine::SceneObject>("Prefabs/Particles/" + particleName);
}
inline Engine::SceneObject* LoadBuilding3DScene(const std::string& buildingSceneName) {
  return LoadResourceAtPath<Engine::SceneObject>(
      Paths::Combine(Paths::BuildMapBuilding3dScenesPath, buildingSceneName));
}

}  // namespace KT::ResourceManagement::BuiltInTemplates
