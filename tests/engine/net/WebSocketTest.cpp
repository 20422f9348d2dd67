#include "engine/net/websocket/WebSocket.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <random>
#include <thread>

#include "tests/support/Line.h"
#include "tests/support/LoopbackServer.h"
#include "tests/support/WebSocketServer.h"

namespace Engine {
namespace {

using State = WebSocket::State;
using ErrorCode = WebSocket::ErrorCode;
using Testing::WebSocketServer;

/// Polls both ends until the socket has left that state.
State Leave(State state, WebSocket& socket, WebSocketServer& server) {
  Testing::PollUntil([&] { server.Poll(), socket.Update(0); }, [&] { return socket.GetState() != state; });
  return socket.GetState();
}

class WebSocketTest : public testing::Test {
 protected:
  WebSocketTest() {
    Socket.AddUrl({"ws", "127.0.0.1", "/", 1});
    Socket.AddUrl({"ws", "localhost", "/chat?a=1", Server.GetPort()});
    Socket.AddProtocol("one");
    Socket.AddProtocol("two");
    Open();
  }
  void Open() {
    Socket.Connect();
    ASSERT_EQ(Leave(State::Connecting, Socket, Server), State::Open);
  }
  std::string Receive() {
    std::optional<std::string> message;
    Testing::PollUntil([&] { Server.Poll(), Socket.Update(0), message = Socket.TakeMessage(); },
                       [&] { return message || Socket.GetState() == State::Closed; });
    return message.value_or("closed");
  }
  int GetLastConnection() const { return static_cast<int>(Server.Requests.size()) - 1; }

