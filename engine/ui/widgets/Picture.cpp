#include "engine/ui/widgets/Picture.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Picture>("Picture"); });

}  // namespace

void Picture::SetTexture(std::shared_ptr<Texture> texture) {
  _texture = std::move(texture);
  MarkChanged();
}

void Picture::SetMaterial(std::shared_ptr<Material> material) {
  _material = std::move(material);
  _ownsMaterial = false;
  MarkChanged();
}

Material& Picture::TakeOwnMaterial() {
  if (!_ownsMaterial) _material = _material ? _material->Copy() : Make<Material>();
  _ownsMaterial = true;
  // Whoever asks is about to change it.
  MarkChanged();
  return *_material;
}

void Picture::SetPart(const Rect& part) {
  _part = part;
  MarkChanged();
}

Vector2 Picture::GetNaturalSize() const {
  if (!_texture) return {};
  return {static_cast<float>(_texture->GetWidth()) * _part.Width,
          static_cast<float>(_texture->GetHeight()) * _part.Height};
}

}  // namespace Engine
