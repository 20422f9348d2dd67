#include "engine/ui/widgets/Sprite.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Sprite>("Sprite"); });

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

Border Sprite::GetEdges() const {
  const AtlasEntry* entry = GetEntry();
  return entry ? entry->Edges : Border();
}

}  // namespace Engine
