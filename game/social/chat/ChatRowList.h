#pragma once

#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/ScrollView.h"
#include "game/social/chat/rows/KTChatFactoryNotifications.h"

namespace Quarrow::Social {
template <class T>
class ChatMessageList;
}

namespace KT::BuildMap::UI::Chat {

class KTChatController;

/// The rows of the chat, the oldest on top. New ones scroll into view while the player reads the last; to one
/// who reads further up, a marker tells of them. Another marker leads to whoever asks to join above the view.
class ChatRowList final : public Component {
 public:
  void Init(KTChatController& chatController);

  /// Makes rows for so many of the newest entries, and for open requests that have none among them.
  void OnInitChatMessages(const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages,
                          int maxMessages);
  void AddMessage(const ChatEntry& message);
  void DestroyCells();

  /// Somebody has joined: the request to do so leaves.
  void CheckMemberJoined(const std::string& userId);
  /// The member's requests of that kind leave.
  void RemoveChatNotification(TypeDonation typeDonation, const std::string& userIdRequester);

  // What the markers do.
  void TapNewMessage();
  void TapPendingNotifications();

 private:
  using Row = KTChatNotificationPresenterBase;
  using Rows = KTChatFactoryNotifications::Rows;

  void OnWake() override;
  Rows GetRows() const;
  Row* GetLastChild() const;
  bool IsVisible(const Row& row) const;
  float GetVisibleShare(const Row& row) const;
  Row* FindFirstApplication() const;
  void LayOut();
  void FollowScreen();

  /// Null for an entry that gets no row.
  Row* InitMessage(const ChatEntry& chatMessage, bool reverse);
  Row* InitJoinRequest(const ChatEntry& chatMessage);
  Row& AddRow(const SceneObject& original);
  const Color& GetBackgroundColor(const KTAllianceChatMessage& chatMessage) const;
  void AddPersistenceDonation(TypeDonation typeDonation);
  /// Those that the room's history no longer holds.
  void AddOlderApplications();
  void SortDonationNotification(Row& row);
  void AddLast(const ChatEntry& message);
  Row* FindLowestVisible() const;
  void PutInTurn(Row& row);

  void ShowEnd();
  // Rows have their sizes one frame after they were made.
  Routine ShowEndNextFrame();
  Routine OnReposition(bool lastIsVisible);

  void ResetPositionToBottom(bool directly);
  void ResetUpPositionToWidget(const Row& row);
  void ScrollTo(float place, float window);
  void CheckIfVisibleLastMessage();
  Routine HideMarkersSoon();
  void CheckIfVisibleFirstNotification(bool checkFirstTime);
  void ShowPendingMarker(bool isShown);

  void RemoveExpired(Row& row, bool expired);
  void RemoveNotification(Row& row);
  /// Those below it rise to their new places.
  void DestroyElement(const Row& row);
  void Rise(float left);
  void StopRising();
  Routine SetFinish();

  Ref<Widget> _list;
  Ref<Engine::Table> _table;
  Ref<Engine::ScrollView> _scrollView;
  Ref<KTChatFactoryNotifications> _factoryNotifications;
  Ref<SceneObject> _nothingSaid;
  Ref<SceneObject> _newMessageContainer;
  Ref<SceneObject> _pendingNotificationContainer;
  Ref<SceneObject> _maxPivotPoint;
  Ref<SceneObject> _minPivotPoint;
  Color _colorBackgroundNotifications;
  Color _colorBackgroundNotificationLeft;
  Color _colorBackgroundWellcomeNotification;

  Ref<KTChatController> _chatController;
  /// To which the upper marker leads.
  Ref<Row> _pendingNotification;
  /// How far off their places rows stood when one above them went, and the share of it that is left.
  std::vector<std::pair<Ref<Row>, Vector3>> _rising;
  float _leftToRise = 0;
  /// How far the list was then beyond its end, since the last row had gone or a finger had pulled it.
  float _pastEnd = 0;
  /// What keeps its place on the screen meanwhile, since the row that went was out of view.
  Ref<Row> _read;
  /// Where the list glides by itself: to the newest row, or else to a request.
  bool _isGoingDown = false;
  /// The newest row, before the screen changed its size.
  bool _wasLastVisible = false;

  BOOST_DESCRIBE_CLASS(ChatRowList, (), (TapPendingNotifications), (),
                       (_list, _table, _scrollView, _factoryNotifications, _nothingSaid, _newMessageContainer,
                        _pendingNotificationContainer, _maxPivotPoint, _minPivotPoint,
                        _colorBackgroundNotifications, _colorBackgroundNotificationLeft,
                        _colorBackgroundWellcomeNotification))
};

}  // namespace KT::BuildMap::UI::Chat
