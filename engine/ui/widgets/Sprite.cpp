#include "engine/ui/widgets/Sprite.h"

#include "engine/resources/Assets.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Sprite>("Sprite"); });

constexpr std::string_view kUsualAtlas = "atlases/interface";

}  // namespace

void Sprite::SetAtlas(std::shared_ptr<Atlas> atlas) {
  if (_atlas == atlas) return;
  _atlas = std::move(atlas);
  MarkChanged();
}

void Sprite::SetSprite(std::string name) {
  if (_sprite == name) return;
  _sprite = std::move(name);
  MarkChanged();
}

Vector2 Sprite::GetNaturalSize() const {
  const AtlasEntry* entry = GetEntry();
  if (!entry) return {};
  return {entry->Area.Width + static_cast<float>(entry->Padding.Left + entry->Padding.Right),
          entry->Area.Height + static_cast<float>(entry->Padding.Bottom + entry->Padding.Top)};
}

void Sprite::OnBuilt(const GivenFields& given) {
  if (!given.Has("atlas")) _atlas = Assets::Get().Load<Atlas>(kUsualAtlas);
  if (GetEntry() && !given.Has("size")) {
    // With one side given, the other keeps the picture's shape, unless its edges let it be stretched.
    const Vector2 natural = GetNaturalSize();
    const Vector2 wanted{static_cast<float>(GetWidth()), static_cast<float>(GetHeight())};
    float factor = given.Has("width") ? wanted.X / natural.X : given.Has("height") ? wanted.Y / natural.Y : 1;
    if (GetEdges() != Border()) factor = 1;
    if (!given.Has("width")) SetWidth(static_cast<int>(std::lround(natural.X * factor)));
    if (!given.Has("height")) SetHeight(static_cast<int>(std::lround(natural.Y * factor)));
  }
  Graphic::OnBuilt(given);
  if (!given.Has("kind") && GetEdges() != Border()) SetKind(PictureKind::Sliced);
}

Border Sprite::GetEdges() const {
  const AtlasEntry* entry = GetEntry();
  return entry ? entry->Edges : Border();
}

}  // namespace Engine
