#pragma once

#include "framework/core/scene/SceneBehaviourSingleton.h"

namespace Quarrow::Utils {

/// Runs an action once, later.
class ActionDelayer final : public SceneBehaviourSingleton<ActionDelayer> {
 public:
  /// In seconds of game time, or of real time, where 0 means at once.
  void FireActionWithDelay(Engine::Callback<void()> action, float seconds, bool timeScaleDependant);
  /// The routine that does it, not started.
  static Engine::Routine DelayedAction(Engine::Callback<void()> action, float seconds,
                                       bool timeScaleDependant);

  BOOST_DESCRIBE_CLASS(ActionDelayer, (SingletonBehaviour), (), (), ())
};

}  // namespace Quarrow::Utils
