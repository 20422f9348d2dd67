#pragma once

#include "engine/core/math/Bounds.h"
#include "engine/render/models/Mesh.h"
#include "engine/render/models/ModelPart.h"
#include "engine/render/models/Skeleton.h"

namespace Engine {

/// A figure that can be shown: a part in which nothing is left open. `assets/README.md` tells the format.
///
///     {"type": "Model", "base": "models/dragons/walker", "colors": {"skin": "ember"},
///      "changes": {"BHead": {"scale": 1.2, "solids": [{"shape": "Cone", "top": [0, 0], "color": "gold"}]}}}
class Model final : public ModelPart {
 public:
  Model() = default;
  explicit Model(Joint root) : ModelPart(std::move(root)) { OnLoaded(); }
  Model(const Model&) = delete;
  Model& operator=(const Model&) = delete;

  const Bone& GetSkeleton() const { return _skeleton; }
  /// With the root, which stands for the object that shows the model.
  std::size_t GetJointCount() const { return _jointCount; }
  /// What its mesh holds. The mesh itself takes much memory, so whoever needs it builds it from the skeleton.
  const MeshSize& GetMeshSize() const { return _meshSize; }
  /// With all joints at rest.
  const Bounds& GetBounds() const { return _bounds; }

  void OnLoaded() override;

 private:
  Bone _skeleton;
  std::size_t _jointCount = 1;
  MeshSize _meshSize;
  Bounds _bounds;

  BOOST_DESCRIBE_CLASS(Model, (ModelPart), (), (), ())
};

}  // namespace Engine
