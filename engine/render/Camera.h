#pragma once

#include <optional>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/render/Texture.h"
#include "engine/scene/Layers.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Material;

enum class Projection : int { Perspective, Orthographic };
BOOST_DESCRIBE_ENUM(Projection, Perspective, Orthographic)

/// What a camera wipes before it draws.
enum class ClearMode : int { Everything, Depth, Nothing };
BOOST_DESCRIBE_ENUM(ClearMode, Everything, Depth, Nothing)

/// Looks along the forward axis of its object and shows what it sees in its part of the screen.
///
/// Points are given in three ways: in the world; in the view, from (0, 0) at its bottom left to (1, 1); on
/// the screen, in pixels from the bottom left. The last two carry as Z the distance ahead of the camera.
class Camera : public Component {
 public:
  /// The first running camera of an object tagged "MainCamera", or null.
  static Camera* GetMain();
  /// The running ones in the order in which they draw: by depth, equal ones in the order of enabling.
  static std::vector<Camera*> GetAll();

  Projection GetProjection() const { return _projection; }
  void SetProjection(Projection projection) { _projection = projection; }
  // Both sizes are kept, whichever the projection uses.
  /// The vertical angle of a perspective view, in degrees.
  float GetFieldOfView() const { return _fieldOfView; }
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  /// Half the height of an orthographic view, in the world's units.
  float GetOrthographicSize() const { return _orthographicSize; }
  void SetOrthographicSize(float size) { _orthographicSize = size; }
  float GetNear() const { return _near; }
  void SetNear(float distance) { _near = distance; }
  float GetFar() const { return _far; }
  void SetFar(float distance) { _far = distance; }

  /// Cameras of higher depth draw later.
  float GetDepth() const { return _depth; }
  void SetDepth(float depth) { _depth = depth; }
  /// The layers that it shows, one bit for each.
  unsigned GetMask() const { return _mask.Bits; }
  void SetMask(unsigned mask) { _mask.Bits = mask; }
  ClearMode GetClearMode() const { return _clearMode; }
  void SetClearMode(ClearMode mode) { _clearMode = mode; }
  const Color& GetBackground() const { return _background; }
  void SetBackground(const Color& color) { _background = color; }

  /// Its part of the screen, in shares of the whole.
  const Rect& GetViewport() const { return _viewport; }
  void SetViewport(const Rect& viewport) { _viewport = viewport; }
  /// The same in pixels.
  Rect GetPixels() const;

  /// Width by height: that of its pixels until another one is set.
  float GetAspect() const;
  void SetAspect(float aspect) { _aspect = aspect; }
  void ResetAspect() { _aspect = 0; }

  /// From the camera's space to -1 … 1 in each coordinate: what the sizes above give, or one's own.
  Matrix GetProjectionMatrix() const;
  void SetProjectionMatrix(const Matrix& matrix) { _ownProjection = matrix; }
  void ResetProjectionMatrix() { _ownProjection.reset(); }
  /// From the world to the camera's space, whatever the scale of its object.
  Matrix GetViewMatrix() const;

  Vector3 WorldToView(const Vector3& point) const;
  Vector3 ViewToWorld(const Vector3& point) const;
  Vector3 WorldToScreen(const Vector3& point) const { return ViewToScreen(WorldToView(point)); }
  Vector3 ScreenToWorld(const Vector3& point) const { return ViewToWorld(ScreenToView(point)); }
  Vector3 ViewToScreen(const Vector3& point) const;
  Vector3 ScreenToView(const Vector3& point) const;

  /// From the near plane through a point of the view or the screen.
  Ray GetViewRay(Vector2 point) const;
  Ray GetScreenRay(Vector2 point) const { return GetViewRay(ScreenToView(point).Flat()); }

  /// Draws into a texture in place of the screen; null for the screen.
  void SetTarget(std::shared_ptr<RenderTexture> target) { _target = std::move(target); }
  const std::shared_ptr<RenderTexture>& GetTarget() const { return _target; }
  /// Draws now, and not only when the frame does. Without whoever draws, only the events below are raised.
  void Draw();

  /// Before and after it draws, in every frame, with a window or without.
  Event<Camera&> Drawing;
  Event<Camera&> Drawn;
  /// With listeners, the camera draws into the first texture, and they bring it into the second one, which is
  /// null for the screen.
  Event<const std::shared_ptr<RenderTexture>&, const std::shared_ptr<RenderTexture>&> Filtering;

  void OnEnable() override;
  void OnDisable() override;

 private:
  Projection _projection = Projection::Perspective;
  float _fieldOfView = 60;
  float _orthographicSize = 5;
  float _near = 0.3f;
  float _far = 1000;
  float _depth = 0;
  LayerMask _mask;
  ClearMode _clearMode = ClearMode::Everything;
  Color _background = Color::Black();
  Rect _viewport{0, 0, 1, 1};
  float _aspect = 0;  // 0: that of the pixels
  std::optional<Matrix> _ownProjection;
  std::shared_ptr<RenderTexture> _target;
  std::shared_ptr<RenderTexture> _image;  // what the filters are given

  BOOST_DESCRIBE_CLASS(Camera, (), (), (),
                       (_projection, _fieldOfView, _orthographicSize, _near, _far, _depth, _mask, _clearMode,
                        _background, _viewport, _aspect))
};

/// A camera draws into a texture, or onto the screen for null. Whoever draws listens here.
Event<const Camera&, const std::shared_ptr<RenderTexture>&>& OnDrawView();

/// A copy of a whole picture through a material, which finds it as its main texture. Null stands for the
/// screen.
struct ImageCopy {
  std::shared_ptr<Texture> From;
  std::shared_ptr<RenderTexture> To;
  std::shared_ptr<Material> Through;
};
void CopyImage(const ImageCopy& copy);
/// Whoever draws listens here.
Event<const ImageCopy&>& OnCopyImage();

/// What has been drawn into a texture; null where nobody draws.
std::shared_ptr<Texture> ReadImage(const std::shared_ptr<RenderTexture>& image);
/// Whoever draws listens here, and fills the second argument.
Event<const std::shared_ptr<RenderTexture>&, std::shared_ptr<Texture>&>& OnReadImage();

}  // namespace Engine
