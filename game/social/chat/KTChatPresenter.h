#pragma once

#include "game/model/resources/Resource.h"
#include "game/social/chat/ChatRowList.h"
#include "game/ui/views/BackAction.h"
#include "game/ui/views/BaseViewPresenter.h"

namespace KT::Keyboard {
class KTKeyboard;
}

namespace KT::BuildMap::UI::Chat {

/// The alliance's chat, which slides in from the left edge of the home map.
///
/// Its button sticks out at the side, with the count of what wasn't read. The panel itself is active, and has
/// rows, only while it is open or on its way.
class KTChatPresenter final : public BaseViewPresenter {
 public:
  enum class TransitionType : int { OPENING, OPENED, CLOSING, CLOSED };
  using ResourceType = Model::Game::Resource::Type;

  /// What the player has written.
  Event<const std::string&> EventSendMessage;
  Event<> EventOpenAlliance;
  Event<> EventTapNewMessages;
  Event<> OnOpenAllianceChest;
  Event<> OnRequestCard;
  Event<> OnRequestMana;
  /// The panel begins to open, or has closed.
  Event<bool> CoversMap;
  /// The view is going, and its controller's listeners with it.
  Event<> Destroyed;

  void Init(KTChatController& chatController);

  TransitionType GetTransitionTypeEffect() const { return _transition; }
  bool ChatIsOpen() const {
    return _transition == TransitionType::OPENING || _transition == TransitionType::OPENED;
  }
  bool ChatIsClosed() const { return !ChatIsOpen(); }
  SceneObject* GetManaDonationButton() const { return _containerRequestMana->GetObject(); }

  // ---- opening and closing

  /// Slides the panel in or out. On its way it isn't stopped.
  void ThrowEventClickButtonChat();
  void CloseChatDirectly();
  /// In place of the chat: why there is none.
  void LockedChat(bool unlockedAlliances);
  void EnableSpinned(bool enabled) { _spinnerContainer->SetIsActive(enabled); }
  /// A wheel on the button, while there is no connection.
  void EnableLoadingPrefab();
  void CloseLoadingPrefab() { _loadingPrefab->SetIsActive(false); }

  // ---- what it shows

  /// Fills the panel anew.
  void InitChatMessages(const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages, int members,
                        int iconId, const std::string& nameAlliance, int maxMembers);
  ChatRowList& GetRows() const { return *_rows; }
  void ChangeMembers(int members, int maxMembers);
  void ShowBadge(int iconId);

  // ---- the count of what wasn't read

  void InitNotification(const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages,
                        bool haveAlliance);
  void AddPendingNotification();
  void ResetNotification() { ShowNotRead(0, false); }

  // ---- requests and donations

  // A closed panel keeps its looks until it opens.
  void EnableRequestCooldown(bool enabled, TypeDonation typeDonation, bool hasManaCompleted);
  void UpdateRequestCooldown(std::int64_t seconds, TypeDonation typeDonation, bool hasManaCompleted);
  /// What a donation earned flies from a point of the interface to its counter. An open panel shows the
  /// amount there.
  void CollectEffect(ResourceType type, const Vector3& dummyPosition, int amount, int layer, bool isGold);
  /// Shows an amount of gold that was spent there.
  void SpendEffect(const Vector3& dummyPosition, int amount, int layer);

  void OnFrame() override;

 private:
  void AwakeEngineMsg() override;
  void OnDestroyEngineMsg() override { Destroyed(); }

  // Named by the template.
  void OnPressOpenAlliance() { EventOpenAlliance(); }
  void OpenAllianceChest() { OnOpenAllianceChest(); }
  void OnPressTapNewMessages() { EventTapNewMessages(); }
  void RequestCard() { OnRequestCard(); }
  void RequestMana() { OnRequestMana(); }
  void OnOpenKeyboard();

  void OnOpenChat();
  void CloseChat();
  void OnFinishEventOpenChat();
  void OnFinishEventClosePopup();
  void SlideTo(const SceneObject& pivot, void (KTChatPresenter::*finished)());
  void StandAt(const SceneObject& pivot);
  void ShowArrow(bool isOpen);
  void SendUserMessage(const std::string& text);
  void UpdateChestInfo();
  void ShowNotRead(int count, bool isShown);
  void PunchBadge();

  Ref<SceneObject> _chatButton;
  Ref<SceneObject> _movement;
  Ref<SceneObject> _pivotOpened;
  Ref<SceneObject> _pivotClosed;
  Ref<SceneObject> _arrowOpened;
  Ref<SceneObject> _arrowClosed;
  Ref<SceneObject> _loadingPrefab;
  Ref<SceneObject> _badge;
  Ref<Label> _numNotifications;

  Ref<SceneObject> _chatParentContainer;
  Ref<SceneObject> _chatContainer;
  Ref<SceneObject> _chatUnlockedContainer;
  Ref<Label> _chatUnlockedLeagueLabel;
  Ref<SceneObject> _chatUnlockByLeague;
  Ref<SceneObject> _chatNotAlliance;
  Ref<SceneObject> _spinnerContainer;

  Ref<Picture> _avatar;
  Ref<Label> _labelNameAlliance;
  Ref<Label> _labelOnlineMembers;
  Ref<SceneObject> _containerHeaderChest;
  Ref<SceneObject> _containerTextNoChest;
  Ref<Label> _remainingTimeChestLabel;
  Ref<Label> _remainingFlagsChestLabel;

  Ref<ChatRowList> _rows;
  Ref<Keyboard::KTKeyboard> _keyboard;
  Ref<Widget> _containerRequestCard;
  Ref<SceneObject> _backgroundRequestCard;
  Ref<Label> _requestCard;
  Ref<Widget> _containerRequestMana;
  Ref<SceneObject> _backgroundRequestMana;
  Ref<Label> _requestMana;
  Ref<SceneObject> _clockRequestMana;

  TransitionType _transition = TransitionType::CLOSED;
  BackAction _backAction;
  std::shared_ptr<Tween> _slide;
  int _maxMessages = 0;
  int _maxCharacterChat = 0;
  int _numberNotificationNotRead = 0;

  BOOST_DESCRIBE_CLASS(KTChatPresenter, (BaseViewPresenter), (), (),
                       (_chatButton, _movement, _pivotOpened, _pivotClosed, _arrowOpened, _arrowClosed,
                        _loadingPrefab, _badge, _numNotifications, _chatParentContainer, _chatContainer,
                        _chatUnlockedContainer, _chatUnlockedLeagueLabel, _chatUnlockByLeague,
                        _chatNotAlliance, _spinnerContainer, _avatar, _labelNameAlliance, _labelOnlineMembers,
                        _containerHeaderChest, _containerTextNoChest, _remainingTimeChestLabel,
                        _remainingFlagsChestLabel, _rows, _keyboard, _containerRequestCard,
                        _backgroundRequestCard, _requestCard, _containerRequestMana, _backgroundRequestMana,
                        _requestMana, _clockRequestMana, OnPressOpenAlliance, OpenAllianceChest,
                        OnPressTapNewMessages, RequestCard, RequestMana, OnOpenKeyboard))
};

}  // namespace KT::BuildMap::UI::Chat

namespace KT {
using BuildMap::UI::Chat::KTChatPresenter;
}
