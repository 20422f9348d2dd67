#pragma once

#include <string>

#include "game/EngineNames.h"

namespace Engine {
class Camera;
}

namespace KT {

/// What a screen that covers the home map does to it. Away from the map, all of this does nothing.
class MapCover {
 public:
  /// Hides the HUD, and keeps fingers and tutorials from the map.
  void Cover(bool showXP);
  /// Once the screen is opaque, the map needn't be drawn.
  void SwitchCameraOff() const;
  /// Lets the camera draw again, as far out as it was at first. Whether it is the selected one is another
  /// thing.
  void RestoreCamera() const;

  static void SelectMapCamera();
  /// Lets fingers move and touch the map again, unless another view is open.
  static void ReleaseInput();
  static void ShowHUD();
  static void SetCanShowTutorials(bool canShow);
  /// Gives the map back: its input, its tutorials and its HUD.
  static void Uncover(bool canShowTutorials = true);

 private:
  Ref<Engine::Camera> _mainCamera;
};

/// For a screen that closes: the back key leaves its tooltip open, where a touch would have closed it.
void CloseTooltip();

}  // namespace KT
