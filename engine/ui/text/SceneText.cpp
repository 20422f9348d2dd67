#include "engine/ui/text/SceneText.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<SceneText>("SceneText"); });

}  // namespace

void SceneText::SetText(std::string text) {
  _text = std::move(text);
  _layout.reset();
}

void SceneText::SetStyle(Style style) {
  _style = std::move(style);
  _layout.reset();
}

const TextLayout& SceneText::GetLayout() const {
  if (!_layout) {
    const Text shaped(_text, _style.Font ? *_style.Font : Font::GetDefault(), _style.ReadsTags);
    _layout =
        shaped.Arrange({.FontSize = _style.Size, .Spacing = {0, _style.LineSpacing}, .Lines = _style.Lines});
  }
  return *_layout;
}

Bounds SceneText::GetBounds() const {
  const Vector2 size = GetLayout().Size;
  const Vector2 shares = GetShares(_style.Anchor);
  const Vector3 corner{-size.X * shares.X, -size.Y * shares.Y, 0};
  return Bounds{corner, corner + Vector3(size)}.In(GetTransform().GetMatrix());
}

}  // namespace Engine
