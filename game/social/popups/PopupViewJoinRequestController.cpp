#include "game/social/popups/PopupViewJoinRequestController.h"

#include "framework/core/text/Utf8.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/ui/common/notifications/Notify.h"
#include "game/utils/texts/Localize.h"

namespace KT::Common::UI::Popups {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<Presenters::PopupViewJoinRequestPresenter>(
      "KT.Common.UI.Popups.Presenters.PopupViewJoinRequestPresenter");
});

}  // namespace

std::string Presenters::PopupViewJoinRequestPresenter::GetInputMessageText() const {
  const std::string written(Quarrow::Utils::Utf8::Trim(_inputMessage->GetValue()));
  return written.empty() ? Localize(_inputMessage->GetDefaultText()) : written;
}

namespace Controllers {

PopupViewJoinRequestController::PopupViewJoinRequestController(Callback<void()> callbackSendRequest,
                                                               AlliancePtr alliance)
    : AlliancePopupController("KTAllianceRequestView", Localize("HUD_ALLIANCE_POPUP_REQUEST_JOIN_KEY")),
      _callbackSendRequest(std::move(callbackSendRequest)),
      _allianceData(std::move(alliance)) {}

void PopupViewJoinRequestController::InitViewData() {
  AlliancePopupController::InitViewData();
  GetPresenter<Presenters::PopupViewJoinRequestPresenter>().EventSendButton.Add(
      {this, &PopupViewJoinRequestController::OnSendButtonPressed});
}

bool PopupViewJoinRequestController::HasSentRequestPreviosly() const {
  const auto candidate = _allianceData->GetCandidate(AllianceUtils::GetUserId());
  const auto* data = candidate ? candidate->GetComponent<KTAllianceMemberBasicData>() : nullptr;
  return data && !AllianceUtils::HasExpiredRequest(data->TimeStampCandidate);
}

void PopupViewJoinRequestController::OnSendButtonPressed() {
  if (HasSentRequestPreviosly()) {
    Notify(Localize("CHAT_HAVE_PENDING_REQUEST_KEY"));
  } else {
    ServiceLocator::GetSocialService()->SendJoinRequest(
        _allianceData->Id, _allianceData->AccessType,
        GetPresenter<Presenters::PopupViewJoinRequestPresenter>().GetInputMessageText(),
        [](const std::string& error) { Notify(AllianceUtils::DescribeRefusal(error)); },
        _callbackSendRequest);
  }
  HideView();
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
