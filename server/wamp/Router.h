#pragma once

#include <functional>
#include <map>
#include <string>

#include "server/Realm.h"
#include "server/net/WebServer.h"

namespace Server {

/// The WAMP router, as far as the client speaks the protocol: it greets players, answers their calls, takes
/// their chat lines and delivers notices. Clients never subscribe; they are handed their subscriptions.
///
/// A player has one session: a new one closes the old.
class Router final : public ISocketListener {
 public:
  static constexpr char kSubprotocol[] = "wamp.2.json";

  /// All three stay the caller's.
  Router(Realm& realm, const Routes& routes, WebServer& web) : _realm(realm), _routes(routes), _web(web) {}

  /// A player's session has ended.
  std::function<void(Id)> OnLeft;

  std::size_t CountConnected() const { return _sessions.size(); }

  /// Sends the notices of the transactions since the last time, and who is there when that is due.
  void Deliver();

  void OnMessage(int socket, std::string text) override;
  void OnClosed(int socket) override;

 private:
  struct Subscription {
    std::int64_t Id = 0;
    /// How many are there, as the player was last told.
    int Members = 0;
  };
  struct Session {
    int Socket = 0;
    Id Player = 0;
    /// By topic.
    std::map<std::string, Subscription> Subscriptions;
  };

  void Dispatch(int socket, const AttrList& message);
  void Greet(int socket, const AttrDic& details);
  void End(int socket);
  void Call(Session& session, const AttrList& message);
  void Publish(Session& session, const AttrList& message);
  void Unsubscribe(Session& session, const AttrList& message);
  /// Where the work fails, answers the request with an error and gives false.
  bool Try(const Session& session, const AttrList& request, const std::function<void()>& work);

  /// Writes a fresh subscription into each topic of the services.
  void Subscribe(Session& session, const AttrDic& services);
  void Deliver(const Notice& notice);
  /// Takes the chat of an alliance from those who have left it.
  void DropFormerMembers();
  int CountSubscribers(const std::string& topic) const;
  /// Tells those in the chats how many are there now, unless they know.
  void TellPresence();
  void SendEvent(const Session& session, const Subscription& subscription, const Dic& payload);

  template <class... Elements>
  void Send(int socket, const Elements&... elements);

  Realm& _realm;
  const Routes& _routes;
  WebServer& _web;
  /// By socket.
  std::map<int, Session> _sessions;
  /// Somebody has come or gone since the others were told.
  bool _hasPresenceChanged = false;
  std::int64_t _presenceToldAt = 0;
  /// Of sessions, subscriptions and publications alike.
  std::int64_t _lastId = 0;
};

}  // namespace Server
