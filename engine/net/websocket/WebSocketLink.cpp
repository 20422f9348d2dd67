#include "engine/net/websocket/WebSocketLink.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/bind_handler.hpp>
#include <boost/beast/core/buffers_prefix.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <functional>
#include <list>

#include "engine/net/NameLookup.h"
#include "engine/net/UserAgent.h"

namespace Engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using Failure = boost::system::error_code;
using ErrorCode = WebSocket::ErrorCode;

/// Reading pauses while the messages that weren't taken are as many or as large as this.
constexpr std::size_t kMostWaitingMessages = 4096;
constexpr std::size_t kMostWaitingBytes = WebSocket::kLargestMessage;
constexpr std::size_t kMostUnsentBytes = 4 * WebSocket::kLargestMessage;
constexpr std::size_t kLongestProxyAnswer = 8192;
/// By which a server's address is tried before its next one.
constexpr std::chrono::milliseconds kHeadStart{250};
/// Seconds of silence after a message or a ping until the next ping, and from there to the end.
constexpr double kLongestSilence = 2;
/// Pings, pongs and empty fragments never fill the inbox, and a flood of them must not hold up the frame.
constexpr int kMostStepsInPoll = 64;

/// A TCP connection, with TLS or without, so that one WebSocket type serves both.
class Channel {
 public:
  using executor_type = tcp::socket::executor_type;

  explicit Channel(asio::io_context& io) : _socket(io) {}
  asio::ssl::stream<tcp::socket&>& Secure(asio::ssl::context& trust) { return _tls.emplace(_socket, trust); }

  executor_type get_executor() { return _socket.get_executor(); }
  tcp::socket& next_layer() { return _socket; }
  void EndUpgrade() { _answer.reset(); }
  template <class Buffers, class Handler>
  void async_read_some(const Buffers& buffers, Handler&& handler) {
    if (!_answer) return Read(buffers, std::forward<Handler>(handler));
    if (_answer->find("\r\n\r\n") != std::string::npos) {
      const Failure declined = beast::websocket::error::upgrade_declined;
      return asio::post(get_executor(),
                        beast::bind_front_handler(std::forward<Handler>(handler), declined, 0));
    }
    Read(buffers, [this, buffers, handler = std::forward<Handler>(handler)](Failure failure,
                                                                            std::size_t bytes) mutable {
      *_answer += beast::buffers_to_string(beast::buffers_prefix(bytes, buffers));
      handler(failure, bytes);
    });
  }
  template <class Buffers, class Handler>
  void async_write_some(const Buffers& buffers, Handler&& handler) {
    if (_tls) return _tls->async_write_some(buffers, std::forward<Handler>(handler));
    _socket.async_write_some(buffers, std::forward<Handler>(handler));
  }
  /// Nothing is left to wait for once both sides have sent their closing frames.
  template <class Handler>
  friend void async_teardown(beast::role_type, Channel& channel, Handler&& handler) {
    asio::post(channel.get_executor(), beast::bind_front_handler(std::forward<Handler>(handler), Failure()));
  }

 private:
  template <class Buffers, class Handler>
  void Read(const Buffers& buffers, Handler&& handler) {
    if (_tls) return _tls->async_read_some(buffers, std::forward<Handler>(handler));
    _socket.async_read_some(buffers, std::forward<Handler>(handler));
  }

  tcp::socket _socket;
  std::optional<asio::ssl::stream<tcp::socket&>> _tls;
  /// To the request for the upgrade, until it has been granted. Behind its head, only a refusal goes on.
  /// Beast would read that to the end, however long it is, and ends the program over some that come in
  /// chunks.
  std::optional<std::string> _answer{""};
};

class BeastContext final : public WebSocketLink::Context {
 public:
  std::shared_ptr<WebSocketLink> Open(const WebSocket::Address& address,
                                      const std::vector<std::string>& protocols,
                                      const WebSocket::Proxy& proxy) override;
  void Poll() override {
    std::erase_if(Lookups, [](const auto& follow) { return follow(); });
    Io.restart();
    for (int i = 0; i < kMostStepsInPoll && Io.poll_one() > 0; ++i) continue;
  }
  /// Loading the system's certificates takes a while, and only "wss" needs them.
  asio::ssl::context& GetTrust() {
    if (_trust) return *_trust;
    _trust.emplace(asio::ssl::context::tls_client);
    SSL_CTX_set_min_proto_version(_trust->native_handle(), TLS1_2_VERSION);
    _trust->set_default_verify_paths();
    _trust->set_verify_mode(asio::ssl::verify_peer);
    return *_trust;
  }

