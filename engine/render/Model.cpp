#include "engine/render/Model.h"

#include <numbers>

namespace Engine {
namespace {

const Registration registration([] {
  Register<Model>("Model");
  RegisterStandIn([]() -> std::shared_ptr<Resource> { return Make<Model>(); });
});

constexpr float kPi = std::numbers::pi_v<float>;

/// Adds bodies to a mesh, as parts of one joint.
class Builder {
 public:
  Builder(Mesh& mesh, const Solid& solid, std::size_t joint)
      : _mesh(mesh), _solid(solid), _joint(static_cast<std::uint16_t>(joint)) {}

  void Build() {
    const Vector2 top = _solid.Top;
    switch (_solid.Shape) {
      case SolidShape::Box:
        BuildBox();
        break;
      case SolidShape::Ball:
        Turn(MakeArc({}, 0.5f, 0.5f, -kPi / 2, kPi / 2));
        break;
      case SolidShape::Cone:
        Turn({{0, -0.5f}, {0.5f, -0.5f}, {0.5f * top.X, 0.5f}, {0, 0.5f}});
        break;
      case SolidShape::Capsule:
        Turn(MakeCapsule());
        break;
      case SolidShape::Lathe:
        Turn(_solid.Profile);
        break;
    }
  }

 private:
  struct Corner {
    Vector3 Position;
    Vector3 Normal;
    Vector2 Texture;
  };

  std::vector<Vector2> MakeArc(Vector2 center, float width, float height, float from, float to) const {
    std::vector<Vector2> arc;
    // As fine upwards as around.
    const float rings = std::clamp(static_cast<float>(_solid.Sides) / 3, 2.f, 16.f);
    const int count = static_cast<int>(std::lround(rings * (to - from) / (kPi / 2)));
    for (int i = 0; i <= count; i++) {
      const float angle = Lerp(from, to, static_cast<float>(i) / static_cast<float>(count));
      // The poles lie exactly on the axis.
      const float away = std::abs(std::abs(angle) - kPi / 2) < 1e-4f ? 0 : width * std::cos(angle);
      arc.push_back(center + Vector2{away, height * std::sin(angle)});
    }
    return arc;
  }

  /// Its ends stay round, however long it is.
  std::vector<Vector2> MakeCapsule() const {
    const float end = std::min(0.5f, 0.5f * _solid.Size.X / std::max(_solid.Size.Y, 1e-6f));
    std::vector<Vector2> profile = MakeArc({0, end - 0.5f}, 0.5f, end, -kPi / 2, 0);
    for (const Vector2 point : MakeArc({0, 0.5f - end}, 0.5f, end, 0, kPi / 2)) profile.push_back(point);
    return profile;
  }

  void BuildBox() {
    const Vector2 top = _solid.Top;
    const auto corner = [top](float x, float y, float z) {
      return y > 0 ? Vector3(x * top.X, y, z * top.Y) : Vector3(x, y, z);
    };
    // Each face by its right and its up.
    const std::array<std::array<Vector3, 2>, 6> faces{{{Vector3(1, 0, 0), {0, 1, 0}},
                                                       {Vector3(-1, 0, 0), {0, 1, 0}},
                                                       {Vector3(0, 0, 1), {0, 1, 0}},
                                                       {Vector3(0, 0, -1), {0, 1, 0}},
                                                       {Vector3(1, 0, 0), {0, 0, 1}},
                                                       {Vector3(1, 0, 0), {0, 0, -1}}}};
    for (const auto& [right, up] : faces) {
      const Vector3 out = Cross(up, right) * -1;
      std::array<Corner, 4> corners;
      for (std::size_t i = 0; i < 4; i++) {
        const Vector2 at{i == 1 || i == 2 ? 1.f : 0.f, i >= 2 ? 1.f : 0.f};
        const Vector3 place = (out + right * (2 * at.X - 1) + up * (2 * at.Y - 1)) / 2;
        corners[i] = {corner(place.X, place.Y, place.Z), {}, at};
      }
      const Vector3 across = corners[2].Position - corners[0].Position;
      Vector3 normal = Cross(across, corners[3].Position - corners[1].Position).Normalized();
      if (Dot(normal, out) < 0) normal = -normal;
      for (Corner& one : corners) one.Normal = normal;
      AddQuad(corners);
    }
  }

