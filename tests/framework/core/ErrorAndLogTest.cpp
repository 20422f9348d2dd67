#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/Error.h"
#include "framework/core/Log.h"

namespace Quarrow::Base {
namespace {

using testing::ElementsAre;

TEST(Error, TellsWhetherSomethingFailed) {
  EXPECT_FALSE(Error().HasError());
  EXPECT_TRUE(Error(404).HasError());
  EXPECT_TRUE(Error("no such user").HasError());
  EXPECT_FALSE(Error("", "only a detail").HasError());
  EXPECT_TRUE(Error::IsNullOrEmpty(nullptr));

  Error error(7, "full", "the room");
  error.ClientMsg = "Try again";
  error.Clear();
  EXPECT_FALSE(error.HasError());
  EXPECT_EQ(error.ToString(), "0: ");
  EXPECT_EQ(error.ClientMsg, "Try again");
}

TEST(Error, ReadsWhatItWrites) {
  const Error whole(12, "Not found", "no such user");
  EXPECT_EQ(whole.ToString(), "12: Not found: no such user");

  const std::pair<const char*, Error> texts[] = {{"12: Not found: no such user", whole},
                                                 {"", Error()},
                                                 {"nothing else", Error("nothing else")},
                                                 {"word: and more", Error("and more")},
                                                 {"7:x", Error(7)},
                                                 {"7:", Error(7)},
                                                 {"1: a: b: c", Error(1, "a", "b: c")},
                                                 {" -3 : a", Error(-3, "a")},
                                                 {"99999999999: a", Error("a")}};
  for (const auto& [text, error] : texts) EXPECT_EQ(Error::FromString(text), error) << text;
}

struct Sink : Engine::Watched, Log::ILogger, Log::IBreadcrumbLogger {
  void Log(std::string_view message) override { Lines.push_back("log " + std::string(message)); }
  void LogWarning(std::string_view message) override { Lines.push_back("warning " + std::string(message)); }
  void LogError(std::string_view message) override { Lines.push_back("error " + std::string(message)); }
  void LogException(const std::exception& e) override {
    Lines.push_back("exception " + std::string(e.what()));
  }
  void Leave(std::string_view message) override { Lines.push_back("crumb " + std::string(message)); }
  std::vector<std::string> Lines;
};

struct LogTest : testing::Test {
  LogTest() { Engine::Console::SetIsPrinting(false); }
  ~LogTest() override { Engine::Console::SetIsPrinting(true); }
};

TEST_F(LogTest, WritesToTheSinkOfTheDay) {
  std::vector<std::string> lines;
  {
    Sink sink;
    Log::SetLogger(&sink);
    Log::SetBreadcrumbLogger(&sink);
    LOG_E("Chat", "hello");
    LOG_X(std::runtime_error("torn"));
    Log::w("careful");
    Log::v("so so");
    Log::b("left the map");
    lines = sink.Lines;
  }
  EXPECT_THAT(lines, ElementsAre("error [Chat] hello", "exception torn", "warning careful", "log so so",
                                 "crumb left the map"));
  // The sink is gone; the engine's log takes over.
  LOG_E("still heard");
}

TEST_F(LogTest, LeavesOutLevelsWithTheirArguments) {
  int evaluated = 0;
  const auto message = [&] { return std::to_string(++evaluated); };
  LOG_V(message());
  LOG_E(message());
  EXPECT_EQ(evaluated, QUARROW_LOG_LEVEL == 5 ? 2 : 1);
}

struct Listener : Engine::Watched {
  void Hear(const std::string& text, const std::string&, Engine::LogKind kind) {
    Heard.push_back(text + ' ' + std::to_string(static_cast<int>(kind)));
  }
  void Invite(const std::string&, const std::string&, Engine::LogKind) {
    Utils::LogCallbackHandler::RegisterLogCallback({this, &Listener::Hear});
  }
  std::vector<std::string> Heard;
};

TEST_F(LogTest, ListenersHearEveryLineOfTheEngine) {
  using namespace Utils::LogCallbackHandler;
  Listener listener;
  RegisterLogCallback({&listener, &Listener::Hear});
  RegisterLogCallback({&listener, &Listener::Hear});
  UnregisterLogCallback({&listener, &Listener::Hear});
  LOG_E("once");
  EXPECT_THAT(listener.Heard, ElementsAre("once 0"));

  listener.Heard.clear();
  UnregisterLogCallback({&listener, &Listener::Hear});
  RegisterLogCallback({&listener, &Listener::Invite});
  Engine::Console::Write(Engine::LogKind::Warning, "invited during the line");
  EXPECT_THAT(listener.Heard, ElementsAre("invited during the line 2"));
}

}  // namespace
}  // namespace Quarrow::Base
