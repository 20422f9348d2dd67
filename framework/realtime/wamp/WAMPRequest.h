#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "framework/core/Error.h"
#include "framework/core/IDisposable.h"

namespace Quarrow::Attributes {
class AttrDic;
class AttrList;
}  // namespace Quarrow::Attributes

/// The requests of a WAMP session and the handlers that hear how they ended.
namespace Quarrow::WAMP {

using Attributes::AttrDic;
using Attributes::AttrList;
using Base::Error;

/// Positional and keyword arguments. Either is null where a message has none.
using Args = std::shared_ptr<AttrList>;
using Kwargs = std::shared_ptr<AttrDic>;

namespace ErrorCodes {
inline constexpr int NoSession = 1001;
inline constexpr int JoinInProgress = 1002;
inline constexpr int LeaveInProgress = 1003;
inline constexpr int SessionAborted = 1004;
inline constexpr int CallError = 1005;
inline constexpr int PublishError = 1006;
inline constexpr int SubscribeError = 1007;
inline constexpr int UnsubscribeError = 1008;
inline constexpr int ConnectionClosed = 1009;
}  // namespace ErrorCodes

struct Subscription {
  std::int64_t Id = 0;
  std::string Topic;
};

struct Publication {
  std::int64_t Id = 0;
  std::string Topic;
};

// What stands behind the error may be null.
using HandlerCall = Engine::Callback<void(const Error&, const Args&, const Kwargs&)>;
using HandlerSubscription = Engine::Callback<void(const Args&, const Kwargs&)>;
using OnPublished = Engine::Callback<void(const Error&, const Publication*)>;
using OnSubscribed = Engine::Callback<void(const Error&, const Subscription*)>;
using OnUnsubscribed = Engine::Callback<void(const Error&)>;
/// With the session's id and the details of the router's welcome.
using OnJoinCompleted = Engine::Callback<void(const Error&, std::int64_t, const Kwargs&)>;
/// With the reason.
using OnLeft = Engine::Callback<void(const Error&, const std::string&)>;

/// A request under way. Once it is disposed, its answer calls nobody.
struct WAMPRequest : virtual IDisposable {};

template <class Handler>
struct Request : WAMPRequest {
  explicit Request(Handler handler) : CompletionHandler(std::move(handler)) {}
  void Dispose() override { CompletionHandler = {}; }

  template <class... Results>
  void Complete(const Results&... results) const {
    // The handler may dispose its own request.
    const Handler handler = CompletionHandler;
    handler(results...);
  }

  Handler CompletionHandler;
};

using StartRequest = Request<Engine::Callback<void()>>;
using StopRequest = Request<Engine::Callback<void()>>;
using JoinRequest = Request<OnJoinCompleted>;
using LeaveRequest = Request<OnLeft>;

/// A request with its message, which gets its id when it is sent.
template <class Handler>
struct MessageRequest : Request<Handler> {
  using Request<Handler>::Request;
  std::shared_ptr<AttrList> Data;
};

using CallRequest = MessageRequest<HandlerCall>;
using UnsubscribeRequest = MessageRequest<OnUnsubscribed>;

struct PublishRequest final : MessageRequest<OnPublished> {
  using MessageRequest::MessageRequest;
  std::string Topic;
};

struct SubscribeRequest final : MessageRequest<OnSubscribed> {
  using MessageRequest::MessageRequest;
  HandlerSubscription Handler;
  std::string Topic;
};

}  // namespace Quarrow::WAMP
