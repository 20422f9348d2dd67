/*
 * Shows the popup for a lost connection and asks for a restart when its button is pressed. The
 * presenter only holds the widgets; the controller writes the text and listens to the button once
 * the view's data is set up. The back action is taken at that point and held until HideView.
 */
#include "game/ui/errors/PopupNoConnectionViewController.h"

#include "framework/services/appevents/IAppEvents.h"
#include "game/services/ServiceLocator.h"
#include "game/ui/buttons/ButtonViewPresenter.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups::Controllers {
namespace {

class PopupNoConnectionViewPresenter final : public PopupViewPresenter {
 public:
  Ref<ButtonViewPresenter> RestartButton;
  Ref<Label> NoConnectionDescriptionLabel;

  void Show(Callback<void()> endAnimationCallback) override {
    PopupViewPresenter::Show(std::move(endAnimationCallback));
    RestartButton->Show();
  }

  void Hide(Callback<void()> endAnimationCallback) override {
    PopupViewPresenter::Hide(std::move(endAnimationCallback));
    // On hiding, the button may already be gone, so it is tested here but not in Show.
    if (RestartButton) RestartButton->Hide();
  }

  BOOST_DESCRIBE_CLASS(PopupNoConnectionViewPresenter, (PopupViewPresenter),
                       (RestartButton, NoConnectionDescriptionLabel), (), ())
};

ENGINE_REGISTER([] {
  Engine::Register<PopupNoConnectionViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupNoConnectionViewPresenter");
});

}  // namespace

// The title goes through the base class, while the description is written straight to its label in
// InitViewData.
PopupNoConnectionViewController::PopupNoConnectionViewController()
    : PopupViewController("Common/Popups/PopupNoConnection", Localize("HUD_OFFLINE_TITLE_KEY")) {}

void PopupNoConnectionViewController::InitViewData() {
  PopupViewController::InitViewData();
  const auto& view = GetPresenter<PopupNoConnectionViewPresenter>();
  view.NoConnectionDescriptionLabel->SetText(Localize("HUD_OFFLINE_DESCRIPTION_KEY"));
  view.RestartButton->ButtonClicked.Add({this, &PopupNoConnectionViewController::OnRestartGameButtonClicked});
  // Released in HideView, so any override or new way of closing has to pass through there.
  _backAction.Take({});
}

void PopupNoConnectionViewController::HideView() {
  PopupViewController::HideView();
  _backAction.Release();
}

void PopupNoConnectionViewController::OnRestartGameButtonClicked() {
  // The restart is signalled while the popup is still up. The error popup does it the other way
  // round and hides first.
  ServiceLocator::GetAppEvents()->TriggerGameWillRestart();
  HideView();
}

}  // namespace KT::Common::UI::Popups::Controllers
