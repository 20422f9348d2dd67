#pragma once

#include "engine/ui/layout/ScreenAnchor.h"
#include "game/utils/EngineNames.h"

namespace KT::Common::GUI {

/// The black bands of a cut scene, "BuildMap/GUI/CinematicMode". Each slides by its screen anchor: the lower
/// one is seen at an offset of 0, and the upper one is hidden there.
class CinematicMode final : public Component {
 public:
  void Show();
  void Hide();
  void OnWake() override;
  void OnFrame() override;

 private:
  void FadeTo(const Color& color, float seconds);

  /// Above both bands.
  Ref<Widget> _parentWidget;
  Ref<Engine::ScreenAnchor> _upBand;
  Ref<Engine::ScreenAnchor> _downBand;
  // In shares of the screen, and of it in a second.
  float _bandSize = 0.075f;
  float _speed = 0.1f;
  float _fadeInTime = 1;
  float _fadeOutTime = 1;
  float _direction = 0;  // 1 while they come, -1 while they go

  BOOST_DESCRIBE_CLASS(CinematicMode, (), (Show, Hide), (),
                       (_parentWidget, _upBand, _downBand, _bandSize, _speed, _fadeInTime, _fadeOutTime))
};

}  // namespace KT::Common::GUI
