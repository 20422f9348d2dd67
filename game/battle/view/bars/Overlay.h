#pragma once

#include "engine/scene/SceneObject.h"

namespace Game::DeterministicBattle::View {

/// Copies a template into the interface, where it follows an object of the board at an offset in the
/// interface's units, and fades in after so many seconds. Null where there is no interface; a missing
/// template is logged too.
Engine::SceneObject* ShowOver(Engine::SceneObject& target, const std::string& templatePath, float offsetY = 0,
                              float delay = 0);

}  // namespace Game::DeterministicBattle::View
