#pragma once

#include "engine/ui/widgets/Graphic.h"

namespace Engine {

/// A picture of its own, a portrait or a download, rather than one from an atlas.
class Picture : public Graphic {
 public:
  /// Null shows nothing.
  const std::shared_ptr<Texture>& GetTexture() const { return _texture; }
  void SetTexture(std::shared_ptr<Texture> texture);
  std::shared_ptr<Material> GetMaterial() const override { return _material; }
  void SetMaterial(std::shared_ptr<Material> material);
  /// The picture's own material, made from the one that it shares so far: changes to it show here only.
  Material& TakeOwnMaterial();
  /// The part of the texture that is shown, in shares of it, from the bottom left.
  const Rect& GetPart() const { return _part; }
  void SetPart(const Rect& part);

  Vector2 GetNaturalSize() const override;

 private:
  std::shared_ptr<Texture> _texture;
  std::shared_ptr<Material> _material;
  bool _ownsMaterial = false;
  Rect _part{0, 0, 1, 1};

  BOOST_DESCRIBE_CLASS(Picture, (Graphic), (), (), (_texture, _material, _part))
};

}  // namespace Engine
