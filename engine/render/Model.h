#pragma once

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
  std::size_t GetJointCount() const { return _measures.Joints; }
  bool IsOpaque() const { return _measures.IsOpaque; }
  bool IsTranslucent() const { return _measures.IsTranslucent; }
  /// What its mesh holds. The mesh is built for it the first time, which takes a while; it isn't kept, since
  /// it takes much memory.
  const MeshSize& GetMeshSize() const;
  /// With all joints at rest.
  const Bounds& GetBounds() const { return _measures.Around; }

  void OnLoaded() override;

 private:
  Bone _skeleton;
  MeshMeasures _measures;
  mutable std::optional<MeshSize> _meshSize;

  BOOST_DESCRIBE_CLASS(Model, (ModelPart), (), (), ())
};

}  // namespace Engine
