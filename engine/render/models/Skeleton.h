#pragma once

#include <string>
#include <vector>

#include "engine/core/math/Color.h"
#include "engine/core/math/Matrix.h"

namespace Engine {

class ModelPart;
struct Solid;

/// One copy of a solid, with its colours decided. The solid belongs to the model or to one of its parts.
struct PlacedSolid {
  const Solid* Of = nullptr;
  /// From the solid, at its size, to its joint.
  Matrix Place;
  std::vector<Color> Colors;
};

/// A joint at rest, once bases, parts, copies, mirror images and changes are all worked in.
struct Bone {
  std::string Name;
  Vector3 Position;
  Quaternion Rotation;
  Vector3 Scale = Vector3::One();
  std::string Holds;
  std::vector<PlacedSolid> Solids;
  std::vector<Bone> Bones;
};

/// The root stands for the object that shows the model. Throws a `FormatError` for a colour or a
/// changed joint that nobody has named.
Bone AssembleSkeleton(const ModelPart& model);

}  // namespace Engine
