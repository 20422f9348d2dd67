#pragma once

#include "engine/core/Event.h"
#include "framework/realtime/matchmaking/MatchmakingClientBase.h"
#include "framework/realtime/wamp/WAMPRequest.h"

namespace Quarrow::Connection {
class ConnectionManager;
}
namespace Quarrow::Login {
class ILoginData;
}

namespace Quarrow::Matchmaking {

/// One search for an opponent over the WAMP session. It first asks whether the player has a match already,
/// and asks that again whenever the session comes back; the match itself arrives as a notification.
class WampMatchmakingClient final : public MatchmakingClientBase, public virtual IDisposable {
 public:
  /// `connectionID` names this attempt. The login and the manager stay the caller's.
  WampMatchmakingClient(const Login::ILoginData& login, Connection::ConnectionManager& wamp,
                        std::string connectionID);

  /// The steps of the search, for analytics: a number and a name.
  Engine::Event<int, const std::string&> StateChanged;
  /// The server has taken the search back; the delegates hear next.
  Engine::Event<> Cancelled;

  bool IsConnected() const;
  void Start() override;
  /// Does nothing unless the search itself is under way.
  void Stop() override;
  void Dispose() override;

 private:
  using Error = Base::Error;
  using Request = std::shared_ptr<WAMP::CallRequest>;
  using ReplyHandler = void (WampMatchmakingClient::*)(const WAMP::AttrDic& result,
                                                       const WAMP::AttrDic& reply);

  void CheckActiveMatch();
  void OnActiveMatchReply(const WAMP::AttrDic& result, const WAMP::AttrDic& reply);
  void Search();
  void OnSearchReply(const WAMP::AttrDic& result, const WAMP::AttrDic& reply);
  void OnStopReply(const WAMP::AttrDic& result, const WAMP::AttrDic& reply);
  void OnNotificationReceived(int type, const std::string& topic, const WAMP::Kwargs& content);
  void OnClosed();
  void Fail(const Error& error);
  void FailWithReply(const WAMP::AttrDic& result, const WAMP::AttrDic& reply);
  WAMP::Kwargs MakeArguments(bool withRoom) const;
  /// Takes the place of the request before it. An error goes to the delegates, and not to the handler.
  void Call(Request& request, const char* procedure, const WAMP::Kwargs& arguments, ReplyHandler handler);

  const Login::ILoginData& _login;
  Engine::Ref<Connection::ConnectionManager> _wamp;
  std::string _connectionID;
  // The first two stay after their replies, for as long as a match may still come of them.
  Request _reconnectRequest;
  Request _startRequest;
  Request _stopRequest;
  bool _searchingForOpponent = false;
};

}  // namespace Quarrow::Matchmaking
