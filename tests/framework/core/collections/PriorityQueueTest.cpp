#include "framework/core/collections/PriorityQueue.h"

#include <gtest/gtest.h>

#include "framework/core/scheduling/PriorityAction.h"

namespace Quarrow::Utils {
namespace {

TEST(PriorityQueue, ServesTheGreatestPriorityFirst) {
  PriorityQueue<int, std::string> queue;
  for (const auto& [priority, value] :
       std::vector<std::pair<int, std::string>>{{5, "a"}, {1, "b"}, {3, "c"}, {5, "d"}, {1, "a"}, {5, "a"}}) {
    queue.Add(priority, value);
  }
  EXPECT_EQ(queue.GetAll(), (std::vector<std::string>{"a", "d", "a", "c", "b", "a"}));
  auto copy = queue;
  EXPECT_TRUE(copy.Remove("a"));
  EXPECT_FALSE(copy.Remove("a"));
  EXPECT_EQ(copy.GetAll(), (std::vector<std::string>{"d", "c", "b"}));
  EXPECT_EQ(queue.GetCount(), 6);
  for (const char* served : {"a", "d", "a", "c", "b", "a", "", ""}) EXPECT_EQ(queue.Remove(), served);
  queue.Add(1, "again");
  EXPECT_EQ(queue.Remove(), "again");
}

TEST(PriorityQueue, TakesAnyOrdering) {
  PriorityQueue<int, char, std::greater<int>> queue;
  for (const int priority : {2, 1, 3}) queue.Add(priority, static_cast<char>('0' + priority));
  EXPECT_EQ(queue.GetAll(), (std::vector<char>{'1', '2', '3'}));
}

struct Listener : Engine::Watched {
  void Hear(int priority) { Log += std::to_string(priority) + ":"; }
  void Act() { Log += "x"; }
  std::string Log;
};

TEST(PriorityAction, RunsLevelByLevel) {
  PriorityAction action;
  Listener listener;
  action.Run();
  action.Add({&listener, &Listener::Hear});
  const auto add = [&](int priority, const char* name) {
    action.Add(priority, {&listener, [&listener, name] { listener.Log += name; }});
  };
  add(5, "a");
  add(1, "b");
  add(5, "c");
  add(10, "d");
  action.Add(1, {&listener, &Listener::Act});
  const PriorityAction copy = action;
  action.Run();
  EXPECT_EQ(listener.Log, "10:d5:ac1:bx");
  listener.Log.clear();
  copy.Run();
  EXPECT_EQ(listener.Log, "dacbx");
  listener.Log.clear();
  action.Remove({&listener, &Listener::Hear});
  EXPECT_TRUE(action.Remove({&listener, &Listener::Act}));
  action.Run();
  EXPECT_EQ(listener.Log, "dacb");
}

TEST(PriorityAction, LeavesWhatIsAddedMeanwhileToTheNextRun) {
  PriorityAction action;
  Listener listener;
  action.Add(2, {&listener, [&] { action.Add(1, {&listener, &Listener::Act}); }});
  action.Run();
  EXPECT_EQ(listener.Log, "");
  action.Run();
  EXPECT_EQ(listener.Log, "x");
}

}  // namespace
}  // namespace Quarrow::Utils
