/*
 * Drives a timeline by the clock: each frame works out the seconds since the pass began and
 * updates the listed effects in order. Starting a pass lists the effects anew from the root group,
 * resets them and then marks the animation as playing. When the last end is reached, the mode
 * decides whether it stops, starts over or turns round first. Effects may interfere at any moment,
 * so a walk checks after each one whether it may go on.
 */
#include "framework/gui/animation/Animation.h"

#include <ranges>

#include "engine/scene/World.h"

namespace Quarrow::GUIAnimation {

using Engine::Ref;

ENGINE_REGISTER([] { Engine::Register<Animation>("Quarrow.GUIAnimation.Animation"); });

// ---- playing

void Animation::OnStart() {
  if (_playOnStart) Play();
}

void Animation::Begin(bool inverts) {
  GetObject()->SetIsActive(true);
  // Invert needs steps that know their parents, so the tree is set up first. DoPlay lists the
  // effects once more, in the order of their new ends.
  RefreshAndInit();
  if (!std::exchange(_hasStartPlaying, true)) GetRoot()->OnAnimationStartPlaying();
  if (inverts) Invert();
  DoPlay();
}

void Animation::DoPlay() {
  _playTime = GetTime();
  _currentTime = _prevTime = 0;
  ResetEffects(true);
  _state = State::Playing;
}

void Animation::OnFrame() {
  if (!IsPlaying()) return;
  _currentTime = static_cast<float>(GetTime() - _playTime);
  // After false nothing more is written, as the times may already belong to a new pass.
  if (!UpdateEffects()) return;
  _prevTime = _currentTime;
  if (!GetRoot() || _currentTime < GetEndingTime()) return;

  if (_playMode == PlayMode::PingPong) Invert();
  ChangeState(_playMode == PlayMode::Once ? State::Idle : State::Playing);
  // Comes last, so that a callback which stops or replays the animation has the final say.
  TriggerOnEndCallback();
}

bool Animation::UpdateEffects() {
  const int listings = _listings;
  const State state = _state;
  for (std::size_t i = 0; i < _actions.size(); i++) {
    if (Effect* action = _actions[i].Get()) action->OnUpdate();
    // A restart leaves the state at Playing, so it is the changed listing count that gives it
    // away.
    if (IsGone() || _listings != listings || _state != state) return false;
  }
  return true;
}

void Animation::PlayAt(float time) {
  ResetEffects(true);
  _currentTime = time;
  // Effects see the whole stretch as one step: for a time of 1.5, GetDeltaTime gives 1.5.
  _prevTime = 0;
  UpdateEffects();
}

void Animation::RevertToOriginal(bool invert) {
  if (invert && _isInverted) Invert();
  ResetEffects(invert);
  Stop();
}

void Animation::Invert() {
  Group* root = GetRoot();
  if (!root) return;
  // A step is mirrored within its parent, which it has to know.
  if (_listings == 0) RefreshAndInit();
  _isInverted = !_isInverted;
  root->Invert(false);
}

bool Animation::HasFinished() const {
  return !GetRoot() || !IsPlaying() || (_playMode == PlayMode::Once && _currentTime >= GetEndingTime());
}

float Animation::GetEndingTime() const {
  // The list is sorted by end, so the search runs from the back to the last effect that still
  // exists. With an end of 2 and a delay of 0.5, Once gives 2.5 and Loop gives 2.
  const auto last =
      std::find_if(_actions.rbegin(), _actions.rend(), [](const Ref<Effect>& one) { return one.Get(); });
  const float end = last == _actions.rend() ? 0 : (*last)->GetEndTime(AnimTimeMode::Global);
  return _playMode == PlayMode::Once ? end + GetEndDelayTime() : end;
}

double Animation::GetTime() const {
  const Engine::Time& time = Engine::World::Get().GetTime();
  return _ignoreTimeScale ? time.GetUnscaledNow() : time.GetNow();
}

// ---- the tree

void Animation::Refresh() {
  if (Group* root = GetRoot()) root->Refresh();
}

void Animation::Init() {
  _listings++;
  _actions.clear();
  Engine::Require(GetRoot())->Init(this, nullptr);
  // The sort is stable, so effects with equal ends keep the order in which the tree added them.
  std::ranges::stable_sort(_actions, {},
                           [](const Ref<Effect>& one) { return one->GetEndTime(AnimTimeMode::Global); });
}

void Animation::RefreshAndInit() {
  Refresh();
  Init();
}

void Animation::ResetEffects(bool actions) {
  RefreshAndInit();
  if (!actions) return;
  // A reset may activate an object, whose hooks may ask for the list again.
  const std::vector<Ref<Effect>> effects = _actions;
  for (const Ref<Effect>& effect : effects | std::views::reverse) {
    if (effect) effect->OnReset();
  }
}

std::vector<Effect*> Animation::FindEffectsByName(std::string_view name) {
  // This lists the effects anew, so a call from within an effect's update ends the walk of that
  // frame.
  std::vector<Effect*> found = FindEffectsByType<Effect>();
  std::erase_if(found, [name](const Effect* effect) { return effect->GetStepName() != name; });
  return found;
}

void Animation::SetAnimationName(const std::string& name) {
  GetObject()->SetName(name);
  if (const Group* root = GetRoot()) root->GetObject()->SetName(name);
}

void Animation::Copy(const Animation& other) {
  SetAnimationName(other.GetAnimationName());
  _playOnStart = other._playOnStart;
  _playMode = other._playMode;
  Engine::Require(GetRoot())->Copy(*Engine::Require(other.GetRoot()));
  // The copied steps have taken the other one as their animation.
  RefreshAndInit();
}

}  // namespace Quarrow::GUIAnimation
