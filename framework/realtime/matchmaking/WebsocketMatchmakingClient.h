#pragma once

#include "framework/realtime/matchmaking/MatchmakingClientBase.h"
#include "framework/realtime/websocket/IWebSocketClient.h"

namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::Matchmaking {

/// Searches at an endpoint of its own: the address says who searches, and the connection lasts until the
/// answer.
class WebsocketMatchmakingClient final : public MatchmakingClientBase,
                                         public Network::INetworkClientDelegate,
                                         public Network::INetworkMessageReceiver,
                                         public virtual IDisposable {
 public:
  enum class Status : int { Idle = 0, Connecting = 1, Waiting = 2, Finished = 3 };

  /// Both stay the caller's; the login may be null.
  WebsocketMatchmakingClient(const Login::ILoginData* loginData, Network::IWebSocketClient& websocket);

  Status GetStatus() const { return _status; }
  void Start() override;
  void Stop() override;
  void Dispose() override;

  void OnClientConnected() override {}
  void OnClientDisconnected() override;
  void OnMessageReceived(const Network::NetworkMessageData&) override {}
  void OnNetworkError(const Base::Error& error) override { Fail(error); }
  void OnMessageReceived(const Network::NetworkMessageData& data, IO::IReader& reader) override;

 private:
  bool IsSearching() const { return _status == Status::Connecting || _status == Status::Waiting; }
  void Fail(const Base::Error& error);

  const Login::ILoginData* _loginData;
  std::uint64_t _userId = 0;
  Network::IWebSocketClient& _websocket;
  Status _status = Status::Idle;
};

}  // namespace Quarrow::Matchmaking
