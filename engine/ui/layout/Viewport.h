#pragma once

#include "engine/render/Camera.h"

namespace Engine {

/// Confines the camera on its object to the part of the screen between two objects of the interface.
class Viewport : public Component {
 public:
  /// The source is the camera that shows the two objects.
  void Set(Camera* source, SceneObject* topLeft, SceneObject* bottomRight);
  void OnLateFrame() override;

 private:
  OptionalRef<Camera> _source;
  OptionalRef<SceneObject> _topLeft;
  OptionalRef<SceneObject> _bottomRight;

  BOOST_DESCRIBE_CLASS(Viewport, (), (), (), (_source, _topLeft, _bottomRight))
};

}  // namespace Engine
