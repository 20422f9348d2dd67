#pragma once

#include "engine/animation/Clip.h"

namespace Engine {

/// The name of a state or a parameter. Where it is used in every frame, keep this in place of the text.
class AnimationName {
 public:
  AnimationName(std::string_view name);
  AnimationName(const char* name) : AnimationName(std::string_view(name)) {}
  AnimationName(const std::string& name) : AnimationName(std::string_view(name)) {}
  /// The number that `GetId` gave.
  AnimationName(int id) : _id(id) {}

  /// The same for the same name in every run.
  int GetId() const { return _id; }
  friend bool operator==(AnimationName a, AnimationName b) { return a._id == b._id; }

 private:
  int _id;
};

enum class ParameterKind : int { Trigger, Bool, Int, Float };
BOOST_DESCRIBE_ENUM(ParameterKind, Trigger, Bool, Int, Float)

enum class Comparison : int { Set, NotSet, Greater, Less, Equal, NotEqual };
BOOST_DESCRIBE_ENUM(Comparison, Set, NotSet, Greater, Less, Equal, NotEqual)

/// Which clip is played when: states, and the ways between them.
///
///     {"type": "StateMachine",
///      "parameters": [{"name": "hit"}, {"name": "speed", "kind": "Float", "value": 1}],
///      "layers": [{"states": [{"name": "Walk", "plays": "dragon/walk", "speedParameter": "speed"},
///                             {"name": "Hit", "plays": "dragon/hit",
///                              "transitions": [{"to": "Walk", "after": 1}]}],
///                  "fromAny": [{"to": "Hit", "fade": 0.2, "when": [["hit"]]}]}]}
///
/// With a "base", it has the parameters and layers of that machine before its own.
class StateMachine final : public Resource {
 public:
  struct Parameter {
    std::string Name;
    ParameterKind Kind = ParameterKind::Trigger;
    float Value = 0;
  };
  struct Condition {
    std::string Parameter;
    Comparison Is = Comparison::Set;
    float Value = 0;
  };
  struct Transition {
    std::string To;
    /// Seconds in which both states show.
    float Fade = 0.1f;
    /// How far the state's clip must have come, as a share of its length; below 0 it doesn't matter.
    float After = -1;
    /// All of them. Triggers are used up.
    std::vector<Condition> When;
  };
  struct State {
    std::string Name;
    std::shared_ptr<Clip> Plays;
    float Speed = 1;
    /// A parameter by which the speed is multiplied.
    std::string SpeedParameter;
    std::vector<Transition> Transitions;
  };
  struct Layer {
    /// It begins in the first one.
    std::vector<State> States;
    std::vector<Transition> FromAny;
  };

  StateMachine() = default;
  /// Later layers show on top of earlier ones.
  StateMachine(std::vector<Parameter> parameters, std::vector<Layer> layers);

  const std::vector<Parameter>& GetParameters() const { return _parameters; }
  const std::vector<Layer>& GetLayers() const { return _layers; }
  const State* FindState(std::size_t layer, AnimationName name) const;

  void OnLoaded() override;

 private:
  std::shared_ptr<StateMachine> _base;
  std::vector<Parameter> _parameters;
  std::vector<Layer> _layers;

  BOOST_DESCRIBE_CLASS(StateMachine, (), (), (), (_base, _parameters, _layers))
};
BOOST_DESCRIBE_STRUCT(StateMachine::Parameter, (), (Name, Kind, Value))
BOOST_DESCRIBE_STRUCT(StateMachine::Condition, (), (Parameter, Is, Value))
BOOST_DESCRIBE_STRUCT(StateMachine::Transition, (), (To, Fade, After, When))
BOOST_DESCRIBE_STRUCT(StateMachine::State, (), (Name, Plays, Speed, SpeedParameter, Transitions))
BOOST_DESCRIBE_STRUCT(StateMachine::Layer, (), (States, FromAny))

}  // namespace Engine
