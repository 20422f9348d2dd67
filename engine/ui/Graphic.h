#pragma once

#include "engine/ui/Atlas.h"
#include "engine/ui/Widget.h"

namespace Engine {

/// How a picture covers its widget.
enum class PictureKind : int {
  Stretched,
  /// The edges keep their size, and only what lies between them is stretched.
  Sliced,
  Tiled,
  /// Only a share of it is shown.
  Filled
};
BOOST_DESCRIBE_ENUM(PictureKind, Stretched, Sliced, Tiled, Filled)

enum class FillDirection : int { Horizontal, Vertical, Quarter, Half, Circle };
BOOST_DESCRIBE_ENUM(FillDirection, Horizontal, Vertical, Quarter, Half, Circle)

/// A widget that shows a picture: what sprites and textures have in common.
class Graphic : public Widget {
 public:
  PictureKind GetKind() const { return _kind; }
  void SetKind(PictureKind kind);
  FillDirection GetFillDirection() const { return _fillDirection; }
  void SetFillDirection(FillDirection direction);
  /// From 0 to 1; counts for filled pictures only.
  float GetFillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  /// Filled from the other end, or the other way round.
  bool IsFillInverted() const { return _isFillInverted; }
  void SetIsFillInverted(bool isInverted);

  /// The size at which the picture shows as it was painted; zero without one.
  virtual Vector2 GetNaturalSize() const = 0;
  void TakeNaturalSize();
  int GetSmallestWidth() const override;
  int GetSmallestHeight() const override;

 protected:
  virtual Border GetEdges() const { return {}; }

 private:
  PictureKind _kind = PictureKind::Stretched;
  FillDirection _fillDirection = FillDirection::Horizontal;
  float _fillAmount = 1;
  bool _isFillInverted = false;

  BOOST_DESCRIBE_CLASS(Graphic, (Widget), (), (), (_kind, _fillDirection, _fillAmount, _isFillInverted))
};

/// A picture from an atlas.
class Sprite : public Graphic {
 public:
  const std::shared_ptr<Atlas>& GetAtlas() const { return _atlas; }
  void SetAtlas(std::shared_ptr<Atlas> atlas);
  /// A name that the atlas doesn't know shows nothing.
  const std::string& GetSprite() const { return _sprite; }
  void SetSprite(std::string name);
  const AtlasEntry* GetEntry() const { return _atlas ? _atlas->Find(_sprite) : nullptr; }

  Vector2 GetNaturalSize() const override;

 protected:
  Border GetEdges() const override;

 private:
  std::shared_ptr<Atlas> _atlas;
  std::string _sprite;

  BOOST_DESCRIBE_CLASS(Sprite, (Graphic), (), (), (_atlas, _sprite))
};

}  // namespace Engine
