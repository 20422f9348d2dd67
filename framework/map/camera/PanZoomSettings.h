#pragma once

#include <boost/describe.hpp>

#include "engine/core/math/Vector.h"

namespace Quarrow::TileMap::Camera {

enum class TypeBounds : int { RECTANGULAR, CONICAL };
BOOST_DESCRIBE_ENUM(TypeBounds, RECTANGULAR, CONICAL)

/// How the map's camera answers fingers. A zoom is the share of the view that the camera woke with: smaller
/// is closer.
struct PanZoomSettings {
  // ---- bounds, which limit where the camera stands, not what it looks at ----

  Camera::TypeBounds TypeBounds = Camera::TypeBounds::RECTANGULAR;
  /// Of the cone, at the closest zoom and at the farthest.
  float BoundsRadiusNear = 180;
  float BoundsRadiusFar = 180;
  /// The rectangle in x and z at the farthest resting zoom, and how much it widens up to the closest.
  Engine::Vector2 MinXZPosition{-400, -400};
  Engine::Vector2 MaxXZPosition{400, 400};
  float DifferenceZoomFactor = 60;

  // ---- panning, in units of the world ----

  bool EnablePan = true;
  bool EnablePan2Touches = true;
  bool EnablePanInertia = true;
  /// How far a drag must have come within 30 frames, at a zoom of 1, before the camera follows.
  float PanThreshold = 4;
  /// The least mean of the last three moves that throws the camera.
  float PanSmoothingThreshold = 0;
  /// The share of a throw that is still ahead after a frame, of which a second has 60.
  float PanSmoothness = 0.8f;
  float PanInertiaFactor = 1;
  int NumPanInertiaSamples = 3;

  // ---- zooming ----

  bool EnableZoom = true;
  bool EnableElasticZoom = true;
  /// Whether a pinch beyond the resting range meets growing resistance.
  bool EnableScaleExtraStaticZoom = false;
  /// Pixels in a frame.
  float ZoomThreshold = 1;
  /// The resting range, and how far a pinch may go beyond it.
  float MinStaticZoom = 0.3f;
  float MaxStaticZoom = 1;
  float MinExtraZoom = 0;
  float MaxExtraZoom = 0;
  float ZoomElasticityForce = 3.5f;
  /// Shares of the way back in a second.
  float ZoomElasticityRecoverSpeed = 7;

  // ---- twisting, in degrees ----

  bool EnableRotation = true;
  bool EnableRotationInertia = true;
  bool EnabledSimultaneusZoomRotation = false;
  float RotationFactor = 1;
  float RotationThreshold = 0.00125f;
  float RotationSmoothingThreshold = 0.0025f;
  /// The share of the turn that is kept from frame to frame.
  float RotationInertiaFactor = 0.8f;
  int NumRotationInertiaSamples = 3;
  /// Seconds of turning on that a new touch can't interrupt.
  float MinTimeInRotationInertia = 0.125f;

  float GetMinZoom() const { return MinStaticZoom - MinExtraZoom; }
  float GetMaxZoom() const { return MaxStaticZoom + MaxExtraZoom; }
};
BOOST_DESCRIBE_STRUCT(PanZoomSettings, (),
                      (TypeBounds, BoundsRadiusNear, BoundsRadiusFar, MinXZPosition, MaxXZPosition,
                       DifferenceZoomFactor, EnablePan, EnablePan2Touches, EnablePanInertia, PanThreshold,
                       PanSmoothingThreshold, PanSmoothness, PanInertiaFactor, NumPanInertiaSamples,
                       EnableZoom, EnableElasticZoom, EnableScaleExtraStaticZoom, ZoomThreshold,
                       MinStaticZoom, MaxStaticZoom, MinExtraZoom, MaxExtraZoom, ZoomElasticityForce,
                       ZoomElasticityRecoverSpeed, EnableRotation, EnableRotationInertia,
                       EnabledSimultaneusZoomRotation, RotationFactor, RotationThreshold,
                       RotationSmoothingThreshold, RotationInertiaFactor, NumRotationInertiaSamples,
                       MinTimeInRotationInertia))

}  // namespace Quarrow::TileMap::Camera
