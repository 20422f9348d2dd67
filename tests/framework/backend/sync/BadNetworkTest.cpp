#include <mutex>
#include <set>
#include <thread>

#include "framework/backend/http/HttpEncoding.h"
#include "framework/backend/http/curl/CurlHttpClient.h"
#include "framework/backend/sync/CommandQueue.h"
#include "framework/core/scheduling/EngineUpdateRunner.h"
#include "tests/framework/backend/sync/BackendFixture.h"
#include "tests/support/LoopbackServer.h"

namespace Quarrow::ServerSync {
namespace {

using testing::ElementsAre;
using Testing::LoopbackServer;
using Reply = LoopbackServer::Reply;

/// The real client and the queue against a backend whose first reply to a packet goes wrong.
class BadNetworkTest : public Testing::BackendFixture {
 protected:
  BadNetworkTest() {
    login.Address = server.GetUrl();
    queue.SetLoginData(&login);
    queue.GeneralError.Add(
        {this, [this](CommandQueueErrorType, const Error&) { journal.push_back("failed"); }});
  }

  static std::string MakeAnswer() {
    return R"({"packets":{"1":{"commands":{"a":{"response":{"gold":5}}}}}})";
  }

  /// Sends one command, and again for as long as the queue holds that the backend may come back.
  std::vector<std::string> SendThrough(Reply fault) {
    {
      const std::scoped_lock lock(guard);
      nextReply = std::move(fault);
      packets.clear();
    }
    queue.Reset();
    queue.Add(Command(*Attributes::MakeDic({{"cid", "a"}, {"cmd", "earn"}, {"atomic", true}})),
              {this, [this](const std::shared_ptr<Attr>& reply, const Error&) {
                 journal.push_back(Testing::ToJson(reply));
               }});
    for (int attempt = 0; attempt < 2 && journal.empty(); attempt++) {
      bool hasEnded = false;
      queue.Send({this, [&] { hasEnded = true; }});
      const auto frame = [this] {
        if (IsStalling()) clock.Advance(30);
        world.RunFrame();
      };
      EXPECT_TRUE(Testing::PollUntil(frame, [&] { return hasEnded; }));
      login.Address = server.GetUrl();
    }
    // A repeated packet is the same packet, by which the backend applies its command once.
    const std::scoped_lock lock(guard);
    EXPECT_EQ(packets.size(), 1u);
    return TakeJournal();
  }

  Reply Serve(const LoopbackServer::Request& request) {
    const std::scoped_lock lock(guard);
    packets.insert(Network::HttpEncoding::Decode(request.Body, "gzip"));
    const Reply reply = std::exchange(nextReply, LoopbackServer::Answer(200, MakeAnswer()));
    isStalling = (reply.Bytes.empty() && !reply.Closes) || reply.IsLate;
    return reply;
  }
  /// Until the queue has noticed.
  bool IsStalling() {
    const std::scoped_lock lock(guard);
    return isStalling = isStalling && queue.IsSynced();
  }

  static constexpr char kApplied[] = R"({"gold":5})";
  std::mutex guard;
  Reply nextReply;
  bool isStalling = false;
  std::set<std::string> packets;
  LoopbackServer server{[this](const LoopbackServer::Request& request) { return Serve(request); }};
  Network::CurlHttpClient client{*Engine::Create("runner")->Add<Utils::EngineUpdateRunner>()};
  CommandQueue queue{nullptr, client};
};

TEST_F(BadNetworkTest, ACommandOutlastsWhateverAnswersInTheBackendsPlace) {
  login.Address = LoopbackServer::kRefusingUrl;
  EXPECT_THAT(SendThrough(LoopbackServer::Answer(200, MakeAnswer())), ElementsAre(kApplied));
  const std::string bomb =
      Network::HttpEncoding::Encode(std::string(Network::HttpEncoding::LargestDecodedSize + 1, ' '), "gzip");
  for (const Reply& reply :
       {Reply{}, LoopbackServer::Answer(502, "<html>"), LoopbackServer::Answer(200, "<html>"),
        LoopbackServer::Answer(200, MakeAnswer(), "Content-Encoding: gzip\r\n"),
        LoopbackServer::Answer(200, bomb, "content-encoding: gzip\r\n"),
        LoopbackServer::Answer(302, "", "Location: file:///dev/zero\r\n"),
        LoopbackServer::Answer(200, std::string(100000, '['))}) {
    EXPECT_THAT(SendThrough(reply), ElementsAre(kApplied)) << reply.Bytes.substr(0, 60);
  }
}

TEST_F(BadNetworkTest, AReplyThatIsCutIsAskedForAgain) {
  // Without a length, only the JSON itself shows the cut.
  for (const std::string& whole : {LoopbackServer::Answer(200, MakeAnswer()).Bytes,
                                   "HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n" + MakeAnswer()}) {
    for (std::size_t length = 0; length < whole.size(); length++) {
      ASSERT_THAT(SendThrough({.Bytes = whole.substr(0, length), .Closes = true}), ElementsAre(kApplied))
          << length;
    }
  }
}

TEST_F(BadNetworkTest, EveryListenerHearsOfAHostileError) {
  queue.GeneralError.Add([](CommandQueueErrorType, const Error&) { throw std::runtime_error("oops"); });
  queue.GeneralError.Add({this, [this](CommandQueueErrorType, const Error&) { journal.push_back("last"); }});
  for (const char* error : {R"({"error": {"code": 1e99}})", R"({"error": {"code": "x"}})"})
    EXPECT_THAT(SendThrough(LoopbackServer::Answer(200, error)), ElementsAre("failed", "last")) << error;
}

TEST_F(BadNetworkTest, AnAnswerAfterTheTimeOutIsNotHeardAgain) {
  Reply late = LoopbackServer::Answer(200, MakeAnswer());
  late.IsLate = true;
  EXPECT_THAT(SendThrough(late), ElementsAre(kApplied));
  EXPECT_EQ(server.GetRequests().size(), 2u);
  // The late answer is on its way.
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  world.RunFrame();
  EXPECT_THAT(journal, testing::IsEmpty());
}

}  // namespace
}  // namespace Quarrow::ServerSync
