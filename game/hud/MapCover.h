#pragma once

#include <string>

#include "game/utils/EngineNames.h"

namespace Engine {
class Camera;
}

namespace KT {

/// How whatever lies over the home map takes it away, and gives it back: its HUD, its touches, its lessons
/// and its camera. Away from the map, all of this does nothing.
class MapCover {
 public:
  // ---- a screen, which hides the map ----

  /// The HUD goes, and neither fingers nor tutorials reach the map.
  void Cover(bool hidesXP = true);
  /// Once the screen is opaque, the map needn't be drawn.
  void SwitchCameraOff() const;
  /// Lets the camera draw again, as far out as it was at first. Whether it is the selected one is another
  /// thing.
  void RestoreCamera() const;
  /// Gives back what `Cover` has taken.
  static void Uncover(bool canShowTutorials = true);

  /// The leagues hide the map at once.
  static void CoverForLeagues();
  /// The HUD stays away, and the map takes no touches, while a new league is about to be shown on it.
  static void ReturnFromLeagues(bool showsHud);

  /// A chest opens on a stage of its own, beside the map. Its taps don't move the map.
  static void CoverForRewards();
  /// The HUD also comes back where no other screen has asked for quiet.
  static void ReturnFromRewards(bool recoversHud);

  // ---- a popup, with the HUD in sight behind it ----

  /// The map takes no touches, and the selected building is let go.
  static void Rest();
  /// The same when a popup opens that may stand over another screen: the HUD stays as it is.
  static void RestAsItIs();
  /// The HUD is whole again. The map takes touches unless another view is open.
  static void Wake();
  /// When a popup closes that may stand over another screen.
  static void WakeUnlessCovered();

  // ---- single parts ----

  /// No HUD, and no touches on the map.
  static void Clear(bool hidesXP = true);
  static void ShowHUD();
  /// Lets fingers move and touch the map again, unless another view is open.
  static void ReleaseInput();
  static void SetCanShowTutorials(bool canShow);
  /// One that was switched off comes back only when forced.
  static void SelectMapCamera(bool isForced = false);

 private:
  static void HideHUD(bool hidesXP = true);

  Ref<Engine::Camera> _mainCamera;
};

}  // namespace KT
