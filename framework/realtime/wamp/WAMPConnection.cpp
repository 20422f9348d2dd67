#include "framework/realtime/wamp/WAMPConnection.h"

#include "engine/core/Console.h"
#include "framework/attributes/JsonAttrParser.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/realtime/wamp/WAMPMessage.h"

namespace Quarrow::WAMP {

using Engine::FormatError;
using Engine::Make;

namespace {

/// The request is no longer pending when its handler runs, which may begin the next one or reset the session.
template <class R, class... Results>
void Complete(std::shared_ptr<R>& pending, const Results&... results) {
  if (const auto request = std::exchange(pending, nullptr)) request->Complete(results...);
}

bool HasCode(const AttrList& msg) {
  if (msg.GetCount() == 0) return false;
  const Attributes::AttrChild& code = msg.GetChildren().front();
  return !code.GetContainer() && code.GetValue().GetType() != Attributes::AttrValueType::STRING;
}

}  // namespace

WAMPConnection::WAMPConnection(Network::INetworkClient& networkClient) : _networkClient(&networkClient) {
  networkClient.AddDelegate(this);
  networkClient.RegisterReceiver(this);
}

// ---- the transport ----

std::shared_ptr<StartRequest> WAMPConnection::Start(Engine::Callback<void()> completionHandler) {
  const auto request = _startRequest = std::make_shared<StartRequest>(std::move(completionHandler));
  _networkClient->Connect();
  return request;
}

std::shared_ptr<StopRequest> WAMPConnection::Stop(Engine::Callback<void()> completionHandler) {
  const auto request = _stopRequest = std::make_shared<StopRequest>(std::move(completionHandler));
  _stopped = true;
  _networkClient->Disconnect();
  return request;
}

void WAMPConnection::OnClientConnected() {
  Complete(_startRequest);
}

void WAMPConnection::OnClientDisconnected() {
  Complete(_stopRequest);
  ResetToInitialState();
}

void WAMPConnection::OnNetworkError(const Error&) {
  Stop({});
  ResetToInitialState();
}

void WAMPConnection::ResetToInitialState() {
  _stopped = _goodbyeSent = false;
  _requestId = 0;
  Engine::Guarded("WAMP: ending a join", [this] { Complete(_joinRequest, ConnectionReset(), 0, nullptr); });
  Engine::Guarded("WAMP: ending a leave",
                  [this] { Complete(_leaveRequest, ConnectionReset(), "wamp.error.connection_reset"); });
  for (WAMPRole* role : GetRoles()) role->ResetToInitialState();
}

void WAMPConnection::SendData(const Attributes::Attr& data) {
  const auto message = _networkClient->CreateMessage({});
  message->GetWriter().Write(Attributes::JsonAttrSerializer().SerializeString(data));
  message->Send();
}

// ---- joining and leaving ----

std::shared_ptr<JoinRequest> WAMPConnection::Join(const std::string& realm,
                                                  const Kwargs& additionalDetailsDic,
                                                  OnJoinCompleted completionHandler) {
  if (_joinRequest) {
    completionHandler(Error(ErrorCodes::JoinInProgress, "Another JOIN already in progress"), 0, nullptr);
    return nullptr;
  }
  const auto request = _joinRequest = std::make_shared<JoinRequest>(std::move(completionHandler));
  DebugMessage("Joining realm " + realm);
  const auto roles = Make<AttrDic>();
  for (const WAMPRole* role : GetRoles()) role->AddRoleDetails(*roles);
  const auto details = Make<AttrDic>();
  details->Set("roles", roles);
  if (additionalDetailsDic) {
    for (const auto& [key, value] : additionalDetailsDic->GetEntries()) details->Set(key, value);
  }
  SendData(*MakeMessage(MsgCode::HELLO, realm, details));
  return request;
}

bool WAMPConnection::AbortJoining() {
  if (!_joinRequest) return false;
  const auto details = Make<AttrDic>();
  details->SetValue("message", "Joining aborted by client.");
  SendData(*MakeMessage(MsgCode::ABORT, details, "wamp.error.client_aborting"));
  Complete(_joinRequest, Error(ErrorCodes::SessionAborted, "Joining aborted by client"), 0, nullptr);
  return true;
}

std::shared_ptr<LeaveRequest> WAMPConnection::Leave(OnLeft completionHandler, const std::string& reason) {
  if (_leaveRequest) {
    completionHandler(Error(ErrorCodes::LeaveInProgress, "Another LEAVE already in progress"), reason);
    return nullptr;
  }
  if (!HasActiveSession()) {
    completionHandler(Error(ErrorCodes::NoSession, "Leaving an inexistent session"), reason);
    return nullptr;
  }
  const auto request = _leaveRequest = std::make_shared<LeaveRequest>(std::move(completionHandler));
  DebugMessage("Leaving realm with reason " + reason);
  _goodbyeSent = true;
  SendGoodbye(nullptr, reason);
  return request;
}

void WAMPConnection::SendGoodbye(const Kwargs& detailsDict, const std::string& reason) {
  SendData(*MakeMessage(MsgCode::GOODBYE, detailsDict ? detailsDict : Make<AttrDic>(), reason));
}

// ---- what the router says ----

void WAMPConnection::OnMessageReceived(const Network::NetworkMessageData&, IO::IReader& reader) {
  const auto parsed = Attributes::JsonAttrParser().ParseString(reader.ReadString());
  if (!parsed || !parsed->IsList())
    throw FormatError("Invalid WAMP message structure. It should be a AttrList.");
  const auto& msg = static_cast<const AttrList&>(*parsed);
  if (!HasCode(msg)) throw FormatError("Missing message type field in message: " + msg.ToString());
  if (_stopped) return DebugMessage("Recieved message while stopped " + msg.ToString());
  Dispatch(msg.Get<int>(0), msg);
}

void WAMPConnection::Dispatch(int code, const AttrList& msg) {
  using namespace MsgCode;
  switch (code) {
    case WELCOME:
      return ProcessWelcome(msg);
    case ABORT:
      return ProcessAbort(msg);
    case GOODBYE:
      return ProcessGoodbye(msg);
    case ERROR:
      return ProcessError(msg);
    case PUBLISHED:
      return _publisher.ProcessPublished(msg);
    case SUBSCRIBED:
      return _subscriber.ProcessSubscribed(msg);
    case UNSUBSCRIBED:
      return _subscriber.ProcessUnsubscribed(msg);
    case EVENT:
      return _subscriber.ProcessEvent(msg);
    case RESULT:
      return _caller.ProcessCallResult(msg);
  }
  constexpr std::array kNotForUs{HELLO,     CHALLENGE,   AUTHENTICATE, PUBLISH,
                                 SUBSCRIBE, UNSUBSCRIBE, CALL,         CANCEL};
  if (std::ranges::count(kNotForUs, code) > 0 || (code >= REGISTER && code <= YIELD))
    throw FormatError("Received invalid WAMP message code: " + std::to_string(code));
  throw std::out_of_range("");
}

void WAMPConnection::ProcessWelcome(const AttrList& msg) {
  const MessageReader reader(msg, "WELCOME");
  reader.RequireLength(3, 3);
  const std::int64_t sessionId = reader.GetInteger(1, "Session");
  const Kwargs details = reader.GetDictionary(2, "Details");
  if (!_joinRequest) return;
  _sessionId = sessionId;
  Complete(_joinRequest, Error(), sessionId, details);
}

void WAMPConnection::ProcessAbort(const AttrList& msg) {
  const MessageReader reader(msg, "ABORT");
  reader.RequireLength(3, 3);
  Complete(_joinRequest, Error(ErrorCodes::SessionAborted, reader.GetText(2, "Reason must be an string")), 0,
           nullptr);
}

void WAMPConnection::ProcessGoodbye(const AttrList& msg) {
  if (!HasActiveSession()) throw FormatError("Invalid GOODBYE received when no session was established");
  _sessionId = 0;
  if (!_goodbyeSent) SendGoodbye(nullptr, "wamp.error.goodbye_and_out");
  Complete(_leaveRequest, Error(), msg.Get<std::string>(2));
  OnGoodbye();
}

void WAMPConnection::ProcessError(const AttrList& msg) {
  const MessageReader reader(msg, "ERROR");
  reader.RequireLength(5, 7);
  const std::int64_t type = reader.GetInteger(1, "REQUEST.Type");
  const std::int64_t id = reader.GetInteger(2, "REQUEST.Request");
  const auto details = msg.Get(3);
  const bool hasDetails = details && details->IsDic();
  const auto description =
      hasDetails ? details->AsDic()->Get<std::string>("message") : msg.Get<std::string>(4);
  const int code = hasDetails ? details->AsDic()->Get<int>("code") : 0;
  const Args args = reader.GetList(5, "Arguments");
  const Kwargs kwargs = reader.GetDictionary(6, "ArgumentsKw");
  switch (type) {
    case MsgCode::PUBLISH:
      return _publisher.ProcessPublishError(id, description);
    case MsgCode::SUBSCRIBE:
      return _subscriber.ProcessSubscribeError(id, description);
    case MsgCode::UNSUBSCRIBE:
      return _subscriber.ProcessUnsubscribeError(id, description);
    case MsgCode::CALL:
      return _caller.ProcessCallError(id, code == 0 ? ErrorCodes::CallError : code, description, args,
                                      kwargs);
    case MsgCode::REGISTER:
    case MsgCode::UNREGISTER:
      throw Engine::NotImplementedError("CALLEE role not implemented");
  }
  throw FormatError(
      "Invalid ERROR message - ERROR.Type must one of CALL, REGISTER, UNREGISTER, PUBLISH, SUBSCRIBE, "
      "UNSUBSCRIBE");
}

}  // namespace Quarrow::WAMP
