#include "game/social/chat/rows/KTChatFactoryNotifications.h"

#include "game/services/ServiceLocator.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/rows/KTChatNotificationPresenterBase.h"
#include "game/social/gifts/AlliancesMessageCenter.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/service/SocialService.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using namespace AllianceUtils::AllianceNetworkKeys;

ENGINE_REGISTER([] { Engine::Register<KTChatFactoryNotifications>("KT.KTChatFactoryNotifications"); });

}  // namespace

const SceneObject* KTChatFactoryNotifications::GetChatMessage(const KTAllianceChatMessage& chatMessage,
                                                              const Rows& childs) const {
  if (!ChatUtils::SaysSomething(chatMessage)) return nullptr;
  switch (chatMessage.Type) {
    case NotificationTypeChest:
    case NotificationTypeGift:
    case NotificationTypePerformedCard:
    case NotificationTypePerformedMana:
      return nullptr;
    case NotificationTypeRequestedCard:
    case NotificationTypeRequestedMana:
      return GetRequestPrefab(chatMessage, childs);
    case NotificationTypeWelcomeMessage:
      return _memberMessagePrefab.Get();
    default:
      break;
  }
  if (chatMessage.IsWarning) return _notificationPrefab.Get();
  const std::string& author = chatMessage.MessageData->PlayerId;
  return author.empty() || author == AllianceUtils::GetUserId() ? _userMessagePrefab.Get()
                                                                : _memberMessagePrefab.Get();
}

const SceneObject* KTChatFactoryNotifications::GetRequestPrefab(const KTAllianceChatMessage& chatMessage,
                                                                const Rows& childs) const {
  if (!ChatUtils::GetOpenRequest(chatMessage)) return nullptr;
  for (KTChatNotificationPresenterBase* row : childs) {
    const KTAllianceChatMessage& other = *row->GetMessage();
    if (other.Type != chatMessage.Type || row->GetUserId() != chatMessage.MessageData->PlayerId) continue;
    // The history comes in with its newest entries first.
    if (other.Timestamp > chatMessage.Timestamp) return nullptr;
    Engine::Destroy(row->GetObject());
  }
  return chatMessage.Type == NotificationTypeRequestedMana ? _allianceDonateManaPresenter.Get()
                                                           : _allianceDonatePresenter.Get();
}

const SceneObject* KTChatFactoryNotifications::GetChestNotificationPrefab(
    const KTAllianceChatMessage& chatMessage) const {
  const auto& gift = chatMessage.CustomNotificationGiftMessage;
  const auto& inbox = ServiceLocator::GetSocialService()->GetAllianceMessageCenter();
  return gift && inbox.ExistMessage(gift->IdNotificationMessage) ? _allianceChestPresenter.Get() : nullptr;
}

}  // namespace KT::BuildMap::UI::Chat
