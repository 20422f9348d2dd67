#include "game/social/chat/ChatRowList.h"

#include "engine/render/Screen.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Interface.h"
#include "engine/ui/UIRoot.h"
#include "engine/ui/layout/Spring.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/social/chat/ChatMessageList.h"
#include "framework/social/chat/ChatRoom.h"
#include "game/services/Notify.h"
#include "game/services/ServiceLocator.h"
#include "game/social/AllianceNetworkKeys.h"
#include "game/social/AllianceUtils.h"
#include "game/social/chat/KTChatController.h"
#include "game/social/chat/rows/ChatRows.h"
#include "game/social/chat/rows/KTChatAlliancePendingRequestPresenter.h"
#include "game/social/model/KTAlliance.h"
#include "game/social/model/KTAllianceChatMessage.h"
#include "game/social/model/KTAllianceMember.h"
#include "game/social/service/SocialService.h"
#include "game/utils/texts/Localize.h"

namespace KT::BuildMap::UI::Chat {
namespace {

using namespace AllianceUtils::AllianceNetworkKeys;
using namespace Quarrow::Connection::NotificationType;

constexpr float kSecondsToDesappear = 0.5f;
constexpr float kSecondsDurationMovement = 0.25f;
constexpr float kPercentageVisibilityWidget = 0.95f;
/// Of a request to join, which nobody would notice by its edge.
constexpr float kNoticedShare = 0.5f;
/// With the gap below it.
constexpr float kPendingMarkerHeight = 64;

ENGINE_REGISTER([] { Engine::Register<ChatRowList>("KT.ChatRowList"); });

bool IsFrom(const KTChatNotificationPresenterBase& row, int type, const std::string& userId) {
  return !row.IsLeaving() && row.GetMessage()->Type == type && row.GetUserId() == userId;
}

}  // namespace

void ChatRowList::Init(KTChatController& chatController) {
  _chatController = &chatController;
}

void ChatRowList::OnWake() {
  _scrollView->DragStarted.Add({this, [this] { _isGoingDown = false; }});
  _scrollView->MomentumMoved.Add({this, &ChatRowList::CheckIfVisibleLastMessage});
  _scrollView->Stopped.Add({this, [this] {
                              CheckIfVisibleLastMessage();
                              CheckIfVisibleFirstNotification(false);
                            }});
  Engine::Screen::Resized().Add({this, [this] {
                                   const Row* last = GetLastChild();
                                   _wasLastVisible = !last || IsVisible(*last);
                                 }});
  Engine::Interface::Get().ScreenResized.Add({this, &ChatRowList::FollowScreen});
}

ChatRowList::Rows ChatRowList::GetRows() const {
  Rows rows;
  for (const SceneObject* item : _table->GetItems()) rows.push_back(item->Get<Row>());
  return rows;
}

ChatRowList::Row* ChatRowList::GetLastChild() const {
  const Rows rows = GetRows();
  return rows.empty() ? nullptr : rows.back();
}

bool ChatRowList::IsVisible(const Row& row) const {
  return GetVisibleShare(row) > 0;
}

float ChatRowList::GetVisibleShare(const Row& row) const {
  return _scrollView->GetPanel().GetVisibleShare(row.GetWidget());
}

ChatRowList::Row* ChatRowList::FindFirstApplication() const {
  const Rows rows = GetRows();
  const auto found = std::ranges::find_if(rows, [](const Row* row) {
    return !row->IsLeaving() && row->GetMessage()->Type == NotificationAllianceJoinRequest;
  });
  return found == rows.end() ? nullptr : *found;
}

/// Entries come while others go: a row that shrinks away keeps its room, and those below it don't leap.
void ChatRowList::LayOut() {
  std::vector<std::pair<Engine::Transform*, Vector3>> shrinking;
  for (const Row* row : GetRows()) {
    if (!row->IsLeaving()) continue;
    Engine::Transform& place = row->GetTransform();
    shrinking.emplace_back(&place, place.GetLocalScale());
    place.SetLocalScale(Vector3::One());
  }
  _table->Reposition();
  for (const auto& [place, scale] : shrinking) place->SetLocalScale(scale);
  Vector3 way;  // A new row comes with the one above it.
  for (const Row* row : GetRows()) {
    const auto found = std::ranges::find(_rising, row, [](const auto& rising) { return rising.first.Get(); });
    if (found != _rising.end()) way = found->second;
    Engine::Transform& place = row->GetTransform();
    place.SetLocalPosition(place.GetLocalPosition() + way * _leftToRise);
  }
  _nothingSaid->SetIsActive(_table->GetItems().empty());
}

void ChatRowList::FollowScreen() {
  if (!GetObject()->IsActiveInHierarchy()) return;
  if (_wasLastVisible) ResetPositionToBottom(true);
  CheckIfVisibleFirstNotification(true);
}

// ---- rows come ----

void ChatRowList::OnInitChatMessages(const Quarrow::Social::ChatMessageList<KTAllianceChatMessage>& messages,
                                     int maxMessages) {
  int made = 0;
  for (int index = messages.GetCount() - 1; index >= 0 && made < maxMessages; index--) {
    if (InitMessage(messages.GetCustomMessage(index), true)) made++;
  }
  if (ChatUtils::GetAlliance()) {
    AddPersistenceDonation(TypeDonation::CARD);
    AddPersistenceDonation(TypeDonation::MANA);
    AddOlderApplications();
  }
  ShowEnd();
  Run(ShowEndNextFrame());
}

void ChatRowList::AddMessage(const ChatEntry& message) {
  ChatUtils::MarkAsRead();
  if (message->RequestJoinData &&
      (message->Type == BroadcastAllianceMemberAccept || message->Type == NotificationTypeRejectUser))
    CheckMemberJoined(message->RequestJoinData->PlayerId);
  const Row* last = GetLastChild();
  const bool lastIsVisible = !last || IsVisible(*last);
  AddLast(message);
  Run(OnReposition(lastIsVisible));
}

/// A member who asks again loses the earlier request. What the player reads below it keeps its place.
void ChatRowList::AddLast(const ChatEntry& message) {
  const std::size_t count = GetRows().size();
  const Ref<Row> read = FindLowestVisible();
  const Vector3 place = read ? read->GetTransform().GetLocalPosition() : Vector3();
  Row* row = InitMessage(message, false);
  if (row) PutInTurn(*row);
  LayOut();
  if (!row || !read || GetRows().size() > count) return;
  const Vector3 risen = read->GetTransform().GetLocalPosition() - place;
  if (risen == Vector3()) return;
  Engine::Transform& view = _scrollView->GetTransform();
  const Vector3 to = view.GetLocalPosition() - risen;
  // A finger may just pull the list beyond its end.
  view.SetLocalPosition(_scrollView->IsDragging() ? to : _scrollView->KeepWithin(to));
}

ChatRowList::Row* ChatRowList::FindLowestVisible() const {
  const Rows rows = GetRows();
  const auto lowest =
      std::find_if(rows.rbegin(), rows.rend(), [this](const Row* row) { return IsVisible(*row); });
  return lowest == rows.rend() ? nullptr : *lowest;
}

/// A request by somebody who has just joined waits for the alliance, and others may come before its row.
void ChatRowList::PutInTurn(Row& row) {
  const auto entries =
      ServiceLocator::GetSocialService()->GetChatRoomAlliance().GetCustomMessages().GetCustomMessages();
  const auto own = std::ranges::find(entries, row.GetMessage());
  const Rows rows = GetRows();
  const auto next = std::ranges::find_if(rows, [&](const Row* other) {
    return other != &row && std::find(own, entries.end(), other->GetMessage()) != entries.end();
  });
  if (next != rows.end()) row.GetObject()->SetSiblingIndex((*next)->GetObject()->GetSiblingIndex());
}

ChatRowList::Row* ChatRowList::InitMessage(const ChatEntry& chatMessage, bool reverse) {
  Row* row = nullptr;
  if (chatMessage->Type == NotificationAllianceJoinRequest) {
    row = InitJoinRequest(chatMessage);
  } else if (const SceneObject* original = _factoryNotifications->GetChatMessage(*chatMessage, GetRows())) {
    row = &AddRow(*original);
    row->Init(chatMessage, GetBackgroundColor(*chatMessage), *_chatController,
              {this, &ChatRowList::RemoveExpired});
  }
  if (!row) return nullptr;
  row->ExtraInit(_maxPivotPoint->GetTransform().GetPosition(), _minPivotPoint->GetTransform().GetPosition());
  if (reverse) row->GetObject()->SetSiblingIndex(0);
  return row;
}

ChatRowList::Row* ChatRowList::InitJoinRequest(const ChatEntry& chatMessage) {
  const auto candidate = ChatUtils::GetCandidateInfo(*chatMessage);
  if (ChatUtils::InvalidRequest(*chatMessage, candidate.get()) ||
      ChatUtils::GetAlliance()->AccessType != KTAlliance::kRequestAccessType ||
      std::ranges::any_of(GetRows(), [&](const Row* row) {
        return IsFrom(*row, NotificationAllianceJoinRequest, candidate->GetUid());
      }))
    return nullptr;
  auto& row = static_cast<KTChatAlliancePendingRequestPresenter&>(
      AddRow(_factoryNotifications->GetPendingRequestPrefab()));
  row.InitRequest(*candidate, chatMessage, *_chatController, {this, &ChatRowList::RemoveExpired});
  return &row;
}

ChatRowList::Row& ChatRowList::AddRow(const SceneObject& original) {
  return *Engine::Require(Engine::AddChild(*_table->GetObject(), original)->Get<Row>());
}

const Color& ChatRowList::GetBackgroundColor(const KTAllianceChatMessage& chatMessage) const {
  switch (chatMessage.Type) {
    case BroadcastAllianceMemberAccept:
    case BroadcastAllianceJoin:
      return _colorBackgroundNotifications;
    case BroadcastAllianceMemberKickoff:
    case BroadcastAllianceMemberLeave:
    case NotificationTypeRejectUser:
      return _colorBackgroundNotificationLeft;
    case BroadcastAllianceMemberPromote: {
      const auto& change = chatMessage.MemberPromotionData;
      return change && change->NewRank > change->OldRank ? _colorBackgroundNotificationLeft
                                                         : _colorBackgroundNotifications;
    }
    default:
      return _colorBackgroundWellcomeNotification;
  }
}

void ChatRowList::AddPersistenceDonation(TypeDonation typeDonation) {
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  const int type =
      typeDonation == TypeDonation::MANA ? NotificationTypeRequestedMana : NotificationTypeRequestedCard;
  for (const auto& [userId, request] : alliance->GetRequests(typeDonation)) {
    const auto shows = [type, &id = request->UserId](const Row* row) { return IsFrom(*row, type, id); };
    if (request->IsCompleted() || request->IsExpired() || std::ranges::any_of(GetRows(), shows)) continue;
    const auto* card = dynamic_cast<const Social::Alliances::RequestCardDonation*>(request.get());
    const auto message = Make<KTAllianceChatMessage>();
    ServiceLocator::GetSocialService()->ParseDonateNotificationFromAlliance(
        *message, typeDonation, request->UserId, request->UserName, card ? card->CardId : 0,
        request->TimeStamp);
    if (Row* row = InitMessage(message, false)) SortDonationNotification(*row);
  }
}

void ChatRowList::AddOlderApplications() {
  const AlliancePtr alliance = ChatUtils::GetAlliance();
  for (const auto& candidate : alliance->GetCandidates()) {
    const auto* application = candidate->GetComponent<KTAllianceMemberBasicData>();
    if (!application) continue;
    const auto message = Make<KTAllianceChatMessage>();
    message->Type = NotificationAllianceJoinRequest;
    message->RequestJoinData = {candidate->GetUid()};
    message->Timestamp = message->RequestedAtTimeStamp = application->TimeStampCandidate;
    if (Row* row = InitMessage(message, false)) SortDonationNotification(*row);
  }
}

void ChatRowList::SortDonationNotification(Row& row) {
  const Rows rows = GetRows();
  const auto next = std::ranges::find_if(rows, [&row](const Row* other) {
    return other->GetMessage()->Timestamp > row.GetMessage()->Timestamp;
  });
  if (next != rows.end()) row.GetObject()->SetSiblingIndex((*next)->GetObject()->GetSiblingIndex());
}

void ChatRowList::ShowEnd() {
  LayOut();
  ResetPositionToBottom(true);
  CheckIfVisibleFirstNotification(true);
  // The marker may have taken room from the list.
  ResetPositionToBottom(true);
}

Routine ChatRowList::ShowEndNextFrame() {
  co_yield NextFrame{};
  ShowEnd();
}

Routine ChatRowList::OnReposition(bool lastIsVisible) {
  co_yield NextFrame{};
  LayOut();
  const Row* last = GetLastChild();
  if (last && GetVisibleShare(*last) < kPercentageVisibilityWidget) {
    // Of several that come at once, the first is still on its way into view.
    const auto* spring = _scrollView->Get<Engine::Spring>();
    if (lastIsVisible || (_isGoingDown && spring && spring->IsMoving())) {
      ResetPositionToBottom(false);
    } else {
      _newMessageContainer->SetIsActive(true);
    }
  }
  CheckIfVisibleFirstNotification(false);
}

// ---- the view ----

void ChatRowList::ResetPositionToBottom(bool directly) {
  const Engine::Rect window = _scrollView->GetPanel().GetRect();
  const Engine::Rect content = _scrollView->GetContentBounds();
  if (content.Height <= window.Height) return _scrollView->ResetPosition();
  if (directly) return _scrollView->SetDragAmount(0, 1);
  ScrollTo(content.Y, window.Y);
  _isGoingDown = true;
}

void ChatRowList::ResetUpPositionToWidget(const Row& row) {
  const Engine::Rect window = _scrollView->GetPanel().GetRect();
  const Engine::Rect place = row.GetWidget().GetBoundsIn(_scrollView->GetTransform());
  ScrollTo(place.Y + place.Height, window.Y + window.Height);
  _isGoingDown = false;
}

void ChatRowList::ScrollTo(float place, float window) {
  // On a long way, entries may go, or the marker above the list, and leave a gap where it arrives.
  _scrollView->SpringTo(_scrollView->GetTransform().GetLocalPosition() + Vector3{0, window - place, 0}, 8,
                        {this, [this] { _scrollView->RestrictToWindow(false); }});
}

void ChatRowList::CheckIfVisibleLastMessage() {
  const Row* last = GetLastChild();
  if (last && IsVisible(*last)) _newMessageContainer->SetIsActive(false);
}

void ChatRowList::CheckIfVisibleFirstNotification(bool checkFirstTime) {
  Row* first = FindFirstApplication();
  const auto isAbove = [&] {
    return first->GetTransform().GetPosition().Y >
           _pendingNotificationContainer->GetTransform().GetPosition().Y;
  };
  const bool isWanted = first && GetVisibleShare(*first) < kNoticedShare && (checkFirstTime || isAbove());
  _pendingNotification = isWanted ? first : nullptr;
  ShowPendingMarker(isWanted);
}

/// It has a row of its own, below which the list begins.
void ChatRowList::ShowPendingMarker(bool isShown) {
  if (_pendingNotificationContainer->IsActive() == isShown) return;
  _pendingNotificationContainer->SetIsActive(isShown);
  _list->SetAnchor(Engine::Side::Top, GetObject(), 1, isShown ? -kPendingMarkerHeight : 0);
  _list->UpdateAnchors();
  _scrollView->GetPanel().UpdateAnchors();
  _table->Get<Widget>()->UpdateAnchors();
  // Above the oldest entry, the room that the marker leaves would stay empty.
  if (!isShown) _scrollView->RestrictToWindow(false);
}

void ChatRowList::TapNewMessage() {
  ResetPositionToBottom(false);
  Run(HideMarkersSoon());
}

/// The second of two taps ends on the marker, and not on the buttons that have come up below it.
Routine ChatRowList::HideMarkersSoon() {
  co_yield Seconds{0.6f};
  CheckIfVisibleLastMessage();
  CheckIfVisibleFirstNotification(false);
}

void ChatRowList::TapPendingNotifications() {
  if (const Row* row = _pendingNotification.Get()) ResetUpPositionToWidget(*row);
  Run(HideMarkersSoon());
}

// ---- rows go ----

void ChatRowList::DestroyCells() {
  StopRoutines();
  StopRising();
  for (const Row* row : GetRows()) Engine::Destroy(row->GetObject());
  _newMessageContainer->SetIsActive(false);
  ShowPendingMarker(false);
  LayOut();
  _scrollView->StopSpring();
  _scrollView->ResetPosition();
}

void ChatRowList::CheckMemberJoined(const std::string& userId) {
  for (Row* row : GetRows()) {
    if (IsFrom(*row, NotificationAllianceJoinRequest, userId)) RemoveNotification(*row);
  }
}

void ChatRowList::RemoveChatNotification(TypeDonation typeDonation, const std::string& userIdRequester) {
  const int type =
      typeDonation == TypeDonation::MANA ? NotificationTypeRequestedMana : NotificationTypeRequestedCard;
  for (Row* row : GetRows()) {
    if (IsFrom(*row, type, userIdRequester)) RemoveNotification(*row);
  }
}

void ChatRowList::RemoveExpired(Row& row, bool expired) {
  if (expired && !row.IsLeaving()) {
    if (row.GetMessage()->Type == NotificationAllianceJoinRequest)
      Notify(Localize(Keys::CHAT_NOTIFICATION_PENDING_REQUEST_EXPIRED_KEY));
    if (dynamic_cast<const KTChatAllianceChestPresenter*>(&row))
      Notify(Localize(Keys::CHAT_NOTIFICATION_GIFT_EXPIRED_KEY));
  }
  RemoveNotification(row);
}

void ChatRowList::RemoveNotification(Row& row) {
  if (row.IsLeaving()) return;
  row.SetIsLeaving();
  Tween::Scale(*row.GetObject(), Vector3{1, 0, 0},
               {.Seconds = kSecondsToDesappear, .Completed = {this, [this, &row] { DestroyElement(row); }}});
}

void ChatRowList::DestroyElement(const Row& row) {
  row.GetTransform().SetLocalScale(Vector3::One());
  _read = GetVisibleShare(row) < kNoticedShare ? FindLowestVisible() : nullptr;
  std::vector<std::pair<Ref<Row>, Vector3>> places;
  for (Row* other : GetRows()) {
    if (other != &row) places.emplace_back(other, other->GetTransform().GetLocalPosition());
  }
  Engine::Destroy(row.GetObject());
  StopRising();
  LayOut();
  for (auto& [other, place] : places) place = place - other->GetTransform().GetLocalPosition();
  _rising = std::move(places);
  _leftToRise = 1;
  LayOut();
  const Vector3 view = _scrollView->GetTransform().GetLocalPosition();
  _pastEnd = std::max(0.f, view.Y - _scrollView->KeepWithin(view).Y);
  Tween::Value(*this, 1, 0, {this, &ChatRowList::Rise},
               {.Seconds = kSecondsDurationMovement, .Completed = {this, [this] { Run(SetFinish()); }}});
}

void ChatRowList::Rise(float left) {
  const Vector3 place = _read ? _read->GetTransform().GetLocalPosition() : Vector3();
  _leftToRise = left;
  LayOut();
  Engine::Transform& view = _scrollView->GetTransform();
  const Vector3 from = view.GetLocalPosition();
  Vector3 to = from;
  if (_read) to += place - _read->GetTransform().GetLocalPosition();
  if (!_scrollView->IsDragging()) {
    // Where the end would rise into view, it stays, and what is above comes down.
    const float end = _scrollView->KeepWithin(to).Y;
    if (to.Y > end) _scrollView->StopSpring();
    to.Y = std::clamp(to.Y, std::min(from.Y, end), end + _pastEnd * left);
  }
  view.SetLocalPosition(to);
}

void ChatRowList::StopRising() {
  Tween::StopAll(*this);
  _rising.clear();
}

Routine ChatRowList::SetFinish() {
  StopRising();
  co_yield NextFrame{};
  const Rows rows = GetRows();
  // Where several have gone at once, the last one may have moved out of the window, above it.
  const bool isPastEnd = _scrollView->GetContentBounds().Y > _scrollView->GetPanel().GetRect().Y;
  if (!rows.empty() && (isPastEnd || IsVisible(*rows.back()))) {
    _newMessageContainer->SetIsActive(false);
    if (GetVisibleShare(*rows.front()) < kPercentageVisibilityWidget) ResetPositionToBottom(false);
  }
  CheckIfVisibleFirstNotification(false);
  _scrollView->StartSmoothly();
  _scrollView->Press(false);
}

}  // namespace KT::BuildMap::UI::Chat
