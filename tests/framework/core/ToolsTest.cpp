#include <gmock/gmock.h>

#include <condition_variable>

#include "framework/core/scheduling/TaskDispatcher.h"
#include "framework/core/toolkit/ConsoleApplication.h"

namespace Quarrow {
namespace {

TEST(ConsoleApplication, FindsTheCommandAndItsOptions) {
  const struct {
    std::vector<std::string> Arguments;
    std::string Command;
    std::string Option;  // of -v
    std::string Rest;    // of plain arguments
  } cases[] = {
      {{"db", "migrate", "-v"}, "migrate", "", ""},
      {{"db", "status"}, "migrate", "none", "status"},
      {{"db-migrate", "a", "b", "-v", "-v"}, "migrate", "2", "a b"},
      {{"list", "-vvv"}, "list", "3", ""},
      {{"list", "--v=3", "--v=4"}, "list", "7", ""},
      {{"list", "--v=a", "---v=b---"}, "list", "a,b", ""},
  };
  for (const auto& [arguments, command, option, rest] : cases) {
    Console::ConsoleApplication app;
    std::string executed;
    const auto note = [&executed](const char* name) {
      return [&executed, name](Console::ConsoleCommand&) { executed = name; };
    };
    app.AddCommand("db migrate").WithDelegate({&app, note("migrate")});
    app.AddCommand("db").WithDelegate({&app, note("db")});
    app.AddCommand("list|ls").WithDelegate({&app, note("list")});
    auto& flag = app.AddOption(std::make_shared<Console::ConsoleCommandOption>("v"));
    auto& words = app.AddOption(std::make_shared<Console::ConsoleCommandOption>("*"));
    app.Run(arguments);
    EXPECT_EQ(executed, command);
    EXPECT_EQ(flag.GetValue().value_or("none"), option) << arguments.back();
    EXPECT_EQ(words.GetValue(), rest);
  }
  EXPECT_THROW(Console::ConsoleApplication().Run({"unknown"}), Console::ConsoleException);
}

TEST(ConsoleApplication, KeepsItsOwnHelpWhenTheCommandIsReplaced) {
  Console::ConsoleApplication app;
  const Console::ConsoleCommand& replacement = app.AddCommand("help|--help");
  EXPECT_EQ(&app.GetCommand("help|--help"), &replacement);
  EXPECT_THROW(app.GetCommand("help"), Engine::KeyNotFoundError);
  testing::internal::CaptureStdout();
  app.Run({});
  EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("----"));
}

TEST(TaskDispatcher, RunsSoManyAtATimeAndCompletesOnTheCaller) {
  std::mutex lock;
  std::condition_variable changed;
  int running = 0, most = 0, ended = 0;
  bool mayEnd = false;
  std::vector<int> completed;
  Threading::TaskDispatcher dispatcher(2);
  std::vector<std::shared_ptr<Threading::Task>> tasks;
  for (int i = 0; i < 5; i++) {
    tasks.push_back(std::make_shared<Threading::Task>(
        [&] {
          std::unique_lock guard(lock);
          most = std::max(most, ++running);
          changed.notify_all();
          changed.wait(guard, [&] { return mayEnd; });
          running--;
          ended++;
          changed.notify_all();
        },
        [&completed, i] { completed.push_back(i); }));
  }
  tasks[3]->Cancel();
  for (const auto& task : tasks) dispatcher.Dispatch(task);
  {
    std::unique_lock guard(lock);
    changed.wait(guard, [&] { return running == 2; });
    mayEnd = true;
    changed.notify_all();
    changed.wait(guard, [&] { return ended == 4; });
  }
  while (completed.size() < 4) dispatcher.Update();
  EXPECT_EQ(most, 2);
  EXPECT_THAT(completed, testing::UnorderedElementsAre(0, 1, 2, 4));
}

}  // namespace
}  // namespace Quarrow
