#include "framework/map/render/Sprites.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "framework/map/camera/CameraManager.h"
#include "framework/map/tilemap/Building.h"

namespace Quarrow::Render {
namespace {

using Engine::Vector3;
using TileMap::Camera::CameraManager;

constexpr float kMinCameraSize = 0.000001f;

std::shared_ptr<Engine::Texture> FindPicture(const Engine::Renderer* renderer) {
  if (!renderer || renderer->GetSharedMaterials().empty()) return nullptr;
  const auto& material = renderer->GetSharedMaterials().front();
  return material ? material->GetTexture() : nullptr;
}

Engine::Vector4 Widen(const Vector3& vector) {
  return {vector.X, vector.Y, vector.Z, 0};
}

ENGINE_REGISTER([] {
  Engine::Register<SpriteBillboard>("Quarrow.Render.SpriteBillboard");
  Engine::Register<SpriteScreenSized>("Quarrow.Render.SpriteScreenSized");
  Engine::Register<SpriteScreenSizedOld>("Quarrow.SpriteScreenSizedOld");
});

}  // namespace

float SpriteUtils::CalculateAspectRatio(const Engine::Renderer* renderer) {
  const auto picture = FindPicture(renderer);
  if (!picture || picture->GetWidth() == 0 || picture->GetHeight() == 0) return 1;
  return static_cast<float>(picture->GetWidth()) / static_cast<float>(picture->GetHeight());
}

void SpriteUtils::AdjustScaleAccordingToAspectRatio(Engine::SceneObject& node) {
  const float ratio = CalculateAspectRatio(node.Get<Engine::Renderer>());
  Vector3 scale = node.GetTransform().GetLocalScale();
  if (ratio >= 1) {
    scale.Y = scale.X / ratio;
  } else {
    scale.X = scale.Y / ratio;
  }
  node.GetTransform().SetLocalScale(scale);
}

void SpriteBillboard::OnLateFrame() {
  if (const Engine::Camera* camera = CameraManager::GetCurrentCamera()) Face(*camera);
  if (FixAspectRatio) {
    const Vector3 scale = GetTransform().GetLocalScale();
    GetTransform().SetLocalScale(
        {scale.X, scale.X / SpriteUtils::CalculateAspectRatio(Get<Engine::Renderer>()), scale.Z});
  }
  if (!std::exchange(_updatedShader, true)) UpdateShader();
  if (DisableAfterUpdate) SetIsEnabled(false);
}

void SpriteBillboard::Face(const Engine::Camera& camera) {
  Engine::Transform& place = GetTransform();
  place.SetRotation(camera.GetTransform().GetRotation());
  if (!EnableKeepScreenSize) return _screenSize.reset();
  const float cameraSize = std::max(camera.GetOrthographicSize(), kMinCameraSize);
  if (!_screenSize) _screenSize = std::max(place.GetLocalScale().X, place.GetLocalScale().Y) / cameraSize;
  place.SetLocalScale(Vector3::One() * (*_screenSize * cameraSize));
}

void SpriteBillboard::UpdateShader() {
  if (_useParentAsPivot) _pivotOffset = Widen(-GetTransform().GetLocalPosition());
  if (const auto* building = GetObject()->FindAbove<TileMap::Services::BaseBuilding>())
    _tileArea = Widen(building->GetArea());
  auto* renderer = Get<Engine::Renderer>();
  if (!renderer) return;
  renderer->GetMaterial().SetVector("_PivotOffset", _pivotOffset);
  renderer->GetMaterial().SetVector("_TileArea", _tileArea);
}

void SpriteScreenSized::OnStart() {
  auto* renderer = Get<Engine::Renderer>();
  if (!FindPicture(renderer)) return;
  Engine::Material& material = renderer->GetMaterial();
  const Vector3 scale = GetTransform().GetLocalScale();
  material.SetFloat("_SizeX", scale.X);
  material.SetFloat("_SizeY", scale.Y);
  material.SetFloat("_FixedCamera", _fixCameraCoordinates ? 1 : 0);
  if (const Engine::Camera* camera = CameraManager::GetCurrentCamera(); camera && _fixCameraCoordinates) {
    material.SetVector("_CameraUp", Widen(camera->GetTransform().GetUp()));
    material.SetVector("_CameraRight", Widen(camera->GetTransform().GetRight()));
  }
  const float size = _sizeX * (std::max(std::abs(_borderX), std::abs(_borderY)) + 1);
  if (size != scale.X) GetTransform().SetLocalScale(Vector3::One() * size);
}

void SpriteScreenSizedOld::OnFrame() {
  Engine::Material& material = Engine::Require(Get<Engine::Renderer>())->GetMaterial();
  material.SetFloat("_SizeX", _sizeX);
  material.SetFloat("_SizeY", _sizeY);
}

}  // namespace Quarrow::Render
