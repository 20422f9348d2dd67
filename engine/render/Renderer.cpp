#include "engine/render/Renderer.h"

#include "engine/core/Console.h"
#include "engine/resources/Assets.h"
#include "engine/scene/Quality.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<ModelRenderer>("ModelRenderer");
  Register<LineRenderer>("LineRenderer");
  Register<DetailLevels>("DetailLevels");
});

const char* const kTint = "_Color";

struct Renderers final : Watched {
  explicit Renderers(World&) {}
  std::vector<Renderer*> Running;
  std::vector<DetailLevels*> Levels;
};

std::vector<Renderer*>& GetRenderers() {
  return World::Get().GetPart<Renderers>().Running;
}

SceneObject* CreateJoint(const Bone& bone, SceneObject& parent) {
  SceneObject* joint = Create(bone.Name, &parent);
  Transform& transform = joint->GetTransform();
  transform.SetLocalPosition(bone.Position);
  transform.SetLocalRotation(bone.Rotation);
  transform.SetLocalScale(bone.Scale);
  if (bone.Holds.empty()) return joint;
  if (const SceneObject* held = Assets::Get().LoadTemplate(bone.Holds)) {
    Copy(*held, joint);
  } else {
    Console::Write(LogKind::Error, "There is no template " + bone.Holds + " for the joint " + bone.Name);
  }
  return joint;
}

}  // namespace

bool IsWithin(const Matrix& view, const Bounds& bounds) {
  if (bounds.IsEmpty()) return false;
  // Nothing is seen when all corners lie beyond the same side.
  unsigned outside = ~0u;
  for (const Vector3& corner : bounds.GetCorners()) {
    const Vector4 at = view.Transform({corner.X, corner.Y, corner.Z, 1});
    unsigned sides = 0;
    const std::array places{at.X, at.Y, at.Z};
    for (std::size_t i = 0; i < places.size(); i++) {
      if (places[i] < -at.W) sides |= 1u << i;
      if (places[i] > at.W) sides |= 8u << i;
    }
    outside &= sides;
  }
  return outside == 0;
}

const std::vector<Renderer*>& Renderer::GetAll() {
  return GetRenderers();
}

void Renderer::OnEnable() {
  _place = GetRenderers().size();
  GetRenderers().push_back(this);
}

void Renderer::OnDisable() {
  std::vector<Renderer*>& running = GetRenderers();
  running[_place] = running.back();
  running[_place]->_place = _place;
  running.pop_back();
}

void Renderer::SetMaterials(std::vector<std::shared_ptr<Material>> materials) {
  _materials = std::move(materials);
  _ownsMaterials = false;
}

const std::vector<std::shared_ptr<Material>>& Renderer::GetMaterials() {
  if (!std::exchange(_ownsMaterials, true)) {
    for (std::shared_ptr<Material>& material : _materials) {
      if (material) material = material->Copy();
    }
  }
  return _materials;
}

Material& Renderer::GetMaterial() {
  GetMaterials();
  if (_materials.empty()) _materials.emplace_back();
  if (!_materials[0]) _materials[0] = Make<Material>();
  return *_materials[0];
}

Color Renderer::GetColor() const {
  return _materials.empty() || !_materials[0] ? Color() : _materials[0]->GetColor(kTint);
}

void Renderer::SetColor(const Color& color) {
  GetMaterial().SetColor(kTint, color);
}

bool Renderer::IsVisible() const {
  if (!IsRunning()) return false;
  const unsigned layer = 1u << GetObject()->GetLayer();
  const Bounds bounds = GetBounds();
  const std::vector<Camera*> cameras = Camera::GetAll();
  return std::any_of(cameras.begin(), cameras.end(), [&](const Camera* camera) {
    return camera->GetMask() & layer &&
           IsWithin(camera->GetProjectionMatrix() * camera->GetViewMatrix(), bounds);
  });
}

// ---- models ----

void ModelRenderer::SetModel(std::shared_ptr<Model> model) {
  _model = std::move(model);
  _joints.clear();
  if (!_model) return;
  _joints.push_back(GetObject());
  FindJoints(*GetObject(), _model->GetSkeleton().Bones);
}

void ModelRenderer::OnWake() {
  if (_model && _joints.empty()) SetModel(_model);
}

void ModelRenderer::FindJoints(SceneObject& object, const std::vector<Bone>& bones) {
  for (const Bone& bone : bones) {
    SceneObject* joint = object.FindChild(bone.Name);
    if (!joint) joint = CreateJoint(bone, object);
    _joints.push_back(joint);
    FindJoints(*joint, bone.Bones);
  }
}

Bounds ModelRenderer::GetBounds() const {
  return _model ? _model->GetBounds().In(GetTransform().GetMatrix()) : Bounds();
}

Bounds LineRenderer::GetBounds() const {
  Bounds bounds;
  for (const Vector3& point : _points) bounds.Add(_isInWorld ? point : GetTransform().ToWorld(point));
  if (bounds.IsEmpty()) return bounds;
  const float half = std::max(_startWidth, _endWidth) / 2;
  bounds.Least -= Vector3(half, half, half);
  bounds.Most += Vector3(half, half, half);
  return bounds;
}

const std::vector<DetailLevels*>& DetailLevels::GetAll() {
  return World::Get().GetPart<Renderers>().Levels;
}

void DetailLevels::OnEnable() {
  World::Get().GetPart<Renderers>().Levels.push_back(this);
}

void DetailLevels::OnDisable() {
  std::erase(World::Get().GetPart<Renderers>().Levels, this);
}

int DetailLevels::GetLevel(const Camera& camera) const {
  if (_forced >= 0) return _forced;
  Bounds bounds;
  for (const Level& level : _levels) {
    for (const Ref<Renderer>& renderer : level.Renderers) {
      if (renderer) bounds.Add(renderer->GetBounds());
    }
  }
  const float height = bounds.GetSize().GetLength();
  const float distance = camera.WorldToView(bounds.GetCenter()).Z;
  const Matrix projection = camera.GetProjectionMatrix();
  const float width = projection.Transform({0, 0, distance, 1}).W;
  const Quality& quality = Quality::Get();
  const float share = width > 0 ? quality.DetailBias * projection(1, 1) * height / 2 / width : 1;
  const auto found = std::find_if(_levels.begin(), _levels.end(),
                                  [share](const Level& level) { return share >= level.Height; });
  return std::max(quality.MaxDetailLevel, static_cast<int>(found - _levels.begin()));
}

}  // namespace Engine
