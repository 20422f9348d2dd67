#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/tween/Curve.h"
#include "game/utils/EngineNames.h"

namespace KT {

/// Moves the battle's camera between the far view of the intro and the view in which the battle is played.
class BattleCamera final : public Component {
 public:
  /// For one shape of the screen. The two objects stand where the camera is to stand.
  struct Framing {
    Ref<SceneObject> Initial;
    Ref<SceneObject> Final;
    float FieldOfView = 0;
  };

  /// Puts it at the far view at once.
  void AnimCamera();
  void AnimateCameraIn() { MoveTo(*GetFraming().Final); }
  void AnimateCameraOut() { MoveTo(*GetFraming().Initial); }
  void Shake();

  /// How large the board lies below the interface: 1 where both castles only just fit, more on wider screens.
  float GetBoardScale() const;

 private:
  void OnWake() override;
  float GetFieldOfView() const;
  void FitScreen();
  const Framing& GetFraming() const;
  void MoveTo(const SceneObject& pose);

  /// A child, so that shaking it and moving this object don't get in each other's way.
  Ref<SceneObject> _lens;
  Framing _normal;
  Framing _panoramic;
  Framing _threeByTwo;
  float _timeToAnimateCamera = 0.5f;
  Engine::Ease _easeTypeToAnimateCamera = Engine::Ease::InOutCubic;

  BOOST_DESCRIBE_CLASS(BattleCamera, (), (), (),
                       (_lens, _normal, _panoramic, _threeByTwo, _timeToAnimateCamera,
                        _easeTypeToAnimateCamera))
};
BOOST_DESCRIBE_STRUCT(BattleCamera::Framing, (), (Initial, Final, FieldOfView))

}  // namespace KT
