#include "framework/gui/animation/effects/GraphicEffects.h"

#include <cmath>

#include "engine/render/Material.h"

namespace Quarrow::GUIAnimation {

using namespace Engine;

namespace {

float BlendWithin(float from, float to, float blend) {
  return Lerp(from, to, std::clamp(blend, 0.f, 1.f));
}

}  // namespace

IGraphicObject* TargetGraphic::Find(const Effect& effect) {
  if (!effect.GetTarget()) return nullptr;
  if (!_graphicObject) _graphicObject = GraphicObjectLoader::LoadRetained(*effect.GetTarget(), true);
  return _graphicObject.get();
}

// ---- colour

std::optional<Color> ColorEffect::Read(const SceneObject& target) {
  const auto graphic = GraphicObjectLoader::LoadRetained(target, true);
  return graphic ? std::optional(graphic->GetColor()) : std::nullopt;
}

std::optional<Color> ColorEffect::ReadTarget() {
  const IGraphicObject* graphic = GetTargetWidget();
  return graphic ? std::optional(graphic->GetColor()) : std::nullopt;
}

void ColorEffect::OnBlend(float blend) {
  if (IGraphicObject* graphic = GetTargetWidget())
    graphic->SetColor(Lerp(GetStartValue(), GetEndValue(), blend));
}

// ---- opacity

std::optional<float> OpacityEffect::Read(const SceneObject& target) {
  const auto graphic = GraphicObjectLoader::LoadRetained(target, true);
  return graphic ? std::optional(graphic->GetAlpha()) : std::nullopt;
}

std::optional<float> OpacityEffect::ReadTarget() {
  const IGraphicObject* graphic = GetTargetWidget();
  return graphic ? std::optional(graphic->GetAlpha()) : std::nullopt;
}

void OpacityEffect::OnBlend(float blend) {
  if (IGraphicObject* graphic = GetTargetWidget())
    graphic->SetAlpha(BlendWithin(GetStartValue(), GetEndValue(), blend));
}

// ---- a material's properties

void UniformEffect::UniformValues::Blend(float blend, Material& material) const {
  if (!material.Has(UniformName)) return;
  const Vector4 &from = VectorStartValue, &to = VectorEndValue;
  switch (ValueType) {
    case UniformValueType::Float:
      return material.SetFloat(UniformName, BlendWithin(FloatStartValue, FloatEndValue, blend));
    case UniformValueType::Integer:
      // Halves go to the even number.
      return material.SetFloat(UniformName,
                               std::nearbyint(BlendWithin(static_cast<float>(IntStartValue),
                                                          static_cast<float>(IntEndValue), blend)));
    case UniformValueType::Vector:
      return material.SetVector(UniformName,
                                {BlendWithin(from.X, to.X, blend), BlendWithin(from.Y, to.Y, blend),
                                 BlendWithin(from.Z, to.Z, blend), BlendWithin(from.W, to.W, blend)});
  }
}

void UniformEffect::UniformValues::SaveFromMaterial(const Material& material, float localTimeNormalized) {
  if (!material.Has(UniformName)) return;
  const bool isStart = IsStart(localTimeNormalized);
  switch (ValueType) {
    case UniformValueType::Float:
      (isStart ? FloatStartValue : FloatEndValue) = material.GetFloat(UniformName);
      break;
    case UniformValueType::Integer:
      (isStart ? IntStartValue : IntEndValue) = static_cast<int>(material.GetFloat(UniformName));
      break;
    case UniformValueType::Vector:
      (isStart ? VectorStartValue : VectorEndValue) = material.GetVector(UniformName);
      break;
  }
}

void UniformEffect::UniformValues::Invert() {
  std::swap(IntStartValue, IntEndValue);
  std::swap(FloatStartValue, FloatEndValue);
  std::swap(VectorStartValue, VectorEndValue);
}

int UniformEffect::CreateUniforms(int count) {
  _values.resize(_values.size() + std::max(count, 0));
  return static_cast<int>(_values.size());
}

int UniformEffect::RemoveUniforms(int count) {
  _values.resize(_values.size() - std::clamp<std::ptrdiff_t>(count, 0, std::ssize(_values)));
  return static_cast<int>(_values.size());
}

std::shared_ptr<Material> UniformEffect::GetMaterial() {
  const IGraphicObject* graphic = GetGraphicObject();
  return graphic ? graphic->GetMaterial() : nullptr;
}

void UniformEffect::OnBlend(float blend) {
  const std::shared_ptr<Material> material = GetMaterial();
  if (!material) return;
  for (const UniformValues& uniform : _values) uniform.Blend(blend, *material);
  GetGraphicObject()->Refresh();
}

void UniformEffect::Invert(bool invertTime) {
  BlendEffect::Invert(invertTime);
  for (UniformValues& uniform : _values) uniform.Invert();
}

void UniformEffect::SaveValuesAt(float localTimeNormalized) {
  const std::shared_ptr<Material> material = GetMaterial();
  if (!material) return;
  for (UniformValues& uniform : _values) uniform.SaveFromMaterial(*material, localTimeNormalized);
}

}  // namespace Quarrow::GUIAnimation
