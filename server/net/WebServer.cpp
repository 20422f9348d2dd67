#include "server/net/WebServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <map>
#include <optional>

#include "engine/core/Console.h"

namespace Server {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using beast::error_code;
using RealClock = std::chrono::steady_clock;
/// It takes memory for what has come, and not for what was announced.
using Body = http::basic_dynamic_body<beast::flat_buffer>;
using HttpMessage = http::request<Body>;

/// For a request to come and its answer to leave. It guards the machine, so it goes by the machine's clock.
constexpr auto kPatience = std::chrono::minutes(2);
/// A WebSocket from which nothing comes for half of this is sent a ping, and cut when it doesn't answer.
constexpr auto kLongestSilence = std::chrono::minutes(1);
constexpr auto kTimeBetweenSweeps = std::chrono::seconds(1);
/// So that a flood doesn't hold up the matches. In each round requests are answered, however much arrives.
constexpr int kMostRoundsInPoll = 5;
constexpr int kMostEventsInRound = 100;
/// So that many requests at once don't hold up the matches either. The rest waits for the next poll.
constexpr auto kLongestPoll = std::chrono::milliseconds(10);
/// For each second that a request waits, so many seconds of its peer's overdraft are forgiven. So the turn of
/// each request comes.
constexpr double kForgiveness = 10;
constexpr double kLeastDelay = 1e-6;
/// For whoever asks for too much, after all others.
constexpr auto kLongestOvertime = std::chrono::milliseconds(5);
/// At once, so that newcomers don't wait behind what the others have to say.
constexpr int kMostNewcomers = 100;
constexpr std::uint32_t kLargestHeader = 32 << 10;
/// In the form of all refusals. A client would take a bare status for a proxy's, and ask for ever.
constexpr char kTooLarge[] = R"({"error":{"code":413,"message":"The body is too large."}})";

class Connection;

/// What the connections share.
struct Hub {
  std::shared_ptr<Engine::PeerAccounts> Accounts;
  std::function<WebResponse(const WebRequest&)> Handler;
  ISocketListener* Sockets = nullptr;
  std::string Subprotocol;
  RealClock::duration GreetingTime;
  std::map<int, std::shared_ptr<Connection>> Connections;
  /// Those whose request or message is there and has yet to be handled, in the order in which it came.
  std::vector<std::shared_ptr<Connection>> Waiting;
};

/// The "Host" header without its port; the address that was connected to where the header is of no use.
std::string GetHostName(const HttpMessage& request, const tcp::socket& socket) {
  std::string host(request[http::field::host]);
  host.resize(host.starts_with('[') ? host.find(']') + 1 : std::min(host.find(':'), host.size()));
  const bool isPlain = std::ranges::all_of(host, [](unsigned char c) {
    return std::isalnum(c) || std::string_view(".-:[]").find(c) != std::string::npos;
  });
  error_code ignored;
  return isPlain && !host.empty() ? host : socket.local_endpoint(ignored).address().to_string();
}

/// Answers requests one after the other, until the peer leaves or asks for a WebSocket. Every operation under
/// way holds the connection, and so does the hub while it waits for its turn.
class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Hub& hub, int number, tcp::socket socket)
      : _hub(hub),
        _number(number),
        _account(*hub.Accounts, GetAddress(socket), [this] { End(); }),
        _stream(std::move(socket)) {}

  void ReadRequest() {
    _waitingSince = RealClock::now();
    _parser.emplace();
    _parser->header_limit(kLargestHeader);
    _parser->body_limit(WebServer::kLargestBody);
    ReadPart();
  }

  void Send(std::string text) {
    if (_state != State::Socket) return;
    CountBytes(_bytes + text.size());
    _unsent.push_back(std::move(text));
    if (_unsent.size() == 1) WriteMessage();
  }

  void Close() {
    if (_state != State::Socket) return;
    _state = State::Closing;
    _waitingSince = RealClock::now();
    if (_unsent.empty()) WriteMessage();
  }

  /// The operations under way fail, which ends the connection.
  void Cut() {
    error_code ignored;
    GetSocket().close(ignored);
  }

  bool IsOverdue(RealClock::time_point now) const {
    if (_state == State::Socket) return !_isKept && now - _waitingSince > _hub.GreetingTime;
    return now - _waitingSince > kPatience;
  }

  void SetIsKept(bool isKept) {
    _isKept = isKept;
    _account.SetIsPlayer(isKept);
    _waitingSince = RealClock::now();
  }

  /// How far it stands behind the others: by its peer's overdraft, and ever less while it waits. 0 without an
  /// overdraft.
  double GetDelay(RealClock::time_point now) const {
    const double overdraft = _account.GetOverdraft(now);
    const double waited = std::chrono::duration<double>(now - _readySince).count();
    return overdraft > 0 ? std::max(overdraft - kForgiveness * waited, kLeastDelay) : 0;
  }

  /// Handles what it has been waiting with.
  void TakeTurn() {
    if (!GetSocket().is_open()) return End();
    const auto start = RealClock::now();
    _state == State::Http ? AnswerRequest() : HandleMessage();
    _account.Charge(RealClock::now() - start);
  }

  void End() {
    const State before = std::exchange(_state, State::Ended);
    if (before == State::Ended) return;
    const auto self = shared_from_this();
    Cut();
    _account.Close();
    std::erase(_hub.Waiting, self);
    _hub.Connections.erase(_number);
    if (before != State::Http)
      Engine::Guarded("Backend: ending a session", [&] { _hub.Sockets->OnClosed(_number); });
  }

 private:
  enum class State { Http, Socket, Closing, Ended };

  /// One type for all handlers, so that Beast's operations are compiled once.
  struct Continuation {
    std::shared_ptr<Connection> Self;
    void (Connection::*Next)(error_code);
    void operator()(error_code error, std::size_t = 0) const {
      Self->_account.NoteLife();
      ((*Self).*Next)(error);
    }
  };
  Continuation Then(void (Connection::*next)(error_code)) { return {shared_from_this(), next}; }

  /// None for one that has left already.
  static std::string GetAddress(const tcp::socket& socket) {
    error_code ignored;
    return socket.remote_endpoint(ignored).address().to_string();
  }

  tcp::socket& GetSocket() { return _stream.next_layer(); }

  void CountBytes(std::size_t bytes) {
    _bytes = bytes;
    _account.SetBytes(bytes);
  }

  void WaitForTurn() {
    _readySince = RealClock::now();
    _hub.Waiting.push_back(shared_from_this());
  }

  /// Part by part, so that a slow line can be told from a silent peer.
  void ReadPart() { http::async_read_some(GetSocket(), _buffer, *_parser, Then(&Connection::OnPart)); }

  void OnPart(error_code error) {
    if (error == http::error::body_limit) return Respond({.Status = 413, .Body = kTooLarge}, false);
    const bool hasLeft = error == http::error::end_of_stream || error == http::error::partial_message;
    const bool isMalformed = error.category() == make_error_code(http::error::bad_method).category();
    if (error) return isMalformed && !hasLeft ? Respond({.Status = 400}, false) : End();
    // No client of the game sends its body in chunks. Beast takes lines between them that never end, and ends
    // the program over a last chunk that arrives in pieces.
    if (_parser->chunked()) return Respond({.Status = 411}, false);
    CountBytes(_parser->get().body().capacity() + _buffer.capacity());
    _parser->is_done() ? WaitForTurn() : ReadPart();
  }

  void AnswerRequest() {
    HttpMessage& request = _parser->get();
    // Only browsers send this header. Otherwise any web page that somebody opens could register as a player,
    // and read the chats of alliances.
    if (request.find(http::field::origin) != request.end()) return Respond({.Status = 403}, false);
    if (websocket::is_upgrade(request)) return Upgrade(request);

    const std::string target(request.target());
    const std::size_t mark = target.find('?');
    WebResponse response{.Status = 500};
    Engine::Guarded("Backend: answering a request", [&] {
      response = _hub.Handler({.Method = std::string(request.method_string()),
                               .Path = target.substr(0, mark),
                               .Query = mark == std::string::npos ? "" : target.substr(mark + 1),
                               .From = GetAddress(GetSocket()),
                               .Host = GetHostName(request, GetSocket()),
                               .ContentEncoding = std::string(request[http::field::content_encoding]),
                               .IfNoneMatch = std::string(request[http::field::if_none_match]),
                               .AcceptEncoding = std::string(request[http::field::accept_encoding]),
                               .Range = std::string(request[http::field::range]),
                               .IfRange = std::string(request[http::field::if_range]),
                               .Body = beast::buffers_to_string(request.body().data())});
    });
    // It counts as a player's also while it waits for the next request, so that a school's don't add up.
    // Still, it is a spare one: clients open it again when it has made place for a newcomer.
    _account.SetIsPlayer(response.IsForPlayer, true);
    Respond(std::move(response), request.keep_alive());
  }

  void Respond(WebResponse response, bool keepAlive) {
    _response = {};
    _response.result(static_cast<unsigned>(response.Status));
    _response.keep_alive(keepAlive);
    if (!response.Body.empty()) _response.set(http::field::content_type, response.ContentType);
    // A cache on the way would otherwise hand out ranks from before the last victory.
    if (response.IsForPlayer) _response.set(http::field::cache_control, "no-store");
    for (const auto& [field, value] : {std::pair(http::field::etag, &response.Etag),
                                       std::pair(http::field::content_encoding, &response.ContentEncoding),
                                       std::pair(http::field::content_range, &response.ContentRange)}) {
      if (!value->empty()) _response.set(field, *value);
    }
    _response.body() = std::move(response.Body);
    _response.prepare_payload();
    _parser.reset();
    CountBytes(_response.body().size());
    _serializer.emplace(_response);
    WritePart();
  }

  void WritePart() { http::async_write_some(GetSocket(), *_serializer, Then(&Connection::OnPartWritten)); }

  void OnPartWritten(error_code error) {
    if (error) return End();
    if (!_serializer->is_done()) return WritePart();
    const bool keepAlive = _response.keep_alive();
    _serializer.reset();
    _response = {};
    _buffer.shrink_to_fit();
    CountBytes(0);
    keepAlive ? ReadRequest() : End();
  }

  void Upgrade(const HttpMessage& request) {
    if (http::token_list(request[http::field::sec_websocket_protocol]).exists(_hub.Subprotocol)) {
      _stream.set_option(
          websocket::stream_base::decorator([name = _hub.Subprotocol](websocket::response_type& answer) {
            answer.set(http::field::sec_websocket_protocol, name);
          }));
    }
    _stream.read_message_max(WebServer::kLargestMessage);
    _stream.auto_fragment(false);
    _stream.text(true);
    _stream.set_option(websocket::stream_base::timeout{
        .handshake_timeout = kPatience, .idle_timeout = kLongestSilence, .keep_alive_pings = true});
    _stream.async_accept(request, Then(&Connection::OnUpgraded));
  }

  void OnUpgraded(error_code error) {
    if (error) return End();
    _state = State::Socket;
    _waitingSince = RealClock::now();
    ReadMessage();
  }

  void ReadMessage() {
    _buffer.clear();
    _stream.async_read(_buffer, Then(&Connection::OnMessage));
  }

  void OnMessage(error_code error) {
    if (error) return End();
    _state == State::Socket ? WaitForTurn() : ReadMessage();
  }

  void HandleMessage() {
    if (_state == State::Socket) {
      Engine::Guarded("Backend: handling a message",
                      [&] { _hub.Sockets->OnMessage(_number, beast::buffers_to_string(_buffer.data())); });
    }
    ReadMessage();
  }

  void WriteMessage() {
    if (!_unsent.empty()) {
      _stream.async_write(asio::buffer(_unsent.front()), Then(&Connection::OnWritten));
    } else if (_state == State::Closing) {
      _stream.async_close(websocket::close_code::normal, Then(&Connection::OnClosed));
    }
  }

  void OnWritten(error_code error) {
    if (error) return End();
    CountBytes(_bytes - _unsent.front().size());
    _unsent.pop_front();
    WriteMessage();
  }

  void OnClosed(error_code) { End(); }

  Hub& _hub;
  const int _number;
  Engine::PeerAccounts::Peer _account;
  websocket::stream<tcp::socket, false> _stream;
  State _state = State::Http;
  bool _isKept = false;
  RealClock::time_point _waitingSince;
  RealClock::time_point _readySince;
  /// That are held for the peer.
  std::size_t _bytes = 0;
  beast::flat_buffer _buffer;
  std::optional<http::request_parser<Body>> _parser;
  http::response<http::string_body> _response;
  std::optional<http::response_serializer<http::string_body>> _serializer;
  std::deque<std::string> _unsent;
};

}  // namespace

