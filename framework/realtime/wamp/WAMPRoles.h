#pragma once

#include <map>

#include "framework/realtime/wamp/WAMPRequest.h"

/// The three roles that the client takes in a session. `WAMPConnection` owns them and is the way to them.
///
/// A request is made in two steps, so that it can wait for a session that is joined: `Create…` builds its
/// message, or answers `NoSession` at once and gives null; `Send…` numbers and sends it. It is then pending
/// until its answer or the next reset.
namespace Quarrow::WAMP {

class WAMPConnection;

class WAMPRole {
 public:
  explicit WAMPRole(WAMPConnection& connection) : _connection(connection) {}
  virtual ~WAMPRole() = default;
  /// Names the role among the "roles" of the greeting.
  virtual void AddRoleDetails(AttrDic& detailsDic) const = 0;
  /// Ends the pending requests with `ConnectionClosed`.
  virtual void ResetToInitialState() = 0;

 protected:
  /// By their ids.
  template <class R>
  using Pending = std::map<std::int64_t, std::shared_ptr<R>>;

  template <class R>
  void Send(Pending<R>& pending, const std::shared_ptr<R>& request);

  WAMPConnection& _connection;
};

/// Logs a reply that it can't use, where the other roles throw.
class WAMPRoleCaller final : public WAMPRole {
 public:
  using WAMPRole::WAMPRole;
  void AddRoleDetails(AttrDic& detailsDic) const override;
  void ResetToInitialState() override;

  std::shared_ptr<CallRequest> CreateCall(const std::string& procedure, const Args& args,
                                          const Kwargs& kwargs, HandlerCall resultHandler);
  void SendCall(const std::shared_ptr<CallRequest>& request);
  void ProcessCallResult(const AttrList& msg);
  void ProcessCallError(std::int64_t requestId, int code, const std::string& description,
                        const Args& listArgs, const Kwargs& dictArgs);

 private:
  Pending<CallRequest> _calls;
};

class WAMPRolePublisher final : public WAMPRole {
 public:
  using WAMPRole::WAMPRole;
  void AddRoleDetails(AttrDic& detailsDic) const override;
  void ResetToInitialState() override;

  std::shared_ptr<PublishRequest> CreatePublish(const std::string& topic, const Args& args,
                                                const Kwargs& kwargs, bool acknowledged,
                                                OnPublished completionHandler);
  void SendPublish(const std::shared_ptr<PublishRequest>& request);
  void ProcessPublished(const AttrList& msg);
  void ProcessPublishError(std::int64_t requestId, const std::string& description);

 private:
  Pending<PublishRequest> _publishRequests;
};

/// Its subscriptions outlast a reset.
class WAMPRoleSubscriber final : public WAMPRole {
 public:
  using WAMPRole::WAMPRole;
  void AddRoleDetails(AttrDic& detailsDic) const override;
  void ResetToInitialState() override;

  std::shared_ptr<SubscribeRequest> CreateSubscribe(const std::string& topic, HandlerSubscription handler,
                                                    OnSubscribed completionHandler);
  void SendSubscribe(const std::shared_ptr<SubscribeRequest>& request);
  /// The subscription's handler hears nothing more from this call on.
  std::shared_ptr<UnsubscribeRequest> CreateUnsubscribe(const Subscription& subscription,
                                                        OnUnsubscribed completionHandler);
  void SendUnsubscribe(const std::shared_ptr<UnsubscribeRequest>& request);
  /// For a subscription that the router made by itself. Throws for an id that has a handler.
  void AutoSubscribe(const Subscription& subscription, HandlerSubscription handler);
  /// Drops the handler without a word to the router.
  void ForgetSubscription(std::int64_t id) { _subscriptionHandlers.erase(id); }

  void ProcessSubscribed(const AttrList& msg);
  void ProcessUnsubscribed(const AttrList& msg);
  void ProcessEvent(const AttrList& msg);
  void ProcessSubscribeError(std::int64_t requestId, const std::string& description);
  void ProcessUnsubscribeError(std::int64_t requestId, const std::string& description);

 private:
  std::map<std::int64_t, HandlerSubscription> _subscriptionHandlers;
  Pending<SubscribeRequest> _subscribeRequests;
  Pending<UnsubscribeRequest> _unsubscribeRequests;
};

}  // namespace Quarrow::WAMP
