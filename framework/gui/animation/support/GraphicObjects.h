#pragma once

#include <memory>

#include "engine/core/math/Color.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Material;
}

namespace Quarrow::GUIAnimation {

/// Something of the interface that is drawn, whichever toolkit draws it. Once that is gone it reads as white
/// and takes nothing.
class IGraphicObject {
 public:
  virtual ~IGraphicObject() = default;

  virtual Engine::Color GetColor() const = 0;
  /// The colour's alpha is multiplied into the present one, so that a colour with alpha 1 leaves a fade
  /// alone. A panel's first widget takes the colour as it is.
  virtual void SetColor(const Engine::Color& color) = 0;
  virtual float GetAlpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  virtual std::shared_ptr<Engine::Material> GetMaterial() const = 0;
  /// Throws for a widget that can't have one of its own, as a sprite.
  virtual void SetMaterial(std::shared_ptr<Engine::Material> material) = 0;
  /// Shows a change at once.
  virtual void Refresh() = 0;
};

/// Each gives null where it finds nothing. `recursive` looks below the object too.
namespace GraphicObjectLoader {

/// A panel on the object itself, else a widget, else a panel.
std::unique_ptr<IGraphicObject> LoadRetained(const Engine::SceneObject& object, bool recursive);
/// A graphic on a canvas.
std::unique_ptr<IGraphicObject> LoadNative(const Engine::SceneObject& object, bool recursive);
inline std::unique_ptr<IGraphicObject> Load(const Engine::SceneObject& object, bool recursive) {
  return LoadRetained(object, recursive);
}

}  // namespace GraphicObjectLoader
}  // namespace Quarrow::GUIAnimation
