#pragma once

#include <vector>

#include "engine/core/math/Color.h"

namespace Engine {

class Program;
struct View;

/// The lights and the fog of a view, as the shaders of figures take them.
class Lighting {
 public:
  explicit Lighting(const View& view);

  bool HasLamps() const { return !_lamps.empty(); }
  bool HasFog() const { return _fog.A > 0; }
  /// The program must be in use.
  void GiveTo(Program& program) const;

 private:
  // A scene without a sun is lit from the upper left, behind the viewer.
  Vector3 _sunWay;
  Vector3 _sunColor{0.6f, 0.56f, 0.47f};
  Color _ambient;
  std::vector<Vector4> _lamps;  // place and range
  std::vector<Vector3> _lampColors;
  Color _fog;
  Vector4 _fogPlane;  // gives 0 for a point where the fog begins, and 1 where it is whole
  Vector3 _eye;
};

}  // namespace Engine
