#pragma once

#include "framework/core/Error.h"
#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"

namespace KT::BuildMap::UI::Chat {

/// Somebody asks to join. Ranks that may decide accept or turn the player down here.
class KTChatAlliancePendingRequestPresenter final : public KTChatNotificationPresenterBase {
 public:
  /// `request` is the candidate whom the entry is about.
  void InitRequest(const Quarrow::Social::SocialPlayer& request, ChatEntry chatMessage,
                   KTChatController& chatController, CallbackExpiredNotification callbackExpired);
  void AcceptMember();
  void RejectMember();

 private:
  void UpdateTimeStamp(std::int64_t timeStamp);
  /// It may change while the row is shown.
  void CheckRank();
  void OnError(const Quarrow::Base::Error& error);

  Ref<Label> _labelMessage;
  Ref<Label> _labelMember;
  /// Covers the row while the backend decides.
  Ref<SceneObject> _background;
  Ref<Button> _accept;
  Ref<Button> _reject;

  /// When the player asked.
  std::int64_t _timeStampCandidate = 0;
  bool _canAcceptRequest = true;

  BOOST_DESCRIBE_CLASS(KTChatAlliancePendingRequestPresenter, (KTChatNotificationPresenterBase),
                       (AcceptMember, RejectMember), (),
                       (_labelMessage, _labelMember, _background, _accept, _reject))
};

}  // namespace KT::BuildMap::UI::Chat