  WebSocketServer Server;
  WebSocket Socket;
};

TEST_F(WebSocketTest, TriesItsAddressesInOrderAndExchangesMessages) {
  EXPECT_EQ(Socket.GetConnectedUrlIndex(), 1);
  EXPECT_EQ(Server.Requests.at(0), "/chat?a=1 one, two");
  Server.OnMessage = [this](int connection, const std::string& message) { Server.Send(connection, message); };
  const std::string large(1 << 20, 'x');
  for (const std::string& message : {std::string("a"), large, std::string("b")}) Socket.Send(message);
  EXPECT_EQ(Receive(), "a");
  EXPECT_TRUE(Receive() == large);
  EXPECT_EQ(Receive(), "b");
}

TEST_F(WebSocketTest, ShowsItsEndOnlyAfterTheLastMessage) {
  for (const bool isAgreed : {true, false}) {
    Open();
    Server.Send(GetLastConnection(), "last");
    isAgreed ? Server.Close(GetLastConnection()) : Server.Drop(GetLastConnection());
    for (int i = 0; i < 20; ++i) Server.Poll(), Socket.Update(0);
    EXPECT_EQ(Socket.GetState(), State::Open);
    EXPECT_EQ(Receive(), "last");
    EXPECT_EQ(Receive(), "closed");
    EXPECT_EQ(Socket.TakeError().Code, isAgreed ? ErrorCode::None : ErrorCode::StreamError);
    EXPECT_EQ(Socket.TakeError().Code, ErrorCode::None);
  }
}

TEST_F(WebSocketTest, GivesUpOnAServerThatStalls) {
  Server.OnMessage = [this](int connection, const std::string&) { Server.Send(connection, "here"); };
  for (int i = 0; i < 5; ++i) {
    Socket.Ping();
    Socket.Send("there?");
    ASSERT_EQ(Receive(), "here");
  }
  for (int i = 0; i <= WebSocket::kMostUnansweredPings; ++i) {
    EXPECT_EQ(Socket.GetState(), State::Open);
    Socket.Ping();
    Socket.Update(0);
  }
  EXPECT_EQ(Socket.TakeError().Code, ErrorCode::MaxPings);

  Socket.Connect();
  for (int second = 0; second < 25; ++second) Socket.Update(1);
  EXPECT_EQ(Socket.GetState(), State::Closed);
  EXPECT_EQ(Socket.TakeError().Code, ErrorCode::ConnectionError);
}

TEST_F(WebSocketTest, AMessageThatNeedsNoAnswerEndsOnlyADeadLine) {
  for (const bool isAlive : {true, false}) {
    Socket.Send("a line of the chat");
    for (int second = 0; second < 10; ++second) {
      for (int i = 0; i < 20; ++i) {
        if (isAlive) Server.Poll();
        Socket.Update(0);
      }
      Socket.Update(1);
    }
    EXPECT_EQ(Socket.GetState(), isAlive ? State::Open : State::Closed);
  }
  EXPECT_EQ(Socket.TakeError().Code, ErrorCode::None) << "a new connection does";
}

TEST_F(WebSocketTest, WhatADeadLineHoldsBackNeverArrives) {
  Testing::Line line(Server.GetPort(), 0);
  WebSocket phone;
  phone.AddUrl({"ws", line.GetHost(), "/", Server.GetPort()});
  phone.Connect();
  double now = 0;
  const auto pass = [&] { line.Poll(now), Server.Poll(), phone.Update(0); };
  ASSERT_TRUE(Testing::PollUntil(pass, [&] { return phone.GetState() == State::Open; }));
  std::string heard;
  Server.OnMessage = [&](int, const std::string& message) { heard += message; };
  line.SetIsDeadUntil(20);
  phone.Send("said again on the next connection");
  for (; now < 30; now++) {
    for (int i = 0; i < 20; ++i) pass();
    phone.Update(1);
  }
  EXPECT_EQ(phone.GetState(), State::Closed);
  EXPECT_EQ(heard, "");
}

TEST_F(WebSocketTest, HearsALongMessageOnASlowLine) {
  const std::string message = "a list of alliances";
  Socket.Send("list?");
  Server.SendRaw(0, {'\x81', static_cast<char>(message.size())});
  for (const char letter : message) {
    Server.SendRaw(0, {letter});
    for (int i = 0; i < 20; ++i) Server.Poll(), Socket.Update(0);
    Socket.Update(1);
  }
  EXPECT_EQ(Receive(), message);
}

TEST_F(WebSocketTest, RefusesAHugeMessageBeforeItComesAndSurvivesDamagedFrames) {
  Server.SendRaw(0, std::string("\x81\x7f\x00\x00\x01\x00\x00\x00\x00\x00", 10));
  EXPECT_EQ(Receive(), "closed");
  EXPECT_EQ(Socket.TakeError().Code, ErrorCode::StreamError);

  std::mt19937 random(1);
  for (int round = 0; round < 100; ++round) {
    Open();
    std::string frames = "\x81\x02hi\x89\x01p\x01\x01t\x80\x01u\x8a\x01p\x82\x01z\x88\x02\x03\xe8";
    frames[random() % frames.size()] = static_cast<char>(random());
    Server.SendRaw(GetLastConnection(), frames);
    Server.Drop(GetLastConnection());
    while (Receive() != "closed") continue;
  }
}

TEST_F(WebSocketTest, AFloodOfFramesThatMakeNoMessageDoesNotHoldAnUpdate) {
  using Clock = std::chrono::steady_clock;
  std::string pongs;
  while (pongs.size() < 32768) pongs.append("\x8a\x00", 2);
  const auto end = Clock::now() + std::chrono::seconds(10);
  std::atomic<bool> hasBegun = false, isOver = false;
  std::thread flood([&] {
    for (; !isOver && Clock::now() < end; hasBegun = true) Server.SendRaw(0, pongs);
  });
  while (!hasBegun) std::this_thread::yield();
  Socket.Update(0);
  EXPECT_TRUE(Clock::now() < end);
  EXPECT_EQ(Socket.GetState(), State::Open);
  isOver = true;
  Socket.Disconnect();
  flood.join();
}

TEST(WebSocketRefusalTest, WaitsForNoPageBehindIt) {
  const Testing::LoopbackServer server([](const Testing::LoopbackServer::Request& request) {
    EXPECT_NE(request.GetHeader("User-Agent"), "");
    return Testing::LoopbackServer::Reply{
        "HTTP/1.1 403 Forbidden\r\nTransfer-Encoding: chunked\r\n\r\n0\r\n"};
  });
  const std::string url = server.GetUrl();
  WebSocket socket;
  socket.AddUrl({"ws", "127.0.0.1", "/", std::stoi(url.substr(url.rfind(':') + 1))});
  socket.Connect();
  EXPECT_TRUE(
      Testing::PollUntil([&] { socket.Update(0); }, [&] { return socket.GetState() == State::Closed; }));
}

TEST(WebSocketNameTest, ASilentAddressLeavesTheNextOneItsChance) {
  using boost::asio::ip::tcp;
  boost::asio::io_context io;
  tcp::acceptor silent(io, tcp::v4()), next(io);
  silent.bind({boost::asio::ip::address_v4::loopback(), 0});
  silent.listen(0);
  // There is no room for anybody else, and whoever knocks hears nothing.
  tcp::socket only(io);
  only.connect(silent.local_endpoint());
  const std::uint16_t port = silent.local_endpoint().port();
  boost::system::error_code failure;
  next.open(tcp::v6(), failure);
  next.bind({boost::asio::ip::address_v6::loopback(), port}, failure);
  if (failure) GTEST_SKIP() << "This machine has no second address of its own";
  next.listen();
  next.non_blocking(true);

  WebSocket socket;
  socket.AddUrl({"ws", "localhost", "/", port});
  socket.Connect();
  EXPECT_TRUE(Testing::PollUntil([&] { socket.Update(0), next.accept(failure); }, [&] { return !failure; }));
}

TEST(WebSocketProxyTest, AsksItsProxyForATunnel) {
  for (const int answer : {403, 200}) {
    Testing::LoopbackServer proxy(Testing::LoopbackServer::Answer(answer));
    const std::string url = proxy.GetUrl();
    WebSocket socket;
    socket.AddUrl({"ws", "example.invalid", "/", 80});
    socket.SetProxy({"127.0.0.1", std::stoi(url.substr(url.rfind(':') + 1))});
    socket.Connect();
    Testing::PollUntil([&] { socket.Update(0); }, [&] { return socket.GetState() == State::Closed; });
    EXPECT_EQ(socket.TakeError().Text,
              answer == 403 ? "The proxy refuses the connection" : "Could not connect");
    EXPECT_EQ(proxy.GetRequests().at(0).Target, "example.invalid:80");
    EXPECT_NE(proxy.GetRequests().at(0).GetHeader("User-Agent"), "");
    // Behind the tunnel, the usual port is no part of the site's name.
    if (answer == 200) {
      EXPECT_EQ(proxy.GetRequests().at(1).GetHeader("Host"), "example.invalid");
    }
  }
}

TEST(WebSocketTlsTest, TrustsOnlyAKnownCertificateForTheRightName) {
  const auto folder = std::filesystem::temp_directory_path() / ("certificates-" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  WebSocketServer server(folder / "server.pem"), stranger(folder / "stranger.pem");
  const auto connect = [&](const char* host, const char* trusted) {
    setenv("SSL_CERT_FILE", (folder / trusted).c_str(), 1);
    WebSocket socket;
    socket.AddUrl({"wss", host, "/", server.GetPort()});
    socket.Connect();
    return Leave(State::Connecting, socket, server);
  };
  EXPECT_EQ(connect("localhost", "server.pem"), State::Open);
  EXPECT_EQ(connect("127.0.0.1", "server.pem"), State::Closed);
  EXPECT_EQ(connect("localhost", "stranger.pem"), State::Closed);
  unsetenv("SSL_CERT_FILE");
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Engine