class WebServer::Listener {
 public:
  Listener(const std::string& host, int port, std::chrono::milliseconds greetingTime,
           std::shared_ptr<Engine::PeerAccounts> accounts)
      : _accounts(std::move(accounts)) {
    _hub.Accounts = _accounts;
    _hub.GreetingTime = greetingTime;
    const auto found = tcp::resolver(_io).resolve(tcp::v4(), host, std::to_string(port));
    Bind(found.begin()->endpoint());
    Listen();
  }

  Hub& GetHub() { return _hub; }
  const tcp::endpoint& GetEndpoint() const { return _endpoint; }

  Connection* Find(int number) const {
    const auto found = _hub.Connections.find(number);
    return found == _hub.Connections.end() ? nullptr : found->second.get();
  }

  void Poll() {
    Accept();
    RealClock::duration overtime = kLongestOvertime;
    const auto end = RealClock::now() + kLongestPoll;
    for (int round = 0, handled = -1; round < kMostRoundsInPoll && handled != 0 && RealClock::now() < end;
         ++round) {
      handled = 0;
      while (handled < kMostEventsInRound && _io.poll_one() > 0) ++handled;
      while (ServeNext(overtime) && RealClock::now() < end) ++handled;
      _hub.Accounts->Balance();
    }
    const auto now = RealClock::now();
    if (now < _nextSweep) return;
    _nextSweep = now + kTimeBetweenSweeps;
    for (const auto& [number, connection] : _hub.Connections) {
      if (connection->IsOverdue(now)) connection->Cut();
    }
  }

