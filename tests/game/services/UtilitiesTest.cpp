#include <future>
#include <thread>

#include "engine/core/Console.h"
#include "framework/attributes/AttrDic.h"
#include "game/services/utilities/EmailLogHelper.h"
#include "game/services/utilities/Loom.h"
#include "game/services/utilities/RestServer.h"
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/LoopbackServer.h"

namespace KT {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Utilities : public Engine::InterfaceFixture, public Watched {
 protected:
  Utilities() { Engine::Console::SetIsPrinting(false); }
  ~Utilities() override { Engine::Console::SetIsPrinting(true); }

  /// Frames in which no game time passes, while other threads work.
  void WaitFor(std::size_t count) {
    for (int i = 0; i < 5000 && heard.size() < count; i++) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      RunFrames(1, 0);
    }
  }

  std::vector<std::string> heard;
};

TEST_F(Utilities, LoomKeepsItsOrdersAndSurvivesAFailure) {
  const auto note = [this](const char* text) { return [this, text] { heard.push_back(text); }; };
  Loom::QueueOnMainThread(note("late"), 0.25f);
  Loom::QueueOnMainThread(note("later queued"), 0.28f);
  Loom::RunAsyncQueued([] { throw std::runtime_error("on purpose"); });
  for (const char* text : {"a", "b"}) Loom::RunAsyncQueued([=] { Loom::QueueOnMainThread(note(text)); });
  WaitFor(2);
  RunFrames(3);
  EXPECT_THAT(heard, ElementsAre("a", "b", "later queued", "late"));
}

TEST_F(Utilities, LoomDropsWhatWaitsWhenItsSceneGoes) {
  std::promise<void> go;
  const auto work = [this, gate = go.get_future().share()] {
    gate.wait();
    Loom::QueueOnMainThread([this] { heard.emplace_back(); });
  };
  for (int i = 0; i < 6; i++) Loom::RunAsync(work);
  RunFrames(2);
  Engine::Destroy(Loom::GetCurrent()->GetObject());
  Loom::GetCurrent();
  go.set_value();
  WaitFor(4);
  RunFrames(5);
  EXPECT_EQ(heard.size(), 4u);
}

TEST_F(Utilities, AMailHasItsDefaultsAndNoHeaderCanBeSlippedIn) {
  const Engine::Mail plain = Utils::EmailLogHelper::ComposeResults("a@b.test, c@d.test", "log");
  EXPECT_THAT(plain.Recipients, ElementsAre("a@b.test", "c@d.test"));
  EXPECT_THAT(Engine::ComposeMail("me@b.test", plain),
              testing::AllOf(HasSubstr("Subject: TEST\r\n"), HasSubstr("filename=\"Content.txt\""),
                             HasSubstr("bG9nCg==")));

  const std::string id = "7\r\nBcc: x@y.test";
  EXPECT_THAT(
      Engine::ComposeMail("me@b.test", Utils::EmailLogHelper::ComposeResults("a@b.test", "", id, "", id)),
      testing::Not(HasSubstr("\nBcc")));
  EXPECT_THROW(Engine::SendMail({.Host = "127.0.0.1", .Port = 1, .Address = {}, .Password = {}}, plain),
               std::runtime_error);
}

TEST_F(Utilities, TheRestClientTurnsEachEndIntoOneText) {
  using Testing::LoopbackServer;
  const std::pair<LoopbackServer::Reply, const char*> cases[] = {
      {LoopbackServer::Answer(299, "fine"), "ok fine"},
      {LoopbackServer::Answer(422, R"({"errors": ["a", 1, "b"]})"), "a\nb\n"},
      {LoopbackServer::Answer(404, R"({"error": "x"})"), "x"},
      {LoopbackServer::Answer(500, "<html>"), "[Ss]erver"},
      {{}, "[Ss]erver"}};
  auto* client = Engine::Create("client")->Add<Rest::Server>();
  for (const auto& [reply, expected] : cases) {
    const LoopbackServer service(reply);
    Rest::Server::ServerURL = service.GetUrl();
    heard.clear();
    client->Run(client->doPost("things", Quarrow::Attributes::AttrDic(),
                               {this, [this](const std::string& body) { heard.push_back("ok " + body); }},
                               {this, [this](const std::string& message) { heard.push_back(message); }}));
    if (reply.Bytes.empty()) RunFrames(21, 1);
    WaitFor(1);
    EXPECT_THAT(heard, ElementsAre(testing::ContainsRegex(expected)));
    EXPECT_FALSE(client->IsLoading());
  }
}

}  // namespace
}  // namespace KT
