#include "engine/render/models/Skeleton.h"

#include <charconv>

#include "engine/core/Palette.h"
#include "engine/render/models/ModelPart.h"

namespace Engine {
namespace {

// Models come by download too, so nothing in a file may ask for endless work.
constexpr int kDeepest = 24;
constexpr std::size_t kMostPieces = 200000;

/// What colour names and slots mean at some place in a model.
struct Scope {
  ByName<std::string> Colors;
  ByName<std::shared_ptr<ModelPart>> Parts;
  int Depth = 0;
};

/// Applies "+20" (towards white), "-20" (towards ink) or "60%" (alpha).
std::optional<Color> Shade(const Color& color, std::string_view word) {
  const char sign = word.empty() ? ' ' : word.front();
  const bool isAlpha = word.ends_with('%');
  if (isAlpha == (sign == '+' || sign == '-')) return std::nullopt;
  word = word.substr(isAlpha ? 0 : 1, word.size() - 1);
  int percent = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), percent);
  if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
  const float share = static_cast<float>(percent) / 100;
  if (isAlpha) return color.WithAlpha(color.A * share);
  const Color goal = sign == '+' ? Color::White() : Palette::GetColor("ink");
  return Lerp(color, goal.WithAlpha(color.A), share);
}

std::optional<Color> FindColor(std::string_view text, const Scope& scope, int depth = 0) {
  if (const std::size_t blank = text.rfind(' '); blank != std::string_view::npos) {
    const std::optional<Color> color = FindColor(text.substr(0, blank), scope, depth);
    return color ? Shade(*color, text.substr(blank + 1)) : std::nullopt;
  }
  const auto named = scope.Colors.find(text);
  if (named == scope.Colors.end()) return Palette::FindColor(text);
  return depth < kDeepest ? FindColor(named->second, scope, depth + 1) : std::nullopt;
}

std::string DescribeUnknown(const std::string& color) {
  return "neither the model's \"colors\" nor the palette has the colour \"" + color + '"';
}

std::vector<Color> Mix(const Paint& paint, const Scope& scope) {
  std::vector<Color> colors;
  for (const std::string& name : paint.Names) {
    const std::optional<Color> color = FindColor(name, scope);
    if (!color) paint.Source.Fault(DescribeUnknown(name));
    colors.push_back(*color);
  }
  return colors;
}

void PlaceSolids(Bone& bone, const Matrix& place) {
  for (PlacedSolid& solid : bone.Solids) solid.Place = place * solid.Place;
}

/// Moves all that hangs on a bone, and leaves the bone where it is.
void PlaceContent(Bone& bone, const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  PlaceSolids(bone, Matrix::Place(position, rotation, scale));
  for (Bone& child : bone.Bones) {
    child.Position = position + rotation * Scale(child.Position, scale);
    child.Rotation = rotation * child.Rotation;
    child.Scale = Scale(child.Scale, scale);
  }
}

void Reflect(Bone& bone) {
  bone.Name = GetOtherSide(bone.Name);
  bone.Position.X = -bone.Position.X;
  bone.Rotation = {bone.Rotation.X, -bone.Rotation.Y, -bone.Rotation.Z, bone.Rotation.W};
  PlaceSolids(bone, Matrix::Place({}, {}, {-1, 1, 1}));
  for (Bone& child : bone.Bones) Reflect(child);
}

/// Joints are found by name, so a second one of a name gets a number.
void Hang(Bone& parent, Bone child) {
  const std::string name = child.Name;
  const auto isTaken = [&child](const Bone& other) { return other.Name == child.Name; };
  for (int number = 2; std::any_of(parent.Bones.begin(), parent.Bones.end(), isTaken); number++)
    child.Name = name + std::to_string(number);
  parent.Bones.push_back(std::move(child));
}

std::size_t CountPieces(const Bone& bone) {
  std::size_t count = bone.Solids.size();
  for (const Bone& child : bone.Bones) count += 1 + CountPieces(child);
  return count;
}

struct Found {
  Bone* Parent = nullptr;
  Bone* Self = nullptr;
};

Found Find(Bone& parent, std::string_view name) {
  for (Bone& child : parent.Bones) {
    if (child.Name == name) return {&parent, &child};
    if (const Found below = Find(child, name); below.Self) return below;
  }
  return {};
}

}  // namespace

class Assembler {
 public:
  Bone Assemble(const ModelPart& part, Scope scope) {
    if (++scope.Depth > kDeepest) throw FormatError("A part of the model contains itself");
    // Inserting leaves what is there, so whoever uses a part has the last word.
    scope.Colors.insert(part._colors.begin(), part._colors.end());
    scope.Parts.insert(part._parts.begin(), part._parts.end());
    Bone root = part._base ? Assemble(*part._base, scope) : Bone();
    Fill(root, part._solids, part._joints, scope);
    for (const auto& [name, change] : part._changes) {
      Change(root, name, change, false, scope);
      if (change.Mirror && GetOtherSide(name) != name) Change(root, GetOtherSide(name), change, true, scope);
    }
    PlaceContent(root, {}, {}, part._scale);
    return root;
  }

