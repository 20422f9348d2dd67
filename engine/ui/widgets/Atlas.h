#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math/Vector.h"
#include "engine/render/Material.h"

namespace Engine {

/// Widths along the four sides of a picture.
struct Border {
  int Left = 0;
  int Right = 0;
  int Bottom = 0;
  int Top = 0;
  friend bool operator==(const Border&, const Border&) = default;
};
BOOST_DESCRIBE_STRUCT(Border, (), (Left, Right, Bottom, Top))

/// A picture within an atlas.
struct AtlasEntry {
  std::string Name;
  /// From the top left of the texture, in pixels, or in units of the interface where the atlas is denser.
  Rect Area;
  /// What keeps its size when the sprite is stretched.
  Border Edges;
  /// Empty room that was cut off around the picture.
  Border Padding;
};
BOOST_DESCRIBE_STRUCT(AtlasEntry, (), (Name, Area, Edges, Padding))

/// Many small pictures in one texture, found by name. A copy of an atlas with another material gives its
/// sprites another look.
class Atlas final : public Resource {
 public:
  const std::shared_ptr<Texture>& GetTexture() const { return _texture; }
  void SetTexture(std::shared_ptr<Texture> texture) { _texture = std::move(texture); }
  /// Null for the usual way of drawing sprites.
  const std::shared_ptr<Material>& GetMaterial() const { return _material; }
  void SetMaterial(std::shared_ptr<Material> material) { _material = std::move(material); }

  /// Pixels of the texture for one of its entries' units.
  float GetDensity() const { return _density; }
  void SetDensity(float density) { _density = density; }

  const std::vector<AtlasEntry>& GetEntries() const { return _entries; }
  void SetEntries(std::vector<AtlasEntry> entries) { _entries = std::move(entries); }
  /// Null when there is none of this name.
  const AtlasEntry* Find(std::string_view name) const;

 private:
  std::shared_ptr<Texture> _texture;
  std::shared_ptr<Material> _material;
  float _density = 1;
  std::vector<AtlasEntry> _entries;

  BOOST_DESCRIBE_CLASS(Atlas, (), (), (), (_texture, _material, _density, _entries))
};

}  // namespace Engine
