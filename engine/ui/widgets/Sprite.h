#pragma once

#include "engine/ui/widgets/Graphic.h"

namespace Engine {

/// A picture from an atlas.
///
/// What a template leaves out is taken from the picture: its size, and that one with edges is sliced. The
/// atlas is that of the interface.
class Sprite : public Graphic {
 public:
  const std::shared_ptr<Atlas>& GetAtlas() const { return _atlas; }
  void SetAtlas(std::shared_ptr<Atlas> atlas);
  /// A name that the atlas doesn't know shows nothing.
  const std::string& GetSprite() const { return _sprite; }
  void SetSprite(std::string name);
  const AtlasEntry* GetEntry() const { return _atlas ? _atlas->Find(_sprite) : nullptr; }

  std::shared_ptr<Material> GetMaterial() const override { return _atlas ? _atlas->GetMaterial() : nullptr; }
  Vector2 GetNaturalSize() const override;

  void OnBuilt(const GivenFields& given) override;

 protected:
  Border GetEdges() const override;

 private:
  std::shared_ptr<Atlas> _atlas;
  std::string _sprite;

  BOOST_DESCRIBE_CLASS(Sprite, (Graphic), (), (), (_atlas, _sprite))
};

}  // namespace Engine
