#include "framework/backend/sync/CommandQueue.h"

#include "engine/core/Console.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/AttrUtils.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/http/BackendAnswer.h"
#include "framework/backend/http/IHttpClient.h"
#include "framework/backend/login/ILoginData.h"
#include "framework/backend/login/LoginProtocol.h"
#include "framework/core/Log.h"
#include "framework/core/TimeUtils.h"
#include "framework/core/text/NumberText.h"
#include "framework/services/appevents/IAppEvents.h"
#include "framework/sync/CommandReceiver.h"
#include "framework/sync/StandardCommands.h"

namespace Quarrow::ServerSync {

using Attributes::MakeDic;
using Login::LoginProtocol::kSessionId;
using Network::HttpRequest;
using Network::HttpResponse;
namespace TimeUtils = Utils::TimeUtils;

namespace {

/// Calls a callback or raises an event. What that throws must not keep a send from ending.
template <class Listener, class... Arguments>
void Tell(const Listener& listener, const Arguments&... arguments) {
  Engine::Guarded("the command queue", [&] { listener(arguments...); });
}

template <class... Parameters, class... Arguments>
void Tell(const Engine::Event<Parameters...>& event, const Arguments&... arguments) {
  Engine::RaiseGuarded("the command queue", event, arguments...);
}
template <class Listener, class... Arguments>
void TellAll(std::vector<Listener> listeners, const Arguments&... arguments) {
  for (const Listener& listener : listeners) Tell(listener, arguments...);
}

void CopyCommands(const std::shared_ptr<Packet>& from, Packet& to) {
  if (from) to.Append(*from);
}

/// The error of a reply. Even one without code and message must not read as a success.
std::optional<Error> FindError(const std::shared_ptr<Attr>& reply) {
  std::optional<Error> error = Attributes::AttrUtils::GetError(reply);
  if (error && !error->HasError()) error->Msg = "The backend reported an error without a description.";
  return error;
}

}  // namespace

/// The latest request.
struct CommandQueue::Flight {
  /// Its callback holds the flight.
  std::weak_ptr<Network::IHttpConnection> Connection;
  bool HasEnded = false;
  /// The queue has been reset: nobody reads the reply.
  bool IsAbandoned = false;
};

CommandQueue::CommandQueue(Utils::IUpdateScheduler* scheduler, Network::IHttpClient& httpClient,
                           const CommandQueueSettings& settings)
    : _settings(settings),
      _scheduler(scheduler),
      _httpClient(&httpClient),
      _farewell(httpClient),
      _currentTimeout(settings.Timeout) {
  TimeUtils::OffsetChanged.Add({this, &CommandQueue::OnTimeOffsetChanged});
}

void CommandQueue::SetLoginData(Login::ILoginData* loginData) {
  _loginData = loginData;
}

void CommandQueue::SetCommandReceiver(CommandReceiver* receiver) {
  _commandReceiver = receiver;
}

Utils::DateTime CommandQueue::GetSyncTime() const {
  return TimeUtils::GetDateTime(_syncTimestamp);
}

// ---- starting and stopping ----

void CommandQueue::Start() {
  if (_running) return;
  if (!_loginData) throw Engine::InvalidOperationError("LoginData not assigned.");
  _syncTimestamp = TimeUtils::GetTimestamp();
  _lastSendTimestamp = _syncTimestamp - _settings.SendInterval;
  _currentTimeout = _settings.Timeout;
  _synced = true;
  // The login has ended the session to which it belonged.
  _farewell.Drop();
  if (!_scheduler) return;
  Utils::UpdateSchedulerExtension::AddFixed(*_scheduler, this, _settings.SendInterval);
  _running = true;
}

void CommandQueue::Stop() {
  if (_scheduler) _scheduler->Remove(this);
  _running = false;
}

void CommandQueue::Reset() {
  _nextPacketId = StartPacketId;
  _currentPacket = nullptr;
  _currentPacketFlushed = false;
  _sendingPacket = nullptr;
  _sentPackets.clear();
  _pendingAcks.clear();
  _sendingAcks.clear();
  _isKept = _sending = _isSessionLost = false;
  if (const auto flight = std::exchange(_flight, nullptr)) flight->IsAbandoned = true;
}

void CommandQueue::Dispose() {
  Stop();
  Reset();
  _autoSync = {};
  _trackEvent = {};
  SetAppEvents(nullptr);
  TimeUtils::OffsetChanged.Remove({this, &CommandQueue::OnTimeOffsetChanged});
}

// ---- gathering ----

Packet& CommandQueue::GetCurrentPacket() {
  if (!_currentPacket) _currentPacket = std::make_shared<Packet>();
  return *_currentPacket;
}

void CommandQueue::Add(const Command& cmd, CommandCallback callback) {
  const Command added = _isKept && cmd.IsUnique() ? GiveKeptId(cmd) : cmd;
  if (!GetCurrentPacket().Add(added, std::move(callback))) ReportClockChange();
}

/// A full device may keep the command that this one replaces for good. The backend must know its id then, or
/// the next start would bring the older state back.
Command CommandQueue::GiveKeptId(const Command& cmd) {
  for (const PackedCommand& kept : GetCurrentPacket()) {
    if (kept.Command.GetName() != cmd.GetName()) continue;
    const std::shared_ptr<AttrDic> data = cmd.ToAttr();
    data->SetValue(Command::AttrKeyId, kept.Command.GetId());
    return Command(*data);
  }
  return cmd;
}

int CommandQueue::Remove(const Packet::FilterDelegate& filter) {
  return _currentPacket ? _currentPacket->Remove(filter) : 0;
}

void CommandQueue::Flush(Packet::FinishDelegate callback) {
  Packet& packet = GetCurrentPacket();
  if (callback) packet.Finished.push_back(std::move(callback));
  _currentPacketFlushed = true;
}

void CommandQueue::Flush(Action callback) {
  Flush(Packet::FinishDelegate(this, [callback](const Error&) { callback(); }));
}

void CommandQueue::AddAutoSync() {
  if (!_autoSyncEnabled) return;
  std::shared_ptr<Attr> data;
  try {
    data = SyncDelegate(_autoSync)();
  } catch (const std::exception& exception) {
    ReportException(exception);
  }
  if (!data) return;
  const std::int32_t hash = data->GetHashCode();
  if (std::exchange(_lastAutoSyncDataHash, hash) != hash) Add(SyncCommand(data));
  Flush();
}

// ---- sending ----

void CommandQueue::Update() {
  AddAutoSync();
  if (_sending) return;
  _sending = true;
  ChooseNextPacket();
  if (!_sendingPacket && _settings.PingEnabled) _sendingPacket = std::make_shared<Packet>();
  Transmit({this, [this] { EndSend({}); }});
}

void CommandQueue::Send(Action finish) {
  if (_sending) {
    _waitingSends.push_back(std::move(finish));
    // The player's state follows a victory's report, and has to outlast the program as well.
    if (_isKept) KeepUnanswered();
  } else {
    BeginSend({std::move(finish)});
  }
}

void CommandQueue::BeginSend(Actions finish) {
  _sending = true;
  AddAutoSync();
  if (!_sendingPacket) return SendNextPacket(std::move(finish));
  // A packet that failed goes first, and nothing overtakes it.
  Transmit({this, [this, finish] { _sendingPacket ? EndSend(finish) : SendNextPacket(finish); }});
}

void CommandQueue::SendNextPacket(Actions finish) {
  ChooseNextPacket();
  Transmit({this, [this, finish] { EndSend(finish); }});
}

void CommandQueue::EndSend(const Actions& finish) {
  TellAll(finish);
  // One of them may have reset the queue and begun a send of its own.
  if (_flight && !_flight->HasEnded) return;
  _sending = false;
  if (!_waitingSends.empty()) BeginSend(std::exchange(_waitingSends, {}));
}

void CommandQueue::ChooseNextPacket() {
  if (_sendingPacket || !_currentPacket) return;
  if (!_currentPacketFlushed && !_currentPacket->IsAtomic()) return;
  _sendingPacket = std::exchange(_currentPacket, nullptr);
  _currentPacketFlushed = false;
}

/// Sends the sending packet, if there is one, and processes the reply. `then` follows unless the queue is
/// reset meanwhile; it may run inside this call.
void CommandQueue::Transmit(Action then) {
  const std::shared_ptr<Packet> packet = _sendingPacket;
  std::optional<HttpRequest> request =
      packet ? MakeRequest(*packet, _sendingAcks = _pendingAcks) : std::nullopt;
  if (!request) return then();
  // The next start would take back what the backend gets now, if it sent an older state.
  if (_isKept) KeepUnanswered();

  _lastSendTimestamp = TimeUtils::GetTimestamp();
  const auto flight = _flight = std::make_shared<Flight>();
  const auto onReply = [this, flight, packet, then](const HttpResponse& response) {
    flight->HasEnded = true;
    if (!flight->IsAbandoned) ProcessReply(response, packet);
    if (!flight->IsAbandoned) then();
  };
  flight->Connection = _httpClient->Send(*std::move(request), {this, onReply});
}

/// Nothing while the player has no session.
std::optional<HttpRequest> CommandQueue::MakeRequest(Packet& packet, const std::vector<std::string>& acks) {
  if (!packet.HasId()) packet.SetId(_nextPacketId++);
  const std::shared_ptr<AttrDic> document = packet.ToRequestAttr();
  if (!acks.empty()) document->Set("acks", Engine::Make<Attributes::AttrList>(acks));
  try {
    HttpRequest request = MakeRequest(Attributes::JsonAttrSerializer().SerializeString(*document));
    if (request.HasQueryParam(kSessionId)) return request;
  } catch (const std::exception& exception) {
    ReportException(exception);
  }
  return std::nullopt;
}

HttpRequest CommandQueue::MakeRequest(std::string body) const {
  HttpRequest request;
  request.SetBody(std::move(body));
  request.AddHeader(HttpRequest::ContentTypeHeader, HttpRequest::ContentTypeJson);
  request.AddHeader(HttpRequest::AcceptHeader, HttpRequest::ContentTypeJson);
  request.SetCompressBody(true);
  request.SetPriority(Network::HttpRequestPriority::High);
  request.SetIsRepeatable(true);
  request.SetTimeout(_currentTimeout);
  _loginData->SetupHttpRequest(request, Uri);
  return request;
}

/// Sends everything that may leave in one request. The commands' callbacks hear nothing of it.
void CommandQueue::SendFarewell() {
  AddAutoSync();
  if (_flight && !_flight->HasEnded) {
    // On a dead connection it would outlast this session, and hold up the next login's answer. Its commands
    // go once more, and the backend applies each once.
    _flight->IsAbandoned = true;
    Network::GiveUp(_flight->Connection);
  }
  Packet farewell;
  CopyCommands(std::exchange(_sendingPacket, nullptr), farewell);
  ChooseNextPacket();
  CopyCommands(std::exchange(_sendingPacket, nullptr), farewell);
  if (farewell.GetCount() == 0) return;
  if (auto request = MakeRequest(farewell, _pendingAcks)) {
    _farewell.Keep(*request);
    _farewell.Take(*std::move(request));
    _farewell.Send({});
  }
}

void CommandQueue::SendLeftovers(Base::ErrorDelegate then) {
  _farewell.TakeKept([this](std::string body) { return MakeRequest(std::move(body)); });
  _farewell.Send(std::move(then));
}

// ---- what outlasts the program ----

void CommandQueue::KeepUnanswered() {
  Packet packet;
  // It only leaves if nothing of this run does any more.
  packet.SetId(_nextPacketId);
  CopyCommands(_sendingPacket, packet);
  CopyCommands(_currentPacket, packet);
  const bool wasKept = std::exchange(_isKept, packet.GetCount() > 0);
  if (!_isKept) {
    if (wasKept) _farewell.DropKept();
  } else if (const auto request = MakeRequest(packet, _pendingAcks)) {
    _farewell.Keep(*request);
  }
}

// ---- replies ----

void CommandQueue::ProcessReply(const HttpResponse& received, const std::shared_ptr<Packet>& packet) {
  Tell(ResponseReceive, received);
  const HttpResponse& response = Network::FromBackend(received);
  std::shared_ptr<AttrDic> reply;
  if (!_settings.IgnoreResponses) {
    if (!response.HasError()) reply = Network::ReadReply(response, packet->GetCount() > 0);
    CheckSync(reply || (response.HasError() && !response.HasRecoverableError()));
    if (!_synced) {
      _currentTimeout *= _settings.BackoffMultiplier;
      return KeepUnanswered();
    }
  }
  // A listener has reset the queue.
  if (_sendingPacket != packet) return;

  _sendingPacket = nullptr;
  if (_isKept) KeepUnanswered();
  // By a clock that was set meanwhile, it may have taken a year.
  const auto duration =
      std::min(static_cast<float>(TimeUtils::GetTimestamp() - _lastSendTimestamp), _currentTimeout);
  _currentTimeout = std::max(duration, _settings.Timeout);
  if (_settings.IgnoreResponses) {
    for (const PackedCommand& command : *packet) TellAll(command.Finished, std::shared_ptr<Attr>(), Error());
    TellAll(packet->Finished, Error());
    return DropSentAcks();
  }
  _sentPackets.push_back(packet);
  reply ? ValidateReply(reply) : ReportRefusal(response);
}

void CommandQueue::CheckSync(bool synced) {
  const std::int64_t now = TimeUtils::GetTimestamp();
  if (std::exchange(_synced, synced) != synced) {
    _syncTimestamp = now;
    // What has gathered meanwhile follows at once.
    if (synced) _waitingSends.emplace_back();
    Tell(_trackEvent, "sync.change", MakeDic({{"game", MakeDic({{"synced", synced}})}}),
         Base::ErrorDelegate());
    Tell(SyncChange);
  }
  if (!synced && _settings.MaxOutOfSyncInterval > 0 &&
      now > _syncTimestamp + _settings.MaxOutOfSyncInterval) {
    ReportError(CommandQueueErrorType::OutOfSync, Error("Too much time passed without sync."));
  }
}

void CommandQueue::ValidateReply(const std::shared_ptr<AttrDic>& reply) {
  if (const auto error = FindError(reply)) return ReportError(CommandQueueErrorType::ResponseJson, *error);

  for (const auto& [key, packetReply] : reply->Get("packets")->AsDic()->GetEntries()) {
    const std::optional<int> id = Utils::NumberText::ParseInteger<int>(key);
    const auto packet =
        std::ranges::find_if(_sentPackets, [&](const auto& sent) { return id == sent->GetId(); });
    if (packet != _sentPackets.end()) ValidatePacket(packetReply->AsDic(), *packet);
  }
  for (const auto& [key, record] : reply->Get("push")->AsDic()->Get("commands")->AsDic()->GetEntries()) {
    ReceivePush(*record->AsDic());
  }
  DropSentAcks();
}

void CommandQueue::ValidatePacket(const std::shared_ptr<AttrDic>& reply, std::shared_ptr<Packet> packet) {
  if (const auto error = FindError(reply)) {
    std::erase(_sentPackets, packet);
    TellAll(packet->Finished, *error);
    ReportError(CommandQueueErrorType::ResponseJson, *error);
    for (const PackedCommand& command : *packet)
      TellAll(command.Finished, std::shared_ptr<Attr>(reply), *error);
    return;
  }
  for (const auto& [id, answer] : reply->Get("commands")->AsDic()->GetEntries()) {
    const PackedCommand* command = packet->GetCommand(id);
    if (!command) continue;
    AnswerCommand(*command, answer->AsDic()->Get("response"));
    packet->Remove(*command);
    _pendingAcks.push_back(id);
  }
  // A later reply may answer the others.
  if (packet->GetCount() > 0) return;
  std::erase(_sentPackets, packet);
  TellAll(packet->Finished, Error());
}

void CommandQueue::AnswerCommand(const PackedCommand& command, const std::shared_ptr<Attr>& response) {
  Tell(CommandResponse, command.Command, response);
  const std::optional<Error> error = FindError(response);
  TellAll(command.Finished, response, error.value_or(Error()));
  if (error) Tell(CommandError, command.Command, *error, response);
}

void CommandQueue::ReceivePush(const AttrDic& record) {
  std::string id = STCCommand::GetId(record);
  // The backend pushes a command until it is acknowledged, whether or not it can be carried out.
  if (_commandReceiver) Tell([&] { _commandReceiver->Receive(record, id); });
  _pendingAcks.push_back(std::move(id));
}

void CommandQueue::DropSentAcks() {
  for (const std::string& id : std::exchange(_sendingAcks, {})) {
    const auto pending = std::ranges::find(_pendingAcks, id);
    if (pending != _pendingAcks.end()) _pendingAcks.erase(pending);
  }
}

// ---- failures ----

void CommandQueue::ReportRefusal(const HttpResponse& response) {
  const int status = response.GetStatusCode();
  const CommandQueueErrorType type = status == FutureTimeStatusCode ? CommandQueueErrorType::ClockChange
                                     : status == SessionLostErrorStatusCode
                                         ? CommandQueueErrorType::SessionLost
                                         : CommandQueueErrorType::HttpResponse;
  _isSessionLost = type == CommandQueueErrorType::SessionLost;
  Error error = response.GetError();
  error.Code = status;
  ReportError(type, error, status);
}

void CommandQueue::ReportError(CommandQueueErrorType type, Error error, int httpCode) {
  const int number = static_cast<int>(type);
  if (error.Code == 0) error.Code = number;
  const auto details = MakeDic({{"error_type", number}, {"error_desc", error.Msg}, {"error_code", httpCode}});
  Tell(_trackEvent, "errors.sync", MakeDic({{"error", MakeDic({{"sync", details}})}}), Base::ErrorDelegate());
  Tell(GeneralError, type, error);
}

void CommandQueue::ReportException(const std::exception& exception) {
  LOG_X(exception);
  ReportError(CommandQueueErrorType::Exception, Error(exception.what()));
}

void CommandQueue::ReportClockChange() {
  Tell(GeneralError, CommandQueueErrorType::ClockChange, Error("Clock changed to the past"));
}

// ---- the app ----

void CommandQueue::SetAppEvents(AppEvents::IAppEvents* appEvents) {
  if (_appEvents) {
    _appEvents->GetGameWasLoaded().Remove(Action(this, &CommandQueue::Start));
    _appEvents->GetWillGoBackground().Remove(Action(this, &CommandQueue::OnWillGoBackground));
    _appEvents->GetWasOnBackground().Remove(Action(this, &CommandQueue::OnWasOnBackground));
    _appEvents->GetGameWillRestart().Remove(Action(this, &CommandQueue::OnGameWillRestart));
  }
  _appEvents = appEvents;
  if (!appEvents) return;
  // The queue comes after those who add commands at the same moment.
  appEvents->GetGameWasLoaded().Add(-1000, {this, &CommandQueue::Start});
  appEvents->GetWillGoBackground().Add(-25, {this, &CommandQueue::OnWillGoBackground});
  appEvents->GetWasOnBackground().Add(0, {this, &CommandQueue::OnWasOnBackground});
  appEvents->GetGameWillRestart().Add(-25, {this, &CommandQueue::OnGameWillRestart});
}

void CommandQueue::OnWillGoBackground() {
  _goToBackgroundTimestamp = TimeUtils::GetTimestamp();
  if (_running) Update();
}

void CommandQueue::OnWasOnBackground() {
  if (TimeUtils::GetTimestamp() < _goToBackgroundTimestamp) ReportClockChange();
}

void CommandQueue::OnGameWillRestart() {
  // A backend whose data have changed still takes what was played before. It refuses another device's.
  if (_running || _isSessionLost) {
    Stop();
    SendFarewell();
  }
  Reset();
}

void CommandQueue::OnTimeOffsetChanged(Utils::TimeSpan change) {
  _lastSendTimestamp += TimeUtils::GetTimestamp(change);
  _syncTimestamp += TimeUtils::GetTimestamp(change);
}

}  // namespace Quarrow::ServerSync
