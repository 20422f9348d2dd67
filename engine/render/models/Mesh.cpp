#include "engine/render/models/Mesh.h"

#include <numbers>

#include "engine/render/Blend.h"
#include "engine/render/models/Shapes.h"
#include "engine/render/models/Skeleton.h"
#include "engine/render/models/Solid.h"

namespace Engine {
namespace {

/// Faces that meet at less than about 63 degrees are shaded as one round surface.
constexpr float kSmoothCosine = 0.45f;
constexpr std::size_t kMostVertices = 2000000;
/// Of one joint, so that large scenery doesn't take long to build.
constexpr std::size_t kMostCovers = 12;

/// The triangles of one solid around the origin, made once for all its copies.
struct SolidMesh {
  std::vector<Mesh::Vertex> Vertices;
  /// For each vertex, how far it lies along the blend of colours, from 0 to 1.
  std::vector<float> Shares;
  std::vector<std::uint32_t> Indices;
};

using Cell = std::array<std::int32_t, 3>;

/// The same dent for the same point in every run.
Vector3 GetDent(const Cell& cell) {
  std::uint32_t state = 2166136261u;
  for (const std::int32_t part : cell) state = (state ^ static_cast<std::uint32_t>(part)) * 16777619u;
  const auto next = [&state] {
    state = (state ^ state >> 15) * 2246822519u + 374761393u;
    return static_cast<float>(state >> 8) / (1 << 24) - 0.5f;
  };
  const float x = next(), y = next();
  return {x, y, next()};
}

struct PointCorner {
  Cell Point;
  /// Counted as 4 × face + place.
  std::uint32_t Corner;

  friend auto operator<=>(const PointCorner&, const PointCorner&) = default;
};

/// Dents the surface, and sorts its corners by the point that they lie on.
std::vector<PointCorner> Dent(Surface& surface, const Solid& solid) {
  const auto count = static_cast<std::uint32_t>(surface.Faces.size() * 4);
  const auto get = [&surface](std::uint32_t corner) -> Vector3& {
    return surface.Faces[corner / 4][corner % 4].Position;
  };
  const auto round = [](float value) { return static_cast<std::int32_t>(std::lround(value * 4093)); };
  std::vector<PointCorner> corners;
  corners.reserve(count);
  for (std::uint32_t corner = 0; corner < count; corner++) {
    const Vector3& at = get(corner);
    corners.push_back({{round(at.X), round(at.Y), round(at.Z)}, corner});
  }
  std::sort(corners.begin(), corners.end());
  Vector3 place;
  for (std::size_t i = 0; i < corners.size(); i++) {
    const auto& [point, corner] = corners[i];
    if (i == 0 || point != corners[i - 1].Point)
      place = get(corner) + Scale(GetDent(point), solid.Size) * solid.Rough;
    get(corner) = place;
  }
  return corners;
}

std::vector<float> GetShares(const std::vector<Mesh::Vertex>& vertices, const Solid& solid) {
  const bool hasDirection = solid.Blend != Vector3();
  std::vector<float> shares;
  for (const Mesh::Vertex& vertex : vertices) {
    shares.push_back(hasDirection                      ? Dot(vertex.Position, solid.Blend)
                     : solid.Shape == SolidShape::Tube ? -vertex.Texture.Y
                                                       : vertex.Position.Y);
  }
  if (shares.empty()) return shares;
  const auto [least, most] = std::ranges::minmax(shares);
  for (float& share : shares) share = most > least ? (share - least) / (most - least) : 0;
  return shares;
}

SolidMesh MakeSolidMesh(const Solid& solid, int sides, float tolerance) {
  Surface surface = MakeSurface(solid, sides, tolerance);
  const std::vector<PointCorner> corners = Dent(surface, solid);
  // Large faces count for more, which keeps the sides of a rounded box flat.
  std::vector<Vector3> areas, normals;
  for (const Surface::Face& face : surface.Faces) {
    areas.push_back(Cross(face[2].Position - face[0].Position, face[3].Position - face[1].Position));
    normals.push_back(areas.back().Normalized());
  }
  SolidMesh mesh;
  mesh.Vertices.reserve(surface.Faces.size());
  std::vector<std::uint32_t> vertexOfCorner(surface.Faces.size() * 4);
  for (auto next = corners.begin(); next != corners.end();) {
    const auto begin = next;
    next = std::find_if(begin, corners.end(), [&](const auto& other) { return other.Point != begin->Point; });
    const std::span meeting(begin, next);
    Vector3 outward;
    for (const PointCorner& own : meeting) outward += normals[own.Corner / 4];
    const auto first = static_cast<std::ptrdiff_t>(mesh.Vertices.size());
    for (const auto& [point, corner] : meeting) {
      Vector3 normal;
      for (const PointCorner& other : meeting) {
        const std::uint32_t face = other.Corner / 4;
        if (Dot(normals[corner / 4], normals[face]) > (solid.Flat ? 0.999f : kSmoothCosine))
          normal += areas[face];
      }
      normal = normal.Normalized();
      const Surface::Corner& own = surface.Faces[corner / 4][corner % 4];
      const auto alike =
          std::find_if(mesh.Vertices.begin() + first, mesh.Vertices.end(),
                       [&](const auto& one) { return one.Normal == normal && one.Texture == own.Texture; });
      vertexOfCorner[corner] = static_cast<std::uint32_t>(alike - mesh.Vertices.begin());
      if (alike == mesh.Vertices.end())
        mesh.Vertices.push_back({own.Position, normal, outward.Normalized(), own.Texture});
    }
  }
  for (std::size_t face = 0; face < surface.Faces.size(); face++) {
    for (const std::size_t second : {1u, 2u}) {
      const Surface::Face& at = surface.Faces[face];
      const Vector3 &a = at[0].Position, &b = at[second].Position, &c = at[second + 1].Position;
      if (a == b || b == c || c == a) continue;  // at a pole or an edge two corners are one
      for (const std::size_t corner : {std::size_t{0}, second, second + 1})
        mesh.Indices.push_back(vertexOfCorner[face * 4 + corner]);
    }
  }
  mesh.Shares = GetShares(mesh.Vertices, solid);
  return mesh;
}

bool IsTranslucent(const PlacedSolid& placed) {
  return std::ranges::any_of(placed.Colors, [](const Color& color) { return color.A < 1; });
}

bool IsOutlined(const PlacedSolid& placed) {
  return placed.Of->Outline && !placed.Of->Inside && !IsTranslucent(placed);
}

std::array<Vector3, 3> GetAxes(const Matrix& place) {
  return {place.TransformDirection(Vector3::Right()), place.TransformDirection(Vector3::Up()),
          place.TransformDirection(Vector3::Forward())};
}

float GetLargestScale(const Matrix& place) {
  const auto [x, y, z] = GetAxes(place);
  return std::max({x.GetLength(), y.GetLength(), z.GetLength(), 1e-6f});
}

void RequireRoom(std::size_t vertices) {
  if (vertices > kMostVertices) throw FormatError("The model has too many vertices");
}

/// The inside of an opaque ball, in which nothing can be seen.
class Cover {
 public:
  static bool IsMadeBy(const PlacedSolid& placed) {
    const Solid& solid = *placed.Of;
    return solid.Shape == SolidShape::Ball && solid.Rough == 0 && !solid.Inside && !IsTranslucent(placed) &&
           solid.Size.X * solid.Size.Y * solid.Size.Z != 0;
  }

