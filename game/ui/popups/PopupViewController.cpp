#include "game/ui/popups/PopupViewController.h"

#include "engine/ui/Pointer.h"
#include "game/events/Dispatch.h"
#include "game/events/ScreenEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/services/audio/AudioManager.h"

namespace KT::Common::UI::Popups::Controllers {

PopupViewController::PopupViewController(std::string path, std::string title)
    : _userData(ServiceLocator::GetUserData()),
      _gameData(ServiceLocator::GetGameData()),
      _title(std::move(title)),
      _viewTemplatePath(std::move(path)) {}

void PopupViewController::ShowView() {
  if (IsShown()) return;
  InitViewData();
  _popupViewPresenter->Show();
  Raise(Events::PopupOpenedEvent());
  OnViewShown();
  EnterViewStack();
}

void PopupViewController::InitViewData() {
  CleanViewData();
  _popupViewPresenter = CreateView<PopupViewPresenter>(_viewTemplatePath);
  _popupViewInstance = _popupViewPresenter->GetObject();
  _popupViewPresenter->BringToFront();
  if (_popupViewPresenter->GetTitleLabel()) _popupViewPresenter->SetTitleText(_title);
  _popupViewPresenter->ExitButtonClicked.Add({this, &PopupViewController::HandleExitButtonClicked});
}

void PopupViewController::HideView() {
  // What closes by itself is silent, and the back key has a sound of its own.
  if (Engine::Pointer::Get().GetCurrent()) RaiseButtonSound("Exit");
  if (_popupViewPresenter) _popupViewPresenter->Hide({this, &PopupViewController::FinishHiding});
  Raise(Events::PopupClosedEvent());
  LeaveViewStack();
}

void PopupViewController::FinishHiding() {
  const Ref<SceneObject> hidden = _popupViewInstance;
  OnViewHidden();
  // A listener may have shown the popup again.
  if (IsShown()) return;
  CleanViewData();
  Engine::Destroy(hidden);
}

void PopupViewController::CleanViewData() {
  Engine::Destroy(_popupViewInstance);
}

void PopupViewController::HandleExitButtonClicked() {
  Callback<void()>{_exitCallback}();
  HideView();
}

BaseViewPresenter& PopupViewController::LoadPopupWidget(const std::string& name, const Widget& attachTo) {
  SceneObject& widget = Views::Create(kPopupsPath + name);
  widget.SetParent(attachTo.GetObject(), false);
  widget.GetTransform().SetLocalPosition({});
  return Views::GetPresenter<BaseViewPresenter>(widget);
}

}  // namespace KT::Common::UI::Popups::Controllers
