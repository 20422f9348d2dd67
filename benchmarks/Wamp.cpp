#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include "benchmarks/Figures.h"
#include "framework/attributes/MakeDic.h"
#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "framework/realtime/websocket/WebSocketClient.h"
#include "tests/support/WebSocketServer.h"

namespace Quarrow::Connection {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;

constexpr std::string_view kCall =
    R"([48,1000,{},"alliance.info",[],{"user_id":"4200000042","alliance_id":"17"}])";
constexpr std::string_view kResult = R"(,{},[],{"result":{"id":"17","name":"Ember Wardens","members":32}}])";

/// A call and its result on loopback, against the same bytes through a bare socket. Both ends share the
/// thread, so that no waiting for another one hides the work.
FIGURES(wamp) {
  Testing::WebSocketServer router;
  router.OnMessage = [&](int connection, const std::string& message) {
    if (message.starts_with("[1,")) return router.Send(connection, "[2,9,{}]");
    router.Send(connection, "[50," + message.substr(4, message.find(',', 4) - 4).append(kResult));
  };

  Utils::UpdateScheduler scheduler;
  Login::EmptyLogin login;
  WebSockets::WebSocketClient socket({router.GetUrl()}, &scheduler);
  ConnectionManager manager(socket);
  manager.SetLoginData(&login);
  manager.SetScheduler(&scheduler);
  manager.Connect();
  while (!manager.IsConnected()) router.Poll(), scheduler.Update(0, 0);
  bool isAnswered = false;
  const WAMP::HandlerCall onResult(&manager,
                                   [&](const auto&, const auto&, const auto&) { isAnswered = true; });
  const auto call = [&] {
    isAnswered = false;
    manager.Call("alliance.info", nullptr,
                 Attributes::MakeDic({{"user_id", "4200000042"}, {"alliance_id", "17"}}), onResult);
    manager.Update();
    while (!isAnswered) router.Poll(), scheduler.Update(0, 0);
  };

  asio::io_context io;
  beast::websocket::stream<asio::ip::tcp::socket, false> bare(io);
  bare.next_layer().connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(router.GetPort())});
  bare.next_layer().set_option(asio::ip::tcp::no_delay(true));
  bare.async_handshake("localhost", "/", [](auto) {});
  while (!io.stopped()) router.Poll(), io.poll();
  beast::flat_buffer buffer;
  const auto echo = [&] {
    bare.write(asio::buffer(kCall));
    router.Poll();
    bare.read(buffer);
    buffer.clear();
  };

  const auto time = Figures::Compare(call, echo);
  Figures::Print("wamp.call", time.Own * 1e6, "us", time.Ratio());
}

}  // namespace
}  // namespace Quarrow::Connection