  void Wait(std::chrono::milliseconds longest) {
    if (_hub.Waiting.empty()) _io.run_one_for(longest);
  }

  void SetIsReachable(bool isReachable) {
    if (isReachable == std::exchange(_isReachable, isReachable)) return;
    if (isReachable) return Listen();
    // A socket that is bound but doesn't listen keeps the port, and refuses whoever comes.
    _acceptor.close();
    Bind(_endpoint);
    for (const auto& [number, connection] : _hub.Connections) connection->Cut();
  }

 private:
  void Bind(const tcp::endpoint& endpoint) {
    _acceptor.open(endpoint.protocol());
    _acceptor.set_option(tcp::acceptor::reuse_address(true));
    _acceptor.bind(endpoint);
    _endpoint = _acceptor.local_endpoint();
  }

  void Listen() {
    _acceptor.listen();
    _acceptor.non_blocking(true);
    Accept();
  }

  /// First come, first served. But whoever has asked for too much lately comes after the others, and in the
  /// next poll when the overtime is used up. False where nobody is left for now.
  bool ServeNext(RealClock::duration& overtime) {
    const auto now = RealClock::now();
    const auto getDelay = [now](const auto& connection) { return connection->GetDelay(now); };
    const auto next = std::ranges::min_element(_hub.Waiting, {}, getDelay);
    if (next == _hub.Waiting.end()) return false;
    const bool isOvertime = getDelay(*next) > 0;
    if (isOvertime && overtime <= overtime.zero()) return false;
    const auto connection = *next;
    _hub.Waiting.erase(next);
    connection->TakeTurn();
    if (isOvertime) overtime -= RealClock::now() - now;
    return true;
  }

