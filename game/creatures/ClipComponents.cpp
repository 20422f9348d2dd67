#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Routines.h"
#include "engine/scene/SceneObject.h"
#include "game/creatures/AnimationEventDispatcher.h"
#include "game/creatures/AnimationPlayer.h"
#include "game/events/AudioEvents.h"
#include "game/events/Dispatch.h"

namespace KT::Common {
namespace {

ENGINE_REGISTER([] {
  Engine::Register<AnimationEventDispatcher>("KT.Common.AnimationEventDispatcher");
  Engine::Register<AnimationPlayer>("KT.Common.AnimationPlayer");
});

}  // namespace

// ---- events of clips ----

void AnimationEventDispatcher::OnAnimationEvent(const std::string& eventName) {
  AnimationEvent(GetObject(), eventName);
}

void AnimationEventDispatcher::WaitForAnimationEvent(const std::string& expectedAnimationEvent,
                                                     float timeoutSeconds, Callback<void()> finishCallback) {
  if (_waits.contains(expectedAnimationEvent)) return;
  Wait& wait = _waits[expectedAnimationEvent];
  wait.Finished = std::move(finishCallback);
  wait.Timeout = Run(DoAnimationTimeout(expectedAnimationEvent, timeoutSeconds));
  wait.Listener = {this, [this, expectedAnimationEvent](SceneObject*, const std::string& eventName) {
                     if (eventName == expectedAnimationEvent) Finish(eventName);
                   }};
  AnimationEvent.Add(wait.Listener);
}

Routine AnimationEventDispatcher::DoAnimationTimeout(std::string eventName, float timeoutSeconds) {
  co_yield Seconds{timeoutSeconds};
  Finish(eventName);
}

void AnimationEventDispatcher::Finish(const std::string& eventName) {
  const auto taken = _waits.extract(eventName);
  if (!taken) return;
  const Wait& wait = taken.mapped();
  if (wait.Timeout) wait.Timeout->Stop();
  AnimationEvent.Remove(wait.Listener);
  wait.Finished();
}

// ---- standard clips ----

std::string AnimationPlayer::AnimationTypeToName(AnimationType aType) {
  static constexpr std::array kNames{"AnimIn",   "AnimIdle",    "AnimOut",    "AnimPress",
                                     "AnimHold", "AnimRelease", "AnimCancel", "AnimFocus"};
  const auto index = static_cast<std::size_t>(aType);
  return index < kNames.size() ? kNames[index] : "";
}

Engine::ClipPlayer* AnimationPlayer::GetClips() const {
  return _animation ? _animation.Get() : Get<Engine::ClipPlayer>();
}

float AnimationPlayer::GetAnimDuration(AnimationType animationToPlay) const {
  const std::string name = AnimationTypeToName(animationToPlay);
  // To the clip player, an empty name means its first clip.
  return GetClips() && !name.empty() ? GetClips()->GetLength(name) : 0;
}

float AnimationPlayer::PlayAnimation(AnimationType animationToPlay, float delay, bool setInitialState) {
  if (!GetClips()) return 0;
  _animationName = AnimationTypeToName(animationToPlay);
  if (_animationName.empty() || !GetClips()->GetClip(_animationName)) return 0;
  Run(Play(_animationName, delay, setInitialState));
  return GetAnimDuration(animationToPlay);
}

float AnimationPlayer::PlayAnimationWithSound(AnimationType animationToPlay, std::string soundName,
                                              float delay, bool setInitialState) {
  _soundName = std::move(soundName);
  return PlayAnimation(animationToPlay, delay, setInitialState);
}

Routine AnimationPlayer::Play(std::string name, float delay, bool setInitialState) {
  const Ref<Engine::ClipPlayer> clips = GetClips();
  if (setInitialState) {
    clips->Play(name);
    clips->SetSpeed(0, name);
    clips->Show(name);
  }
  co_yield Seconds{delay};
  if (!_soundName.empty()) Raise(Services::AudioSoundEvent(std::exchange(_soundName, {})));
  clips->SetSpeed(1, name);
  if (!setInitialState) clips->Play(name);
}

void AnimationPlayer::StopAnimation() {
  if (GetClips() && !_animationName.empty() && GetClips()->IsPlaying(_animationName)) GetClips()->Stop();
}

}  // namespace KT::Common
