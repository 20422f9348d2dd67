#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/math/Bounds.h"
#include "engine/core/math/Color.h"

namespace Engine {

struct Bone;

/// What is drawn: triangles, each clockwise from outside.
struct Mesh {
  struct Vertex {
    Vector3 Position;  // in the coordinates of its joint
    Vector3 Normal;
    /// Between all faces that meet here, so that an outline has no gaps at hard edges.
    Vector3 Outward;
    Vector2 Texture;
    Engine::Color Color;
    float Glow = 0;
    /// Joints are counted depth-first; 0 is the root.
    std::uint16_t Joint = 0;
  };
  std::vector<Vertex> Vertices;
  /// First the triangles that take part in the outline, then the other opaque ones, then the translucent.
  std::vector<std::uint32_t> Indices;
  std::size_t OutlinedIndices = 0;
  std::size_t OpaqueIndices = 0;

  std::size_t GetTriangleCount() const { return Indices.size() / 3; }
};

struct MeshSize {
  std::size_t Vertices = 0;
  std::size_t Indices = 0;
};

/// What can be told of a mesh before it is built.
struct MeshMeasures {
  /// With all joints at rest.
  Bounds Around;
  /// With the root, which stands for the object that shows the model.
  std::size_t Joints = 1;
  /// Whether it has opaque triangles, and translucent ones.
  bool IsOpaque = false;
  bool IsTranslucent = false;
};

/// As many as every graphics card takes in one call.
inline constexpr std::size_t kMostJoints = 64;

/// Throws a `FormatError` where the mesh can't be built, or would be too large.
MeshMeasures MeasureMesh(const Bone& skeleton);

/// A tolerance above 0, in the model's units, fits the sides of round solids to how large they are seen, and
/// leaves out the triangles that lie within a ball of their joint. The next call in this thread overwrites
/// the mesh.
const Mesh& BuildMesh(const Bone& skeleton, float tolerance = 0);
/// Only what takes part in the outline, with still fewer sides, since nothing of it is shaded.
const Mesh& BuildOutline(const Bone& skeleton, float tolerance);

}  // namespace Engine
