#pragma once

#include <array>
#include <vector>

#include "engine/core/math/Vector.h"

namespace Engine {

struct Solid;

/// The faces of a solid at its size, around the origin.
struct Surface {
  struct Corner {
    Vector3 Position;
    Vector2 Texture;
  };
  /// Clockwise from outside. Two corners of a triangle are alike.
  using Face = std::array<Corner, 4>;

  std::vector<Face> Faces;
};

/// How many sides a round solid needs so that its surface is nowhere further than `tolerance` from the one
/// with all its sides. Seen very close, it has up to twice as many. Solids whose faces are meant to be seen
/// keep their number. With fewer than six, a round surface would be shaded as edges.
int CountSides(const Solid& solid, float tolerance, int fewest = 6);

/// Leaves out the rings and rounded edges that change it by less than `tolerance`. Throws a `FormatError`
/// where the solid lacks the points that its shape needs.
Surface MakeSurface(const Solid& solid, int sides, float tolerance);

}  // namespace Engine
