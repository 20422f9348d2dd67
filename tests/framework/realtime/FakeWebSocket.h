#pragma once

#include "framework/realtime/websocket/WebSocketClientBase.h"

namespace Quarrow::WebSockets {

/// A socket whose other end is the test. As the usual client, it keeps silent about an end that was asked
/// for.
class FakeWebSocket final : public WebSocketClientBase {
 public:
  enum class State : int { Closed, Connecting, Open };

  void Accept() {
    if (std::exchange(Now, State::Open) == State::Connecting) ClientConnected();
  }
  void Lose() {
    Now = State::Closed;
    ClientDisconnected();
  }
  /// What was sent since the last time, one message behind the other.
  std::string Take() { return std::exchange(Sent, {}); }

  void Connect() override { Now = State::Connecting; }
  void Disconnect() override { Now = State::Closed; }
  void Dispose() override { Disconnect(); }
  bool IsConnected() const override { return Now == State::Open; }
  bool IsConnecting() const override { return Now == State::Connecting; }
  bool IsInStandby() const override { return false; }
  std::string GetConnectedUrl() const override { return {}; }
  void SetUrls(std::vector<std::string> urls) override { _urls = std::move(urls), Disconnect(); }
  void SetProxy(std::string) override {}
  void SendNetworkMessage(const Network::NetworkMessageData&, std::string text) override {
    if (IsConnected()) Sent += text;
  }
  void Ping() override { ++Pings; }
  void OnWillGoBackground() override {}
  void OnWasOnBackground() override {}

  State Now = State::Closed;
  std::string Sent;
  int Pings = 0;
};

}  // namespace Quarrow::WebSockets
