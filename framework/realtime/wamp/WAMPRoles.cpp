/*
 * Matches the answers of a WAMP router to the requests that this client sent. A message is built
 * with 0 for its id; `Send` writes the real id into it, files the request under that id in its
 * role's table and passes the message to the connection. The `Process…` methods look the id up,
 * drop the entry and complete the request with the answer. A reset completes what is still pending
 * with an error. The subscriber also keeps a second kind of table, from subscription ids to event
 * handlers, which a SUBSCRIBED answer fills and `ProcessEvent` reads.
 */
#include "framework/realtime/wamp/WAMPRoles.h"

#include "engine/core/Console.h"
#include "framework/core/Log.h"
#include "framework/realtime/wamp/WAMPConnection.h"
#include "framework/realtime/wamp/WAMPMessage.h"

namespace Quarrow::WAMP {

using Engine::FormatError;
using Engine::Make;

namespace {

Error NoSession() {
  return {ErrorCodes::NoSession, "No current session"};
}

/// Throws `complaint` where there is none.
template <class Table>
auto Find(const Table& pending, std::int64_t id, const char* complaint) {
  const auto found = pending.find(id);
  if (found == pending.end()) throw FormatError(complaint);
  // The plain `auto` return type makes this a copy, so the caller's pointer keeps the request
  // alive after the entry is erased.
  return found->second;
}

/// A request leaves its table before its handler runs, since that may reset the session.
template <class Table>
auto Take(Table& pending, std::int64_t id, const char* complaint) {
  auto request = Find(pending, id, complaint);
  pending.erase(id);
  return request;
}

// `nothing` holds the nulls that stand for the missing results: two for a call, one for a
// publication or a subscribing, none for an unsubscribing.
template <class Table, class... Nothing>
void FailAll(Table& pending, Nothing... nothing) {
  // The table is emptied before the first handler runs. A handler that sends a new request files
  // it in the fresh table, so it neither disturbs this loop nor is ended by it.
  for (const auto& entry : std::exchange(pending, {})) {
    Engine::Guarded("WAMP: ending a request", [&] { entry.second->Complete(ConnectionReset(), nothing...); });
  }
}

/// A call or a publication. Its id is filled in when it is sent.
std::shared_ptr<AttrList> MakeRequest(int code, const Kwargs& options, const std::string& name,
                                      const Args& args, const Kwargs& kwargs) {
  // Arguments go by position, so a request that has only `kwargs` still needs an empty list before
  // them: [CALL, 0, {}, name, [], kwargs]. Without it the dictionary would stand where the router
  // expects the list.
  auto message = MakeMessage(code, 0, options, name, args ? args : Make<AttrList>());
  if (kwargs) message->Add(kwargs);
  return message;
}

}  // namespace

// Defined in this source file, so only the roles implemented here can use it. The id is drawn now
// and not at creation, so ids follow the order of sending even if requests were created in another
// order.
template <class R>
void WAMPRole::Send(Pending<R>& pending, const std::shared_ptr<R>& request) {
  const std::int64_t id = _connection.GetAndIncrementRequestId();
  Engine::Require(request)->Data->SetValue(1, id);
  // Filed before the message leaves, so that an answer or a reset that comes during `SendData`
  // finds the request.
  pending[id] = request;
  _connection.SendData(*request->Data);
}

// ---- the caller ----

void WAMPRoleCaller::AddRoleDetails(AttrDic& detailsDic) const {
  detailsDic.Set("caller", Make<AttrDic>());
}

void WAMPRoleCaller::ResetToInitialState() {
  FailAll(_calls, nullptr, nullptr);
}

std::shared_ptr<CallRequest> WAMPRoleCaller::CreateCall(const std::string& procedure, const Args& args,
                                                        const Kwargs& kwargs, HandlerCall resultHandler) {
  if (!_connection.HasActiveSession()) {
    resultHandler(NoSession(), nullptr, nullptr);
    return nullptr;
  }
  _connection.DebugMessage("Request call " + procedure);
  auto request = std::make_shared<CallRequest>(std::move(resultHandler));
  request->Data = MakeRequest(MsgCode::CALL, Make<AttrDic>(), procedure, args, kwargs);
  return request;
}

void WAMPRoleCaller::SendCall(const std::shared_ptr<CallRequest>& request) {
  Send(_calls, request);
}

// A RESULT is [code, request, details, arguments, keyword arguments], where the last two may be
// absent; hence a length of 3 to 5 and the positions 3 and 4 below.
void WAMPRoleCaller::ProcessCallResult(const AttrList& msg) {
  std::shared_ptr<CallRequest> request;
  Args args;
  Kwargs kwargs;
  try {
    const MessageReader reader(msg, "RESULT");
    reader.RequireLength(3, 5);
    const std::int64_t id = reader.GetInteger(1, "CALL.Request");
    request = Find(_calls, id, "Bogus RESULT message for non-pending request ID");
    // Without a handler the arguments aren't even read, so a fault in them doesn't keep the call
    // from ending.
    if (request->CompletionHandler) {
      args = reader.GetList(3, "YIELD.Arguments");
      kwargs = reader.GetDictionary(4, "YIELD.ArgumentsKw");
    }
    // Reached only once the arguments have been read. If reading them throws, the call stays
    // pending.
    _calls.erase(id);
  } catch (const FormatError& error) {
    LOG_E(error.what());
    return;
  }
  // Outside the `try`, so that a `FormatError` thrown by the handler isn't logged as a bad reply.
  request->Complete(Error(), args, kwargs);
}

void WAMPRoleCaller::ProcessCallError(std::int64_t requestId, int code, const std::string& description,
                                      const Args& listArgs, const Kwargs& dictArgs) {
  // `extract` takes the entry out of the table before the handler runs, and the node keeps the
  // request alive until the handler returns. For an unknown id the node is empty.
  if (const auto call = _calls.extract(requestId)) {
    call.mapped()->Complete(Error(code, description), listArgs, dictArgs);
  } else {
    LOG_E("Bogus ERROR message for non-pending CALL request ID");
  }
}

// ---- the publisher ----

void WAMPRolePublisher::AddRoleDetails(AttrDic& detailsDic) const {
  detailsDic.Set("publisher", Make<AttrDic>());
}

void WAMPRolePublisher::ResetToInitialState() {
  FailAll(_publishRequests, nullptr);
}

std::shared_ptr<PublishRequest> WAMPRolePublisher::CreatePublish(const std::string& topic, const Args& args,
                                                                 const Kwargs& kwargs, bool acknowledged,
                                                                 OnPublished completionHandler) {
  if (!_connection.HasActiveSession()) {
    completionHandler(NoSession(), nullptr);
    return nullptr;
  }
  _connection.DebugMessage("Publish event " + topic + " with args" + (args ? args->ToString() : "") +
                           " and " + (kwargs ? kwargs->ToString() : ""));
  const auto options = Make<AttrDic>();
  // A WAMP router answers a publication with PUBLISHED only if this option is set.
  if (acknowledged) options->SetValue("acknowledge", true);
  auto request = std::make_shared<PublishRequest>(std::move(completionHandler));
  request->Data = MakeRequest(MsgCode::PUBLISH, options, topic, args, kwargs);
  // The answers carry ids but no topic, so the request keeps it for the `Publication` that the
  // handler gets.
  request->Topic = topic;
  return request;
}

void WAMPRolePublisher::SendPublish(const std::shared_ptr<PublishRequest>& request) {
  Send(_publishRequests, request);
}

// Everything is read before the entry is erased, so a malformed message throws and leaves the
// request pending. The handler gets a pointer to a local, which it must not keep beyond the call.
void WAMPRolePublisher::ProcessPublished(const AttrList& msg) {
  const MessageReader reader(msg, "PUBLISHED");
  reader.RequireLength(3, 3);
  const std::int64_t id = reader.GetInteger(1, "PUBLISHED.Request");
  const auto request = Find(_publishRequests, id, "Bogus PUBLISHED message for non-pending request ID");
  const Publication publication{reader.GetInteger(2, "PUBLISHED.Subscription"), request->Topic};
  _publishRequests.erase(id);
  request->Complete(Error(), &publication);
}

void WAMPRolePublisher::ProcessPublishError(std::int64_t requestId, const std::string& description) {
  const auto request =
      Take(_publishRequests, requestId, "Bogus ERROR message for non-pending PUBLISH request ID");
  // A refused publication has no id from the router, so the id of the request takes its place.
  const Publication publication{requestId, request->Topic};
  request->Complete(Error(ErrorCodes::PublishError, description), &publication);
}

// ---- the subscriber ----

void WAMPRoleSubscriber::AddRoleDetails(AttrDic& detailsDic) const {
  detailsDic.Set("subscriber", Make<AttrDic>());
}

void WAMPRoleSubscriber::ResetToInitialState() {
  FailAll(_subscribeRequests, nullptr);
  FailAll(_unsubscribeRequests);
}

std::shared_ptr<SubscribeRequest> WAMPRoleSubscriber::CreateSubscribe(const std::string& topic,
                                                                      HandlerSubscription handler,
                                                                      OnSubscribed completionHandler) {
  if (!_connection.HasActiveSession()) {
    completionHandler(NoSession(), nullptr);
    return nullptr;
  }
  _connection.DebugMessage("Subscribe to event " + topic);
  auto request = std::make_shared<SubscribeRequest>(std::move(completionHandler));
  request->Data = MakeMessage(MsgCode::SUBSCRIBE, 0, Make<AttrDic>(), topic);
  // The handler waits on the request because the id to file it under is known only when SUBSCRIBED
  // arrives.
  request->Handler = std::move(handler);
  request->Topic = topic;
  return request;
}

void WAMPRoleSubscriber::SendSubscribe(const std::shared_ptr<SubscribeRequest>& request) {
  Send(_subscribeRequests, request);
}

std::shared_ptr<UnsubscribeRequest> WAMPRoleSubscriber::CreateUnsubscribe(const Subscription& subscription,
                                                                          OnUnsubscribed completionHandler) {
  const std::string id = std::to_string(subscription.Id);
  if (!_connection.HasActiveSession()) {
    completionHandler(NoSession());
    return nullptr;
  }
  // Comes after the check of the session, so that a client without one keeps its handler. The
  // erasing is also the test of the id: a second call for the same subscription finds nothing and
  // answers `UnsubscribeError`.
  if (_subscriptionHandlers.erase(subscription.Id) == 0) {
    completionHandler(Error(ErrorCodes::UnsubscribeError, "Invalid subscription id: " + id));
    return nullptr;
  }
  _connection.DebugMessage("Unsubscribe to subscription " + id);
  auto request = std::make_shared<UnsubscribeRequest>(std::move(completionHandler));
  request->Data = MakeMessage(MsgCode::UNSUBSCRIBE, 0, subscription.Id);
  return request;
}

void WAMPRoleSubscriber::SendUnsubscribe(const std::shared_ptr<UnsubscribeRequest>& request) {
  Send(_unsubscribeRequests, request);
}

void WAMPRoleSubscriber::AutoSubscribe(const Subscription& subscription, HandlerSubscription handler) {
  // `try_emplace` leaves an existing entry untouched, so the first handler stays in use when this
  // throws.
  if (!_subscriptionHandlers.try_emplace(subscription.Id, std::move(handler)).second)
    throw Engine::DuplicateKeyError("This subscriptionId was already in use");
}

void WAMPRoleSubscriber::ProcessSubscribed(const AttrList& msg) {
  const MessageReader reader(msg, "SUBSCRIBED");
  reader.RequireLength(3, 3);
  const std::int64_t id = reader.GetInteger(1, "SUBSCRIBE.Request");
  const auto request = Find(_subscribeRequests, id, "Bogus SUBSCRIBED message for non-pending request ID");
  const Subscription subscription{reader.GetInteger(2, "SUBSCRIBED.Subscription"), request->Topic};
  // Registered before the completion handler runs, so that this one can already unsubscribe. If
  // the id has a handler, the throw comes before the erasing and the request stays pending.
  AutoSubscribe(subscription, request->Handler);
  _subscribeRequests.erase(id);
  request->Complete(Error(), &subscription);
}

void WAMPRoleSubscriber::ProcessUnsubscribed(const AttrList& msg) {
  const MessageReader reader(msg, "UNSUBSCRIBED");
  reader.RequireLength(2, 2);
  const std::int64_t id = reader.GetInteger(1, "UNSUBSCRIBE.Request");
  Take(_unsubscribeRequests, id, "Bogus UNSUBSCRIBED message for non-pending request ID")->Complete(Error());
}

// An EVENT is [code, subscription, publication, details, arguments, keyword arguments]. Its
// arguments stand one place later than those of a RESULT, at 4 and 5, and its id is that of a
// subscription and not of a request.
void WAMPRoleSubscriber::ProcessEvent(const AttrList& msg) {
  const MessageReader reader(msg, "EVENT");
  reader.RequireLength(4, 6);
  const std::int64_t id = reader.GetInteger(1, "SUBSCRIBED.Subscription");
  const auto found = _subscriptionHandlers.find(id);
  // This can happen in normal use: the handler is gone from `CreateUnsubscribe` on, while the
  // router may send events until it has handled the UNSUBSCRIBE. Hence a debug message and no
  // throw.
  if (found == _subscriptionHandlers.end())
    return _connection.DebugMessage("Skipping EVENT for non-existent subscription ID " + std::to_string(id));
  // A copy, since the handler may unsubscribe itself, which erases the entry while it runs.
  const HandlerSubscription handler = found->second;
  if (!handler) return;
  // Faults of the arguments have the same words as those of a call's result.
  const MessageReader arguments(msg, "RESULT");
  // Read in a statement of its own because C++ doesn't fix the order in which a call's arguments
  // are evaluated. So a fault in the list is reported before one in the dictionary.
  const Args args = arguments.GetList(4, "YIELD.Arguments");
  handler(args, arguments.GetDictionary(5, "YIELD.ArgumentsKw"));
}

void WAMPRoleSubscriber::ProcessSubscribeError(std::int64_t requestId, const std::string& description) {
  const auto request =
      Take(_subscribeRequests, requestId, "Bogus ERROR message for non-pending SUBSCRIBE request ID");
  // The id here is that of the request, since no subscription came about; it is no key to
  // `_subscriptionHandlers`.
  const Subscription subscription{requestId, request->Topic};
  request->Complete(Error(ErrorCodes::SubscribeError, description), &subscription);
}

// The refusal doesn't bring the event handler back, which `CreateUnsubscribe` has already dropped.
void WAMPRoleSubscriber::ProcessUnsubscribeError(std::int64_t requestId, const std::string& description) {
  Take(_unsubscribeRequests, requestId, "Bogus ERROR message for non-pending UNSUBSCRIBE request ID")
      ->Complete(Error(ErrorCodes::UnsubscribeError, description));
}

}  // namespace Quarrow::WAMP
