#include "game/social/popups/PopupViewJoinRequestController.h"

#include "framework/core/text/Utf8.h"
#include "framework/social/alliances/AlliancesManager.h"
#include "game/services/Notify.h"
#include "game/social/AllianceUtils.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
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
  SocialService& social = AllianceUtils::GetSocial();
  const auto send = [&social, alliance = _allianceData, onSent = _callbackSendRequest,
                     message =
                         GetPresenter<Presenters::PopupViewJoinRequestPresenter>().GetInputMessageText()] {
    social.SendJoinRequest(
        alliance->Id, alliance->AccessType, message,
        [](const std::string& error) { Notify(AllianceUtils::DescribeRefusal(error)); }, onSent);
  };
  if (HasSentRequestPreviosly()) {
    // The client hears nothing when a request is turned down, so it looks whether the player still waits.
    const auto onLoaded = [send](const Quarrow::Base::Error& error,
                                 const std::shared_ptr<Quarrow::Social::Alliance>& alliance) {
      const bool isWaiting = error.HasError() || alliance->GetCandidate(AllianceUtils::GetUserId());
      isWaiting ? Notify(Localize("CHAT_HAVE_PENDING_REQUEST_KEY")) : send();
    };
    social.GetAllianceManager().LoadAllianceInfo(_allianceData->Id, {&social, onLoaded});
  } else {
    send();
  }
  HideView();
}

}  // namespace Controllers
}  // namespace KT::Common::UI::Popups
