#pragma once

#include "game/ui/popups/PopupViewController.h"

namespace KT::Common::Events {
struct SceneLoadedEvent;
}

namespace KT::Common::UI::Popups::Controllers {

/// Introduces both players before a battle, and closes by itself. On its way it has the camera moved and the
/// music started; the last two callbacks may be empty.
class PopupBattleIntroController final : public PopupViewController {
 public:
  PopupBattleIntroController(Callback<void()> finishedCallback, Callback<void()> playAudioCallback,
                             Callback<void()> moveCameraCallback);

  using PopupViewController::ShowView;
  /// Unless immediate, the sequence begins with the next `SceneLoadedEvent`.
  void ShowView(bool immediate);

 private:
  void OnSceneLoaded(const Events::SceneLoadedEvent&) { Begin(); }
  void Begin();
  void Finish();

  Callback<void()> _finishedCallback;
  Callback<void()> _playAudioCallback;
  Callback<void()> _moveCameraCallback;
};

}  // namespace KT::Common::UI::Popups::Controllers

namespace KT {
using Common::UI::Popups::Controllers::PopupBattleIntroController;
}
