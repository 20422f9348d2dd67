#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <vector>

namespace Quarrow::Threading {

/// Work for another thread, and what the main thread does when it is done. Both may be used by one thread at
/// a time only: plain values go along, no game objects.
class Task {
 public:
  explicit Task(std::function<void()> workAction, std::function<void()> completionAction = {})
      : _workAction(std::move(workAction)), _completionAction(std::move(completionAction)) {}

  void Run() { _workAction(); }
  /// Nothing for a cancelled task.
  void OnFinished() {
    if (!IsCancelled() && _completionAction) _completionAction();
  }
  /// A waiting task never starts; a running one ends without its completion.
  void Cancel() { _isCancelled = true; }
  bool IsCancelled() const { return _isCancelled; }
  bool HaveCompletionAction() const { return static_cast<bool>(_completionAction); }

 private:
  std::function<void()> _workAction;
  std::function<void()> _completionAction;
  std::atomic<bool> _isCancelled = false;
};

/// Runs tasks on threads of its own, only so many at a time, in the order of dispatching. It ends when those
/// that run have ended.
class TaskDispatcher {
 public:
  explicit TaskDispatcher(int maxSimultaneousTasks) : _maxSimultaneousTasks(maxSimultaneousTasks) {}
  ~TaskDispatcher();
  TaskDispatcher(const TaskDispatcher&) = delete;
  TaskDispatcher& operator=(const TaskDispatcher&) = delete;

  void Dispatch(std::shared_ptr<Task> task);
  /// Runs the completions that are due, in the order in which the work ended.
  void Update();

 private:
  void Work(std::shared_ptr<Task> task);
  std::shared_ptr<Task> TakePending();

  const int _maxSimultaneousTasks;
  std::mutex _pendingLock;
  int _numRunningTasks = 0;
  std::deque<std::shared_ptr<Task>> _pendingTasks;
  std::vector<std::future<void>> _threads;
  std::mutex _completedLock;
  std::vector<std::shared_ptr<Task>> _completedTasks;
};

}  // namespace Quarrow::Threading