 private:
  std::optional<asio::ssl::context> _trust;

 public:
  asio::io_context Io{1};
  /// Each says whether it is done.
  std::vector<std::function<bool()>> Lookups;
};

class BeastLink final : public WebSocketLink, public std::enable_shared_from_this<BeastLink> {
 public:
  BeastLink(BeastContext& context, WebSocket::Address address, const std::vector<std::string>& protocols)
      : _context(context), _address(std::move(address)), _stream(context.Io) {
    std::string offered;
    for (const std::string& protocol : protocols) offered += (offered.empty() ? "" : ", ") + protocol;
    _stream.set_option(
        beast::websocket::stream_base::decorator([offered](beast::websocket::request_type& request) {
          request.set(beast::http::field::user_agent, kUserAgent);
          if (!offered.empty()) request.set(beast::http::field::sec_websocket_protocol, offered);
        }));
    _stream.read_message_max(WebSocket::kLargestMessage);
    _stream.auto_fragment(false);
    _stream.control_callback([this](beast::websocket::frame_type, beast::string_view) { NoteLife(); });
  }

  void Open(const WebSocket::Proxy& proxy) {
    _usesProxy = !proxy.Host.empty();
    const std::string& host = _usesProxy ? proxy.Host : _address.Host;
    const auto port = static_cast<std::uint16_t>(_usesProxy ? proxy.Port : _address.Port);
    if (_address.Scheme != "ws" && _address.Scheme != "wss")
      return End({ErrorCode::ConnectionError, "The address is not that of a WebSocket"});
    // Looking a name up takes a thread, which these don't need.
    if (host == "localhost")
      return Connect({{asio::ip::address_v4::loopback(), port}, {asio::ip::address_v6::loopback(), port}});
    Failure isName;
    const auto number = asio::ip::make_address(host, isName);
    if (!isName) return Connect({{number, port}});
    _context.Lookups.push_back([self = shared_from_this(), lookup = NameLookup(host), port] {
      if (self->_phase == Phase::Opening && !lookup.IsDone()) return false;
      if (self->_phase == Phase::Opening) self->OnLookedUp(lookup.GetAddresses(), port);
      return true;
    });
  }

  Phase GetPhase() const override { return _phase; }
  const WebSocket::Error& GetError() const override { return _error; }
  bool HasMessages() const override { return !_inbox.empty(); }
  bool IsSending() const override { return !_outbox.empty(); }

  void StartReading() override {
    if (_phase != Phase::Open || _isReading || IsInboxFull()) return;
    _isReading = true;
    _stream.async_read(_received, Then(&BeastLink::OnRead));
  }

  std::optional<std::string> TakeMessage() override {
    if (_inbox.empty()) return {};
    std::string message = std::move(_inbox.front());
    _inbox.pop_front();
    _waitingBytes -= message.size();
    StartReading();
    return message;
  }

  void Send(std::string message, bool isBinary) override {
    if (_phase != Phase::Open) return;
    _unsentBytes += message.size();
    if (_unsentBytes > kMostUnsentBytes)
      return End({ErrorCode::WriteError, "The other side takes no more messages"});
    if (!_silence) _silence = 0;
    _outbox.push_back({std::move(message), isBinary});
    if (_outbox.size() == 1) Write();
  }

  void Ping() override {
    // While reading pauses, an answer couldn't be heard.
    if (_phase != Phase::Open || IsInboxFull()) return;
    if (_unansweredPings++ >= WebSocket::kMostUnansweredPings)
      return End({ErrorCode::MaxPings, "The other side answers no pings"});
    if (!_silence) _silence = 0;
    if (!std::exchange(_isPinging, true)) _stream.async_ping({}, Then(&BeastLink::OnPinged));
  }

