#include "game/social/chat/rows/KTChatAlliancePendingRequestPresenter.h"

#include "engine/physics/Collider.h"
#include "engine/ui/controls/Button.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<KTChatAlliancePendingRequestPresenter>("KT.KTChatAlliancePendingRequestPresenter");
});

}  // namespace

void KTChatAlliancePendingRequestPresenter::InitRequest(const Quarrow::Social::SocialPlayer& request,
                                                        ChatEntry chatMessage,
                                                        KTChatController& chatController,
                                                        CallbackExpiredNotification callbackExpired) {
  Init(std::move(chatMessage), Color::White(), chatController, std::move(callbackExpired));
  const auto& application = *Engine::Require(request.GetComponent<KTAllianceMemberBasicData>());
  const auto* membership = request.GetComponent<Quarrow::Social::AlliancePlayerBasic>();
  SetAuthor(membership ? membership->Id : std::string(), request.GetUid(), request.GetName());
  _timeStampCandidate = application.TimeStampCandidate;
  _labelMember->SetText(Localize(
      Keys::REQUEST_ALLIANCE_NOTIF_TITLE_KEY,
      request.GetName().empty() ? Localize(Keys::CHAT_USER_MESSAGE_UNKNOWN_KEY) : request.GetName()));
  ShowText(*_labelMessage, application.MessageRequest);

  CheckRank();
  chatController.ChangeTimeStampEvent.Add({this, &KTChatAlliancePendingRequestPresenter::UpdateTimeStamp});
}

void KTChatAlliancePendingRequestPresenter::UpdateTimeStamp(std::int64_t /*timeStamp*/) {
  CheckRank();
  // The panel may have opened while the alliance was still being loaded with its new member. A former member
  // who applies anew is both until it has been loaded.
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  if (alliance && alliance->HasMember(GetUserId()) && !alliance->HasCandidate(GetUserId()))
    return Leave(false);
  if (AllianceUtils::HasExpiredRequest(_timeStampCandidate)) Leave(true);
}

void KTChatAlliancePendingRequestPresenter::CheckRank() {
  const bool canAccept =
      AllianceUtils::GetRules().CanAcceptRequest(ServiceLocator::GetSocialService()->GetPlayerRank());
  if (std::exchange(_canAcceptRequest, canAccept) == canAccept) return;
  for (const auto& button : {_accept, _reject}) {
    ServiceLocator::GetGUIController()->ChangeAtlas(*button->GetObject(), !canAccept);
    button->Get<Engine::Collider>()->SetIsEnabled(canAccept);
  }
}

void KTChatAlliancePendingRequestPresenter::AcceptMember() {
  if (!_canAcceptRequest) return;
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  if (alliance && AllianceUtils::IsFull(*alliance))
    return Notify(Localize(Keys::HUD_ALLIANCE_NOTIFICATION_ALLIANCE_FULL_KEY));
  // The answer may come within the call.
  _background->SetIsActive(true);
  ServiceLocator::GetSocialService()->AcceptRequest(
      GetUserId(), {this, &KTChatAlliancePendingRequestPresenter::OnError}, {this, [this] { Leave(false); }});
}

void KTChatAlliancePendingRequestPresenter::RejectMember() {
  if (!_canAcceptRequest) return;
  if (HasJustMoved()) return AskToTapAgain();
  _background->SetIsActive(true);
  ServiceLocator::GetSocialService()->RejectRequest(
      GetUserId(), {this, &KTChatAlliancePendingRequestPresenter::OnError}, {this, [this] { Leave(false); }});
}

void KTChatAlliancePendingRequestPresenter::OnError(const Quarrow::Base::Error& error) {
  using AllianceUtils::AllianceNetworkKeys::NotificationErrorAcceptingRequest;
  // Another member has decided a moment earlier, as the chat says.
  if (IsLeaving()) return;
  if (error.Code == NotificationErrorAcceptingRequest) {
    Notify(Localize(Keys::CHAT_NOTIFICATION_USER_ALREADY_ANOTHER_ALLIANCE_KEY));
  } else {
    AllianceUtils::ThrowGenericErrorMessage();
  }
  if (const AlliancePtr alliance = ChatUtils::GetAlliance()) alliance->RemoveCandidate(GetUserId());
  _background->SetIsActive(false);
  Leave(false);
}

}  // namespace KT::BuildMap::UI::Chat
