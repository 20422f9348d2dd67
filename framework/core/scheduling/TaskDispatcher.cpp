#include "framework/core/scheduling/TaskDispatcher.h"

#include "framework/core/Log.h"

namespace Quarrow::Threading {

TaskDispatcher::~TaskDispatcher() {
  {
    const std::lock_guard lock(_pendingLock);
    _pendingTasks.clear();
  }
  _threads.clear();  // waits for them
}

void TaskDispatcher::Dispatch(std::shared_ptr<Task> task) {
  const std::lock_guard lock(_pendingLock);
  if (_numRunningTasks >= _maxSimultaneousTasks) {
    _pendingTasks.push_back(std::move(task));
    return;
  }
  // A thread goes on with what waits, and ends when nothing does: the places are as many as the threads at
  // work. Those that have ended go.
  std::erase_if(_threads, [](const std::future<void>& thread) {
    return thread.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  _numRunningTasks++;
  _threads.push_back(std::async(std::launch::async, &TaskDispatcher::Work, this, std::move(task)));
}

void TaskDispatcher::Work(std::shared_ptr<Task> task) {
  for (; task; task = TakePending()) {
    try {
      task->Run();
    } catch (const std::exception& error) {
      LOG_X(error);
    }
    if (task->IsCancelled() || !task->HaveCompletionAction()) continue;
    const std::lock_guard lock(_completedLock);
    _completedTasks.push_back(task);
  }
}

std::shared_ptr<Task> TaskDispatcher::TakePending() {
  const std::lock_guard lock(_pendingLock);
  while (!_pendingTasks.empty()) {
    const std::shared_ptr<Task> next = std::move(_pendingTasks.front());
    _pendingTasks.pop_front();
    if (!next->IsCancelled()) return next;
  }
  _numRunningTasks--;
  return nullptr;
}

void TaskDispatcher::Update() {
  std::vector<std::shared_ptr<Task>> completed;
  {
    const std::lock_guard lock(_completedLock);
    completed.swap(_completedTasks);
  }
  for (const auto& task : completed) task->OnFinished();
}

}  // namespace Quarrow::Threading
