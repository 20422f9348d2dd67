#pragma once

#include "engine/scene/SceneObject.h"
#include "game/social/chat/ChatUtils.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Chat {

class KTChatNotificationPresenterBase;

/// Chooses the template of an entry's row.
class KTChatFactoryNotifications final : public Component {
 public:
  using Rows = std::vector<KTChatNotificationPresenterBase*>;

  /// Null for an entry that gets no row. A member has one request of each kind, the latest: the row of an
  /// earlier one is destroyed.
  const SceneObject* GetChatMessage(const KTAllianceChatMessage& chatMessage, const Rows& childs) const;
  /// For somebody who asks to join.
  const SceneObject& GetPendingRequestPrefab() const { return *_pendingRequestPrefab; }
  /// Null when the inbox doesn't have that chest any more.
  const SceneObject* GetChestNotificationPrefab(const KTAllianceChatMessage& chatMessage) const;
  /// Gifts have a screen of their own.
  const SceneObject* GetGiftNotificationPrefab(const KTAllianceChatMessage& /*chatMessage*/) const {
    return nullptr;
  }

 private:
  const SceneObject* GetRequestPrefab(const KTAllianceChatMessage& chatMessage, const Rows& childs) const;

  Ref<SceneObject> _notificationPrefab;
  Ref<SceneObject> _userMessagePrefab;
  Ref<SceneObject> _memberMessagePrefab;
  Ref<SceneObject> _pendingRequestPrefab;
  Ref<SceneObject> _allianceChestPresenter;
  Ref<SceneObject> _allianceGiftPresenter;
  Ref<SceneObject> _allianceDonatePresenter;
  Ref<SceneObject> _allianceDonateManaPresenter;

  BOOST_DESCRIBE_CLASS(KTChatFactoryNotifications, (), (), (),
                       (_notificationPrefab, _userMessagePrefab, _memberMessagePrefab, _pendingRequestPrefab,
                        _allianceChestPresenter, _allianceGiftPresenter, _allianceDonatePresenter,
                        _allianceDonateManaPresenter))
};

}  // namespace KT::BuildMap::UI::Chat
