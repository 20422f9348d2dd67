#include "engine/render/Model.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] {
  Register<ModelPart>("Part");
  Register<Model>("Model");
  RegisterStandIn([]() -> std::shared_ptr<Resource> { return Make<Model>(); });
});

void CollectRestPlaces(const Bone& bone, const Matrix& above, std::vector<Matrix>& places) {
  const Matrix place = above * Matrix::Place(bone.Position, bone.Rotation, bone.Scale);
  places.push_back(place);
  for (const Bone& child : bone.Bones) CollectRestPlaces(child, place, places);
}

}  // namespace

void Model::OnLoaded() {
  _skeleton = AssembleSkeleton(*this);
  const Mesh& mesh = BuildMesh(_skeleton);
  _meshSize = {mesh.Vertices.size(), mesh.Indices.size(), mesh.OpaqueIndices};
  std::vector<Matrix> places;
  CollectRestPlaces(_skeleton, {}, places);
  _jointCount = places.size();
  _bounds = {};
  for (const Mesh::Vertex& vertex : mesh.Vertices)
    _bounds.Add(places[vertex.Joint].TransformPoint(vertex.Position));
}

}  // namespace Engine
