#include "server/wamp/Router.h"

#include "engine/core/Console.h"
#include "server/http/Accounts.h"
#include "server/social/Chat.h"

namespace Server {
namespace {

namespace Code {
constexpr int kHello = 1;
constexpr int kWelcome = 2;
constexpr int kAbort = 3;
constexpr int kGoodbye = 6;
constexpr int kError = 8;
constexpr int kPublish = 16;
constexpr int kPublished = 17;
constexpr int kSubscribe = 32;
constexpr int kUnsubscribe = 34;
constexpr int kUnsubscribed = 35;
constexpr int kEvent = 36;
constexpr int kCall = 48;
constexpr int kResult = 50;
}  // namespace Code

// The places in a request: [code, request id, options, procedure or topic, arguments, keywords].
constexpr int kRequestId = 1;
constexpr int kOptions = 2;
constexpr int kName = 3;
constexpr int kKeywords = 5;

/// In milliseconds. A client takes one message a frame, so whoever comes and goes all the time would keep the
/// others from hearing anything else.
constexpr std::int64_t kTimeBetweenPresences = 3000;

Dic GetDicAt(const AttrList& message, int place) {
  const Node element = message.Get(place);
  return element && element->IsDic() ? element->AsDic() : MakeDic();
}

}  // namespace

template <class... Elements>
void Router::Send(int socket, const Elements&... elements) {
  AttrList message;
  const auto add = [&]<class Element>(const Element& element) {
    if constexpr (std::convertible_to<Element, Node>) {
      message.Add(element);
    } else {
      message.AddValue(element);
    }
  };
  (add(elements), ...);
  _web.Send(socket, ToJson(message));
}

// ---- sessions

void Router::OnMessage(int socket, std::string text) {
  // A session that begins now finds the earlier notices in its chat's history.
  Deliver();
  try {
    const Node message = ParseJson(std::move(text));
    Demand(message->IsList(), Refusal::kMalformed, "A message is a list.");
    Dispatch(socket, *message->AsList());
  } catch (const Refusal& refusal) {
    _realm.NoteRefusal(0, "WAMP", refusal.what());
    const bool isStranger = refusal.GetCode() == Accounts::kWrongToken;
    Send(socket, Code::kAbort, refusal.ToDic(),
         isStranger ? "wamp.error.not_authorized" : "wamp.error.protocol_violation");
    End(socket);
    _web.Close(socket);
  }
  Deliver();
}

void Router::OnClosed(int socket) {
  End(socket);
}

void Router::Dispatch(int socket, const AttrList& message) {
  const int code = message.Get<int>(0);
  if (code == Code::kHello) return Greet(socket, *GetDicAt(message, 2));
  if (code == Code::kAbort) return End(socket);

  const auto found = _sessions.find(socket);
  Demand(found != _sessions.end(), Refusal::kMalformed, "A session begins with HELLO.");
  Session& session = found->second;
  switch (code) {
    case Code::kCall:
      return Call(session, message);
    case Code::kPublish:
      return Publish(session, message);
    case Code::kUnsubscribe:
      return Unsubscribe(session, message);
    case Code::kSubscribe:
      Try(session, message, [] { throw Refusal(Refusal::kForbidden, "Subscriptions are handed out."); });
      return;
    case Code::kGoodbye:
      Send(socket, Code::kGoodbye, MakeDic(), "wamp.error.goodbye_and_out");
      return End(socket);
    default:
      throw Refusal(Refusal::kMalformed, "No client sends this message.");
  }
}

void Router::Greet(int socket, const AttrDic& details) {
  End(socket);
  const Player* player = _realm.Books.Players.Find(details.Get<Id>("user_id"));
  Demand(player && Accounts::IsDeviceOf(*player, details.Get<std::string>("security_token")),
         Accounts::kWrongToken, "The security token is wrong.");
  auto sessions = std::views::values(_sessions);
  if (const Session* old = FindBy(sessions, &Session::Player, player->Id)) {
    const int oldSocket = old->Socket;
    End(oldSocket);
    _web.Close(oldSocket);
  }

  _realm.Note(player->Id, "HELLO", *MakeDic());
  Session& session = _sessions[socket] = {socket, player->Id};
  _web.SetIsKept(socket, true);
  const Dic services = Chat::DescribeServices(_realm, *player);
  Subscribe(session, *services);
  const Dic roles = MakeDic({{"broker", MakeDic()}, {"dealer", MakeDic()}});
  Send(socket, Code::kWelcome, ++_lastId, MakeDic({{"roles", roles}, {"services", services}}));
}

void Router::End(int socket) {
  const auto ended = _sessions.extract(socket);
  if (!ended) return;
  _web.SetIsKept(socket, false);
  _hasPresenceChanged = true;
  OnLeft(ended.mapped().Player);
}

// ---- requests

bool Router::Try(const Session& session, const AttrList& request, const std::function<void()>& work) {
  Dic error;
  const auto refuse = [&](const Refusal& refusal) {
    _realm.NoteRefusal(session.Player, request.Get<std::string>(kName), refusal.what());
    error = refusal.ToDic();
  };
  try {
    _realm.Transact(work);
    return true;
  } catch (const Refusal& refusal) {
    refuse(refusal);
  } catch (const std::exception&) {
    Engine::Console::WriteCaught("Backend: answering a call");
    refuse(Refusal(Refusal::kFailed, "The backend has failed."));
  }
  Send(session.Socket, Code::kError, request.Get<int>(0), request.Get<std::int64_t>(kRequestId), error,
       "wamp.error.refused");
  return false;
}

void Router::Call(Session& session, const AttrList& message) {
  Node result;
  const bool isDone = Try(session, message, [&] {
    const auto name = message.Get<std::string>(kName);
    const Dic keywords = GetDicAt(message, kKeywords);
    _realm.Note(session.Player, name, *keywords);
    const auto route = _routes.Procedures.find(name);
    Demand(route != _routes.Procedures.end(), Refusal::kUnknown, "There is no such procedure.");
    result = route->second(_realm, _realm.GetPlayer(session.Player), *keywords);
  });
  if (!isDone) return;

  const Dic members = result ? result->AsDic() : MakeDic();
  const Dic keywords = MakeDic({{"result", members}});
  // The client looks for them beside the result.
  if (members->ContainsKey("services")) {
    keywords->Set("services", members->Get("services"));
    members->Remove("services");
    Subscribe(session, *GetDic(*keywords, "services"));
  }
  Send(session.Socket, Code::kResult, message.Get<std::int64_t>(kRequestId), MakeDic(), MakeList(), keywords);
}

void Router::Publish(Session& session, const AttrList& message) {
  const bool isDone = Try(session, message, [&] {
    Chat::Say(_realm, _realm.GetPlayer(session.Player), message.Get<std::string>(kName),
              *GetDicAt(message, kKeywords));
  });
  if (isDone && GetDicAt(message, kOptions)->Get<bool>("acknowledge"))
    Send(session.Socket, Code::kPublished, message.Get<std::int64_t>(kRequestId), ++_lastId);
}

void Router::Unsubscribe(Session& session, const AttrList& message) {
  std::erase_if(session.Subscriptions,
                [&](const auto& entry) { return entry.second.Id == message.Get<std::int64_t>(2); });
  Send(session.Socket, Code::kUnsubscribed, message.Get<std::int64_t>(kRequestId));
}

// ---- topics

void Router::Subscribe(Session& session, const AttrDic& services) {
  for (const std::string& service : services.GetKeys()) {
    for (const Node& element : GetList(*GetDic(services, service), "topics")->GetElements()) {
      const Dic described = element->AsDic();
      const auto topic = described->Get<std::string>("id");
      Subscription& subscription = session.Subscriptions[topic];
      subscription = {++_lastId, CountSubscribers(topic)};
      SetAll(*described, {{"subscription_id", _lastId}, {"topic_members", subscription.Members}});
      _hasPresenceChanged = true;
    }
  }
}

void Router::Deliver() {
  for (auto notices = _realm.TakeNotices(); !notices.empty(); notices = _realm.TakeNotices()) {
    DropFormerMembers();
    for (const Notice& notice : notices) Deliver(notice);
  }
  TellPresence();
}

void Router::Deliver(const Notice& notice) {
  for (auto& [socket, session] : _sessions) {
    if (session.Player == notice.Except || (notice.Only != 0 && session.Player != notice.Only)) continue;
    const auto subscription = session.Subscriptions.find(notice.Topic);
    if (subscription == session.Subscriptions.end()) continue;
    Subscribe(session, *GetDic(*notice.Payload, "services"));
    SendEvent(session, subscription->second, notice.Payload);
  }
}

void Router::SendEvent(const Session& session, const Subscription& subscription, const Dic& payload) {
  _realm.Note(session.Player, payload->Get<std::string>("type"), *payload);
  Send(session.Socket, Code::kEvent, subscription.Id, ++_lastId, MakeDic(), MakeList(), payload);
}

void Router::DropFormerMembers() {
  for (auto& [socket, session] : _sessions) {
    const std::string own = GetAllianceTopic(_realm.GetPlayer(session.Player).AllianceId);
    const auto dropped = std::erase_if(session.Subscriptions, [&](const auto& entry) {
      return entry.first != own && entry.first != kPersonalTopic && entry.first != kPublicTopic;
    });
    if (dropped > 0) _hasPresenceChanged = true;
  }
}

int Router::CountSubscribers(const std::string& topic) const {
  return static_cast<int>(std::ranges::count_if(std::views::values(_sessions), [&](const Session& session) {
    return session.Subscriptions.contains(topic);
  }));
}

void Router::TellPresence() {
  const std::int64_t now = _realm.GetMilliseconds();
  if (!_hasPresenceChanged || std::abs(now - _presenceToldAt) < kTimeBetweenPresences) return;
  _hasPresenceChanged = false;
  _presenceToldAt = now;
  std::map<std::string, int> members;
  for (const auto& [socket, session] : _sessions) {
    for (const auto& [topic, subscription] : session.Subscriptions) ++members[topic];
  }
  for (auto& [socket, session] : _sessions) {
    for (auto& [topic, subscription] : session.Subscriptions) {
      if (topic == kPersonalTopic || subscription.Members == members[topic]) continue;
      subscription.Members = members[topic];
      SendEvent(session, subscription,
                MakeDic({{"type", Notify::kMembersOnline}, {"topic_members", subscription.Members}}));
    }
  }
}

}  // namespace Server
