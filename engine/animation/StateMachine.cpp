#include "engine/animation/StateMachine.h"

#include <bit>

namespace Engine {
namespace {

ENGINE_REGISTER([] { Register<StateMachine>("StateMachine"); });

}  // namespace

AnimationName::AnimationName(std::string_view name) {
  std::uint32_t hash = 2166136261u;
  for (const char character : name) hash = (hash ^ static_cast<unsigned char>(character)) * 16777619u;
  _id = std::bit_cast<int>(hash);
}

StateMachine::StateMachine(std::vector<Parameter> parameters, std::vector<Layer> layers)
    : _parameters(std::move(parameters)), _layers(std::move(layers)) {
  OnLoaded();
}

const StateMachine::State* StateMachine::FindState(std::size_t layer, AnimationName name) const {
  if (layer >= _layers.size()) return nullptr;
  for (const State& state : _layers[layer].States) {
    if (AnimationName(state.Name) == name) return &state;
  }
  return nullptr;
}

void StateMachine::OnLoaded() {
  if (_base) {
    _parameters.insert(_parameters.begin(), _base->_parameters.begin(), _base->_parameters.end());
    _layers.insert(_layers.begin(), _base->_layers.begin(), _base->_layers.end());
  }
  const auto check = [this](std::size_t layer, const std::vector<Transition>& transitions) {
    for (const Transition& transition : transitions) {
      if (!FindState(layer, transition.To)) throw FormatError("There is no state \"" + transition.To + "\"");
      for (const Condition& condition : transition.When) {
        const auto isMeant = [&](const Parameter& parameter) {
          return parameter.Name == condition.Parameter;
        };
        if (std::none_of(_parameters.begin(), _parameters.end(), isMeant))
          throw FormatError("There is no parameter \"" + condition.Parameter + "\"");
      }
    }
  };
  for (std::size_t i = 0; i < _layers.size(); i++) {
    if (_layers[i].States.empty()) throw FormatError("A layer has at least one state");
    check(i, _layers[i].FromAny);
    for (const State& state : _layers[i].States) check(i, state.Transitions);
  }
}

}  // namespace Engine