  /// A little smaller than the ball, whose flat faces cut corners both around it and from pole to pole.
  Cover(const PlacedSolid& ball, int sides) {
    const float shrinking = std::cos(std::numbers::pi_v<float> / static_cast<float>(sides));
    _toUnitBall =
        (ball.Place * Matrix::Place({}, {}, ball.Of->Size * (0.495f * shrinking * shrinking))).Inverse();
  }

  bool Holds(const Vector3& point) const { return _toUnitBall.TransformPoint(point).GetLength() < 1; }

 private:
  Matrix _toUnitBall;
};

class MeshBuilder {
 public:
  /// What the buffer holds is overwritten.
  MeshBuilder(Mesh& buffer, bool isOutline) : _mesh(buffer), _isOutline(isOutline) {
    _mesh.Vertices.clear();
    _mesh.Indices.clear();
  }

  void AddBone(const Bone& bone, float tolerance) {
    const auto joint = static_cast<std::uint16_t>(_joints++);
    tolerance /= GetLargestScale(Matrix::Place({}, {}, bone.Scale));
    const auto countSides = [this, tolerance](const PlacedSolid& solid) {
      return CountSides(*solid.Of, tolerance / GetLargestScale(solid.Place), _isOutline ? 3 : 6);
    };
    _covers.clear();
    for (const PlacedSolid& solid : bone.Solids) {
      if (tolerance > 0 && _covers.size() < kMostCovers && Cover::IsMadeBy(solid))
        _covers.emplace_back(solid, countSides(solid));
    }
    for (const PlacedSolid& solid : bone.Solids) {
      if (!_isOutline || IsOutlined(solid)) AddSolid(solid, joint, countSides(solid), tolerance);
    }
    for (const Bone& child : bone.Bones) AddBone(child, tolerance);
  }

  void Finish() {
    _mesh.OutlinedIndices = _mesh.Indices.size();
    _mesh.Indices.insert(_mesh.Indices.end(), _withoutOutline.begin(), _withoutOutline.end());
    _mesh.OpaqueIndices = _mesh.Indices.size();
    _mesh.Indices.insert(_mesh.Indices.end(), _translucent.begin(), _translucent.end());
  }

