#include "framework/realtime/wamp/WAMPConnection.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/core/Console.h"
#include "framework/attributes/AttrList.h"
#include "framework/attributes/JsonAttrSerializer.h"
#include "framework/attributes/MakeDic.h"
#include "tests/framework/realtime/FakeWebSocket.h"

namespace Quarrow::WAMP {
namespace {

using Attributes::MakeDic;

/// A joined session in which a call (0), a publication (1), a subscription (2) and an unsubscription (3) are
/// pending, and subscription 5 has a handler. It writes down what the handlers hear.
struct Session : Engine::Watched {
  Session() {
    Socket.Connect();
    Socket.Accept();
    Wamp.Join("", MakeDic({{"user_id", 5}}), {});
    Socket.RaiseMessage("[2,99,{}]");
    auto& subscriber = Wamp.GetSubscriber();
    const HandlerSubscription onEvent(this, [this](const Args& args, const Kwargs& kwargs) {
      Note("event", {}, Show(args) + Show(kwargs));
    });
    subscriber.AutoSubscribe({5, "news"}, onEvent);
    subscriber.AutoSubscribe({6, "old"}, onEvent);
    Call = Wamp.GetCaller().CreateCall(
        "add", nullptr, MakeDic({{"a", 1}}),
        {this, [this](const Error& error, const Args& args, const Kwargs& kwargs) {
           Note("call", error, Show(args) + Show(kwargs));
         }});
    Wamp.GetCaller().SendCall(Call);
    Wamp.GetPublisher().SendPublish(Wamp.GetPublisher().CreatePublish(
        "chat", nullptr, nullptr, true,
        {this, [this](const Error& error, const Publication* made) { Note("publish", error, Show(made)); }}));
    subscriber.SendSubscribe(subscriber.CreateSubscribe(
        "weather", onEvent, {this, [this](const Error& error, const Subscription* made) {
                               Note("subscribe", error, Show(made));
                             }}));
    subscriber.SendUnsubscribe(subscriber.CreateUnsubscribe(
        {6, "old"}, {this, [this](const Error& error) { Note("unsubscribe", error, ""); }}));
  }

  static std::string Show(const std::shared_ptr<Attributes::Attr>& node) {
    return node ? Attributes::JsonAttrSerializer().SerializeString(*node) : "";
  }
  template <class Record>
  static std::string Show(const Record* record) {
    return record ? record->Topic + "#" + std::to_string(record->Id) : "";
  }
  void Note(const std::string& who, const Error& error, const std::string& content) {
    Log += who + (error.HasError() ? " " + std::to_string(error.Code) + " " + error.Msg : "") + ":" +
           content + ";";
  }
  /// What the handlers heard, or the text of what was thrown.
  std::string Receive(const std::string& message) {
    try {
      Socket.RaiseMessage(message);
    } catch (const std::exception& failure) {
      Log += "!" + std::string(failure.what());
    }
    return std::exchange(Log, {});
  }

