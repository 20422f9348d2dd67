#include "engine/ui/Graphic.h"

namespace Engine {
namespace {

const Registration registration([] { Register<Sprite>("Sprite"); });

}  // namespace

void Graphic::SetKind(PictureKind kind) {
  _kind = kind;
  MarkChanged();
}

void Graphic::SetFillDirection(FillDirection direction) {
  _fillDirection = direction;
  MarkChanged();
}

void Graphic::SetFillAmount(float amount) {
  amount = std::clamp(amount, 0.f, 1.f);
  if (_fillAmount == amount) return;
  _fillAmount = amount;
  MarkChanged();
}

void Graphic::SetIsFillInverted(bool isInverted) {
  _isFillInverted = isInverted;
  MarkChanged();
}

void Graphic::TakeNaturalSize() {
  const Vector2 size = GetNaturalSize();
  if (size == Vector2()) return;
  SetSize(static_cast<int>(std::lround(size.X)), static_cast<int>(std::lround(size.Y)));
}

int Graphic::GetSmallestWidth() const {
  return _kind == PictureKind::Sliced ? GetEdges().Left + GetEdges().Right : 0;
}

int Graphic::GetSmallestHeight() const {
  return _kind == PictureKind::Sliced ? GetEdges().Bottom + GetEdges().Top : 0;
}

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
