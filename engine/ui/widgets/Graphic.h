#pragma once

#include "engine/ui/widgets/Atlas.h"
#include "engine/ui/widgets/Widget.h"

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

  /// Null for the usual way of drawing.
  virtual std::shared_ptr<Material> GetMaterial() const = 0;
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

}  // namespace Engine
