#include "engine/render/Model.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<ModelPart>("Part");
  Register<Model>("Model");
  RegisterStandIn([]() -> std::shared_ptr<Resource> { return Make<Model>(); });
});

}  // namespace

void Model::OnLoaded() {
  _skeleton = AssembleSkeleton(*this);
  _measures = MeasureMesh(_skeleton);
}

const MeshSize& Model::GetMeshSize() const {
  if (!_meshSize) {
    const Mesh& mesh = BuildMesh(_skeleton);
    _meshSize = {mesh.Vertices.size(), mesh.Indices.size()};
  }
  return *_meshSize;
}

}  // namespace Engine
