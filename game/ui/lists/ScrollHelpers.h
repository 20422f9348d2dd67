#pragma once

#include "engine/ui/layout/ScrollView.h"
#include "game/ui/motion/Curves.h"
#include "game/utils/EngineNames.h"

// Components for the object of a scroll view.
namespace KT {

/// Keeps an unseen widget behind the window and all of the content, so that a drag on a gap scrolls too.
class UIDraggableScrollView final : public Component {
 public:
  static constexpr const char* kSurfaceName = "DraggableSurface";

  /// After the content has changed.
  void ResetBounds();
  void OnWake() override { ResetBounds(); }

 private:
  int _depth = -1;

  BOOST_DESCRIBE_CLASS(UIDraggableScrollView, (), (), (), (_depth))
};

/// Makes a carousel: shifts and scales the children by their distance from a centre. It removes itself from a
/// scroll view that moves freely.
class UIScrollViewElementTransformModifier final : public Component {
 public:
  /// Comes before the children are moved by anything else.
  void ResetStartPositions();

  void OnStart() override;
  void OnLateFrame() override;

 private:
  void Shape(SceneObject& item, const Vector3& start) const;

  Vector3 _transformCenterPosition;
  // Each effect has its full size at the centre, and its base size from the largest distance on.
  float _minOffsetModifierDistance = 0;
  float _maxOffsetModifierDistance = 300;
  Vector3 _absoluteOffsetModifierMagnitude{100, 0, 0};
  Vector3 _baseAbsoluteOffsetModifierMagnitude;
  // Mirrored on the two sides of the centre.
  Vector3 _offsetModifierMagnitude;
  Vector3 _baseOffsetModifierMagnitude{0, -100, 0};
  float _minScaleModifierDistance = 0;
  float _maxScaletModifierDistance = 200;
  float _scaleModifierMagnitude = 2;
  float _baseScaleModifierMagnitude = 1;
  EasingCurves::EaseType _absoluteOffsetEaseType = EasingCurves::EaseType::linear;
  EasingCurves::EaseType _offsetEaseType = EasingCurves::EaseType::easeOutSine;
  EasingCurves::EaseType _scaleEaseType = EasingCurves::EaseType::easeOutSine;
  std::map<int, Vector3> _startPositions;  // by the ids of the children

  BOOST_DESCRIBE_CLASS(UIScrollViewElementTransformModifier, (), (), (),
                       (_transformCenterPosition, _minOffsetModifierDistance, _maxOffsetModifierDistance,
                        _absoluteOffsetModifierMagnitude, _baseAbsoluteOffsetModifierMagnitude,
                        _offsetModifierMagnitude, _baseOffsetModifierMagnitude, _minScaleModifierDistance,
                        _maxScaletModifierDistance, _scaleModifierMagnitude, _baseScaleModifierMagnitude,
                        _absoluteOffsetEaseType, _offsetEaseType, _scaleEaseType))
};

}  // namespace KT
