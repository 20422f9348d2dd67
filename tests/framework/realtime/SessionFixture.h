#pragma once

#include <gtest/gtest.h>

#include "framework/backend/login/EmptyLogin.h"
#include "framework/core/scheduling/UpdateScheduler.h"
#include "framework/realtime/connection/ConnectionManager.h"
#include "tests/framework/realtime/FakeWebSocket.h"

namespace Quarrow::Connection {

/// The manager of player 42 on a fake socket. The router's welcome names subscription 5 for notifications.
class SessionFixture : public testing::Test, public Engine::Watched {
 protected:
  SessionFixture() {
    Login.SetUserId(42);
    Manager.SetLoginData(&Login);
    Manager.SetScheduler(&Scheduler);
  }

  void Run(int seconds = 1) {
    for (int i = 0; i < 2 * seconds; ++i) Scheduler.Update(0.5f, 0.5f);
  }
  /// Lets a socket that connects be joined, and gives what it sends after its greeting.
  std::string Welcome() {
    Socket.Accept();
    Socket.Take();
    Socket.RaiseMessage(R"([2,9,{"services":{"notification":{"topics":[{"subscription_id":5}],)"
                        R"("pending":{"a":{"type":109,"payload":{}}}}}}])");
    Manager.Update();
    return Socket.Take();
  }
  void Notify(const std::string& content) { Socket.RaiseMessage("[36,5,1,{},[]," + content + "]"); }
  std::string Take() { return std::exchange(Log, {}); }

  Utils::UpdateScheduler Scheduler;
  Quarrow::Login::EmptyLogin Login;
  WebSockets::FakeWebSocket Socket;
  ConnectionManager Manager{Socket};
  std::string Log;
};

}  // namespace Quarrow::Connection