  void PassTime(double seconds) override {
    // A long message is heard before its end.
    if (std::exchange(_readBytes, _received.size()) != _received.size()) {
      _unansweredPings = 0;
      if (_silence) _silence = 0;
    }
    if (!_silence || IsInboxFull()) return;
    const double before = std::exchange(_silence, *_silence + seconds).value();
    if (before < kLongestSilence && *_silence >= kLongestSilence) {
      Ping();
    } else if (*_silence >= 2 * kLongestSilence) {
      // The phone has changed its network, most likely. That is no failure: a new connection does. What this
      // one holds back is said again there, and must not arrive from here as well.
      Failure ignored;
      GetSocket().set_option(asio::socket_base::linger(true, 0), ignored);
      End({});
    }
  }

  void SayGoodbye() override {
    if (_phase == Phase::Open)
      _stream.async_close(beast::websocket::close_code::normal, Then(&BeastLink::OnClosed));
  }

  void End(WebSocket::Error error) override {
    if (std::exchange(_phase, Phase::Ended) == Phase::Ended) return;
    _error = std::move(error);
    StopTrying();
    Failure ignored;
    GetSocket().close(ignored);
  }

 private:
  struct Outgoing {
    std::string Message;
    bool IsBinary;
  };
  /// A completion that keeps the link alive, and goes on with the next step unless the link has ended.
  struct Step {
    std::shared_ptr<BeastLink> Link;
    void (BeastLink::*Next)();
    ErrorCode Code;
    void operator()(Failure failure, const auto&...) const {
      if (Link->GoesOn(failure, Code)) (Link.get()->*Next)();
    }
  };

  Step Then(void (BeastLink::*next)(), ErrorCode code = ErrorCode::StreamError) {
    return {shared_from_this(), next, code};
  }

  bool GoesOn(Failure failure, ErrorCode code = ErrorCode::StreamError) {
    if (failure == beast::websocket::error::closed) {
      End({});
    } else if (failure && _phase == Phase::Opening) {
      End({ErrorCode::ConnectionError, "Could not connect", failure.message()});
    } else if (failure) {
      End({code, "The connection was lost", failure.message()});
    }
    return _phase != Phase::Ended;
  }

  tcp::socket& GetSocket() { return _stream.next_layer().next_layer(); }
  bool IsInboxFull() const {
    return _inbox.size() >= kMostWaitingMessages || _waitingBytes >= kMostWaitingBytes;
  }
  std::string GetHost() const {
    const bool isVersion6 = _address.Host.find(':') != std::string::npos;
    return isVersion6 ? "[" + _address.Host + "]" : _address.Host;
  }
  std::string GetAuthority() const { return GetHost() + ":" + std::to_string(_address.Port); }

  // ---- opening: the connection, the proxy's tunnel, TLS, the upgrade ----

  void OnLookedUp(const std::vector<std::string>& addresses, std::uint16_t port) {
    if (addresses.empty())
      return End({ErrorCode::ConnectionError, "Could not connect", "The name is unknown"});
    std::deque<tcp::endpoint> endpoints;
    for (const std::string& address : addresses)
      endpoints.emplace_back(asio::ip::make_address(address), port);
    Connect(std::move(endpoints));
  }

  void Connect(std::deque<tcp::endpoint> endpoints) {
    _untried = std::move(endpoints);
    TryNext();
  }

  /// A network may lead to some of the addresses only, and swallow what goes to the others. So the next one
  /// soon gets its chance as well, and whichever answers first counts.
  void TryNext() {
    if (_untried.empty()) return;
    tcp::socket& socket = _attempts.emplace_back(_context.Io);
    socket.async_connect(_untried.front(), [self = shared_from_this(), &socket](Failure failure) {
      self->OnTried(socket, failure);
    });
    _untried.pop_front();
    _headStart.expires_after(kHeadStart);
    _headStart.async_wait([self = shared_from_this()](Failure isStopped) {
      if (!isStopped) self->TryNext();
    });
  }

  void OnTried(tcp::socket& socket, Failure failure) {
    // Another one was faster, or the link has ended.
    if (_attempts.empty()) return;
    if (!failure) {
      GetSocket() = std::move(socket);
      StopTrying();
      return OnConnected();
    }
    _attempts.remove_if([&socket](const tcp::socket& attempt) { return &attempt == &socket; });
    TryNext();
    if (_attempts.empty()) GoesOn(failure);
  }

  void StopTrying() {
    _untried.clear();
    _attempts.clear();
    _headStart.cancel();
  }

