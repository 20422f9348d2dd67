#include "engine/animation/Animator.h"

#include "engine/render/Renderer.h"

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<Animator>("Animator"); });

}  // namespace

// ---- parameters ----

const Animator::Value* Animator::Find(AnimationName name) const {
  for (const Value& value : _values) {
    if (value.Id == name.GetId()) return &value;
  }
  return nullptr;
}

float Animator::GetFloat(AnimationName name) const {
  const Value* value = Find(name);
  return value ? value->Now : 0;
}

void Animator::SetFloat(AnimationName name, float value) {
  // On an object that never was active nothing has begun yet.
  if (_layers.empty()) Begin();
  if (const Value* found = Find(name)) const_cast<Value*>(found)->Now = value;
}

// ---- states ----

void Animator::SetMachine(std::shared_ptr<StateMachine> machine) {
  _machine = std::move(machine);
  Begin();
}

void Animator::OnEnable() {
  Animated::OnEnable();
  Begin();
}

void Animator::Begin() {
  _rig.Forget();
  _layers.clear();
  const std::vector<Value> before = std::exchange(_values, {});
  if (!_machine) return;
  for (const StateMachine::Parameter& parameter : _machine->GetParameters()) {
    const int id = AnimationName(parameter.Name).GetId();
    const auto known =
        std::find_if(before.begin(), before.end(), [id](const Value& value) { return value.Id == id; });
    _values.push_back({id, parameter.Kind, known == before.end() ? parameter.Value : known->Now});
  }
  for (const StateMachine::Layer& layer : _machine->GetLayers())
    _layers.push_back({.Now = Enter(layer.States[0])});
}

Animator::Stand Animator::Enter(const StateMachine::State& state) const {
  const auto own = state.Plays ? _clips.find(state.Plays->GetName()) : _clips.end();
  return {&state, own == _clips.end() ? state.Plays : own->second};
}

void Animator::CrossFade(AnimationName state, float seconds, int layer, float share) {
  if (_layers.empty()) Begin();
  const StateMachine::State* to =
      _machine && layer >= 0 ? _machine->FindState(static_cast<std::size_t>(layer), state) : nullptr;
  if (!to) return;
  Layer& run = At(_layers, layer);
  Stand stand = Enter(*to);
  stand.Time = share * stand.GetLength();
  if (seconds > 0) {
    run.Next = stand;
    run.Faded = 0;
    run.Fade = seconds;
  } else {
    run = {.Now = stand};
  }
}

bool Animator::Hold(AnimationName state) {
  if (!_machine || !_machine->FindState(0, state)) return false;
  Play(state);
  _layers[0].IsHeld = true;
  return true;
}

void Animator::Move(Stand& stand, float seconds) {
  const StateMachine::State& state = *stand.In;
  const float before = stand.Time;
  stand.Time += seconds * state.Speed * (state.SpeedParameter.empty() ? 1 : GetFloat(state.SpeedParameter));
  if (stand.Plays) Pass(*stand.Plays, before, stand.Time);
}

bool Animator::Allows(const StateMachine::Transition& transition, const Stand& stand) const {
  if (transition.After >= 0 && stand.Time < transition.After * stand.GetLength()) return false;
  return std::all_of(transition.When.begin(), transition.When.end(),
                     [this](const StateMachine::Condition& condition) {
                       const float value = GetFloat(condition.Parameter);
                       switch (condition.Is) {
                         case Comparison::Set:
                           return value != 0;
                         case Comparison::NotSet:
                           return value == 0;
                         case Comparison::Greater:
                           return value > condition.Value;
                         case Comparison::Less:
                           return value < condition.Value;
                         case Comparison::Equal:
                           return value == condition.Value;
                         case Comparison::NotEqual:
                           return value != condition.Value;
                       }
                       return false;
                     });
}

void Animator::Decide(std::size_t layer) {
  const Stand& stand = _layers[layer].Now;
  for (const auto* transitions : {&_machine->GetLayers()[layer].FromAny, &stand.In->Transitions}) {
    for (const StateMachine::Transition& transition : *transitions) {
      if (!Allows(transition, stand)) continue;
      for (const StateMachine::Condition& condition : transition.When) {
        const Value* value = Find(condition.Parameter);
        if (value->Kind == ParameterKind::Trigger) ResetTrigger(condition.Parameter);
      }
      CrossFade(transition.To, transition.Fade, static_cast<int>(layer));
      return;
    }
  }
}

void Animator::Advance(float seconds) {
  // One that has stopped keeps its pose, also between two states.
  const float fading = _speed == 0 ? 0 : seconds;
  seconds *= _speed;
  std::vector<Rig::Playing> clips;
  for (std::size_t i = 0; i < _layers.size(); i++) {
    Layer& layer = _layers[i];
    Move(layer.Now, seconds);
    if (layer.Next.In) {
      Move(layer.Next, seconds);
      layer.Faded += fading;
      if (layer.Faded >= layer.Fade) layer = {.Now = layer.Next};
    }
    if (!layer.Next.In && !layer.IsHeld) Decide(i);
    if (layer.Now.Plays) clips.push_back({layer.Now.Plays, layer.Now.Time, 1, i > 0});
    if (layer.Next.Plays)
      clips.push_back({layer.Next.Plays, layer.Next.Time, layer.Faded / layer.Fade, i > 0});
  }
  if (_restsUnseen) {
    const Renderer* model = GetObject()->FindBelow<Renderer>();
    if (model && !model->IsVisible()) return;
  }
  _rig.Show(*GetObject(), clips, _movesRoot);
}

// ---- questions ----

const Animator::Layer* Animator::FindLayer(int layer) const {
  return layer >= 0 && static_cast<std::size_t>(layer) < _layers.size()
             ? &_layers[static_cast<std::size_t>(layer)]
             : nullptr;
}

StateInfo Animator::Describe(const Stand& stand) {
  if (!stand.In) return {};
  const float length = stand.GetLength();
  return {stand.In->Name, AnimationName(stand.In->Name).GetId(), length > 0 ? stand.Time / length : 1, length,
          stand.Plays && stand.Plays->Loops()};
}

StateInfo Animator::GetState(int layer) const {
  const Layer* found = FindLayer(layer);
  return found ? Describe(found->Now) : StateInfo();
}

StateInfo Animator::GetNextState(int layer) const {
  const Layer* found = FindLayer(layer);
  return found ? Describe(found->Next) : StateInfo();
}

bool Animator::IsInTransition(int layer) const {
  const Layer* found = FindLayer(layer);
  return found && found->Next.In;
}

std::shared_ptr<const Clip> Animator::FindClip(AnimationName state, int layer) const {
  const StateMachine::State* found =
      _machine && layer >= 0 ? _machine->FindState(static_cast<std::size_t>(layer), state) : nullptr;
  return found ? Enter(*found).Plays : nullptr;
}

std::vector<std::shared_ptr<const Clip>> Animator::GetClips(int layer) const {
  std::vector<std::shared_ptr<const Clip>> clips;
  if (const Layer* found = FindLayer(layer)) {
    for (const Stand* stand : {&found->Now, &found->Next}) {
      if (stand->Plays) clips.push_back(stand->Plays);
    }
  }
  return clips;
}

}  // namespace Engine
