#include "engine/ui/widgets/Graphic.h"

namespace Engine {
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

}  // namespace Engine
