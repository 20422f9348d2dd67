#include "game/battle/screen/notices/ZIZTutorialViewController.h"

#include "engine/ui/text/Label.h"
#include "game/ui/views/Views.h"

namespace KT::BuildMap::UI::ZIZ {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<ZIZTutorialViewPresenter>("KT.BuildMap.UI.ZIZ.ZIZTutorialViewPresenter");
});

}  // namespace

void ZIZTutorialViewPresenter::AwakeEngineMsg() {
  _mentor->SetAlpha(1);
  _mentorPlace = _mentor->GetTransform().GetLocalPosition();
}

void ZIZTutorialViewPresenter::SetTitle(std::string title) {
  _titleLabel->SetText(std::move(title));
}

const std::string& ZIZTutorialViewPresenter::GetText() const {
  return _textLabel->GetText();
}

void ZIZTutorialViewPresenter::SetText(std::string text) {
  _textLabel->SetText(std::move(text));
}

float ZIZTutorialViewPresenter::PlayShowTransition() {
  Tween::Fade(*GetViewRoot(), Engine::Between(0.f, 1.f), GetShowTiming());
  Tween::MoveLocal(*_mentor->GetObject(), Engine::Between(Vector3(), _mentorPlace),
                   GetShowTiming(Engine::Ease::OutBack));
  return _showTransitionTimeSecs + _showTransitionDelayTime;
}

float ZIZTutorialViewPresenter::PlayHideTransition() {
  Tween::Fade(*GetViewRoot(), 0.f, GetHideTiming());
  Tween::MoveLocal(*_mentor->GetObject(), Vector3(), GetHideTiming(Engine::Ease::InBack));
  return _hideTransitionTimeSecs + _hideTransitionDelayTime;
}

void ZIZTutorialViewPresenter::OnCloseTouch() {
  if (GetViewState() == EViewState::Shown) CloseTouch();
}

void ZIZTutorialViewController::ShowView() {
  HideAndDestroy();
  _viewPresenter =
      &Views::GetPresenter<ZIZTutorialViewPresenter>(Views::Create("BuildMap/GUI/ZIZ/ZIZTutorialView"));
  _viewPresenter->CloseTouch.Add({this, [this] { ViewClicked(); }});
  _viewPresenter->SetTitle(_title);
  _viewPresenter->ShowWithoutTransition();
}

void ZIZTutorialViewController::HideAndDestroy() {
  if (!_viewPresenter) return;
  _viewPresenter->HideWithoutTransition();
  Engine::Destroy(_viewPresenter->GetObject());
}

}  // namespace KT::BuildMap::UI::ZIZ
