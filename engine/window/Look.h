#pragma once

#include <memory>

#include "engine/render/Material.h"

namespace Engine {

/// What a material means for the pictures on the screen. A shader's name tells by its words, its properties
/// by their values:
///
/// - "Shadow": a soft round stain; "Additive" or "Glow": light that adds up; "Unlit", "static" or "Fx": the
///   colours as they are, whatever the light.
/// - "Grayscale" without "_Greyscale": grey; "TRANSPARENT": what lies behind shows through.
/// - "_Color", "_TintColor" and "_ColorTint" tint. "_Overbright" brightens, 2 being the usual; so does
///   "_OverbrightMid". "_FrozenAmount" covers with ice. "_OutlineSize" is a line around the figure, in pixels
///   of a screen of 720, in "_OutlineColor".
struct Look {
  Color Tint;
  float Greyscale = 0;
  float Brightness = 1;
  float Frozen = 0;
  float OutlineSize = 0;
  Color OutlineColor{0.13f, 0.11f, 0.2f, 1};
  bool IsLit = true;
  bool IsShadow = false;
  bool IsAdditive = false;
  bool IsTransparent = false;
  /// Where the picture begins in its texture, and how much of it is shown.
  Vector2 Offset;
  Vector2 Scale{1, 1};
  std::shared_ptr<Texture> Picture;
  std::shared_ptr<Texture> Mask;

  /// The usual look for null.
  static Look Of(const Material* material);
};

}  // namespace Engine
