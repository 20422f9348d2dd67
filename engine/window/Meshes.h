#pragma once

#include <memory>
#include <unordered_map>

#include "engine/render/Model.h"

namespace Engine {

/// A model on the graphics device.
struct MeshBuffer {
  std::weak_ptr<Model> Source;
  unsigned Layout = 0;
  unsigned Vertices = 0;
  unsigned Indices = 0;
  std::size_t IndexCount = 0;
};

/// Keeps the models that are shown on the graphics device, for as long as anyone else holds them.
///
/// Their vertices have these places: 0 the position in its joint, 1 the normal, 2 the way outward from all
/// faces that meet here, 3 the place in the texture, 4 the colour, 5 the joint.
class Meshes {
 public:
  Meshes() = default;
  ~Meshes();
  Meshes(const Meshes&) = delete;
  Meshes& operator=(const Meshes&) = delete;

  const MeshBuffer& Get(const std::shared_ptr<Model>& model);
  /// Lets go of those that nobody holds any more.
  void Sweep();

 private:
  std::unordered_map<const Model*, MeshBuffer> _meshes;
};

}  // namespace Engine
