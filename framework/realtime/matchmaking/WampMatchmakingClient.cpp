/*
 * Runs a search as a chain of remote calls: ask for an active match, start a search if there is
 * none, then wait for a notification that carries the match or a timeout. Replies only move the
 * chain along or report errors. The held requests double as state, since a closed connection is
 * followed by a new check only while one of the first two is set. Success, timeout and an accepted
 * stop all go through Dispose, which removes the subscriptions and lets Start be called again.
 */
#include "framework/realtime/matchmaking/WampMatchmakingClient.h"

#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/connection/NotificationType.h"

namespace Quarrow::Matchmaking {

using Attributes::AttrDic;

namespace {

// The member is emptied before the request is disposed, so code that runs during Dispose already
// finds it null.
void Drop(std::shared_ptr<WAMP::CallRequest>& request) {
  if (const auto dropped = std::exchange(request, nullptr)) dropped->Dispose();
}

/// Whether the listener was there or not, it is there once.
template <class... Arguments>
void AddOnce(Engine::Event<Arguments...>& event,
             const typename Engine::Event<Arguments...>::Listener& listener) {
  event.Remove(listener);
  event.Add(listener);
}

}  // namespace

WampMatchmakingClient::WampMatchmakingClient(const Login::ILoginData& login,
                                             Connection::ConnectionManager& wamp, std::string connectionID)
    : _login(login), _wamp(&wamp), _connectionID(std::move(connectionID)) {}

bool WampMatchmakingClient::IsConnected() const {
  return _wamp->IsConnected();
}

// May be called again while a search runs: the listeners aren't doubled, and the check for an
// active match replaces the requests before it. When not connected, the check waits for
// OnConnected.
void WampMatchmakingClient::Start() {
  StateChanged(1010, "initializing");
  AddOnce(_wamp->OnError, {this, &WampMatchmakingClient::Fail});
  if (IsConnected()) return CheckActiveMatch();
  AddOnce(_wamp->OnConnected, {this, &WampMatchmakingClient::CheckActiveMatch});
  _wamp->Connect();
}

// Runs at the start and again after a reconnect. It takes itself off OnConnected, and OnClosed
// puts it back if the connection is lost during the search.
void WampMatchmakingClient::CheckActiveMatch() {
  _wamp->OnConnected.Remove({this, &WampMatchmakingClient::CheckActiveMatch});
  _searchingForOpponent = false;
  AddOnce(_wamp->OnClosed, {this, &WampMatchmakingClient::OnClosed});
  AddOnce(_wamp->OnNotificationReceived, {this, &WampMatchmakingClient::OnNotificationReceived});
  // A search started over the earlier connection is given up here; Search starts another if no
  // active match is found.
  Drop(_startRequest);
  Call(_reconnectRequest, "matchmaking.match.find_active_match", MakeArguments(false),
       &WampMatchmakingClient::OnActiveMatchReply);
}

// If a match was found, nothing happens here: it arrives as a notification, and the request stays
// set so that a lost connection leads to another check. A reply without "result" starts no search
// either.
void WampMatchmakingClient::OnActiveMatchReply(const AttrDic& result, const AttrDic& reply) {
  if (reply.ContainsKey("result") && !result.Get<bool>("found")) Search();
}

// From here on Stop has something to cancel, because it sends its call only while
// _searchingForOpponent is set.
void WampMatchmakingClient::Search() {
  _searchingForOpponent = true;
  _wamp->SetIsAwaited(true);
  const WAMP::Kwargs arguments = MakeArguments(true);
  arguments->SetValue("connect_id", _connectionID);
  Call(_startRequest, "matchmaking.match.start", arguments, &WampMatchmakingClient::OnSearchReply);
  StateChanged(1030, "mm_request_ok");
}

// Only the status "waiting" continues the search. Any other goes to the delegates as an error, but
// the subscriptions stay, since Fail doesn't dispose.
void WampMatchmakingClient::OnSearchReply(const AttrDic& result, const AttrDic& reply) {
  if (!result.Has("status")) return FailWithReply(result, reply);
  const auto status = result.Get<std::string>("status");
  if (status != "waiting") return Fail(Error("Got unknown status: " + status));
  _delegates.Call(&Delegate::OnWaiting, result.Get<int>("estimated_time"));
  StateChanged(1040, "waiting_time_received");
}

void WampMatchmakingClient::Stop() {
  if (_searchingForOpponent)
    Call(_stopRequest, "matchmaking.match.stop", MakeArguments(true), &WampMatchmakingClient::OnStopReply);
}

void WampMatchmakingClient::OnStopReply(const AttrDic& result, const AttrDic& reply) {
  if (result.Has("error") || !result.Has("success")) return FailWithReply(result, reply);
  const bool successful = result.Get<bool>("success");
  // Emptied after a refusal too: the search then goes on, and Call again treats a closed
  // connection as something to recover from rather than an error.
  Drop(_stopRequest);
  if (successful) {
    // Comes before the events, so a listener that starts a new search from its handler doesn't
    // have it torn down afterwards.
    Dispose();
    StateChanged(1020, "initializing_cancel");
    Cancelled();
  }
  _delegates.Call(&Delegate::OnStopped, successful);
}

void WampMatchmakingClient::OnNotificationReceived(int type, const std::string& topic,
                                                   const WAMP::Kwargs& content) {
  // Players publish on the other topics.
  if (topic != Connection::ConnectionManager::NotificationTopicType) return;
  if (type == Connection::NotificationType::MatchmakingSuccessNotification) {
    // The search is over before the delegates hear of the match, so they may start again or
    // dispose the client from their handler.
    Dispose();
    Match match;
    match.ParseAttrDic(*content);
    _delegates.Call(&Delegate::OnMatched, match);
  } else if (type == Connection::NotificationType::MatchmakingTimeoutNotification) {
    // This also takes Fail off the manager's OnError, but the direct call below still reaches the
    // delegates.
    Dispose();
    Fail({MatchmakingClientErrorCode::Timeout, Attributes::JsonAttrSerializer().SerializeString(*content)});
  }
}

// CheckActiveMatch subscribes this again after the reconnect. With neither request set there is
// nothing to resume, and a new connection is ignored.
void WampMatchmakingClient::OnClosed() {
  _wamp->OnClosed.Remove({this, &WampMatchmakingClient::OnClosed});
  if (_startRequest || _reconnectRequest)
    AddOnce(_wamp->OnConnected, {this, &WampMatchmakingClient::CheckActiveMatch});
}

// Can be called repeatedly, as dropping an empty request and removing an absent listener are both
// part of its ordinary use. The requests are dropped even when the manager is already gone.
void WampMatchmakingClient::Dispose() {
  _searchingForOpponent = false;
  for (Request* request : {&_reconnectRequest, &_startRequest, &_stopRequest}) Drop(*request);
  if (!_wamp) return;
  _wamp->SetIsAwaited(false);
  _wamp->OnNotificationReceived.Remove({this, &WampMatchmakingClient::OnNotificationReceived});
  _wamp->OnClosed.Remove({this, &WampMatchmakingClient::OnClosed});
  _wamp->OnConnected.Remove({this, &WampMatchmakingClient::CheckActiveMatch});
  _wamp->OnError.Remove({this, &WampMatchmakingClient::Fail});
}

void WampMatchmakingClient::Fail(const Error& error) {
  _delegates.Call(&Delegate::OnError, error);
}

// Prefers the server's own "error" value; without one the whole reply goes into the message, so
// that the unexpected data can be seen.
void WampMatchmakingClient::FailWithReply(const AttrDic& result, const AttrDic& reply) {
  Fail(Error(result.Has("error") ? "Got error: " + result.Get("error")->ToString()
                                 : "Got unknown data: " + reply.ToString()));
}

// The user id is sent as text, so 42 becomes "42". An empty room is left out rather than sent as
// an empty value.
WAMP::Kwargs WampMatchmakingClient::MakeArguments(bool withRoom) const {
  auto arguments = Attributes::MakeDic({{"user_id", std::to_string(_login.GetUserId())}});
  if (withRoom && !GetRoom().empty()) arguments->SetValue("room", GetRoom());
  return arguments;
}

void WampMatchmakingClient::Call(Request& request, const char* procedure, const WAMP::Kwargs& arguments,
                                 ReplyHandler handler) {
  Drop(request);
  const auto onReply = [this, handler](const Error& error, const WAMP::Args&, const WAMP::Kwargs& kwargs) {
    // Once the session is joined again, the search begins anew, unless it was to end.
    if (error.Code == WAMP::ErrorCodes::ConnectionClosed && !_stopRequest) return;
    // While a stop is pending, a closed connection gets this far as well and is reported like
    // other errors.
    if (error.HasError()) return Fail(error);
    // A reply without named arguments becomes an empty dictionary, so the handlers can look up
    // keys without a null check.
    const WAMP::Kwargs reply = kwargs ? kwargs : Attributes::MakeDic();
    (this->*handler)(*reply->Get("result")->AsDic(), *reply);
  };
  request = _wamp->Call(procedure, nullptr, arguments, {this, onReply});
}

}  // namespace Quarrow::Matchmaking
