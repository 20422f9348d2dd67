/*
 * Holds the intro sequence back until a scene has loaded, or starts it at once on request. The
 * presenter plays it and reports its end, whereupon the popup hides itself first and then calls
 * its owner back.
 */
#include "game/battle/popups/PopupBattleIntroController.h"

#include "game/battle/popups/PopupBattleIntroPresenter.h"
#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"

namespace KT::Common::UI::Popups::Controllers {

PopupBattleIntroController::PopupBattleIntroController(Callback<void()> finishedCallback,
                                                       Callback<void()> playAudioCallback,
                                                       Callback<void()> moveCameraCallback)
    : PopupViewController("Common/Popups/PopupPVZvsMessage"),
      _finishedCallback(std::move(finishedCallback)),
      _playAudioCallback(std::move(playAudioCallback)),
      _moveCameraCallback(std::move(moveCameraCallback)) {
  Listen<Events::SceneLoadedEvent>({this, &PopupBattleIntroController::OnSceneLoaded});
}

void PopupBattleIntroController::ShowView(bool immediate) {
  ShowView();
  if (immediate) Begin();
}

void PopupBattleIntroController::Begin() {
  // The sequence begins only once: a later scene load would otherwise start it again over the
  // running one.
  StopListening<Events::SceneLoadedEvent>({this, &PopupBattleIntroController::OnSceneLoaded});
  // Listening starts with construction, so the event can come before there is a view.
  if (!GetPopupViewInstance()) return;
  GetPresenter<Presenters::PopupBattleIntroPresenter>().Initialize(
      {this, &PopupBattleIntroController::Finish}, _playAudioCallback, _moveCameraCallback);
}

void PopupBattleIntroController::Finish() {
  HideView();
  _finishedCallback();
}

}  // namespace KT::Common::UI::Popups::Controllers
