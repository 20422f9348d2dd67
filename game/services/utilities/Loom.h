#pragma once

#include <functional>

#include "engine/scene/SceneObject.h"

namespace KT {

/// Hands work from the main thread to others, and from any thread back to it. Only plain values may go along.
///
/// Its object is made by the first use on the main thread, and goes with its scene. What is still waiting
/// then is dropped; what runs goes on. What an action throws is logged.
class Loom final : public Engine::Component {
 public:
  using Action = std::function<void()>;

  /// Null on another thread.
  static Loom* GetCurrent();
  static int GetMaxAsyncActions();
  static void SetMaxAsyncActions(int count);

  /// In the next frame, or after so many seconds of game time. Of those that fall due together, the last one
  /// runs first.
  static void QueueOnMainThread(Action action, float time = 0);
  /// On another thread, as soon as fewer than the most are running.
  static void RunAsync(Action action);
  /// On another thread, after all that were queued before.
  static void RunAsyncQueued(Action action);

 private:
  void OnFrame() override;
  void OnDisable() override;
};

}  // namespace KT
