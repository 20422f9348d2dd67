/*
 * Fills in the error popup and decides what its button leads to. Each show also starts a routine
 * that looks for the loading screen and, where needed, has it carry the popup.
 */
#include "game/ui/errors/PopupErrorViewPresenter.h"

#include "engine/scene/World.h"
#include "framework/services/appevents/IAppEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/loading/LoadingScreenViewPresenter.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupErrorViewPresenter>("KT.Common.UI.Popups.Presenters.PopupErrorViewPresenter");
});

}  // namespace

void PopupErrorViewPresenter::AwakeEngineMsg() {
  PopupViewPresenter::AwakeEngineMsg();
  _okButton->ButtonClicked.Add({this, &PopupErrorViewPresenter::OnOkButton});
}

void PopupErrorViewPresenter::SetTexts(std::string title, std::string description, std::string buttonText) {
  SetTitleText(std::move(title));
  _descriptionLabel->SetText(std::move(description));
  _okButton->SetText(std::move(buttonText));
}

void PopupErrorViewPresenter::Show(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  _okButton->Show();
  Run(MoveAboveLoadingScreen());
}

Routine PopupErrorViewPresenter::MoveAboveLoadingScreen() {
  // A loading screen that appears within this tenth of a second is still found.
  co_yield Seconds{0.1};
  auto* loading = Engine::Find<BuildMap::UI::LoadingScreen::Presenters::LoadingScreenViewPresenter>();
  if (!loading) co_return;
  // A screen of depth 1 with an alpha of 0 doesn't cover, so the popup stays where it is unless
  // the error came from the login.
  const bool covers = loading->GetBaseViewDepth() >= 1 && loading->GetViewRoot()->GetAlpha() > 0;
  if (!covers && !_isReconnectingFromLogin) co_return;
  loading->Carry(*GetObject());
  GetTransform().SetLocalPosition({});
}

void PopupErrorViewPresenter::OnOkButton() {
  // Both callbacks are copied before they run, because the first may hide the popup. From then on
  // no member is read.
  const Callback<void()> wayOn = _wayOn;
  Callback<void()>{_callbackButton}();
  if (wayOn) return wayOn();
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
}

}  // namespace KT::Common::UI::Popups::Presenters
