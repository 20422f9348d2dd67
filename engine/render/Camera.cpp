#include "engine/render/Camera.h"

#include "engine/render/Screen.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Camera>("Camera"); });

/// The running cameras of a world.
class Cameras final : public Watched {
 public:
  explicit Cameras(World& world) { world.OnDraw.Add({this, &Cameras::Draw}); }

  std::vector<Camera*> Running;

 private:
  void Draw() {
    for (Camera* camera : Camera::GetAll()) {
      if (camera->IsRunning()) camera->Draw();
    }
  }
};

std::vector<Camera*>& GetCameras() {
  return World::Get().GetPart<Cameras>().Running;
}

}  // namespace

void Camera::OnEnable() {
  GetCameras().push_back(this);
}

void Camera::OnDisable() {
  std::erase(GetCameras(), this);
}

Camera* Camera::GetMain() {
  for (Camera* camera : GetCameras()) {
    if (camera->GetObject()->GetTag() == "MainCamera") return camera;
  }
  return nullptr;
}

std::vector<Camera*> Camera::GetAll() {
  std::vector<Camera*> cameras = GetCameras();
  std::stable_sort(cameras.begin(), cameras.end(),
                   [](const Camera* a, const Camera* b) { return a->_depth < b->_depth; });
  return cameras;
}

void Camera::Draw() {
  const bool isFiltered = Filtering.HasListeners();
  const Rect pixels = GetPixels();
  const int width = std::max(1, static_cast<int>(pixels.Width));
  const int height = std::max(1, static_cast<int>(pixels.Height));
  if (isFiltered && (!_image || _image->GetWidth() != width || _image->GetHeight() != height))
    _image = Make<RenderTexture>(width, height);
  Drawing(*this);
  OnDrawView()(*this, isFiltered ? _image : _target);
  Drawn(*this);
  if (isFiltered) Filtering(_image, _target);
}

Event<const Camera&, const std::shared_ptr<RenderTexture>&>& OnDrawView() {
  static Event<const Camera&, const std::shared_ptr<RenderTexture>&> event;
  return event;
}

void CopyImage(const ImageCopy& copy) {
  OnCopyImage()(copy);
}

Event<const ImageCopy&>& OnCopyImage() {
  static Event<const ImageCopy&> event;
  return event;
}

std::shared_ptr<Texture> ReadImage(const std::shared_ptr<RenderTexture>& image) {
  std::shared_ptr<Texture> read;
  OnReadImage()(image, read);
  return read;
}

Event<const std::shared_ptr<RenderTexture>&, std::shared_ptr<Texture>&>& OnReadImage() {
  static Event<const std::shared_ptr<RenderTexture>&, std::shared_ptr<Texture>&> event;
  return event;
}

Rect Camera::GetPixels() const {
  const Vector2 size =
      _target ? Vector2{static_cast<float>(_target->GetWidth()), static_cast<float>(_target->GetHeight())}
              : Screen::GetSize();
  return {_viewport.X * size.X, _viewport.Y * size.Y, _viewport.Width * size.X, _viewport.Height * size.Y};
}

float Camera::GetAspect() const {
  if (_aspect > 0) return _aspect;
  const Rect pixels = GetPixels();
  return pixels.Height > 0 ? pixels.Width / pixels.Height : 1;
}

Matrix Camera::GetProjectionMatrix() const {
  if (_ownProjection) return *_ownProjection;
  return _projection == Projection::Perspective
             ? Matrix::Perspective(_fieldOfView, GetAspect(), _near, _far)
             : Matrix::Orthographic(_orthographicSize, GetAspect(), _near, _far);
}

Matrix Camera::GetViewMatrix() const {
  const Transform& transform = GetTransform();
  return Matrix::Place(transform.GetPosition(), transform.GetRotation(), Vector3::One()).Inverse();
}

Vector3 Camera::WorldToView(const Vector3& point) const {
  const Transform& transform = GetTransform();
  const Vector3 seen = transform.GetRotation().Inverse() * (point - transform.GetPosition());
  const Vector4 clip = GetProjectionMatrix().Transform({seen.X, seen.Y, seen.Z, 1});
  const float divisor = clip.W == 0 ? 1 : clip.W;
  return {clip.X / divisor / 2 + 0.5f, clip.Y / divisor / 2 + 0.5f, seen.Z};
}

Vector3 Camera::ViewToWorld(const Vector3& point) const {
  const Matrix projection = GetProjectionMatrix();
  // The projected depth of this distance; sideways it makes no difference.
  const Vector4 ahead = projection.Transform({0, 0, point.Z, 1});
  const Vector4 clip{(point.X * 2 - 1) * ahead.W, (point.Y * 2 - 1) * ahead.W, ahead.Z, ahead.W};
  const Vector4 seen = projection.Inverse().Transform(clip);
  const Transform& transform = GetTransform();
  return transform.GetPosition() + transform.GetRotation() * Vector3(seen.X, seen.Y, seen.Z);
}

Vector3 Camera::ViewToScreen(const Vector3& point) const {
  const Rect pixels = GetPixels();
  return {pixels.X + point.X * pixels.Width, pixels.Y + point.Y * pixels.Height, point.Z};
}

Vector3 Camera::ScreenToView(const Vector3& point) const {
  const Rect pixels = GetPixels();
  if (pixels.Width <= 0 || pixels.Height <= 0) return {0, 0, point.Z};
  return {(point.X - pixels.X) / pixels.Width, (point.Y - pixels.Y) / pixels.Height, point.Z};
}

Ray Camera::GetViewRay(Vector2 point) const {
  const Vector3 origin = ViewToWorld({point, _near});
  return {origin, (ViewToWorld({point, _near + 1}) - origin).Normalized()};
}

}  // namespace Engine
