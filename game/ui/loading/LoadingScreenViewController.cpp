#include "game/ui/loading/LoadingScreenViewController.h"

#include "game/events/AppEvents.h"
#include "game/events/Dispatch.h"
#include "game/model/GameData.h"
#include "game/model/hints/LoadingHintModel.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/loading/LoadingScreenViewPresenter.h"

namespace KT::BuildMap::UI::LoadingScreen::Controllers {

using Presenters::LoadingScreenViewPresenter;

void LoadingScreenViewController::ShowView(Callback<void()> onFinished) {
  // A search that was cancelled may have told of its progress.
  if (!IsShown()) CleanViewData();
  BaseViewController::ShowView();
  ShowHint();
  _presenter->Show(std::move(onFinished));
}

void LoadingScreenViewController::ShowHint() {
  const auto gameData = ServiceLocator::GetGameData();
  if (!gameData) return;
  auto& filter = gameData->GetLoadingHints().GetFilter();
  if (_arenaId) filter.ByArenaId(*_arenaId);
  const auto* hint =
      filter.ByCastleLevel(_castleLevel).ByArenaIsLoaded(_isLoadingArena).GetCollection().GetRandom();
  if (!hint) return;
  _presenter->SetTitle(hint->GetIntroText());
  _presenter->SetDescription(hint->GetBodyText());
}

void LoadingScreenViewController::HideView() {
  const bool wasShown = IsShown();
  if (_presenter) _presenter->GiveBackPopups();
  if (!wasShown) return CleanViewData();
  BaseViewController::HideView();
  Raise(LoadingScreenEndEvent());
}

bool LoadingScreenViewController::IsCovering() const {
  return _presenter && _presenter->GetViewState() == BaseViewPresenter::EViewState::Shown;
}

void LoadingScreenViewController::UpdateProgress(std::string message, float percent) {
  InitViewData();
  _presenter->UpdateProgress(std::move(message));
  _presenter->UpdateProgress(percent);
}

void LoadingScreenViewController::UpdateProgress(float percent) {
  InitViewData();
  _presenter->UpdateProgress(percent);
}

void LoadingScreenViewController::InitViewData() {
  if (_presenter) return;
  const SceneObject* view = Engine::Copy(Views::LoadTemplate("BuildMap/GUI/Common/KTLoadingView"));
  _presenter = &Views::GetPresenter<LoadingScreenViewPresenter>(*view);
}

void LoadingScreenViewController::CleanViewData() {
  if (const auto presenter = std::exchange(_presenter, nullptr)) Engine::Destroy(presenter->GetObject());
}

}  // namespace KT::BuildMap::UI::LoadingScreen::Controllers
