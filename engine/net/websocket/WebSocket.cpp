#include "engine/net/websocket/WebSocket.h"

#include <atomic>

#include "engine/core/Console.h"
#include "engine/net/websocket/WebSocketLink.h"

namespace Engine {
namespace {

using Phase = WebSocketLink::Phase;

std::atomic<bool> s_isVerbose = false;

}  // namespace

struct WebSocket::Parts {
  void Try(std::size_t index) {
    const Address& address = Addresses[index];
    if (s_isVerbose) Console::Write(LogKind::Message, "WebSocket: connecting to " + address.Host);
    Tried = index;
    SecondsTried = 0;
    Link = Context->Open(address, Protocols, UsedProxy);
  }

  void UpdateAttempt(double elapsed) {
    // What passed before the first update wasn't spent on the attempt, and a long frame counts as a short
    // one.
    const bool isFirstUpdate = !std::exchange(WasUpdated, true);
    if (!isFirstUpdate) SecondsTried += std::min(elapsed, 1.0);
    if (Link->GetPhase() == Phase::Opening && SecondsTried >= kConnectSeconds)
      Link->End({ErrorCode::ConnectionError, "Could not connect", "No answer in time"});

    if (Link->GetPhase() == Phase::Open && !isFirstUpdate) {
      Shown = State::Open;
      Link->StartReading();
    } else if (Link->GetPhase() == Phase::Ended) {
      Tried + 1 < Addresses.size() ? Try(Tried + 1) : Close(Link->GetError());
    }
  }

  void Close(Error error) {
    if (s_isVerbose) Console::Write(LogKind::Message, "WebSocket: closed. " + error.Text + " " + error.Cause);
    LastError = std::move(error);
    Shown = State::Closed;
    Link.reset();
  }

  const std::unique_ptr<WebSocketLink::Context> Context = WebSocketLink::Context::Create();
  std::vector<Address> Addresses;
  std::vector<std::string> Protocols;
  Proxy UsedProxy;
  /// Null while the socket is closed.
  std::shared_ptr<WebSocketLink> Link;
  State Shown = State::Closed;
  Error LastError;
  std::size_t Tried = 0;
  double SecondsTried = 0;
  bool WasUpdated = false;
};

WebSocket::WebSocket() : _parts(std::make_unique<Parts>()) {}

WebSocket::~WebSocket() {
  Disconnect();
}

void WebSocket::AddUrl(Address address) {
  _parts->Addresses.push_back(std::move(address));
}

void WebSocket::AddProtocol(std::string protocol) {
  _parts->Protocols.push_back(std::move(protocol));
}

void WebSocket::SetProxy(Proxy proxy) {
  _parts->UsedProxy = std::move(proxy);
}

void WebSocket::SetVerbose(bool value) {
  s_isVerbose = value;
}

void WebSocket::Connect() {
  if (_parts->Link) return;
  if (_parts->Addresses.empty()) return _parts->Close({ErrorCode::ConnectionError, "There is no address"});
  _parts->LastError = {};
  _parts->Shown = State::Connecting;
  _parts->WasUpdated = false;
  _parts->Try(0);
}

void WebSocket::Disconnect() {
  if (!_parts->Link) return;
  _parts->Context->Poll();
  _parts->Link->SayGoodbye();
  _parts->Context->Poll();
  _parts->Link->End({});
  // Frees what was under way.
  _parts->Context->Poll();
  _parts->Close({});
}

void WebSocket::Update(double elapsed) {
  _parts->Context->Poll();
  WebSocketLink* link = _parts->Link.get();
  // What has arrived during a long frame may not have been read yet.
  if (link && _parts->Shown == State::Open) link->PassTime(std::min(elapsed, 1.0));
  if (_parts->Shown == State::Connecting) {
    _parts->UpdateAttempt(elapsed);
  } else if (link && link->GetPhase() == Phase::Ended && !link->HasMessages()) {
    _parts->Close(link->GetError());
  }
}

void WebSocket::Send(std::string message, bool isBinary) {
  if (GetState() != State::Open) return;
  // The message before has left, most likely, but its completion stands in the way of this one.
  if (_parts->Link->IsSending()) _parts->Context->Poll();
  _parts->Link->Send(std::move(message), isBinary);
}

void WebSocket::Ping() {
  if (GetState() == State::Open) _parts->Link->Ping();
}

WebSocket::State WebSocket::GetState() const {
  return _parts->Shown;
}

int WebSocket::GetConnectedUrlIndex() const {
  return GetState() == State::Open ? static_cast<int>(_parts->Tried) : -1;
}

std::optional<std::string> WebSocket::TakeMessage() {
  return GetState() == State::Open ? _parts->Link->TakeMessage() : std::nullopt;
}

const WebSocket::Error& WebSocket::GetError() const {
  return _parts->LastError;
}

WebSocket::Error WebSocket::TakeError() {
  return std::exchange(_parts->LastError, {});
}

}  // namespace Engine
