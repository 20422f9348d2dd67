#include "engine/window/scene/Meshes.h"

#include "engine/window/Gl.h"
#include "engine/window/Quads.h"

namespace Engine {
namespace {

/// How far a coarser surface may lie from the model's own, in pixels.
constexpr float kTolerance = 0.8f;
/// Tolerances go in steps, so that a model has few meshes: two steps double it, and step 0 is one unit.
constexpr float kFinestStep = -22, kCoarsestStep = 2;

struct PackedVertex {
  Vector3 Position;
  Vector3 Normal;
  Vector2 Texture;
  std::uint32_t Color;
  Vector2 JointAndGlow;
};

/// The vertices of one point follow each other, and differ in nothing that an outline needs.
Mesh MakeOutline(const Mesh& mesh) {
  Mesh outline;
  std::vector<std::uint32_t> places;
  for (Mesh::Vertex vertex : mesh.Vertices) {
    vertex.Normal = vertex.Outward;
    const Mesh::Vertex* last = outline.Vertices.empty() ? nullptr : &outline.Vertices.back();
    if (!last || last->Position != vertex.Position || last->Normal != vertex.Normal ||
        last->Joint != vertex.Joint)
      outline.Vertices.push_back(vertex);
    places.push_back(static_cast<std::uint32_t>(outline.Vertices.size() - 1));
  }
  for (std::size_t i = 0; i < mesh.OutlinedIndices; i++) outline.Indices.push_back(places[mesh.Indices[i]]);
  return outline;
}

template <class Buffers>
const Buffers& Find(std::map<float, Buffers>& known, const Model& model, float tolerance,
                    const Mesh& (*build)(const Bone&, float)) {
  const float step = std::clamp(std::floor(2 * std::log2(tolerance)), kFinestStep, kCoarsestStep);
  if (const auto found = known.find(step); found != known.end()) return found->second;
  return known.try_emplace(step, build(model.GetSkeleton(), std::exp2(step / 2))).first->second;
}

}  // namespace

MeshBuffer::MeshBuffer(const Mesh& mesh) : _indexCount(mesh.Indices.size()) {
  std::vector<PackedVertex> packed;
  packed.reserve(mesh.Vertices.size());
  for (const Mesh::Vertex& vertex : mesh.Vertices) {
    packed.push_back({vertex.Position,
                      vertex.Normal,
                      vertex.Texture,
                      PackColor(vertex.Color),
                      {static_cast<float>(vertex.Joint), vertex.Glow}});
  }
  gl.GenVertexArrays(1, &_layout);
  gl.GenBuffers(2, _buffers.data());
  gl.BindVertexArray(_layout);
  gl.BindBuffer(GL_ARRAY_BUFFER, _buffers[0]);
  gl.BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(std::span(packed).size_bytes()), packed.data(),
                GL_STATIC_DRAW);
  gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, _buffers[1]);
  gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(std::span(mesh.Indices).size_bytes()),
                mesh.Indices.data(), GL_STATIC_DRAW);
  DescribeAttribute(0, 3, GL_FLOAT, sizeof(PackedVertex), offsetof(PackedVertex, Position));
  DescribeAttribute(1, 3, GL_FLOAT, sizeof(PackedVertex), offsetof(PackedVertex, Normal));
  DescribeAttribute(2, 2, GL_FLOAT, sizeof(PackedVertex), offsetof(PackedVertex, Texture));
  DescribeAttribute(3, 4, GL_UNSIGNED_BYTE, sizeof(PackedVertex), offsetof(PackedVertex, Color));
  DescribeAttribute(4, 2, GL_FLOAT, sizeof(PackedVertex), offsetof(PackedVertex, JointAndGlow));
}

MeshBuffer::~MeshBuffer() {
  gl.DeleteVertexArrays(1, &_layout);
  gl.DeleteBuffers(2, _buffers.data());
}

void MeshBuffer::Draw(std::size_t firstIndex, std::size_t endIndex) const {
  if (firstIndex == endIndex) return;
  gl.BindVertexArray(_layout);
  DrawTriangles(firstIndex, endIndex - firstIndex);
}

OutlineBuffer::OutlineBuffer(const Mesh& mesh) : MeshBuffer(MakeOutline(mesh)) {}

const ShownMesh& Meshes::Get(const std::shared_ptr<Model>& model, float pixelsPerUnit) {
  return Find(_meshes[model], *model, kTolerance / pixelsPerUnit, BuildMesh);
}

const OutlineBuffer& Meshes::GetOutline(const std::shared_ptr<Model>& model, float pixelsPerUnit,
                                        float tolerance) {
  return Find(_outlines[model], *model, tolerance / pixelsPerUnit, BuildOutline);
}

void Meshes::Sweep() {
  const auto isGone = [](const auto& entry) { return entry.first.expired(); };
  std::erase_if(_meshes, isGone);
  std::erase_if(_outlines, isGone);
}

}  // namespace Engine
