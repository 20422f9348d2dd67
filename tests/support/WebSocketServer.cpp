#include "tests/support/WebSocketServer.h"

#include <openssl/pem.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>

namespace Testing {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
using asio::ip::tcp;
using Failure = boost::system::error_code;

void SignCertificate(asio::ssl::context& tls, const std::filesystem::path& file) {
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
  const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
  X509_NAME* name = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                             -1, -1, 0);
  X509_set_issuer_name(certificate.get(), name);
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
  X509_set_pubkey(certificate.get(), key.get());
  X509_sign(certificate.get(), key.get(), EVP_sha256());
  SSL_CTX_use_certificate(tls.native_handle(), certificate.get());
  SSL_CTX_use_PrivateKey(tls.native_handle(), key.get());
  const std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new_file(file.c_str(), "w"), &BIO_free);
  PEM_write_bio_X509(out.get(), certificate.get());
}

struct Connection {
  virtual ~Connection() = default;
  virtual tcp::socket& GetSocket() = 0;
  /// Without a message, the closing frame.
  virtual void Send(std::optional<std::string> message) = 0;
};

template <class Stream>
class ConnectionOver final : public Connection {
 public:
  ConnectionOver(WebSocketServer& server, Stream stream)
      : _server(server), _id(static_cast<int>(server.Requests.size())), _stream(std::move(stream)) {
    server.Requests.emplace_back();
    _stream.auto_fragment(false);
    if constexpr (std::same_as<Stream, tcp::socket>) {
      ReadRequest();
    } else {
      _stream.next_layer().async_handshake(asio::ssl::stream_base::server,
                                           Then(&ConnectionOver::ReadRequest));
    }
  }

  tcp::socket& GetSocket() override { return beast::get_lowest_layer(_stream); }
  void Send(std::optional<std::string> message) override {
    _outbox.push_back(std::move(message));
    if (_outbox.size() == 1) Write();
  }

 private:
  struct Step {
    ConnectionOver* Self;
    void (ConnectionOver::*Next)();
    void operator()(Failure failure, std::size_t = 0) const {
      if (!failure) (Self->*Next)();
    }
  };
  Step Then(void (ConnectionOver::*next)()) { return {this, next}; }

  void ReadRequest() {
    beast::http::async_read(_stream.next_layer(), _buffer, _request, Then(&ConnectionOver::Accept));
  }
  void Accept() {
    _server.Requests[static_cast<std::size_t>(_id)] =
        std::string(_request.target()) + " " +
        std::string(_request[beast::http::field::sec_websocket_protocol]);
    _stream.async_accept(_request, Then(&ConnectionOver::Read));
  }
  void Read() { _stream.async_read(_buffer, Then(&ConnectionOver::OnRead)); }
  void OnRead() {
    const std::string message = beast::buffers_to_string(_buffer.data());
    _buffer.clear();
    if (_server.OnMessage) _server.OnMessage(_id, message);
    Read();
  }
  void Write() {
    if (!_outbox.front())
      return _stream.async_close(beast::websocket::close_code::normal, Then(&ConnectionOver::OnWritten));
    _stream.async_write(asio::buffer(*_outbox.front()), Then(&ConnectionOver::OnWritten));
  }
  void OnWritten() {
    _outbox.pop_front();
    if (!_outbox.empty()) Write();
  }

  WebSocketServer& _server;
  int _id;
  beast::websocket::stream<Stream, false> _stream;
  beast::flat_buffer _buffer;
  beast::http::request<beast::http::empty_body> _request;
  std::deque<std::optional<std::string>> _outbox;
};

}  // namespace

struct WebSocketServer::Parts {
  void Accept(WebSocketServer& server) {
    Acceptor.async_accept([this, &server](Failure failure, tcp::socket socket) {
      if (failure) return;
      socket.set_option(tcp::no_delay(true), failure);
      if (Tls) {
        using Secure = asio::ssl::stream<tcp::socket>;
        Connections.push_back(
            std::make_unique<ConnectionOver<Secure>>(server, Secure(std::move(socket), *Tls)));
      } else {
        Connections.push_back(std::make_unique<ConnectionOver<tcp::socket>>(server, std::move(socket)));
      }
      Accept(server);
    });
  }
  Connection& At(int connection) { return *Connections.at(static_cast<std::size_t>(connection)); }

  std::optional<asio::ssl::context> Tls;
  asio::io_context Io{1};
  tcp::acceptor Acceptor{Io, {asio::ip::address_v4::loopback(), 0}};
  std::vector<std::unique_ptr<Connection>> Connections;
};

WebSocketServer::WebSocketServer(const std::filesystem::path& certificate)
    : _parts(std::make_unique<Parts>()) {
  if (!certificate.empty()) SignCertificate(_parts->Tls.emplace(asio::ssl::context::tls_server), certificate);
  _parts->Accept(*this);
}

WebSocketServer::~WebSocketServer() = default;

int WebSocketServer::GetPort() const {
  return _parts->Acceptor.local_endpoint().port();
}

std::string WebSocketServer::GetUrl() const {
  return (_parts->Tls ? "wss://localhost:" : "ws://localhost:") + std::to_string(GetPort()) + "/";
}

void WebSocketServer::Poll() {
  _parts->Io.poll();
}

void WebSocketServer::Send(int connection, const std::string& message) {
  _parts->At(connection).Send(message);
}

void WebSocketServer::SendRaw(int connection, const std::string& bytes) {
  Failure ignored;
  asio::write(_parts->At(connection).GetSocket(), asio::buffer(bytes), ignored);
}

void WebSocketServer::Close(int connection) {
  _parts->At(connection).Send({});
}

void WebSocketServer::Drop(int connection) {
  Failure ignored;
  _parts->At(connection).GetSocket().close(ignored);
}

}  // namespace Testing
