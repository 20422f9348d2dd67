#include "framework/services/rating/DefaultAppRaterGUI.h"

namespace Quarrow::Rating {

bool DefaultAppRaterGUI::Show(bool showLaterButton) {
  const auto alert = _prototype.Clone();
  if (!alert) return false;
  std::vector<std::string> buttons{"Ok", "Cancel"};
  if (showLaterButton) buttons.emplace_back("Later");
  alert->SetTitle("Rate this app");
  alert->SetMessage("Help us rating this app");
  alert->SetButtons(std::move(buttons));
  alert->SetInput(false);
  alert->Show({this, &DefaultAppRaterGUI::OnResult});
  return true;
}

void DefaultAppRaterGUI::OnResult(int button) {
  using enum RateRequestResult;
  static constexpr RateRequestResult kAnswers[] = {Accept, Decline, Delay};
  if (_appRater && button >= 0 && button < std::ssize(kAnswers)) _appRater->OnRequestResult(kAnswers[button]);
}

}  // namespace Quarrow::Rating
