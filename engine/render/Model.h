#pragma once

#include <cstdint>

#include "engine/core/math/Bounds.h"
#include "engine/core/math/Color.h"
#include "engine/resources/Resource.h"

namespace Engine {

enum class SolidShape : int { Box, Ball, Cone, Capsule, Lathe };
BOOST_DESCRIBE_ENUM(SolidShape, Box, Ball, Cone, Capsule, Lathe)

/// A simple body. Each fills a box of its size around its position.
struct Solid {
  SolidShape Shape = SolidShape::Box;
  Vector3 Position;
  Quaternion Rotation;
  Vector3 Size = Vector3::One();
  Engine::Color Color;
  /// How wide and deep the upper end of a box or a cone is, as shares of the lower one. A cone of (1, 1) is a
  /// cylinder, a box of (1, 0) a roof.
  Vector2 Top{1, 1};
  /// Around the upright axis.
  int Sides = 12;
  /// Of a lathe: distances from the axis and heights, from the bottom up, in shares of the size.
  std::vector<Vector2> Profile;
};
BOOST_DESCRIBE_STRUCT(Solid, (), (Shape, Position, Rotation, Size, Color, Top, Sides, Profile))

/// A part of a model that moves by itself, with all that hangs on it.
struct Joint {
  std::string Name;
  Vector3 Position;
  Quaternion Rotation;
  std::vector<Solid> Solids;
  std::vector<Joint> Joints;
};

/// What is drawn: triangles, each clockwise from outside.
struct Mesh {
  struct Vertex {
    Vector3 Position;  // in the coordinates of its joint
    Vector3 Normal;
    Vector2 Texture;
    Engine::Color Color;
    std::uint16_t Joint = 0;
  };
  std::vector<Vertex> Vertices;
  std::vector<std::uint32_t> Indices;

  std::size_t GetTriangleCount() const { return Indices.size() / 3; }
};

/// A figure of simple bodies on a tree of joints:
///
///     {"type": "Model", "solids": [{"shape": "Ball", "color": "#44AA66"}],
///      "joints": [{"name": "Head", "position": [0, 0.6, 0.3],
///                  "solids": [{"shape": "Cone", "top": [0, 0]}]}]}
class Model final : public Resource {
 public:
  Model() = default;
  /// The root stands for the object that shows the model.
  explicit Model(Joint root) : _solids(std::move(root.Solids)), _joints(std::move(root.Joints)) {
    OnLoaded();
  }

  const std::vector<Joint>& GetJoints() const { return _joints; }
  /// The paths of all joints in the order in which vertices count them; the first is empty, the object
  /// itself.
  const std::vector<std::string>& GetJointPaths() const { return _paths; }
  const Mesh& GetMesh() const { return _mesh; }
  /// With all joints at rest.
  const Bounds& GetBounds() const { return _bounds; }

  void OnLoaded() override;

 private:
  void Build(const std::vector<Solid>& solids, const std::vector<Joint>& joints, const std::string& path,
             const Matrix& place);

  std::vector<Solid> _solids;
  std::vector<Joint> _joints;
  std::vector<std::string> _paths;
  Mesh _mesh;
  Bounds _bounds;

  BOOST_DESCRIBE_CLASS(Model, (), (), (), (_solids, _joints))
};
BOOST_DESCRIBE_STRUCT(Joint, (), (Name, Position, Rotation, Solids, Joints))

}  // namespace Engine