  WebSockets::FakeWebSocket Socket;
  WAMPConnection Wamp{Socket};
  std::shared_ptr<CallRequest> Call;
  std::string Log;
};

const std::pair<const char*, const char*> kMessages[] = {
    {R"([50,0,{}])", "call:;"},
    {R"([50,0,{},[1],{"b":2}])", R"(call:[1]{"b":2};)"},
    {R"([8,48,0,{"message":"m","code":77},"e",[1]])", "call 77 m:[1];"},
    {R"([8,48,0,{},"e"])", "call 1005 :;"},
    {R"([8,48,0,1,"e"])", "call 1005 e:;"},
    {R"([17,1,70])", "publish:chat#70;"},
    {R"([8,16,1,{"message":"m"},"e"])", "publish 1006 m:chat#1;"},
    {R"([33,2,7])", "subscribe:weather#7;"},
    {R"([8,32,2,{},"e"])", "subscribe 1007 :weather#2;"},
    {R"([35,3])", "unsubscribe:;"},
    {R"([8,34,3,{},"e"])", "unsubscribe 1008 :;"},
    {R"([36,5,1,{},[1,2],{}])", "event:[1,2]{};"},
    {R"([36,6,1,{}])", ""},
    {R"([2,1,{}])", ""},
    {R"([3,{},"reason"])", ""},
    {R"([6,{}])", ""},
    {R"({})", "!Invalid WAMP message structure. It should be a AttrList."},
    {R"([7])", "!"},
    {R"([48,0,{},"add"])", "!Received invalid WAMP message code: 48"},
    {R"([2,1,[]])", "!Invalid WELCOME message structure - Details must be a dictionary"},
    {R"([3,{},[]])", "!Invalid ABORT message structure - Reason must be an string"},
    {R"([8,48])", "!Invalid ERROR message structure - length must be 5, 6 or 7"},
    {R"([8,64,0,{},"e"])", "!CALLEE role not implemented"},
    {R"([17,0,70])", "!Bogus PUBLISHED message for non-pending request ID"},
    {R"([33,2,5])", "!This subscriptionId was already in use"},
    {R"([35,[]])", "!Invalid UNSUBSCRIBED message structure - UNSUBSCRIBE.Request must be an integer"},
    {R"([36,5,1,{},{}])", "!Invalid RESULT message structure - YIELD.Arguments must be a list"},
};

/// Keeps what the caller logs of bad replies off the screen.
struct Quiet {
  Quiet() { Engine::Console::SetIsPrinting(false); }
  ~Quiet() { Engine::Console::SetIsPrinting(true); }
};

TEST(WAMPConnectionTest, SendsPlainWamp) {
  Session session;
  EXPECT_EQ(session.Socket.Take(),
            R"([1,"",{"roles":{"publisher":{},"caller":{},"subscriber":{}},"user_id":5}])"
            R"([48,0,{},"add",[],{"a":1}][16,1,{"acknowledge":true},"chat",[]][32,2,{},"weather"][34,3,6])");
  session.Receive(R"([6,{},"bye"])");
  EXPECT_EQ(session.Socket.Take(), R"([6,{},"wamp.error.goodbye_and_out"])");
  EXPECT_FALSE(session.Wamp.HasActiveSession());
}

TEST(WAMPConnectionTest, HandsEachMessageToItsRequestOrSaysWhatIsWrong) {
  for (const auto& [message, outcome] : kMessages) EXPECT_EQ(Session().Receive(message), outcome) << message;
  for (const char* message : {"[]", R"(["2"])", "[[2]]"})
    EXPECT_TRUE(Session().Receive(message).starts_with("!Missing message type field in message: "))
        << message;
}

TEST(WAMPConnectionTest, ACallOutlastsABadReplyAndHearsNothingOnceItIsDisposed) {
  const Quiet quiet;
  Session session;
  EXPECT_EQ(session.Receive("[50,0,{},{}]"), "");
  EXPECT_EQ(session.Receive("[50,0,{}]"), "call:;");
  EXPECT_EQ(session.Receive("[50,0,{}]"), "");
  Session other;
  other.Call->Dispose();
  EXPECT_EQ(other.Receive("[50,0,{}]"), "");
}

TEST(WAMPConnectionTest, AResetEndsWhatIsPendingAndKeepsTheSessionsId) {
  Session session;
  const OnLeft onLeft(
      &session, [&](const Error& error, const std::string& reason) { session.Note("leave", error, reason); });
  session.Wamp.Leave(onLeft, "first");
  EXPECT_EQ(session.Wamp.Leave(onLeft, "second"), nullptr);
  session.Socket.Lose();
  EXPECT_EQ(session.Log,
            "leave 1003 Another LEAVE already in progress:second;leave 1009 Connection "
            "reset:wamp.error.connection_reset;"
            "publish 1009 Connection reset:;call 1009 Connection reset:;subscribe 1009 Connection reset:;"
            "unsubscribe 1009 Connection reset:;");
  EXPECT_TRUE(session.Wamp.HasActiveSession());
  EXPECT_EQ(session.Wamp.GetAndIncrementRequestId(), 0);
}

TEST(WAMPConnectionTest, WhateverComesEachCallEndsOnce) {
  const Quiet quiet;
  const std::string letters = "[]{},:\"0123456789-e.n\\\xff";
  std::mt19937 random(1);
  for (int round = 0; round < 500; ++round) {
    Session session;
    std::string heard;
    for (int i = 0; i < 10; ++i) {
      std::string message = kMessages[random() % std::size(kMessages)].first;
      message.replace(random() % message.size(), random() % 3, random() % 3,
                      letters[random() % letters.size()]);
      heard += ";" + session.Receive(message);
    }
    session.Socket.Lose();
    heard += ";" + session.Log;
    ASSERT_NE(heard.find(";call"), std::string::npos);
    ASSERT_EQ(heard.find(";call"), heard.rfind(";call"));
  }
}

}  // namespace
}  // namespace Quarrow::WAMP
