/*
 * Checks the inbox against a recorded command queue and a real command receiver. A push enters
 * through the receiver, requests to the backend pile up in the queue, and Answer plays the reply
 * to one of them by its index. What the center announces and what its callbacks hear share one
 * journal, so the tests check their order as well.
 */
#include "framework/backend/sync/MessageCenter.h"

#include "framework/sync/CommandReceiver.h"
#include "tests/framework/backend/sync/BackendFixture.h"
#include "tests/framework/backend/sync/RecordingCommandQueue.h"

namespace Quarrow::ServerMessaging {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MessageCenterTest : public Testing::BackendFixture {
 protected:
  MessageCenterTest() {
    center.UpdatedEvent.Add({this, [this](IMessageCenter& inbox) {
                               std::string ids;
                               for (const Message& message : inbox.GetMessages()) ids += message.GetId();
                               journal.push_back("inbox " + ids);
                             }});
  }
  // Takes the inside of the JSON array, so several messages are separated by commas.
  bool Push(const std::string& messages) {
    std::string id;
    return receiver.Receive(
        *Testing::FromJson(R"({"cmd": "messages.new", "args": {"msgs": [)" + messages + "]}}")->AsDic(), id);
  }
  // A success has no message text and shows as a bare "heard ".
  const ErrorDelegate note{this,
                           [this](const Base::Error& error) { journal.push_back("heard " + error.Msg); }};

  ServerSync::RecordingCommandQueue queue;
  ServerSync::CommandReceiver receiver;
  MessageCenter center{queue, receiver, app};
};

TEST_F(MessageCenterTest, AMessageArrivesAndIsConfirmedOnce) {
  center.UpdateMessages(note);
  queue.Answer(0, R"({"msgs": [{"id": "b", "origin": {"name": "Ada"}}, {"id": "a"}]})");
  Push(R"({"id": "a"})");
  // Only c is new here: a is neither listed twice nor confirmed again, and the push before, with a
  // alone, left no trace.
  Push(R"({"id": "a"}, {"id": "c"})");
  EXPECT_THAT(journal, ElementsAre("inbox ba", "inbox bac"));
  EXPECT_THAT(queue.Describe(), ElementsAre("messages.get", R"(messages.received {"ids":["b","a"]})",
                                            R"(messages.received {"ids":["c"]})"));
  EXPECT_EQ(center.GetMessages().front().GetOrigin().name, "Ada");
}

TEST_F(MessageCenterTest, ADeletedMessageStaysOutUntilTheRestart) {
  Push(R"({"id": "a"})");
  const Message message = center.GetMessages().front();
  // The inbox doesn't know x: its error is heard, and the command asks only for a.
  center.DeleteMessages({message, Message(*Attributes::MakeDic({{"id", "x"}}))}, note);
  DeleteMessage(center, message, note);
  // Entry 0 is the confirmation of the pushed message.
  EXPECT_EQ(queue.Describe().at(1), R"(messages.delete {"ids":["a"]})");
  queue.Answer(1, "{}");
  Push(R"({"id": "a"})");
  // Until here the deleted id is turned away when it is pushed again; the restart lets it in.
  app.TriggerGameWillRestart();
  Push(R"({"id": "a"})");
  EXPECT_THAT(journal,
              ElementsAre("inbox a", "heard message x doesn't exist", "inbox ", "heard ", "inbox a"));
  center.Dispose();
  // Once disposed, the center takes no more pushes, and the receiver returns false.
  EXPECT_FALSE(Push(R"({"id": "b"})"));
}

TEST_F(MessageCenterTest, SendingAndReadingCallBackOnlyWhenTheyFail) {
  const Message message("gift", Attributes::MakeDic(), Origin("Ada", "egg"), "7");
  center.SendMessage(message, note);
  ReadMessage(center, message, note);
  EXPECT_EQ(queue.Describe().at(0), R"(messages.send {"id":")" + message.GetId() +
                                        R"(","type":"gift","params":{},"origin":{"name":"Ada","icon":"egg"},)"
                                        R"("destination":"7"})");
  queue.Answer(0, "{}");
  EXPECT_THAT(journal, IsEmpty());
  // Entry 1 is the reading; the successful send at entry 0 stayed silent.
  queue.Answer(1, "{}", Base::Error("gone"));
  EXPECT_THAT(journal, ElementsAre("heard gone"));
}

}  // namespace
}  // namespace Quarrow::ServerMessaging