  /// After a failure, such as a lack of file descriptors, the next poll tries again.
  void Accept() {
    if (!_isReachable || std::exchange(_isAccepting, true)) return;
    _acceptor.async_accept([this](error_code error, tcp::socket socket) {
      _isAccepting = false;
      for (int left = kMostNewcomers; !error && _isReachable; socket = _acceptor.accept(error)) {
        Welcome(std::move(socket));
        if (--left == 0) break;
      }
      if (!error || error == asio::error::would_block) Accept();
    });
  }

  void Welcome(tcp::socket socket) {
    error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    const auto connection = std::make_shared<Connection>(_hub, ++_lastNumber, std::move(socket));
    _hub.Connections[_lastNumber] = connection;
    connection->ReadRequest();
    _hub.Accounts->Balance();
  }

  /// Outlives `_io`, with which the last connections end.
  const std::shared_ptr<Engine::PeerAccounts> _accounts;
  asio::io_context _io{1};
  asio::executor_work_guard<asio::io_context::executor_type> _neverDone{_io.get_executor()};
  Hub _hub;
  tcp::acceptor _acceptor{_io};
  tcp::endpoint _endpoint;
  bool _isReachable = true;
  bool _isAccepting = false;
  int _lastNumber = 0;
  RealClock::time_point _nextSweep;
};

WebServer::WebServer(const std::string& host, int port, std::chrono::milliseconds greetingTime,
                     std::shared_ptr<Engine::PeerAccounts> accounts) try
    : _listener(std::make_unique<Listener>(host, port, greetingTime, std::move(accounts))) {
} catch (const boost::system::system_error& error) {
  // Its own text names functions and source files.
  throw std::runtime_error(error.code().message());
}

WebServer::~WebServer() = default;

void WebServer::SetHandler(std::function<WebResponse(const WebRequest&)> handler) {
  _listener->GetHub().Handler = std::move(handler);
}

void WebServer::SetSocketListener(ISocketListener& listener, std::string subprotocol) {
  _listener->GetHub().Sockets = &listener;
  _listener->GetHub().Subprotocol = std::move(subprotocol);
}

std::string WebServer::GetAddress() const {
  return _listener->GetEndpoint().address().to_string();
}

int WebServer::GetPort() const {
  return _listener->GetEndpoint().port();
}

void WebServer::Poll() {
  _listener->Poll();
}

void WebServer::Wait(std::chrono::milliseconds longest) {
  _listener->Wait(longest);
}

void WebServer::SetIsReachable(bool isReachable) {
  _listener->SetIsReachable(isReachable);
}

void WebServer::SetIsKept(int socket, bool isKept) {
  if (Connection* connection = _listener->Find(socket)) connection->SetIsKept(isKept);
}

void WebServer::Send(int socket, std::string text) {
  if (Connection* connection = _listener->Find(socket)) connection->Send(std::move(text));
}

void WebServer::Close(int socket) {
  if (Connection* connection = _listener->Find(socket)) connection->Close();
}

}  // namespace Server
