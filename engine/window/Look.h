#pragma once

#include <memory>

#include "engine/render/Material.h"

namespace Engine {

/// What a material means for the picture on the screen: its shader, and these properties.
///
/// - "_Color", "_TintColor", "_ColorTint" and "_FogColor" tint; an alpha below 1 makes it transparent.
/// - "_Overbright" and "_OverbrightLow" brighten, by "_OverbrightShare" of what they say. "_Greyscale" takes
///   the colours away, and "_FrozenAmount" covers with ice.
/// - "_Line" is the width of the line around a figure, in pixels of a screen of 720, and "_LineColor" its
///   colour. "_OutlineSize" widens it.
/// - "_GroupLine" is the width of a line in "_GroupColor" around all figures that stand together, with a
/// white
///   rim. Neighbours hide it from each other.
/// - "_MainTex" or "_DF" is the picture, which moves by "_UVspeed" in a second. "_Mask" cuts a widget's
/// shape.
struct Look : Shader {
  Color Tint;
  float Greyscale = 0;
  float Brightness = 1;
  float Frozen = 0;
  float Line = 0;
  Color LineColor{0.17f, 0.13f, 0.25f, 1};
  float GroupLine = 0;
  Color GroupColor;
  /// Where the picture begins in its texture, and how much of it is shown.
  Vector2 Offset;
  Vector2 Scale{1, 1};
  std::shared_ptr<Texture> Picture;
  std::shared_ptr<Texture> Mask;

  /// The usual look for null.
  static Look Of(const Material* material);
};

}  // namespace Engine
