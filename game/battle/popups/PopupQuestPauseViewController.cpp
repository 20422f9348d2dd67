/*
 * Shows the pause popup of a battle and passes on the player's choice. The controller creates a
 * new view, ties its two buttons to its own events and lets the back key press resume. Either
 * button closes the popup before its event goes out. The map's input is ignored from showing to
 * hiding, so the two calls belong together.
 */
#include "game/battle/popups/PopupQuestPauseViewController.h"

#include "game/ui/root/GUIController.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

constexpr float kMoveTime = 0.5f;
constexpr float kFadeTime = 0.25f;
constexpr int kClosedFrameHeight = 40;

ENGINE_REGISTER([] {
  Engine::Register<PopupQuestPauseViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupQuestPauseViewPresenter");
});

// Tweens that followed the time scale would stand still while the game is paused.
Engine::TweenTiming InRealTime(float seconds, Engine::Ease ease = Engine::Ease::Linear) {
  return {.Seconds = seconds, .Ease = ease, .IgnoresTimeScale = true};
}

}  // namespace

// Both are read before `Show` moves the title and shrinks the frame, and serve as the ends of
// those tweens.
void PopupQuestPauseViewPresenter::AwakeEngineMsg() {
  _titlePlace = _titleLabel->GetTransform().GetLocalPosition();
  _heightBackgroundFrame = _backgroundFrame->GetHeight();
}

void PopupQuestPauseViewPresenter::Show(Callback<void()> endAnimationCallback) {
  using Engine::Between;
  using Engine::Ease;
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  ShowButtons();

  SceneObject& title = *_titleLabel->GetObject();
  Tween::Scale(title, Between(Vector3::One() * 2, Vector3::One()), InRealTime(kMoveTime, Ease::InQuad));
  Tween::Fade(*_titleLabel, Between(0.f, 1.f), InRealTime(kFadeTime));
  // Only the height changes: the title starts at Y 0 and travels to its own place.
  Tween::MoveLocal(title, Between(Vector3{_titlePlace.X, 0, _titlePlace.Z}, _titlePlace),
                   InRealTime(kMoveTime, Ease::OutQuad));

  Widget& frame = *_backgroundFrame;
  Tween::Fade(frame, Between(0.f, 1.f), InRealTime(kFadeTime));
  frame.SetHeight(kClosedFrameHeight);
  // Opens the frame from 40 to its remembered height. Heights are whole numbers, so a step at 40.9
  // still sets 40.
  Tween::Value(frame, kClosedFrameHeight, static_cast<float>(_heightBackgroundFrame),
               {&frame, [&frame](float height) { frame.SetHeight(static_cast<int>(height)); }},
               InRealTime(kMoveTime, Ease::OutQuad));
}

void PopupQuestPauseViewPresenter::ShowButtons() const {
  _resumeButton->ShowWithoutTransition();
  // Beside an active exit button, resume keeps its place; alone, it moves to X 0.
  if (_exitButton->GetObject()->IsActive()) return _exitButton->ShowWithoutTransition();
  const Vector3 place = _resumeButton->GetTransform().GetLocalPosition();
  _resumeButton->GetTransform().SetLocalPosition({0, place.Y, place.Z});
}

void PopupQuestPauseViewPresenter::Hide(Callback<void()> endAnimationCallback) {
  _resumeButton->Hide();
  if (_exitButton->GetObject()->IsActive()) _exitButton->Hide();
  PopupViewPresenter::Hide(std::move(endAnimationCallback));
}

}  // namespace KT::Common::UI::Popups::Presenters

namespace KT::Common::UI::Popups::Controllers {

void PopupQuestPauseViewController::ShowView() {
  BaseViewController::ShowView();
  _guiController->IgnoreBuildmapInput(true);
}

void PopupQuestPauseViewController::InitViewData() {
  // An earlier view may still be on its way out, as hiding destroys it only after its animation.
  CleanViewData();
  _popupPresenter = CreateView<Presenters::PopupQuestPauseViewPresenter>("Common/Popups/PopupQuestPauseView");
  Offer(_popupPresenter->GetResumeButton(), OnResumeButtonClicked);
  Offer(_popupPresenter->GetExitButton(), OnExitButtonClicked);
  // Must follow both offers: they activate the buttons, and showing looks at whether exit is
  // active to place resume.
  _popupPresenter->Show();
  _backKey.Take({&_popupPresenter->GetResumeButton(), &ButtonViewPresenter::OnButtonClicked});
}

// The handler keeps a reference to `chosen`, which must therefore outlive it; both callers pass
// members of this controller.
void PopupQuestPauseViewController::Offer(ButtonViewPresenter& button, const Event<>& chosen) {
  button.GetObject()->SetIsActive(true);
  button.ButtonClicked.Add({this, [this, &chosen] {
                              HideView();
                              chosen();
                            }});
}

void PopupQuestPauseViewController::HideView() {
  // Released at once, since the view stays until its animation ends and another press would choose
  // again.
  _backKey.Release();
  if (_popupPresenter) _popupPresenter->Hide({this, &PopupQuestPauseViewController::CleanViewData});
  LeaveViewStack();
  if (_guiController) _guiController->IgnoreBuildmapInput(false);
}

void PopupQuestPauseViewController::CleanViewData() {
  if (_popupPresenter) Engine::Destroy(_popupPresenter->GetObject());
}

}  // namespace KT::Common::UI::Popups::Controllers
