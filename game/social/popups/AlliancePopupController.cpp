#include "game/social/popups/AlliancePopupController.h"

#include "game/events/AllianceEvents.h"

namespace KT::Common::UI::Popups::Controllers {

AlliancePopupController::AlliancePopupController(const std::string& name, std::string title)
    : PopupViewController("BuildMap/GUI/Alliance/" + name, std::move(title)) {}

void AlliancePopupController::ShowView() {
  if (IsShown()) return;
  PopupViewController::ShowView();
  _backAction.Take({this, &AlliancePopupController::HideView});
  Listen<Events::ForceCloseAlliance>({GetPopupViewPresenter(), [this](const auto&) { HideView(); }});
}

void AlliancePopupController::HideView() {
  if (!IsShown()) return;
  _backAction.Release();
  PopupViewController::HideView();
}

}  // namespace KT::Common::UI::Popups::Controllers
