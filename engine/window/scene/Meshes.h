#pragma once

#include <map>
#include <memory>

#include "engine/render/Model.h"

namespace Engine {

/// Triangles on the graphics device. Their vertices have these places: 0 the position in its joint, 1 the
/// normal, 2 the place in the texture, 3 the colour, 4 the joint and the glow.
class MeshBuffer {
 public:
  MeshBuffer(std::span<const Mesh::Vertex> vertices, std::span<const std::uint32_t> indices);
  ~MeshBuffer();
  MeshBuffer(const MeshBuffer&) = delete;
  MeshBuffer& operator=(const MeshBuffer&) = delete;

  std::size_t GetIndexCount() const { return _indexCount; }
  void Draw(std::size_t firstIndex, std::size_t endIndex) const;

 private:
  unsigned _layout = 0;
  std::array<unsigned, 2> _buffers{};
  std::size_t _indexCount;
};

/// A model at one fineness.
struct ShownMesh {
  explicit ShownMesh(const Mesh& mesh);

  MeshBuffer Surface;
  std::size_t OpaqueIndices;
  /// One vertex for each point of the surface, whose normal is the way outward.
  MeshBuffer Outline;

 private:
  ShownMesh(const Mesh& mesh, const Mesh& outline);
};

/// Keeps the models that are shown on the graphics device, for as long as anyone else holds them.
class Meshes {
 public:
  /// With no more sides than can be told apart where one unit of the model covers so many pixels.
  const ShownMesh& Get(const std::shared_ptr<Model>& model, float pixelsPerUnit);
  /// Lets go of those that nobody holds any more.
  void Sweep();

 private:
  std::map<std::weak_ptr<Model>, std::map<float, ShownMesh>, std::owner_less<>> _meshes;
};

}  // namespace Engine
