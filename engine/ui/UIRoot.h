#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

enum class Scaling : int {
  /// One unit is one pixel.
  Flexible,
  /// The screen is as many units high, or wide, as the root says, whatever its pixels.
  Constrained,
  /// The same here: this client counts as a mobile one everywhere.
  ConstrainedOnMobiles
};
BOOST_DESCRIBE_ENUM(Scaling, Flexible, Constrained, ConstrainedOnMobiles)

/// The top of a user interface. It scales itself so that the screen is 2 world units high and everything
/// below is measured in its own units.
class UIRoot : public Component {
 public:
  Scaling GetScaling() const { return _scaling; }
  int GetManualWidth() const { return _manualWidth; }
  int GetManualHeight() const { return _manualHeight; }
  /// With both, all of the manual size is on the screen; with neither, the screen shows no more than that.
  bool FitsWidth() const { return _fitsWidth; }
  bool FitsHeight() const { return _fitsHeight; }
  void SetScaling(Scaling scaling, int manualWidth, int manualHeight, bool fitsWidth, bool fitsHeight);

  /// The screen in units of the interface.
  Vector2 GetSize() const;

  /// Of the present root, or in pixels where there is none.
  static Vector2 GetScreenSize();

  void OnWake() override;

 private:
  void UpdateScale();

  Scaling _scaling = Scaling::Constrained;
  int _manualWidth = 1280;
  int _manualHeight = 720;
  bool _fitsWidth = false;
  bool _fitsHeight = true;

  BOOST_DESCRIBE_CLASS(UIRoot, (), (), (), (_scaling, _manualWidth, _manualHeight, _fitsWidth, _fitsHeight))
};

/// Copies a template below an object: at the object's place, neither turned nor scaled, and on its layer.
SceneObject* AddChild(SceneObject& parent, const SceneObject& original);

}  // namespace Engine
