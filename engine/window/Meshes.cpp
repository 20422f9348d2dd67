#include "engine/window/Meshes.h"

#include "engine/window/Gl.h"
#include "engine/window/Quads.h"

namespace Engine {
namespace {

struct MeshVertex {
  Vector3 Position;
  Vector3 Normal;
  /// Between all faces that meet here, so that an outline has no gaps.
  Vector3 Outward;
  Vector2 Texture;
  std::uint32_t Color;
  std::uint32_t Joint;
  friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};

struct BytesHash {
  template <class T>
  std::size_t operator()(const T& value) const {
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(&value), sizeof(T)});
  }
};

/// Corners that are alike become one: there are far fewer of them to place in every frame.
void Weld(const Mesh& mesh, std::vector<MeshVertex>& vertices, std::vector<std::uint32_t>& indices) {
  struct Spot {
    std::array<long, 3> At;
    std::uint32_t Joint;
    std::uint32_t Color;
    bool operator==(const Spot&) const = default;
  };
  const auto getSpot = [](const Mesh::Vertex& vertex) {
    const auto round = [](float value) { return std::lround(value * 4096); };
    const Vector3& at = vertex.Position;
    return Spot{{round(at.X), round(at.Y), round(at.Z)}, vertex.Joint, PackColor(vertex.Color)};
  };
  std::unordered_map<Spot, Vector3, BytesHash> outward;
  for (const Mesh::Vertex& vertex : mesh.Vertices) outward[getSpot(vertex)] += vertex.Normal;
  std::unordered_map<MeshVertex, std::uint32_t, BytesHash> known;
  std::vector<std::uint32_t> places;
  for (const Mesh::Vertex& vertex : mesh.Vertices) {
    // Adding zero makes -0 and 0 the same bytes.
    const Vector3 zero;
    const MeshVertex one{
        vertex.Position + zero,     vertex.Normal + zero,    outward[getSpot(vertex)].Normalized() + zero,
        vertex.Texture + Vector2(), PackColor(vertex.Color), vertex.Joint};
    const auto [place, isNew] = known.try_emplace(one, static_cast<std::uint32_t>(vertices.size()));
    if (isNew) vertices.push_back(one);
    places.push_back(place->second);
  }
  for (const std::uint32_t index : mesh.Indices) indices.push_back(places[index]);
}

void Release(const MeshBuffer& mesh) {
  gl.DeleteVertexArrays(1, &mesh.Layout);
  gl.DeleteBuffers(1, &mesh.Vertices);
  gl.DeleteBuffers(1, &mesh.Indices);
}

}  // namespace

Meshes::~Meshes() {
  for (const auto& [model, mesh] : _meshes) Release(mesh);
}

void Meshes::Sweep() {
  std::erase_if(_meshes, [](const auto& entry) {
    const bool isUnused = entry.second.Source.expired();
    if (isUnused) Release(entry.second);
    return isUnused;
  });
}

const MeshBuffer& Meshes::Get(const std::shared_ptr<Model>& model) {
  MeshBuffer& mesh = _meshes[model.get()];
  if (mesh.Layout && !mesh.Source.expired()) return mesh;
  if (mesh.Layout) Release(mesh);
  std::vector<MeshVertex> vertices;
  std::vector<std::uint32_t> indices;
  Weld(model->GetMesh(), vertices, indices);
  mesh = {.Source = model, .IndexCount = indices.size()};
  gl.GenVertexArrays(1, &mesh.Layout);
  gl.GenBuffers(1, &mesh.Vertices);
  gl.GenBuffers(1, &mesh.Indices);
  gl.BindVertexArray(mesh.Layout);
  gl.BindBuffer(GL_ARRAY_BUFFER, mesh.Vertices);
  gl.BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(MeshVertex)),
                vertices.data(), GL_STATIC_DRAW);
  gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.Indices);
  gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint32_t)),
                indices.data(), GL_STATIC_DRAW);
  const auto add = [](GLuint place, GLint parts, GLenum type, std::size_t offset) {
    gl.EnableVertexAttribArray(place);
    gl.VertexAttribPointer(place, parts, type, type != GL_FLOAT, sizeof(MeshVertex),
                           reinterpret_cast<const void*>(offset));
  };
  add(0, 3, GL_FLOAT, offsetof(MeshVertex, Position));
  add(1, 3, GL_FLOAT, offsetof(MeshVertex, Normal));
  add(2, 3, GL_FLOAT, offsetof(MeshVertex, Outward));
  add(3, 2, GL_FLOAT, offsetof(MeshVertex, Texture));
  add(4, 4, GL_UNSIGNED_BYTE, offsetof(MeshVertex, Color));
  gl.EnableVertexAttribArray(5);
  gl.VertexAttribIPointer(5, 1, GL_UNSIGNED_INT, sizeof(MeshVertex),
                          reinterpret_cast<const void*>(offsetof(MeshVertex, Joint)));
  return mesh;
}

}  // namespace Engine
