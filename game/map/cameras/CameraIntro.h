#pragma once

#include "engine/animation/Animator.h"
#include "framework/map/camera/ICameraController.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::Cameras {

/// The camera of the flight with which the map opens. A clip moves it, and calls the two methods.
class CameraIntro final : public ICameraController {
 public:
  Engine::Animator& GetCameraAnimator() const { return *Engine::Require(Get<Engine::Animator>()); }

  Callback<void()> OnShowLogoCallback;
  Callback<void()> OnFinishIntroCallback;

  void OnShowLogo() { OnShowLogoCallback(); }
  void OnFinishIntro() {
    OnFinishIntroCallback();
    GetObject()->SetIsActive(false);
  }

  BOOST_DESCRIBE_CLASS(CameraIntro, (), (OnShowLogo, OnFinishIntro), (), ())
};

}  // namespace KT::BuildMap::Cameras
