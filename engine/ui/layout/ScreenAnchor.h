#pragma once

#include "engine/render/Camera.h"
#include "engine/ui/widgets/Widget.h"

namespace Engine {

/// Keeps its object at a side or corner of the screen.
class ScreenAnchor : public Component {
 public:
  Pivot GetSide() const { return _side; }
  void SetSide(Pivot side);
  /// From there, in shares of the screen.
  const Vector2& GetRelativeOffset() const { return _relativeOffset; }
  void SetRelativeOffset(const Vector2& offset);
  /// And in units of the object's parent.
  const Vector2& GetOffset() const { return _offset; }
  void SetOffset(const Vector2& offset);
  /// The camera whose view counts; without one, that which shows the object.
  Camera* GetCamera() const { return _camera.Get(); }
  void SetCamera(Camera* camera);

  void OnEnable() override;

 private:
  void Place();

  Pivot _side = Pivot::Center;
  Vector2 _relativeOffset;
  Vector2 _offset;
  OptionalRef<Camera> _camera;

  BOOST_DESCRIBE_CLASS(ScreenAnchor, (), (), (), (_side, _relativeOffset, _offset, _camera))
};

}  // namespace Engine
