#pragma once

#include "engine/render/models/Solid.h"
#include "engine/resources/Resource.h"

namespace Engine {

/// A piece of a model that moves by itself, with all that hangs on it.
struct Joint {
  std::string Name;
  Vector3 Position;
  Quaternion Rotation;
  Extent Scale;
  std::vector<Solid> Solids;
  std::vector<Joint> Joints;
  /// The path of a shipped template that is copied onto the joint: a flame, say.
  std::string Holds;
  /// Adds the mirror image, in whose names "Left" and "Right" have changed places.
  bool Mirror = false;
};
BOOST_DESCRIBE_STRUCT(Joint, (), (Name, Position, Rotation, Scale, Solids, Joints, Holds, Mirror))

/// What a model does to a joint that came with its base or with a part.
struct JointChange {
  Vector3 Move;
  Quaternion Turn;
  /// Of the joint with all that hangs on it.
  Extent Scale;
  /// Of its own solids alone.
  Extent Size;
  /// Takes its own solids away.
  bool Clear = false;
  bool Remove = false;
  std::vector<Solid> Solids;
  std::vector<Joint> Joints;
  std::string Holds;
  /// Changes the joint on the other side alike.
  bool Mirror = false;
};
BOOST_DESCRIBE_STRUCT(JointChange, (),
                      (Move, Turn, Scale, Size, Clear, Remove, Solids, Joints, Holds, Mirror))

/// Solids on a tree of joints, as a file describes them for models to use: a horn, a wing, a whole body plan.
/// Its colour names and slots may stay open; what it says of them holds unless the model says otherwise.
class ModelPart : public Resource {
 public:
  ModelPart() = default;
  /// The root stands for the object that shows the model.
  explicit ModelPart(Joint root) : _solids(std::move(root.Solids)), _joints(std::move(root.Joints)) {}

 private:
  friend class Assembler;

  std::shared_ptr<ModelPart> _base;
  ByName<std::string> _colors;
  ByName<std::shared_ptr<ModelPart>> _parts;  // by slot; null leaves one empty
  std::vector<Solid> _solids;
  std::vector<Joint> _joints;
  ByName<JointChange> _changes;
  Extent _scale;

  BOOST_DESCRIBE_CLASS(ModelPart, (), (), (), (_base, _colors, _parts, _solids, _joints, _changes, _scale))
};

/// The name of the joint on the other side; the same name where it has neither "Left" nor "Right".
std::string GetOtherSide(std::string name);

}  // namespace Engine