 private:
  void Fill(Bone& bone, const std::vector<Solid>& solids, const std::vector<Joint>& joints,
            const Scope& scope) {
    for (const Solid& solid : solids) AddCopies(bone, solid, scope);
    for (const Joint& joint : joints) {
      if (joint.Name.empty()) throw FormatError("A joint needs a name");
      Bone child{joint.Name, joint.Position, joint.Rotation, joint.Scale, joint.Holds};
      Fill(child, joint.Solids, joint.Joints, scope);
      Add(bone, Bone{.Bones = {std::move(child)}}, joint.Mirror);
    }
  }

  /// One solid or part, at the origin.
  Bone MakeContent(const Solid& solid, const Scope& scope) {
    if (!solid.Part && solid.Slot.empty()) return {.Solids = {{&solid, {}, Mix(solid.Color, scope)}}};
    const ModelPart* part = solid.Part.get();
    if (const auto filled = scope.Parts.find(solid.Slot); filled != scope.Parts.end()) {
      part = filled->second.get();
    }
    if (!part) return {};
    Scope inner = scope;
    for (const auto& [name, text] : solid.Colors) {
      const std::optional<Color> color = FindColor(text, scope);
      if (!color) throw FormatError(DescribeUnknown(text));
      inner.Colors[name] = '#' + color->ToText();
    }
    Bone content = Assemble(*part, std::move(inner));
    PlaceContent(content, {}, {}, solid.Size);
    return content;
  }

  void AddCopies(Bone& bone, const Solid& solid, const Scope& scope) {
    const Bone content = MakeContent(solid, scope);
    if (CountPieces(content) == 0) return;
    for (const Spot& spot : solid.At.empty() ? std::vector<Spot>(1) : solid.At) {
      Quaternion turn;
      float scale = 1;
      for (int i = 0; i < solid.Repeat.Count; i++) {
        Bone copy = content;
        PlaceContent(copy, turn * solid.Position + solid.Repeat.Step * static_cast<float>(i),
                     turn * solid.Rotation, Extent(scale));
        PlaceContent(copy, {spot.X, spot.Y, spot.Z}, Quaternion::FromEuler({0, spot.Yaw, 0}),
                     Extent(spot.Scale));
        Add(bone, std::move(copy), solid.Mirror);
        turn = solid.Repeat.Turn * turn;
        scale *= solid.Repeat.Grow;
      }
    }
  }

  void Add(Bone& bone, Bone content, bool withMirrorImage) {
    _pieces += CountPieces(content);
    if (_pieces > kMostPieces) throw FormatError("The model has too many solids");
    bone.Solids.insert(bone.Solids.end(), content.Solids.begin(), content.Solids.end());
    for (const Bone& child : content.Bones) Hang(bone, child);
    if (!withMirrorImage) return;
    Reflect(content);
    Add(bone, std::move(content), false);
  }

  void Change(Bone& root, const std::string& name, const JointChange& change, bool isMirrorImage,
              const Scope& scope) {
    const auto [parent, bone] = Find(root, name);
    if (!bone) throw FormatError("The model has no joint \"" + name + "\" to change");
    if (change.Remove) {
      parent->Bones.erase(parent->Bones.begin() + (bone - parent->Bones.data()));
      return;
    }
    if (isMirrorImage) Reflect(*bone);
    bone->Position += change.Move;
    bone->Rotation = bone->Rotation * change.Turn;
    bone->Scale = Scale(bone->Scale, change.Scale);
    if (!change.Holds.empty()) bone->Holds = change.Holds;
    if (change.Clear) bone->Solids.clear();
    PlaceSolids(*bone, Matrix::Place({}, {}, change.Size));
    Fill(*bone, change.Solids, change.Joints, scope);
    if (isMirrorImage) Reflect(*bone);
  }

  std::size_t _pieces = 0;  // counted once for each joint and part that they hang in
};

Bone AssembleSkeleton(const ModelPart& model) {
  return Assembler().Assemble(model, {});
}

std::string GetOtherSide(std::string name) {
  for (std::size_t at = 0; at < name.size(); at++) {
    if (name.compare(at, 4, "Left") == 0) {
      name.replace(at, 4, "Right");
    } else if (name.compare(at, 5, "Right") == 0) {
      name.replace(at, 5, "Left");
    }
  }
  return name;
}

}  // namespace Engine
