#pragma once

#include <map>

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace KT::Common {

/// Relays the events of the clips that play on its object: a clip calls `OnAnimationEvent` with a name.
class AnimationEventDispatcher final : public Component {
 public:
  /// With the dispatcher's object and the event's name.
  Event<SceneObject*, const std::string&> AnimationEvent;

  void OnAnimationEvent(const std::string& eventName);

  /// Calls back once: at the event, or after so many scaled seconds, so that a clip without it keeps nobody
  /// waiting. A second wait for an event that is awaited already is dropped. Deactivating the object cancels
  /// the time-out, but not the wait.
  void WaitForAnimationEvent(const std::string& expectedAnimationEvent, float timeoutSeconds,
                             Callback<void()> finishCallback);

 private:
  struct Wait {
    decltype(AnimationEvent)::Listener Listener;
    std::shared_ptr<RunningRoutine> Timeout;
    Callback<void()> Finished;
  };

  Routine DoAnimationTimeout(std::string eventName, float timeoutSeconds);
  void Finish(const std::string& eventName);

  std::map<std::string, Wait> _waits;

  BOOST_DESCRIBE_CLASS(AnimationEventDispatcher, (), (OnAnimationEvent), (), ())
};

}  // namespace KT::Common

namespace KT {
using Common::AnimationEventDispatcher;
}
