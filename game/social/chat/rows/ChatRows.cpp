#include "game/social/chat/rows/ChatRows.h"

#include "engine/ui/widgets/Picture.h"
#include "framework/core/TimeUtils.h"
#include "game/assets/AssetManager.h"
#include "game/hud/HUDBuildMapController.h"
#include "game/hud/MapHud.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/gifts/AllianceMessage.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/service/SocialService.h"
#include "game/ui/root/GUIController.h"
#include "game/utils/texts/GameTimeUtils.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using AllianceUtils::AllianceNetworkKeys::NotificationTypeWelcomeMessage;
using Quarrow::Utils::TimeUtils::GetTimestamp;

constexpr float kGapBehindName = 8;

ENGINE_REGISTER([] {
  Engine::Register<KTChatAllianceUserMessagePresenter>("KT.KTChatAllianceUserMessagePresenter");
  Engine::Register<KTChatAllianceNotificationPresenter>("KT.KTChatAllianceNotificationPresenter");
  Engine::Register<KTChatAllianceChestPresenter>("KT.KTChatAllianceChestPresenter");
  Engine::Register<KTChatAllianceGiftPresenter>("KT.KTChatAllianceGiftPresenter");
});

}  // namespace

// ---- messages ----

void KTChatAllianceUserMessagePresenter::Init(ChatEntry message, const Color& backgroundColor,
                                              KTChatController& chatController,
                                              CallbackExpiredNotification callbackExpired) {
  KTChatNotificationPresenterBase::Init(std::move(message), backgroundColor, chatController,
                                        std::move(callbackExpired));
  const Quarrow::Social::MessageData& author = _message->MessageData.value();
  SetAuthor(author.AllianceId, author.PlayerId, author.PlayerName);
  _userName->SetText(author.PlayerName.empty() ? AllianceUtils::GetUnknownName() : author.PlayerName);
  if (_message->Type == NotificationTypeWelcomeMessage) return ShowWelcome();
  ShowText(*_label, _message->Text);
  _rankName->SetText(AllianceUtils::GetLocalizedMemberRank(author.RankInAlliance));
  _rankName->GetTransform().SetLocalPosition({_userName->GetTextSize().X + kGapBehindName, 0, 0});
  UpdateTimeStamp(GetTimestamp());
  chatController.ChangeTimeStampEvent.Add({this, &KTChatAllianceUserMessagePresenter::UpdateTimeStamp});
}

void KTChatAllianceUserMessagePresenter::ShowWelcome() {
  ShowText(*_label, AllianceUtils::AllianceWelcomeTextForMessage(*_message));
  // The alliance itself greets the local player.
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  if (alliance && GetUserId() == AllianceUtils::GetUserId()) _userName->SetText(alliance->Name);
  _rankName->SetText({});
  _timeStampLabel->SetText({});
}

void KTChatAllianceUserMessagePresenter::UpdateTimeStamp(std::int64_t timeStamp) {
  _timeStampLabel->SetText(_message->IsRefused ? Localize("CHAT_NOT_SENT_KEY")
                                               : GetElapsedTime(_message->Timestamp, timeStamp));
}

void KTChatAllianceNotificationPresenter::Init(ChatEntry message, const Color& backgroundColor,
                                               KTChatController& chatController,
                                               CallbackExpiredNotification callbackExpired) {
  KTChatNotificationPresenterBase::Init(std::move(message), backgroundColor, chatController,
                                        std::move(callbackExpired));
  ShowText(*_label, _message->Text);
  _background->SetColor(backgroundColor);
}

// ---- gifts ----

void KTChatAllianceChestPresenter::Init(ChatEntry message, const Color& backgroundColor,
                                        KTChatController& chatController,
                                        CallbackExpiredNotification callbackExpired) {
  KTChatNotificationPresenterBase::Init(std::move(message), backgroundColor, chatController,
                                        std::move(callbackExpired));
  const auto& gift = _message->CustomNotificationGiftMessage.value();
  for (const GiftPtr& entry : ServiceLocator::GetSocialService()->GetAllianceMessageCenter().GetGifts()) {
    if (entry->GetId() == gift.IdNotificationMessage) _allianceMessage = entry;
  }
  if (_message->MessageData) SetAuthor({}, _message->MessageData->PlayerId, {});
  ShowText(*_labelInfo, _message->Text);
  AssetManager::GetInstance().DownloadThumbnail(_iconReward.Get(), GetIconName());
  UpdateTimeStamp(GetTimestamp());
  chatController.ChangeTimeStampEvent.Add({this, [this](std::int64_t now) { UpdateTimeStamp(now); }});
}

void KTChatAllianceChestPresenter::UpdateTimeStamp(std::int64_t timeStamp) {
  _timeStampLabel->SetText(_allianceMessage ? GetElapsedTime(_allianceMessage->CreationTime, timeStamp)
                                            : std::string());
}

void KTChatAllianceChestPresenter::OpenGiftTapAlliance() {
  auto* hud = ServiceLocator::GetMapHud()->GetHud();
  if (!hud) return;
  hud->OpenAlliances(true);
  hud->OpenAllianceFromGifts();
}

std::string KTChatAllianceGiftPresenter::GetIconName() const {
  return _message->CustomNotificationGiftMessage->IconName;
}

void KTChatAllianceGiftPresenter::UpdateTimeStamp(std::int64_t timeStamp) {
  KTChatAllianceChestPresenter::UpdateTimeStamp(timeStamp);
  // A gift that the inbox doesn't have any more was claimed.
  if (!_allianceMessage || AllianceUtils::HasExpiredGift(_allianceMessage->CreationTime) ||
      _allianceMessage->IsExpired() || _allianceMessage->IsClaimed())
    return Leave(true);
  _remainingTime->SetText(
      Utils::GameTimeUtils::FormatTime(static_cast<float>(_allianceMessage->GetTime()), false));
}

}  // namespace KT::BuildMap::UI::Chat