  void OnConnected() {
    Failure ignored;
    GetSocket().set_option(tcp::no_delay(true), ignored);
    if (!_usesProxy) return Secure();
    _proxyText = "CONNECT " + GetAuthority() + " HTTP/1.1\r\nHost: " + GetAuthority() +
                 "\r\nUser-Agent: " + kUserAgent + "\r\n\r\n";
    asio::async_write(GetSocket(), asio::buffer(_proxyText), Then(&BeastLink::OnProxyAsked));
  }

  void OnProxyAsked() {
    _proxyText.clear();
    asio::async_read_until(GetSocket(), asio::dynamic_buffer(_proxyText, kLongestProxyAnswer), "\r\n\r\n",
                           Then(&BeastLink::OnProxyAnswered));
  }

  void OnProxyAnswered() {
    // "HTTP/1.1 200 OK"
    if (_proxyText.starts_with("HTTP/1.") && _proxyText.compare(8, 2, " 2") == 0) return Secure();
    End({ErrorCode::ConnectionError, "The proxy refuses the connection"});
  }

  void Secure() {
    if (_address.Scheme != "wss") return Upgrade();
    auto& tls = _stream.next_layer().Secure(_context.GetTrust());
    SSL_set_tlsext_host_name(tls.native_handle(), _address.Host.c_str());
    tls.set_verify_callback(asio::ssl::host_name_verification(_address.Host));
    tls.async_handshake(asio::ssl::stream_base::client, Then(&BeastLink::Upgrade));
  }

  void Upgrade() {
    // Gateways look for a site by this name, and find none that has the usual port in it.
    const bool isUsualPort = _address.Port == (_address.Scheme == "wss" ? 443 : 80);
    _stream.async_handshake(isUsualPort ? GetHost() : GetAuthority(), _address.PathAndQuery,
                            Then(&BeastLink::OnUpgraded));
  }
  void OnUpgraded() {
    _stream.next_layer().EndUpgrade();
    _phase = Phase::Open;
  }

  // ---- messages ----

  void NoteLife() {
    _unansweredPings = 0;
    _silence.reset();
  }

  void OnRead() {
    _isReading = false;
    NoteLife();
    _waitingBytes += _received.size();
    _inbox.emplace_back(static_cast<const char*>(_received.data().data()), _received.size());
    _received.clear();
    StartReading();
  }

  void Write() {
    _stream.binary(_outbox.front().IsBinary);
    _stream.async_write(asio::buffer(_outbox.front().Message),
                        Then(&BeastLink::OnWritten, ErrorCode::WriteError));
  }

  void OnWritten() {
    _unsentBytes -= _outbox.front().Message.size();
    _outbox.pop_front();
    if (!_outbox.empty()) Write();
  }

  void OnPinged() { _isPinging = false; }
  void OnClosed() { End({}); }

  BeastContext& _context;
  WebSocket::Address _address;
  beast::websocket::stream<Channel, false> _stream;
  Phase _phase = Phase::Opening;
  WebSocket::Error _error;
  bool _usesProxy = false;
  std::string _proxyText;
  /// The server's addresses, and the connections that are under way to others of them.
  std::deque<tcp::endpoint> _untried;
  std::list<tcp::socket> _attempts;
  asio::steady_timer _headStart{_context.Io};

  beast::flat_buffer _received;
  /// How much of it there was when time last passed.
  std::size_t _readBytes = 0;
  bool _isReading = false;
  std::deque<std::string> _inbox;
  std::size_t _waitingBytes = 0;
  std::deque<Outgoing> _outbox;
  std::size_t _unsentBytes = 0;
  bool _isPinging = false;
  int _unansweredPings = 0;
  /// Seconds for which nothing was heard since something was sent; none while nobody waits for an answer.
  std::optional<double> _silence;
};

std::shared_ptr<WebSocketLink> BeastContext::Open(const WebSocket::Address& address,
                                                  const std::vector<std::string>& protocols,
                                                  const WebSocket::Proxy& proxy) {
  const auto link = std::make_shared<BeastLink>(*this, address, protocols);
  link->Open(proxy);
  return link;
}

}  // namespace

std::unique_ptr<WebSocketLink::Context> WebSocketLink::Context::Create() {
  return std::make_unique<BeastContext>();
}

}  // namespace Engine