 private:
  void AddSolid(const PlacedSolid& placed, std::uint16_t joint, int sides, float tolerance) {
    const Solid& solid = *placed.Of;
    const auto [known, isNew] = _solids.try_emplace({&solid, sides});
    if (isNew) known->second = MakeSolidMesh(solid, sides, tolerance / GetLargestScale(placed.Place));
    const SolidMesh& own = known->second;
    RequireRoom(_mesh.Vertices.size() + own.Vertices.size());

    // Normals go by the cofactors, which keeps them upright on a stretched solid.
    const std::array<Vector3, 3> axes = GetAxes(placed.Place);
    const std::array cofactors{Cross(axes[1], axes[2]), Cross(axes[2], axes[0]), Cross(axes[0], axes[1])};
    const bool isMirrored = Dot(axes[0], cofactors[0]) < 0;
    const auto turn = [&](const Vector3& way) {
      const Vector3 turned =
          (cofactors[0] * way.X + cofactors[1] * way.Y + cofactors[2] * way.Z).Normalized();
      return isMirrored ? -turned : turned;
    };
    const auto first = static_cast<std::uint32_t>(_mesh.Vertices.size());
    for (std::size_t i = 0; i < own.Vertices.size(); i++) {
      const Mesh::Vertex& vertex = own.Vertices[i];
      _mesh.Vertices.push_back({placed.Place.TransformPoint(vertex.Position), turn(vertex.Normal),
                                turn(vertex.Outward), vertex.Texture, Blend(placed.Colors, own.Shares[i]),
                                solid.Glow, joint});
    }
    std::vector<std::uint32_t>& indices = IsTranslucent(placed) ? _translucent
                                          : IsOutlined(placed)  ? _mesh.Indices
                                                                : _withoutOutline;
    for (std::size_t i = 0; i < own.Indices.size(); i += 3) {
      const auto isHiddenBy = [&](const Cover& cover) {
        return std::ranges::all_of(std::span(own.Indices).subspan(i, 3), [&](std::uint32_t index) {
          return cover.Holds(_mesh.Vertices[first + index].Position);
        });
      };
      if (std::ranges::any_of(_covers, isHiddenBy)) continue;
      indices.insert(indices.end(), {first + own.Indices[i], first + own.Indices[i + (isMirrored ? 2 : 1)],
                                     first + own.Indices[i + (isMirrored ? 1 : 2)]});
    }
  }

  Mesh& _mesh;
  bool _isOutline;
  std::vector<Cover> _covers;  // of the joint that is being added
  std::vector<std::uint32_t> _withoutOutline;
  std::vector<std::uint32_t> _translucent;
  std::map<std::pair<const Solid*, int>, SolidMesh> _solids;  // by their number of sides too
  std::size_t _joints = 0;
};

/// Needs no triangles or normals, which take most of the time that a mesh does.
class MeshMeter {
 public:
  const MeshMeasures& GetMeasures() const { return _measures; }

  void AddBone(const Bone& bone, const Matrix& above) {
    const Matrix place = above * Matrix::Place(bone.Position, bone.Rotation, bone.Scale);
    for (const PlacedSolid& solid : bone.Solids) AddSolid(solid, place * solid.Place);
    _measures.Joints += bone.Bones.size();
    if (_measures.Joints > kMostJoints)
      throw FormatError("A model has fewer than " + std::to_string(kMostJoints) + " joints");
    for (const Bone& child : bone.Bones) AddBone(child, place);
  }

 private:
  /// Of a solid around the origin.
  struct Reach {
    std::vector<Vector3> Corners;
    Bounds Around;
  };

  static Reach GetReach(const Solid& solid) {
    Surface surface = MakeSurface(solid, CountSides(solid, 0), 0);
    if (solid.Rough != 0) Dent(surface, solid);
    Reach reach;
    reach.Corners.reserve(surface.Faces.size() * 4);
    for (const Surface::Face& face : surface.Faces) {
      for (const Surface::Corner& corner : face) {
        reach.Corners.push_back(corner.Position);
        reach.Around.Add(corner.Position);
      }
    }
    return reach;
  }

  void AddSolid(const PlacedSolid& solid, const Matrix& place) {
    (IsTranslucent(solid) ? _measures.IsTranslucent : _measures.IsOpaque) = true;
    const auto [known, isNew] = _solids.try_emplace(solid.Of);
    if (isNew) known->second = GetReach(*solid.Of);
    const auto& [corners, around] = known->second;
    _corners += corners.size();
    RequireRoom(_corners);
    // Most solids lie within the space that others take up.
    Bounds& whole = _measures.Around;
    if (whole.Contains(around.In(place))) return;
    for (const Vector3& corner : corners) whole.Add(place.TransformPoint(corner));
  }

  MeshMeasures _measures;
  std::map<const Solid*, Reach> _solids;
  std::size_t _corners = 0;  // at least as many as the mesh has vertices
};

const Mesh& Build(const Bone& skeleton, float tolerance, bool isOutline) {
  // One for all, since growing the lists would take a third of the time.
  static thread_local Mesh buffer;
  MeshBuilder builder(buffer, isOutline);
  builder.AddBone(skeleton, tolerance);
  builder.Finish();
  return buffer;
}

}  // namespace

MeshMeasures MeasureMesh(const Bone& skeleton) {
  MeshMeter meter;
  meter.AddBone(skeleton, {});
  return meter.GetMeasures();
}

const Mesh& BuildMesh(const Bone& skeleton, float tolerance) {
  return Build(skeleton, tolerance, false);
}

const Mesh& BuildOutline(const Bone& skeleton, float tolerance) {
  return Build(skeleton, tolerance, true);
}

}  // namespace Engine
