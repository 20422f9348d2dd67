#pragma once

#include <vector>

#include "engine/render/Camera.h"

namespace Engine {

/// Marks a camera through which fingers reach what it shows. Touches come to the camera that draws last, and
/// to the next one only where it has nothing in their way.
class UICamera : public Component {
 public:
  /// The running ones, the last drawn first.
  static std::vector<UICamera*> GetAll();
  /// The one that shows an object's layer, or null.
  static UICamera* FindFor(const SceneObject& object);

  Camera* GetCamera() const;
  /// The topmost object with a collider at this point, or null.
  SceneObject* Find(Vector2 screenPoint) const;

  void OnEnable() override;

  BOOST_DESCRIBE_CLASS(UICamera, (), (), (), ())
};

}  // namespace Engine
