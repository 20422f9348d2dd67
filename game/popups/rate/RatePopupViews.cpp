/*
 * Registers the rate views with the engine by name and relays clicks on their buttons to events,
 * to which a controller adds its handlers once the view is shown.
 */
#include "game/popups/rate/RatePopupViews.h"

namespace KT::Common::UI::Popups::Presenters {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<PopupRateViewQueryPresenter>("KT.Common.UI.Popups.Presenters.PopupRateViewQueryPresenter");
  Engine::Register<PopupActivePushNotificationsViewPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupActivePushNotificationsViewPresenter");
  Engine::Register<PopupRateViewRatePresenter>("KT.Common.UI.Popups.Presenters.PopupRateViewRatePresenter");
  Engine::Register<PopupRateViewContactPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupRateViewContactPresenter");
});

}  // namespace

// Only the popup itself gets the end callback. The children are shown without it, so it can't run
// once per child.
void RatePopupViewPresenter::Show(Callback<void()> endAnimationCallback) {
  PopupViewPresenter::Show(std::move(endAnimationCallback));
  for (const Ref<BaseViewPresenter>& child : GetChildPresenters()) child->Show();
}

// The handler holds a reference, so the event has to live as long as the subscription. It is
// raised at the click, which lets controllers add their handlers after this call.
void RatePopupViewPresenter::Connect(ButtonViewPresenter& button, const Event<>& event) {
  button.ButtonClicked.Add({this, [&event] { event(); }});
}

void PopupRateViewQueryPresenter::SetEventsButtons(bool hasSupport) {
  _supportButtonOn->GetObject()->SetIsActive(hasSupport);
  Connect(*_rateButtonOn, RateButtonClicked);
  Connect(*_supportButtonOn, CustomButtonClicked);
  Connect(*_closeButton, CloseButtonClicked);
}

void PopupActivePushNotificationsViewPresenter::SetTexts(std::string title, std::string description) {
  _title->SetText(std::move(title));
  _description->SetText(std::move(description));
}

}  // namespace KT::Common::UI::Popups::Presenters
