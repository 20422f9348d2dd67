#pragma once

#include <compare>
#include <memory>

#include "engine/window/Program.h"

namespace Engine {

/// What a program for quads has to do beside showing a picture. As with figures, each combination is a
/// program of its own.
struct QuadFeatures {
  /// The picture may be an atlas.
  bool Sprites = false;
  /// And plain colours.
  bool Letters = false;
  bool Mask = false;
  /// Into grey or ice.
  bool Recolouring = false;
  std::size_t Windows = 0;

  friend auto operator<=>(const QuadFeatures&, const QuadFeatures&) = default;
};

/// It finds the picture in the texture unit 0, the letters in 1 and the mask in 2.
std::unique_ptr<Program> MakeQuadProgram(const QuadFeatures& features);

}  // namespace Engine
