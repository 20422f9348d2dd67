#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"

#include "engine/ui/layout/ScrollView.h"
#include "game/services/Notify.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/tabs/members/TooltipMemberController.h"
#include "game/ui/helpers/FrameTime.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

/// Half a button, where the screen is 2 high.
constexpr float kNoticedMove = 0.06f;
constexpr float kSlowestScroll = 0.01f;
constexpr float kSecondsToNotice = 0.2f;
/// Whoever opens the chat may give at once.
constexpr int kFramesToLayOut = 3;

}  // namespace

void KTChatNotificationPresenterBase::Init(ChatEntry message, const Color& /*backgroundColor*/,
                                           KTChatController& chatController,
                                           CallbackExpiredNotification callbackExpired) {
  _message = std::move(message);
  _chatController = &chatController;
  _callbackExpiredNotification = std::move(callbackExpired);
}

void KTChatNotificationPresenterBase::ExtraInit(const Vector3& maxPositionPivot,
                                                const Vector3& minPositionPivot) {
  _maxPositionPivot = maxPositionPivot;
  _minPositionPivot = minPositionPivot;
}

Widget& KTChatNotificationPresenterBase::GetWidget() const {
  return *Engine::Require(Get<Widget>());
}

void KTChatNotificationPresenterBase::SetAuthor(std::string allianceId, std::string userId,
                                                std::string userName) {
  _allianceId = std::move(allianceId);
  _userId = std::move(userId);
  _nameUser = std::move(userName);
}

void KTChatNotificationPresenterBase::TapMember() {
  const SceneObject* place = _containerPosition ? _containerPosition.Get() : GetObject();
  const auto tooltip =
      Make<TooltipMemberController>(TooltipMemberTarget{.MemberId = _userId,
                                                        .NameMember = _nameUser,
                                                        .AllianceId = _allianceId,
                                                        .Position = place->GetTransform().GetPosition(),
                                                        .MinPosition = _minPositionPivot,
                                                        .MaxPosition = _maxPositionPivot,
                                                        .IsForViewProfile = true});
  _tooltip = tooltip;
  tooltip->ShowView();
}

void KTChatNotificationPresenterBase::OnFrame() {
  _framesSeen++;
  _secondsAtRest += GetFrameTime();
  const float place = GetTransform().GetPosition().Y;
  if (IsScrolled()) _seenAt = place;
  if (std::abs(place - _seenAt) < kNoticedMove) return;
  _seenAt = place;
  if (_framesSeen > kFramesToLayOut) _secondsAtRest = 0;
}

/// Whoever does that sees where the rows go.
bool KTChatNotificationPresenterBase::IsScrolled() const {
  const auto* list = GetObject()->FindAbove<Engine::ScrollView>();
  return list && (list->IsDragging() || list->GetMomentum().GetLength() > kSlowestScroll);
}

bool KTChatNotificationPresenterBase::HasJustMoved() const {
  return _secondsAtRest < kSecondsToNotice;
}

void KTChatNotificationPresenterBase::AskToTapAgain() {
  Notify(Localize("CHAT_NOTIFICATION_MOVED_KEY"));
}

void KTChatNotificationPresenterBase::OnDestroy() {
  if (_tooltip) _tooltip->HideView();
}

std::string KTChatNotificationPresenterBase::GetElapsedTime(std::int64_t since, std::int64_t now) {
  const std::string time =
      Utils::GameTimeUtils::FormatTime(now - since, true, Localize(Keys::CHAT_USER_MESSAGE_MIN_KEY));
  return time.empty() ? time : Localize("CHAT_USER_MESSAGE_AGO_1ARG_KEY", time);
}

void KTChatNotificationPresenterBase::ShowText(Label& label, std::string text) {
  Widget& row = GetWidget();
  const int around = row.GetHeight() - label.GetHeight();
  label.SetText(std::move(text));
  row.SetHeight(around + label.GetHeight());
}

}  // namespace KT::BuildMap::UI::Chat
