#pragma once

#include <cstdint>
#include <optional>

#include "engine/render/Renderer.h"

/// Flat pictures that stand in the 3D map, each with a renderer on its object.
namespace Quarrow::Render {

/// An opaque colour of three bytes.
struct Color24 {
  operator Engine::Color() const { return {r / 255.f, g / 255.f, b / 255.f, 1}; }

  std::uint8_t r = 0;
  std::uint8_t g = 0;
  std::uint8_t b = 0;
};

namespace SpriteUtils {

/// Width by height of its picture; 1 without one.
float CalculateAspectRatio(const Engine::Renderer* renderer);
/// Keeps x for a wide picture and y for a tall one, and divides it by the ratio for the other.
void AdjustScaleAccordingToAspectRatio(Engine::SceneObject& node);

}  // namespace SpriteUtils

/// Faces the camera, in the proportions of its picture.
class SpriteBillboard final : public Engine::Component {
 public:
  /// Under an orthographic camera that zooms.
  bool EnableKeepScreenSize = false;
  bool FixAspectRatio = true;
  bool DisableAfterUpdate = false;

  void OnWake() override { SetIsEnabled(true); }
  void OnLateFrame() override;

 private:
  void Face(const Engine::Camera& camera);
  /// Once: where its pivot is, and the footprint of the building that it belongs to.
  void UpdateShader();

  bool _useParentAsPivot = true;
  Engine::Vector4 _pivotOffset;
  Engine::Vector4 _tileArea{1, 1, 0, 0};
  /// Its size for each unit of the camera's.
  std::optional<float> _screenSize;
  bool _updatedShader = false;

  BOOST_DESCRIBE_CLASS(SpriteBillboard, (), (EnableKeepScreenSize, FixAspectRatio, DisableAfterUpdate), (),
                       (_useParentAsPivot, _pivotOffset, _tileArea))
};

/// For a shader that sizes its picture on the screen: tells it the measures, once.
class SpriteScreenSized final : public Engine::Component {
 public:
  void OnStart() override;

 private:
  /// The shader keeps the camera's axes as they are now.
  bool _fixCameraCoordinates = false;
  float _sizeX = 0.2f;
  // Shares of its size by which it is enlarged.
  float _borderX = 0;
  float _borderY = 0;

  BOOST_DESCRIBE_CLASS(SpriteScreenSized, (), (), (), (_fixCameraCoordinates, _sizeX, _borderX, _borderY))
};

/// Tells such a shader two fixed sizes in every frame.
class SpriteScreenSizedOld final : public Engine::Component {
 public:
  void OnFrame() override;

 private:
  float _sizeX = 0.2f;
  float _sizeY = 0.52f;

  BOOST_DESCRIBE_CLASS(SpriteScreenSizedOld, (), (), (), (_sizeX, _sizeY))
};

}  // namespace Quarrow::Render