  /// Turns a profile around the upright axis.
  void Turn(const std::vector<Vector2>& profile) {
    const std::size_t last = profile.size() - 1;
    std::vector<Vector2> normals;
    for (std::size_t i = 0; i < last; i++) {
      const Vector2 way = profile[i + 1] - profile[i];
      const float length = way.GetLength();
      normals.push_back(length > 0 ? Vector2{way.Y, -way.X} / length : Vector2{1, 0});
    }
    // Neighbours that bend gently share their normal, so that no edge is seen.
    const auto smooth = [&normals](std::size_t stretch, std::size_t neighbour) {
      if (neighbour >= normals.size()) return normals[stretch];
      const Vector2 a = normals[stretch], b = normals[neighbour];
      if (a.X * b.X + a.Y * b.Y < 0.7f) return a;
      return (a + b) / (a + b).GetLength();
    };
    const int sides = std::clamp(_solid.Sides, 3, 64);
    for (std::size_t i = 0; i < last; i++) {
      const Vector2 below = smooth(i, i - 1), above = smooth(i, i + 1);
      for (int side = 0; side < sides; side++) {
        const auto at = [&](int turn, std::size_t point, Vector2 normal) {
          const float share = static_cast<float>(turn) / static_cast<float>(sides);
          const float x = std::cos(share * 2 * kPi), z = std::sin(share * 2 * kPi);
          return Corner{{profile[point].X * x, profile[point].Y, profile[point].X * z},
                        {normal.X * x, normal.Y, normal.X * z},
                        {share, static_cast<float>(point) / static_cast<float>(last)}};
        };
        AddQuad(
            {at(side, i, below), at(side + 1, i, below), at(side + 1, i + 1, above), at(side, i + 1, above)});
      }
    }
  }

  void AddQuad(const std::array<Corner, 4>& corners) {
    const auto first = static_cast<std::uint32_t>(_mesh.Vertices.size());
    const Vector3& size = _solid.Size;
    const auto bent = [](float normal, float size) { return size == 0 ? normal : normal / size; };
    for (const Corner& corner : corners) {
      const Vector3 normal{bent(corner.Normal.X, size.X), bent(corner.Normal.Y, size.Y),
                           bent(corner.Normal.Z, size.Z)};
      _mesh.Vertices.push_back({_solid.Position + _solid.Rotation * Scale(corner.Position, size),
                                (_solid.Rotation * normal).Normalized(), corner.Texture, _solid.Color,
                                _joint});
    }
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
  }

  void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const std::vector<Mesh::Vertex>& all = _mesh.Vertices;
    const Vector3 out = Cross(all[b].Position - all[a].Position, all[c].Position - all[a].Position);
    if (out.GetLength() < 1e-9f) return;  // at a pole or an edge two corners are one
    if (Dot(out, all[a].Normal + all[b].Normal + all[c].Normal) < 0) std::swap(b, c);
    _mesh.Indices.insert(_mesh.Indices.end(), {a, b, c});
  }

  Mesh& _mesh;
  const Solid& _solid;
  std::uint16_t _joint;
};

}  // namespace

void Model::OnLoaded() {
  _paths.clear();
  _mesh = {};
  _bounds = {};
  Build(_solids, _joints, "", {});
}

void Model::Build(const std::vector<Solid>& solids, const std::vector<Joint>& joints, const std::string& path,
                  const Matrix& place) {
  const std::size_t joint = _paths.size();
  _paths.push_back(path);
  const std::size_t first = _mesh.Vertices.size();
  for (const Solid& solid : solids) {
    if (solid.Shape == SolidShape::Lathe && solid.Profile.size() < 2)
      throw FormatError("A lathe needs a profile of at least two points");
    Builder(_mesh, solid, joint).Build();
  }
  for (std::size_t i = first; i < _mesh.Vertices.size(); i++)
    _bounds.Add(place.TransformPoint(_mesh.Vertices[i].Position));
  for (const Joint& child : joints) {
    if (child.Name.empty()) throw FormatError("A joint needs a name");
    Build(child.Solids, child.Joints, path.empty() ? child.Name : path + '/' + child.Name,
          place * Matrix::Place(child.Position, child.Rotation, Vector3::One()));
  }
}

}  // namespace Engine
