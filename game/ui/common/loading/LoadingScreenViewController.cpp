#include "game/ui/common/loading/LoadingScreenViewController.h"

#include "game/events/AppEvents.h"
#include "game/services/Dispatch.h"
#include "game/ui/common/loading/LoadingScreenViewPresenter.h"

namespace KT::BuildMap::UI::LoadingScreen::Controllers {

using Presenters::LoadingScreenViewPresenter;

void LoadingScreenViewController::ShowView(Callback<void()> onFinished) {
  BaseViewController::ShowView();
  _presenter->Show(std::move(onFinished));
}

void LoadingScreenViewController::HideView() {
  SetIsShown(false);
  const auto presenter = std::exchange(_presenter, nullptr);
  if (!presenter) return;
  _leavingView = presenter->GetObject();
  presenter->GiveBackPopups();
  // A view that was only told of progress has no hide to wait for, and would take every touch.
  if (presenter->IsHidden()) return CleanViewData();
  presenter->Hide({this, [this] {
                     BaseViewController::HideView();
                     Raise(LoadingScreenEndEvent());
                   }});
}

bool LoadingScreenViewController::IsCovering() const {
  return _presenter && _presenter->GetViewState() == BaseViewPresenter::EViewState::Shown;
}

void LoadingScreenViewController::UpdateProgress(std::string message, float percent) {
  InitViewData();
  _presenter->UpdateProgress(std::move(message));
  _presenter->UpdateProgress(percent);
}

void LoadingScreenViewController::InitViewData() {
  if (_presenter) return;
  CleanViewData();
  const SceneObject* view = Engine::Copy(Views::LoadTemplate("BuildMap/GUI/Common/KTLoadingView"));
  _presenter = &Views::GetPresenter<LoadingScreenViewPresenter>(*view);
}

void LoadingScreenViewController::CleanViewData() {
  Engine::Destroy(_leavingView);
}

}  // namespace KT::BuildMap::UI::LoadingScreen::Controllers
