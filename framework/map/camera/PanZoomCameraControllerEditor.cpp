#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include <limits>

#include "engine/ui/DebugScreen.h"
#include "framework/core/text/Format.h"
#include "framework/map/camera/PanZoomRotationCameraController.h"

namespace Quarrow::TileMap::Camera {
namespace {

using Settings = PanZoomSettings;
using Utils::Format;

constexpr float kAny = std::numeric_limits<float>::infinity();

/// A setting with two buttons that step it. Each button minds only its own limit.
struct Dial {
  const char* Label;
  float Settings::*Value;
  const char* More;
  const char* Less;
  float Step = 0.25f;
  float Least = 0;
  float Most = kAny;
};

constexpr Dial kDials[] = {
    {"Pan Threshold: ", &Settings::PanThreshold, "Increase Pan Threshold", "Decrease Pan Threshold"},
    {"Pan Sm Threshold: ", &Settings::PanSmoothingThreshold, "Increase Pan Smoothing Threshold",
     "Decrease Pan Smoothing Threshold"},
    {"Inertia Smoothness: ", &Settings::PanSmoothness, "Increase Inertia Smoothness",
     "Decrease Inertia Smoothness", 0.25f, 0, 1},
    {"Inertia Scale: ", &Settings::PanInertiaFactor, "Increase Inertia Scale", "Decrease Inertia Scale",
     0.25f, -kAny},
    {"Zoom Threshold: ", &Settings::ZoomThreshold, "Increase Zoom Threshold", "Decrease Zoom Threshold"},
    {"Elastic Zoom Speed: ", &Settings::ZoomElasticityRecoverSpeed, "Increase Elastic Zoom Speed",
     "Decrease Elastic Zoom Speed", 0.25f, 0, 1},
    {"Elastic Zoom Force: ", &Settings::ZoomElasticityForce, "Increase Elastic Zoom Force",
     "Decrease Elastic Zoom Force", 0.25f, -kAny},
    {"Elastic Elast Rec Speed: ", &Settings::ZoomElasticityRecoverSpeed, "Incr Elast Rec Speed",
     "Decr Elast Rec Speed", 0.25f, -kAny},
    {"Min Zoom: ", &Settings::MinStaticZoom, "Increase Zoom", "Decrease Extra Zoom", 0.125f, 0, 1},
    {"Min Extra Zoom: ", &Settings::MinExtraZoom, "Increase Extra Zoom", "Decrease Extra Zoom", 0.125f},
    {"Max Zoom: ", &Settings::MaxStaticZoom, "Increase Zoom", "Decrease Zoom", 0.125f, 1},
    {"Max Extra Zoom: ", &Settings::MaxExtraZoom, "Increase Extra Zoom", "Decrease Extra Zoom", 0.125f},
    {"Rotation Threshold: ", &Settings::RotationThreshold, "Increase Rotation Threshold",
     "Decrease Rotation Threshold", 0.125f}};

struct Switch {
  bool Settings::*Value;
  const char* WhileOn;
  const char* WhileOff;
};

constexpr Switch kGestures[] = {{&Settings::EnableRotation, "Disable Rotation", "Enable Rotation"},
                                {&Settings::EnablePan, "Disable Pan", "Enable Pan"},
                                {&Settings::EnablePan2Touches, "Disable Pan2Touches", "Enable Pan2Touches"},
                                {&Settings::EnableZoom, "Disable Zoom", "Enable Zoom"}};
constexpr Switch kMotions[] = {
    {&Settings::EnableElasticZoom, "Disable Elastic Zoom", "Enable ElasticZoom"},
    {&Settings::EnablePanInertia, "Disable PanInertia", "Enable PanInertia"},
    {&Settings::EnableRotationInertia, "Disable RotationInertia", "Enable RotationInertia"},
    {&Settings::EnabledSimultaneusZoomRotation, "Disable Zoom&Rot together", "Enable Zoom&Rot together"}};

/// Labels and buttons, each below the one before. Measures are in pixels.
struct Column {
  static constexpr float kWidth = 180, kLabelHeight = 20, kButtonHeight = 45, kGap = 10;

  void ShowLabel(std::string text, float width = kWidth) {
    Engine::DebugScreen::Get().Show({.Place = {Left, Top, width, kLabelHeight}, .Text = std::move(text)});
    Top += kLabelHeight;
  }
  /// The first or the second of a row.
  bool ShowButton(const char* text, float place = 0) const {
    return Engine::DebugScreen::Get().ShowButton({Left + place * (kWidth + kGap), Top, kWidth, kButtonHeight},
                                                 text);
  }
  void EndRow() { Top += kButtonHeight + kGap; }

  float Left;
  float Top;
};

/// For developers: beside the map's camera, it shows that camera's settings and lets them be changed in play.
class PanZoomCameraControllerEditor final : public Engine::Component {
  void OnFrame() override {
    auto& camera = *Engine::Require(Get<PanZoomRotationCameraController>());
    Settings& settings = camera.Settings;
    Column first{10, 40};
    for (const Dial& dial : kDials) {
      float& value = settings.*dial.Value;
      first.ShowLabel(Format("{0}{1}", dial.Label, value));
      if (first.ShowButton(dial.More)) value = std::min(value + dial.Step, dial.Most);
      if (first.ShowButton(dial.Less, 1)) value = std::max(value - dial.Step, dial.Least);
      first.EndRow();
    }
    first.ShowLabel(Format("Enable Rotation: {0}", settings.EnableRotation));
    ShowSwitches(first, kGestures, settings);
    ShowSwitches({580, 433}, kMotions, settings);
    ShowStatus({770, 100}, camera);
  }

  static void ShowSwitches(Column column, std::span<const Switch> switches, Settings& settings) {
    for (const Switch& one : switches) {
      bool& isOn = settings.*one.Value;
      if (column.ShowButton(isOn ? one.WhileOn : one.WhileOff)) isOn = !isOn;
      column.EndRow();
    }
  }

  static void ShowStatus(Column column, const PanZoomRotationCameraController& camera) {
    const Engine::Vector3 coast = camera.GetPanInertiaPosition().value_or(Engine::Vector3());
    for (const std::string& line :
         {Format("Accumulated Zoom: {0}", camera.GetAccumZoom()),
          Format("Total MinZoom: {0}", camera.Settings.GetMinZoom()),
          Format("Total MaxZoom: {0}", camera.Settings.GetMaxZoom()),
          Format("Inertia Position: ({0}, {1}, {2})", coast.X, coast.Y, coast.Z),
          Format("inertiaNumDirSamples: {0}", camera.Settings.NumPanInertiaSamples),
          Format("State: {0}", boost::describe::enum_to_string(camera.GetState(), "")),
          Format("Applied Rotation {0}", camera.IsTurning()), Format("Zoom {0}", camera.GetLastPinch())})
      column.ShowLabel(line, 2 * Column::kWidth);
  }
};

ENGINE_REGISTER([] {
  Engine::Register<PanZoomCameraControllerEditor>("Quarrow.TileMap.Camera.PanZoomCameraControllerEditor");
});

}  // namespace
}  // namespace Quarrow::TileMap::Camera
