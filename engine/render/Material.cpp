#include "engine/render/Material.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Material>("Material"); });

}  // namespace

MaterialProperty::MaterialProperty(std::string_view name) {
  static std::map<std::string, int, std::less<>> ids;
  auto found = ids.find(name);
  if (found == ids.end()) found = ids.emplace(name, static_cast<int>(ids.size()) + 1).first;
  _id = found->second;
}

Material::Material() = default;

Material::Material(std::string shader) {
  SetShader(std::move(shader));
}

std::shared_ptr<Material> Material::Copy() const {
  return Make<Material>(*this);
}

void Material::SetShader(std::string name) {
  _shader = std::move(name);
  _shading = Shader::Find(_shader);
}

const Material::Value* Material::Find(MaterialProperty property) const {
  for (const auto& [id, value] : _values) {
    if (id == property.GetId()) return &value;
  }
  return nullptr;
}

void Material::Set(MaterialProperty property, Value value) {
  for (auto& [id, present] : _values) {
    if (id != property.GetId()) continue;
    present = std::move(value);
    return;
  }
  _values.emplace_back(property.GetId(), std::move(value));
}

std::shared_ptr<Texture> Material::GetTexture(MaterialProperty property) const {
  return Get<TexturePart>(property, {}).Picture;
}

void Material::SetTexture(MaterialProperty property, std::shared_ptr<Texture> texture) {
  TexturePart part = Get<TexturePart>(property, {});
  part.Picture = std::move(texture);
  Set(property, part);
}

Vector2 Material::GetTextureScale(MaterialProperty property) const {
  return Get<TexturePart>(property, {}).Scale;
}

Vector2 Material::GetTextureOffset(MaterialProperty property) const {
  return Get<TexturePart>(property, {}).Offset;
}

void Material::SetTexturePart(MaterialProperty property, const Vector2& offset, const Vector2& scale) {
  Set(property, TexturePart{GetTexture(property), offset, scale});
}

void Material::OnLoaded() {
  _shading = Shader::Find(_shader);
  const auto take = [](auto& given, const auto& set) {
    for (auto& [name, value] : given) set(name, value);
    given.clear();
  };
  const auto setPlain = [this](const std::string& name, const auto& value) { Set(name, value); };
  take(_floats, setPlain);
  take(_colors, setPlain);
  take(_vectors, setPlain);
  take(_textures, [this](const std::string& name, const auto& texture) { SetTexture(name, texture); });
}

}  // namespace Engine
