#pragma once

#include <map>
#include <memory>

#include "engine/render/Model.h"

namespace Engine {

/// Triangles on the graphics device. Their vertices have these places: 0 the position in its joint, 1 the
/// normal, 2 the place in the texture, 3 the colour, 4 the joint and the glow.
class MeshBuffer {
 public:
  explicit MeshBuffer(const Mesh& mesh);
  ~MeshBuffer();
  MeshBuffer(const MeshBuffer&) = delete;
  MeshBuffer& operator=(const MeshBuffer&) = delete;

  std::size_t GetIndexCount() const { return _indexCount; }
  void Draw() const { Draw(0, _indexCount); }
  void Draw(std::size_t firstIndex, std::size_t endIndex) const;

 private:
  unsigned _layout = 0;
  std::array<unsigned, 2> _buffers{};
  std::size_t _indexCount;
};

/// One vertex for each point of the surface, whose normal is the way outward.
class OutlineBuffer final : public MeshBuffer {
 public:
  explicit OutlineBuffer(const Mesh& mesh);
};

/// A model at one fineness.
struct ShownMesh {
  explicit ShownMesh(const Mesh& mesh) : Surface(mesh), OpaqueIndices(mesh.OpaqueIndices) {}

  MeshBuffer Surface;
  std::size_t OpaqueIndices;
};

/// Keeps the models that are shown on the graphics device, for as long as anyone else holds them.
class Meshes {
 public:
  /// With no more sides than can be told apart where one unit of the model covers so many pixels.
  const ShownMesh& Get(const std::shared_ptr<Model>& model, float pixelsPerUnit);
  /// What a line around it is drawn from, with as few sides as keep it within so many pixels of its place.
  const OutlineBuffer& GetOutline(const std::shared_ptr<Model>& model, float pixelsPerUnit, float tolerance);
  /// Lets go of those that nobody holds any more.
  void Sweep();

 private:
  template <class Buffers>
  using ByFineness = std::map<std::weak_ptr<Model>, std::map<float, Buffers>, std::owner_less<>>;

  ByFineness<ShownMesh> _meshes;
  ByFineness<OutlineBuffer> _outlines;
};

}  // namespace Engine
