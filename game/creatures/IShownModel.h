#pragma once

#include <string>

#include "game/utils/EngineNames.h"

namespace KT {

/// A component that shows a figure of the game, as the development tools find it in the scene.
struct IShownModel {
  enum class Kind : int { Dragon, Building, Egg };

  virtual ~IShownModel() = default;
  virtual Kind GetShownKind() const = 0;
  virtual std::string GetShownName() const = 0;
  /// Null while there is none.
  virtual SceneObject* GetShownObject() const = 0;
};

}  // namespace KT
