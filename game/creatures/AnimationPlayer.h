#pragma once

#include "engine/scene/Component.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class ClipPlayer;
}

namespace KT::Common {

/// Plays the standard clips of a `ClipPlayer`: "AnimIn", "AnimIdle" and so on. Unless the template names one,
/// it takes that of its own object, which should say `"playsAtOnce": false`.
class AnimationPlayer final : public Component {
 public:
  enum class AnimationType : int { In, Idle, Out, Press, Hold, Release, Cancel, Focus };

  /// Empty for a number that names no clip.
  static std::string AnimationTypeToName(AnimationType aType);

  /// In seconds; 0 where there is no such clip.
  float GetAnimDuration(AnimationType animationToPlay) const;

  /// Starts a clip after a delay in scaled seconds, in the next frame at the earliest, and gives its length.
  /// With `setInitialState` its first pose shows meanwhile. An inactive object plays nothing.
  float PlayAnimation(AnimationType animationToPlay, float delay = 0, bool setInitialState = true);
  /// The sound is raised when the clip starts.
  float PlayAnimationWithSound(AnimationType animationToPlay, std::string soundName, float delay = 0,
                               bool setInitialState = true);
  /// The clip that was last asked for.
  void StopAnimation();

 private:
  Engine::ClipPlayer* GetClips() const;
  Routine Play(std::string name, float delay, bool setInitialState);

  OptionalRef<Engine::ClipPlayer> _animation;
  std::string _animationName;
  std::string _soundName;

  BOOST_DESCRIBE_CLASS(AnimationPlayer, (), (), (), (_animation))
};

}  // namespace KT::Common

namespace KT {
using Common::AnimationPlayer;
}
