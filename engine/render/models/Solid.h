#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/ByName.h"
#include "engine/core/math/Color.h"
#include "engine/core/math/Quaternion.h"

namespace Engine {

class ModelPart;

enum class SolidShape : int { Box, Ball, Dome, Cone, Capsule, Ring, Lathe, Tube, Plate };
BOOST_DESCRIBE_ENUM(SolidShape, Box, Ball, Dome, Cone, Capsule, Ring, Lathe, Tube, Plate)

/// A size or a scale. Files give three numbers, or one for all directions.
struct Extent : Vector3 {
  Extent(float all = 1) : Vector3(all, all, all) {}
  Extent(float x, float y, float z) : Vector3(x, y, z) {}
  Extent(const Vector3& vector) : Vector3(vector) {}
};
void ReadValue(Extent& extent, const Data& data, FieldReader& reader);

/// One colour, or several that blend evenly from one end of a solid to the other. They stay texts until the
/// model is assembled, since a model may give other meanings to the colour names of its parts.
struct Paint {
  Paint(const Color& color = {}) : Names{'#' + color.ToText()} {}

  std::vector<std::string> Names;
  /// Where the file says so, for faults.
  Data Source;
};
void ReadValue(Paint& paint, const Data& data, FieldReader& reader);

/// Copies in a row or a circle: each is turned about the joint, moved and scaled once more than the last.
struct Repetition {
  int Count = 1;
  Vector3 Step;
  Quaternion Turn;
  float Grow = 1;
};
BOOST_DESCRIBE_STRUCT(Repetition, (), (Count, Step, Turn, Grow))

/// Where one of many scattered copies stands.
struct Spot {
  float X = 0;
  float Y = 0;
  float Z = 0;
  float Yaw = 0;
  float Scale = 1;
};
BOOST_DESCRIBE_STRUCT(Spot, (), (X, Y, Z, Yaw, Scale))

/// A simple body that fills a box of its size around its position, or a whole part that is placed alike.
struct Solid {
  SolidShape Shape = SolidShape::Box;
  Vector3 Position;
  Quaternion Rotation;
  Extent Size;
  Paint Color;
  /// How wide and deep the upper end of a box or a cone is, as shares of the lower one. A cone of (1, 1) is a
  /// cylinder, a box of (1, 0) a roof. Of a plate, it is the face towards the forward axis.
  Vector2 Top{1, 1};
  /// Around the axis of a round shape.
  int Sides = 12;
  /// The radius of the edges of a box.
  float Round = 0;
  /// Of a ring's band, as a share of the ring's width.
  float Thickness = 0.2f;
  /// Of a lathe: distances from the axis and heights, from the bottom up. Of a plate: its corners.
  std::vector<Vector2> Profile;
  /// How many times the corners of the profile are cut off.
  int Smooth = 0;
  /// Of a tube: the points that it curves through, each with its radius there.
  std::vector<Vector4> Path;

  /// How far the surface is dented at random, as a share of the size.
  float Rough = 0;
  /// Shows each face with a hard edge, as crystals and rocks have.
  bool Flat = false;
  /// Is seen from within, as a sky is.
  bool Inside = false;
  /// At 1 the solid keeps its colour whatever the light, and fog doesn't hide it.
  float Glow = 0;
  /// Whether it takes part in the line that the material draws around the model.
  bool Outline = true;
  /// The direction in which several colours blend; upwards, or along a tube, while it is zero.
  Vector3 Blend;

  /// In place of a shape: a part, or the name of a slot that the model fills with one.
  std::shared_ptr<ModelPart> Part;
  std::string Slot;
  /// What colour names mean within that part.
  ByName<std::string> Colors;

  Repetition Repeat;
  std::vector<Spot> At;
  /// Adds the mirror image on the other side of the joint.
  bool Mirror = false;
};
BOOST_DESCRIBE_STRUCT(Solid, (),
                      (Shape, Position, Rotation, Size, Color, Top, Sides, Round, Thickness, Profile, Smooth,
                       Path, Rough, Flat, Inside, Glow, Outline, Blend, Part, Slot, Colors, Repeat, At,
                       Mirror))

}  // namespace Engine
