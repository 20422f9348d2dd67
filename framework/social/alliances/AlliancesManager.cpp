/*
 * Sends the alliance requests to the backend and mirrors their outcome, and what notifications
 * report, in the local player's two alliance components. Requests that read go through `Load`,
 * which turns the result into an object; those that alter something go through `Change`, which
 * updates local state before it calls back and raises an event. Notifications arrive live or as
 * pending ones and end in the same `AllianceEvent`. Ranks, access types, the data factory and the
 * login data have to be set before the requests that use them, and the local player must be loaded
 * before its membership is touched.
 */
#include "framework/social/alliances/AlliancesManager.h"

#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/core/TimeUtils.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"
#include "framework/social/alliances/AllianceDataFactory.h"
#include "framework/social/alliances/AlliancePlayer.h"
#include "framework/social/chat/ChatManager.h"
#include "framework/social/members/Ranks.h"
#include "framework/social/players/SocialManager.h"

namespace Quarrow::Social {

using Attributes::MakeDic;
using Connection::ConnectionManager;

// The two component factories go into the social manager's player factory, so `GetLocalBasicData`
// and `GetLocalPrivateData` find their components only on players made afterwards.
AlliancesManager::AlliancesManager(ConnectionManager& connection, SocialManager& socialManager,
                                   ChatManager* chatManager)
    : _connection(connection), _socialManager(socialManager), _chatManager(chatManager) {
  _socialManager.OnLocalPlayerLoaded.Add({this, &AlliancesManager::OnLocalPlayerLoaded});
  _socialManager.GetPlayerFactory()->AddFactory(std::make_shared<AlliancePlayerBasicFactory>());
  _socialManager.GetPlayerFactory()->AddFactory(std::make_shared<AlliancePlayerPrivateFactory>());
  _connection.OnNotificationReceived.Add({this, &AlliancesManager::OnNotificationReceived});
  _connection.OnPendingNotification.Add({this, &AlliancesManager::OnPendingNotificationReceived});
}

// Takes back the three subscriptions of the constructor, with the same object and method pairs.
// The component factories stay registered, so players go on being made with alliance components.
void AlliancesManager::Dispose() {
  _socialManager.OnLocalPlayerLoaded.Remove({this, &AlliancesManager::OnLocalPlayerLoaded});
  _connection.OnNotificationReceived.Remove({this, &AlliancesManager::OnNotificationReceived});
  _connection.OnPendingNotification.Remove({this, &AlliancesManager::OnPendingNotificationReceived});
}

// The player factory is handed over at this moment; the ranks are not, as the data factory has its
// own setter for them. Null is accepted here, but loading, creating, editing and searching all
// dereference the factory.
void AlliancesManager::SetFactory(std::shared_ptr<AllianceDataFactory> value) {
  _factory = std::move(value);
  if (_factory) _factory->SetPlayerFactory(_socialManager.GetPlayerFactory());
}

// ---- the local player ----

AlliancePlayerBasic& AlliancesManager::GetLocalBasicData() const {
  // Two things are required: a loaded local player, and the component on it. The reference belongs
  // to that player, so fetch it anew instead of keeping it across a reload.
  const PlayerPtr& player = _socialManager.GetLocalPlayer();
  return *Engine::Require(Engine::Require(player)->GetComponent<AlliancePlayerBasic>());
}

AlliancePlayerPrivate& AlliancesManager::GetLocalPrivateData() const {
  const PlayerPtr& player = _socialManager.GetLocalPlayer();
  return *Engine::Require(Engine::Require(player)->GetComponent<AlliancePlayerPrivate>());
}

std::shared_ptr<AllianceBasicData> AlliancesManager::GetBasicDataFromAlliance(
    const Alliance& alliance) const {
  return _factory->CreateBasicData(alliance);
}

void AlliancesManager::OnLocalPlayerLoaded(const AttrDic& dic) {
  // A freshly made component carries its own default limit, so the configured one is put in before
  // listeners hear of the player and may read or add applications.
  GetLocalPrivateData().MaxRequests = _maxPendingJoinRequests;
  NotifyAllianceEvent(AllianceAction::OnPlayerAllianceInfoParsed, dic);
}

// Empties the membership but keeps the list of applications. The event carries an empty document,
// and listeners already see a player without an alliance.
void AlliancesManager::ClearPlayerAllianceInfo() {
  GetLocalBasicData().ClearInfo();
  GetLocalPrivateData().ClearInfo();
  NotifyAllianceEvent(AllianceAction::OnPlayerAllianceInfoCleared, *MakeDic());
}

// The one place where a membership begins, whether by founding, joining, invitation or an accepted
// application. It overwrites every field of the old membership, so nothing has to be cleared
// first.
void AlliancesManager::EnterAlliance(const Membership& membership) {
  AlliancePlayerBasic& basic = GetLocalBasicData();
  basic.Id = membership.Id;
  basic.Name = membership.Name;
  basic.Avatar = membership.Avatar;
  basic.Rank = membership.Rank;
  AlliancePlayerPrivate& own = GetLocalPrivateData();
  own.TotalMembers = membership.TotalMembers;
  own.JoinTimestamp = membership.JoinTimestamp;
  // Applications to other alliances lose their meaning once the player belongs to one.
  own.ClearRequests();
}

// For joins where the caller already holds the alliance's data: name, avatar and member count come
// from there and not from the reply. The newcomer gets the default rank.
void AlliancesManager::OnAllianceJoined(const AllianceBasicData& data, std::int64_t timestamp) {
  EnterAlliance({data.Id, data.Name, data.Avatar, _ranks->GetDefaultRank(), data.Members, timestamp});
}

void AlliancesManager::UpdateChatServices(const AttrDic& dic) {
  if (_chatManager) _chatManager->ProcessChatServices(*dic.Get("services")->AsDic());
}

// Does nothing without a chat manager or without an alliance room, so callers need not know
// whether the player had joined the chat.
void AlliancesManager::LeaveAllianceChat() {
  if (!_chatManager) return;
  if (const IChatRoom* room = _chatManager->GetAllianceRoom()) _chatManager->DeleteSubscription(*room);
}

// ---- requests ----

std::string AlliancesManager::GetUserId() const {
  return std::to_string(Engine::Require(_loginData)->GetUserId());
}

// Answers in one of three ways: the call's error with null, the object that `read` made, or an
// error with the exception's text when reading throws. `T` is named by the caller, since the
// lambdas passed in do not let it be deduced.
template <class T>
AlliancesManager::Request AlliancesManager::Load(const char* procedure, const Kwargs& arguments,
                                                 LoadCallback<T> callback, Reader<T> read) {
  const auto onReply = [callback, read](const Error& error, const WAMP::Args&, const Kwargs& reply) {
    if (error.HasError()) return callback(error, nullptr);
    std::shared_ptr<T> loaded;
    Error failure;
    // Only the reading is guarded. The callback runs after the block, so an exception of its own
    // is not mistaken for a bad document and does not cause a second call.
    try {
      loaded = read(*ConnectionManager::GetResult(reply));
    } catch (const std::exception& exception) {
      failure = Error(exception.what());
    }
    callback(failure, loaded);
  };
  return _connection.Call(procedure, {}, arguments, {this, onReply});
}

AlliancesManager::Request AlliancesManager::LoadAllianceInfo(const std::string& allianceId,
                                                             LoadCallback<Alliance> callback) {
  return Load<Alliance>("alliance.info", MakeDic({{"user_id", GetUserId()}, {"alliance_id", allianceId}}),
                        std::move(callback), {this, [this, allianceId](const AttrDic& result) {
                                                // The document lacks the alliance's id, so the
                                                // requested one is captured by value and has to
                                                // outlive the caller's string until the reply comes.
                                                return _factory->CreateAlliance(allianceId, result);
                                              }});
}

AlliancesManager::Request AlliancesManager::LoadRanking(LoadCallback<AlliancesRanking> callback) {
  const Kwargs arguments = MakeDic();
  // A player without an alliance sends no "alliance_id" at all, rather than an empty one.
  if (GetLocalBasicData().IsInAlliance()) arguments->SetValue("alliance_id", GetLocalBasicData().Id);
  Attributes::SetAll(*arguments, {{"user_id", GetUserId()}, {"ranking_type", ""}});
  return Load<AlliancesRanking>(
      "alliance.ranking", arguments, std::move(callback),
      {this, [this](const AttrDic& result) { return _factory->CreateRankingData(result); }});
}

AlliancesManager::Request AlliancesManager::LoadSearch(const AlliancesSearch& search,
                                                       LoadCallback<AlliancesSearchResult> callback) {
  const Kwargs arguments = _factory->SerializeSearchData(search);
  // Added to the dictionary which the factory has just filled, after the game's hook has written
  // its own search keys.
  arguments->SetValue("user_id", GetUserId());
  return Load<AlliancesSearchResult>(
      "alliance.search", arguments, std::move(callback),
      {this, [this](const AttrDic& result) { return _factory->CreateSearchResultData(result); }});
}

// The order is fixed: `apply`, then the callback, then the event. The callback and the listeners
// can therefore read the new membership. On an error only the callback runs, and local state stays
// as it was. Without an `action` no event is raised here.
AlliancesManager::Request AlliancesManager::Change(const char* procedure, const Kwargs& arguments,
                                                   ErrorDelegate callback,
                                                   std::optional<AllianceAction> action, OnSuccess apply) {
  return _connection.Call(
      procedure, {}, arguments,
      {this, [this, callback, action, apply](const Error& error, const WAMP::Args&, const Kwargs& reply) {
         if (error.HasError()) return callback(error);
         // A success may come without keyword values. The empty document then stands in, so that
         // `apply` and the listeners always get a valid reference.
         const Kwargs answer = reply ? reply : MakeDic();
         apply(*answer);
         callback({});
         if (action) NotifyAllianceEvent(*action, *answer);
       }});
}

AlliancesManager::Request AlliancesManager::CreateAlliance(std::shared_ptr<const Alliance> data,
                                                           ErrorDelegate callback) {
  const Kwargs arguments = _factory->SerializeAlliance(*data);
  arguments->SetValue("user_id", GetUserId());
  return Change(
      "alliance.create", arguments, std::move(callback), AllianceAction::CreateAlliance,
      {this, [this, data](const AttrDic& reply) {
         // The reply supplies only the new id; the rest comes from `data`, which the lambda keeps
         // alive. The founder is the sole member, hence the count of 1, and the joining time is
         // taken from the local clock.
         EnterAlliance({reply.Get("result")->AsDic()->Get<std::string>("id"), data->Name, data->Avatar,
                        _ranks->GetFounderRank(), 1, Utils::TimeUtils::GetTimestamp()});
         UpdateChatServices(reply);
       }});
}

// The differences are computed at once, but `data` is read again when the reply arrives. Leave
// both objects unchanged until then, or `current` may take on values that were never sent.
// `current` may not be null, as it is written to on success.
AlliancesManager::Request AlliancesManager::EditAlliance(std::shared_ptr<Alliance> current,
                                                         std::shared_ptr<const Alliance> data,
                                                         ErrorDelegate callback) {
  return Change(
      "alliance.edit",
      MakeDic({{"user_id", GetUserId()}, {"properties", _factory->SerializeAlliance(current.get(), *data)}}),
      std::move(callback), AllianceAction::AllianceDataEdited,
      {this, [this, current, data](const AttrDic&) {
         GetLocalBasicData().Name = data->Name;
         GetLocalBasicData().Avatar = data->Avatar;
         _factory->UpdateAllianceData(*current, *data);
         // `UpdateAllianceData` leaves the message out, so it is copied separately.
         current->Message = data->Message;
       }});
}

// Public access is tested first and wins if a type should allow both. A refusal is reported inside
// this call, before it returns, and no request is sent.
void AlliancesManager::JoinAlliance(std::shared_ptr<const AllianceBasicData> alliance, ErrorDelegate callback,
                                    const JoinExtraData& data) {
  if (_accessTypes->IsPublic(alliance->AccessType)) {
    JoinPublicAlliance(std::move(alliance), std::move(callback), data);
  } else if (_accessTypes->AcceptsCandidates(alliance->AccessType)) {
    JoinPrivateAlliance(std::move(alliance), std::move(callback), data);
  } else {
    // Nothing has been moved from in this branch, so the callback is still usable.
    callback(Error("Cannot join the alliance"));
  }
}

// Shared by joining and applying, which send the same arguments and differ only in the procedure.
AlliancesManager::Kwargs AlliancesManager::DescribeJoin(const AllianceBasicData& alliance,
                                                        const JoinExtraData& data) const {
  return MakeDic({{"user_id", GetUserId()},
                  {"alliance_id", alliance.Id},
                  {"timestamp", data.Timestamp},
                  {"origin", data.Origin},
                  {"message", data.Message}});
}

AlliancesManager::Request AlliancesManager::JoinPublicAlliance(
    std::shared_ptr<const AllianceBasicData> alliance, ErrorDelegate callback, const JoinExtraData& data) {
  // The joining time is the one sent in the request, not the time of the reply. The membership is
  // entered before the chat services are processed.
  return Change("alliance.join", DescribeJoin(*alliance, data), std::move(callback),
                AllianceAction::JoinPublicAlliance,
                {this, [this, alliance, timestamp = data.Timestamp](const AttrDic& reply) {
                   OnAllianceJoined(*alliance, timestamp);
                   UpdateChatServices(reply);
                 }});
}

void AlliancesManager::JoinPrivateAlliance(std::shared_ptr<const AllianceBasicData> alliance,
                                           ErrorDelegate callback, const JoinExtraData& data) {
  // Applying leaves the membership alone: the id is only remembered. `OnRequestAccepted` enters
  // the alliance later, when the backend reports the acceptance.
  Change("alliance.request.join", DescribeJoin(*alliance, data), std::move(callback),
         AllianceAction::ApplyToAlliance,
         {this, [this, alliance](const AttrDic&) { GetLocalPrivateData().AddRequest(alliance->Id); }});
}

// `notifyEvent` governs only the LeaveAlliance event. `ClearPlayerAllianceInfo` raises
// OnPlayerAllianceInfoCleared in either case, and does so before the callback. The alliance's id
// is put into the arguments before sending, so clearing it later does no harm.
AlliancesManager::Request AlliancesManager::LeaveAlliance(ErrorDelegate callback, bool notifyEvent) {
  return Change(
      "alliance.member.leave", MakeDic({{"user_id", GetUserId()}, {"alliance_id", GetLocalBasicData().Id}}),
      std::move(callback), notifyEvent ? std::optional(AllianceAction::LeaveAlliance) : std::nullopt,
      {this, [this](const AttrDic&) {
         ClearPlayerAllianceInfo();
         LeaveAllianceChat();
       }});
}

// Changes no local data. The member count follows from the broadcast in `OnNotificationReceived`,
// so raising it here as well would count the newcomer twice.
AlliancesManager::Request AlliancesManager::AcceptCandidate(const std::string& candidateUid,
                                                            ErrorDelegate callback) {
  return Change("alliance.member.accept",
                MakeDic({{"user_id", GetUserId()}, {"new_member_id", candidateUid}}), std::move(callback),
                AllianceAction::MateChangedRank);
}

AlliancesManager::Request AlliancesManager::DeclineCandidate(const std::string& candidateUid,
                                                             ErrorDelegate callback) {
  return Change("alliance.member.decline",
                MakeDic({{"user_id", GetUserId()}, {"denied_user_id", candidateUid}}), std::move(callback));
}

// The event is the one that a kicked player gets too, so listeners must tell the cases apart by
// the document or by whether the local player is still in an alliance. The count falls only with
// the broadcast.
AlliancesManager::Request AlliancesManager::KickMember(const std::string& memberUid, ErrorDelegate callback) {
  return Change(
      "alliance.member.kickoff",
      MakeDic(
          {{"user_id", GetUserId()}, {"kicked_user_id", memberUid}, {"alliance_id", GetLocalBasicData().Id}}),
      std::move(callback), AllianceAction::KickedFromAlliance);
}

AlliancesManager::Request AlliancesManager::PromoteMember(const std::string& memberUid, int rank,
                                                          ErrorDelegate callback) {
  return Change("alliance.member.promote",
                MakeDic({{"user_id", GetUserId()}, {"promoted_user_id", memberUid}, {"new_role", rank}}),
                std::move(callback), AllianceAction::MateChangedRank);
}

AlliancesManager::Request AlliancesManager::InviteMemberToAlliance(const std::string& candidateUid,
                                                                   const std::string& allianceId,
                                                                   ErrorDelegate callback) {
  return Change(
      "alliance.invite.send",
      MakeDic({{"receiver_id", candidateUid}, {"sender_id", GetUserId()}, {"alliance_id", allianceId}}),
      std::move(callback));
}

// The request names `candidateUid`, while success enters the alliance for the local player, so the
// two must be the same person. No `AllianceEvent` follows; only the callback tells of the new
// membership.
AlliancesManager::Request AlliancesManager::AcceptInvite(const std::string& messageID,
                                                         const std::string& candidateUid,
                                                         std::shared_ptr<const AllianceBasicData> data,
                                                         const JoinExtraData& extra, ErrorDelegate callback) {
  return Change("alliance.invite.accept", MakeDic({{"message_id", messageID}, {"user_id", candidateUid}}),
                std::move(callback), {}, {this, [this, data, timestamp = extra.Timestamp](const AttrDic&) {
                                            OnAllianceJoined(*data, timestamp);
                                          }});
}

AlliancesManager::Request AlliancesManager::RejectInvite(const std::string& messageID,
                                                         const std::string& candidateUid,
                                                         ErrorDelegate callback) {
  return Change("alliance.invite.decline", MakeDic({{"message_id", messageID}, {"user_id", candidateUid}}),
                std::move(callback));
}

// Sent without a callback, so a failed acknowledgement goes unnoticed here.
void AlliancesManager::SendNotificationAck(int typeCode, const std::string& notificationId) {
  _connection.Call(
      "notification.received", {},
      MakeDic({{"user_id", GetUserId()}, {"type", typeCode}, {"notification_id", notificationId}}), {});
}

// ---- notifications ----

void AlliancesManager::OnNotificationReceived(int type, const std::string& topic, const Kwargs& content) {
  const AttrDic& dic = *content;
  // What concerns the player alone comes from the backend alone: on the other topics, players publish.
  if (topic == ConnectionManager::NotificationTopicType && OnPersonalNotification(type, dic)) return;
  using namespace Connection::NotificationType;
  switch (type) {
    case NotificationAllianceJoinRequest:
      return NotifyAllianceEvent(AllianceAction::UserAppliedToPlayerAlliance, dic);
    case BroadcastAllianceMemberAccept:
    case BroadcastAllianceJoin:
      // The count changes before the event, so a listener sees 13 when a mate joins an alliance of
      // 12.
      GetLocalPrivateData().TotalMembers++;
      return NotifyAllianceEvent(AllianceAction::MateJoinedPlayerAlliance, dic);
    case BroadcastAllianceMemberKickoff:
      GetLocalPrivateData().TotalMembers--;
      return NotifyAllianceEvent(AllianceAction::MateKickedFromPlayerAlliance, dic);
    case BroadcastAllianceMemberLeave:
      GetLocalPrivateData().TotalMembers--;
      return NotifyAllianceEvent(AllianceAction::MateLeftPlayerAlliance, dic);
    case BroadcastAllianceEdit:
      // The presence check matters because a missing key reads as 0, which would replace the
      // avatar after an edit of something else.
      if (const auto properties = dic.Get("properties")->AsDic(); properties->Has("avatar"))
        GetLocalBasicData().Avatar = properties->Get<int>("avatar");
      return NotifyAllianceEvent(AllianceAction::AllianceDataEdited, dic);
    // Concerns the ranks of mates and only passes the news on. The player's own rank is set in
    // `OnPersonalNotification`.
    case BroadcastAllianceMemberPromote:
    case BroadcastAllianceMemberRankChange:
      return NotifyAllianceEvent(AllianceAction::MateChangedRank, dic);
  }
}

// True ends the handling in `OnNotificationReceived`; false lets the type go on to the shared
// cases, as with someone's application to the alliance.
bool AlliancesManager::OnPersonalNotification(int type, const AttrDic& dic) {
  using namespace Connection::NotificationType;
  switch (type) {
    case NotificationAllianceMemberAccept:
      OnRequestAccepted(dic);
      return true;
    case NotificationAllianceMemberKickoff:
      // Two events come of this: OnPlayerAllianceInfoCleared at once, then KickedFromAlliance with
      // the notification's document. By the second, the membership is empty and the alliance's
      // chat has been left.
      ClearPlayerAllianceInfo();
      LeaveAllianceChat();
      NotifyAllianceEvent(AllianceAction::KickedFromAlliance, dic);
      return true;
    case NotificationAllianceMemberPromote:
      GetLocalBasicData().Rank = dic.Get<int>("new_role");
      NotifyAllianceEvent(AllianceAction::PlayerChangedRank, dic);
      return true;
    case NotificationAlliancePlayerAutoPromote:
    case NotificationAlliancePlayerAutoDemote:
      OnPlayerAutoChangedRank(type, dic);
      return true;
  }
  return false;
}

// The whole membership comes from the notification, as the application kept nothing but the
// alliance's id. "alliance_symbol" is what the other documents call the avatar. Chat services are
// read from the top level of the document, as with a reply.
void AlliancesManager::OnRequestAccepted(const AttrDic& dic) {
  EnterAlliance({dic.Get<std::string>("alliance_id"), dic.Get<std::string>("alliance_name"),
                 dic.Get<int>("alliance_symbol"), _ranks->GetDefaultRank(), dic.Get<int>("total_members"),
                 dic.Get<std::int64_t>("join_ts")});
  UpdateChatServices(dic);
  NotifyAllianceEvent(AllianceAction::JoinPrivateAlliance, dic);
}

// Serves live and pending notifications alike. The acknowledgement goes out last, with the type
// and id received, once the rank is stored and the listeners have run; if one of them throws, it
// is not sent.
void AlliancesManager::OnPlayerAutoChangedRank(int type, const AttrDic& dic) {
  const auto notificationId = dic.Get<std::string>("notification_id");
  GetLocalBasicData().Rank = dic.Get<int>("new_role");
  NotifyAllianceEvent(AllianceAction::PlayerAutoChangedRank, dic);
  SendNotificationAck(type, notificationId);
}

// Of the pending notifications only changes of rank are taken up; all other types are passed over
// and leave the member count and the membership untouched. Automatic changes are acknowledged just
// as live ones are.
void AlliancesManager::OnPendingNotificationReceived(int type, const std::string&, const Kwargs& content) {
  using namespace Connection::NotificationType;
  switch (type) {
    case BroadcastAllianceMemberPromote:
    case BroadcastAllianceMemberRankChange:
      return NotifyAllianceEvent(AllianceAction::MateChangedRank, *content);
    case NotificationAlliancePlayerAutoPromote:
    case NotificationAlliancePlayerAutoDemote:
      return OnPlayerAutoChangedRank(type, *content);
  }
}

}  // namespace Quarrow::Social
