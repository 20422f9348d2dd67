#pragma once

#include <limits>

#include "engine/ui/text/Label.h"
#include "game/social/chat/ChatUtils.h"
#include "game/utils/EngineNames.h"

namespace KT::BuildMap::UI::Alliance::Controllers {
class TooltipMemberController;
}

namespace KT::BuildMap::UI::Chat {

class KTChatController;

/// A row of the chat. The panel copies it from its template and fills it once; the chat's clock keeps it up
/// to date for as long as it is there.
class KTChatNotificationPresenterBase : public Component {
 public:
  /// Takes a row out of the list, once. The flag says that its time was up, of which the player is told.
  using CallbackExpiredNotification = Callback<void(KTChatNotificationPresenterBase&, bool)>;

  virtual void Init(ChatEntry message, const Color& backgroundColor, KTChatController& chatController,
                    CallbackExpiredNotification callbackExpired);
  /// Between these two points of the world, a member's tooltip stays on the screen.
  void ExtraInit(const Vector3& maxPositionPivot, const Vector3& minPositionPivot);

  const ChatEntry& GetMessage() const { return _message; }
  /// Whom a tap on the row's player is about.
  const std::string& GetUserId() const { return _userId; }
  Widget& GetWidget() const;

  /// Tells about that player.
  void TapMember();
  void OnFrame() override;

  /// The list is taking it away.
  bool IsLeaving() const { return _isLeaving; }
  void SetIsLeaving() { _isLeaving = true; }

 protected:
  void OnDestroy() override;
  /// Entries come and go above and below it. Until a moment later, a finger may have meant the one that was
  /// in its place.
  bool HasJustMoved() const;
  /// To whoever has tapped meanwhile.
  static void AskToTapAgain();
  /// How long ago something happened; empty for less than a minute.
  static std::string GetElapsedTime(std::int64_t since, std::int64_t now);
  /// The row grows with its text.
  void ShowText(Label& label, std::string text);
  void SetAuthor(std::string allianceId, std::string userId, std::string userName);
  void Leave(bool showNotification) { _callbackExpiredNotification(*this, showNotification); }

  ChatEntry _message;
  Ref<KTChatController> _chatController;

 private:
  bool IsScrolled() const;

  OptionalRef<SceneObject> _containerPosition;
  /// The tooltip about the row's player, which points at the row.
  Ref<Alliance::Controllers::TooltipMemberController> _tooltip;
  CallbackExpiredNotification _callbackExpiredNotification;
  Vector3 _maxPositionPivot;
  Vector3 _minPositionPivot;
  std::string _allianceId;
  std::string _userId;
  std::string _nameUser;
  bool _isLeaving = false;
  /// Where the player has last seen it, in the world.
  float _seenAt = 0;
  float _secondsAtRest = std::numeric_limits<float>::infinity();
  int _framesSeen = 0;

  BOOST_DESCRIBE_CLASS(KTChatNotificationPresenterBase, (), (TapMember), (), (_containerPosition))
};

}  // namespace KT::BuildMap::UI::Chat
