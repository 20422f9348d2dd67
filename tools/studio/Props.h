#pragma once

#include "engine/resources/Bundles.h"

/// Puts bundles and shipped files into the scene, without the components that the game adds to the engine's:
/// those need a running game, and change nothing in a still picture.
class Props {
 public:
  Props();

  /// Throws where there is nothing of this name, or a fault in it.
  Engine::SceneObject& Place(const std::string& name);

 private:
  const Engine::SceneObject* FindTemplate(const std::string& name);

  Engine::Assets _shipped;
  std::map<std::string, std::unique_ptr<Engine::Bundle>> _bundles;
};
