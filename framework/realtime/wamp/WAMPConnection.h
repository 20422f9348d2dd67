#pragma once

#include "engine/core/Event.h"
#include "framework/realtime/transport/INetworkClient.h"
#include "framework/realtime/wamp/WAMPRoles.h"

namespace Quarrow::Attributes {
class Attr;
}

namespace Quarrow::WAMP {

/// The client's side of a session of WAMP version 2 in JSON, over a transport whose messages are texts:
/// `Start` connects the transport, `Join` greets the router, and from its welcome on the roles may be used.
///
/// A message that is malformed or unexpected makes `OnMessageReceived` throw, and changes nothing.
class WAMPConnection final : public Network::INetworkClientDelegate,
                             public Network::INetworkMessageReceiver,
                             public Engine::Watched {
 public:
  /// The transport must outlive the connection.
  explicit WAMPConnection(Network::INetworkClient& networkClient);

  /// The router has said goodbye, asked to or not. The transport is still open.
  Engine::Event<> OnGoodbye;

  Network::INetworkClient& GetNetworkClient() const { return *_networkClient; }
  /// Only for sending: the connection keeps listening to the first one.
  void SetNetworkClient(Network::INetworkClient& value) { _networkClient = &value; }

  std::shared_ptr<StartRequest> Start(Engine::Callback<void()> completionHandler);
  /// Every message is dropped until the next reset.
  std::shared_ptr<StopRequest> Stop(Engine::Callback<void()> completionHandler);
  /// Null while another join is pending. The details may be null.
  std::shared_ptr<JoinRequest> Join(const std::string& realm, const Kwargs& additionalDetailsDic,
                                    OnJoinCompleted completionHandler);
  /// Whether a join was pending.
  bool AbortJoining();
  /// Null without a session, and while another leave is pending.
  std::shared_ptr<LeaveRequest> Leave(OnLeft completionHandler, const std::string& reason);
  void SendGoodbye(const Kwargs& detailsDict, const std::string& reason);
  /// Ends what is pending with `ConnectionClosed` and numbers requests from 0 again. The session's id stays,
  /// so that requests can be created while the transport comes back.
  void ResetToInitialState();
  bool HasActiveSession() const { return _sessionId != 0; }

  WAMPRolePublisher& GetPublisher() { return _publisher; }
  WAMPRoleCaller& GetCaller() { return _caller; }
  WAMPRoleSubscriber& GetSubscriber() { return _subscriber; }

  // For the roles.
  std::int64_t GetAndIncrementRequestId() { return _requestId++; }
  void SendData(const Attributes::Attr& data);
  /// Where the session's trace ends. It holds what players write, so it is kept out of the log.
  void DebugMessage(const std::string&) const {}
  bool IsDebug() const { return _debug; }
  void SetDebug(bool value) { _debug = value; }

  void OnClientConnected() override;
  void OnClientDisconnected() override;
  void OnMessageReceived(const Network::NetworkMessageData&) override {}
  void OnNetworkError(const Error& error) override;
  void OnMessageReceived(const Network::NetworkMessageData& data, IO::IReader& reader) override;

 private:
  std::array<WAMPRole*, 3> GetRoles() { return {&_publisher, &_caller, &_subscriber}; }
  void Dispatch(int code, const AttrList& msg);
  void ProcessWelcome(const AttrList& msg);
  void ProcessAbort(const AttrList& msg);
  void ProcessGoodbye(const AttrList& msg);
  void ProcessError(const AttrList& msg);

  Network::INetworkClient* _networkClient;
  bool _debug = false;
  bool _stopped = false;
  bool _goodbyeSent = false;
  std::int64_t _sessionId = 0;
  std::int64_t _requestId = 0;
  WAMPRolePublisher _publisher{*this};
  WAMPRoleCaller _caller{*this};
  WAMPRoleSubscriber _subscriber{*this};
  std::shared_ptr<StartRequest> _startRequest;
  std::shared_ptr<StopRequest> _stopRequest;
  std::shared_ptr<JoinRequest> _joinRequest;
  std::shared_ptr<LeaveRequest> _leaveRequest;
};

/// With which a reset ends what is pending.
inline Error ConnectionReset() {
  return {ErrorCodes::ConnectionClosed, "Connection reset"};
}

}  // namespace Quarrow::WAMP
