#include "game/services/utilities/Loom.h"

#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/core/Console.h"
#include "engine/scene/World.h"

namespace KT {
namespace {

struct DelayedQueueItem {
  float TimeLeft;
  Loom::Action Action;
};

/// What all threads share, under one lock that is never held while an action runs.
struct Shared {
  std::mutex Lock;
  int MaxRunning = 4;
  int Running = 0;
  bool IsChainRunning = false;
  std::vector<Loom::Action> Waiting;
  std::deque<Loom::Action> Chain;
  std::vector<Loom::Action> NextFrame;
  std::vector<DelayedQueueItem> Delayed;
  /// Last, so that the end of the process waits for them while the rest still stands.
  std::vector<std::future<void>> Threads;

  /// With the lock held.
  void StartThread(Loom::Action work) {
    std::erase_if(Threads, [](auto& one) {
      return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    Threads.push_back(std::async(std::launch::async, std::move(work)));
  }
};

Shared& GetShared() {
  static Shared shared;
  return shared;
}

const std::thread::id mainThread = std::this_thread::get_id();
Engine::Ref<Loom> current;

/// Empty at the chain's end, which this marks.
Loom::Action TakeFromChain() {
  Shared& shared = GetShared();
  const std::scoped_lock lock(shared.Lock);
  shared.IsChainRunning = !shared.Chain.empty();
  if (!shared.IsChainRunning) return {};
  Loom::Action next = std::move(shared.Chain.front());
  shared.Chain.pop_front();
  return next;
}

}  // namespace

Loom* Loom::GetCurrent() {
  if (std::this_thread::get_id() != mainThread) return nullptr;
  if (!current) current = Engine::Create("Loom")->Add<Loom>();
  return current.Get();
}

int Loom::GetMaxAsyncActions() {
  const std::scoped_lock lock(GetShared().Lock);
  return GetShared().MaxRunning;
}

void Loom::SetMaxAsyncActions(int count) {
  const std::scoped_lock lock(GetShared().Lock);
  GetShared().MaxRunning = count;
}

void Loom::QueueOnMainThread(Action action, float time) {
  GetCurrent();
  Shared& shared = GetShared();
  const std::scoped_lock lock(shared.Lock);
  time > 0 ? shared.Delayed.push_back({time, std::move(action)})
           : shared.NextFrame.push_back(std::move(action));
}

void Loom::RunAsync(Action action) {
  GetCurrent();
  Shared& shared = GetShared();
  const std::scoped_lock lock(shared.Lock);
  if (shared.Running >= shared.MaxRunning) return shared.Waiting.push_back(std::move(action));
  shared.Running++;
  shared.StartThread([&shared, action = std::move(action)] {
    Engine::Guarded("Loom", action);
    const std::scoped_lock ending(shared.Lock);
    shared.Running--;
  });
}

void Loom::RunAsyncQueued(Action action) {
  GetCurrent();
  Shared& shared = GetShared();
  const std::scoped_lock lock(shared.Lock);
  if (!action) return;
  shared.Chain.push_back(std::move(action));
  if (std::exchange(shared.IsChainRunning, true)) return;
  shared.StartThread([] {
    while (const Action next = TakeFromChain()) Engine::Guarded("Loom", next);
  });
}

void Loom::OnFrame() {
  Shared& shared = GetShared();
  std::unique_lock lock(shared.Lock);
  std::vector<Action> waiting = std::exchange(shared.Waiting, {});
  std::vector<Action> due = std::exchange(shared.NextFrame, {});
  for (auto item = shared.Delayed.rbegin(); item != shared.Delayed.rend(); ++item) {
    item->TimeLeft -= Engine::World::Get().GetTime().GetDelta();
    if (item->TimeLeft <= 0) due.push_back(std::move(item->Action));
  }
  std::erase_if(shared.Delayed, [](const DelayedQueueItem& item) { return item.TimeLeft <= 0; });
  lock.unlock();

  for (Action& action : waiting) RunAsync(std::move(action));
  for (const Action& action : due) Engine::Guarded("Loom", action);
}

void Loom::OnDisable() {
  if (current.Get() != this) return;
  current = nullptr;
  Shared& shared = GetShared();
  const std::scoped_lock lock(shared.Lock);
  shared.Waiting.clear();
  shared.Chain.clear();
  shared.NextFrame.clear();
  shared.Delayed.clear();
}

}  // namespace KT
