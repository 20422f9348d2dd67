#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/StateMachine.h"
#include "engine/core/ByName.h"

namespace Engine {

/// What a state is doing; without a name where there is none.
struct StateInfo {
  std::string Name;
  int Id = 0;
  /// How far its clip has come, as a share of its length; more than 1 after a full round.
  float Share = 0;
  /// Seconds of its clip; 0 without one.
  float Length = 0;
  bool Loops = false;
};

/// Plays the clips of a state machine on its object. Enabling it begins with the first states; triggers that
/// are set before or right after that count.
///
/// Unknown states and parameters are harmless: a model may lack what others of its kind have.
class Animator final : public Animated {
 public:
  const std::shared_ptr<StateMachine>& GetMachine() const { return _machine; }
  /// Begins anew; parameters keep the values that the new machine knows too.
  void SetMachine(std::shared_ptr<StateMachine> machine);

  /// Of the clips; fades take their seconds at any speed but 0.
  float GetSpeed() const { return _speed; }
  void SetSpeed(float speed) { _speed = speed; }
  /// Whether clips move and turn the object itself, and not only what hangs on it.
  void SetMovesRoot(bool moves) { _movesRoot = moves; }
  /// Whether the pose rests while no camera sees the model; the states go on.
  bool RestsUnseen() const { return _restsUnseen; }
  void SetRestsUnseen(bool rests) { _restsUnseen = rests; }

  bool HasParameter(AnimationName name) const { return Find(name) != nullptr; }
  float GetFloat(AnimationName name) const;
  void SetFloat(AnimationName name, float value);
  int GetInt(AnimationName name) const { return static_cast<int>(GetFloat(name)); }
  void SetInt(AnimationName name, int value) { SetFloat(name, static_cast<float>(value)); }
  bool GetBool(AnimationName name) const { return GetFloat(name) != 0; }
  void SetBool(AnimationName name, bool value) { SetFloat(name, value ? 1 : 0); }
  /// Set until a transition uses it.
  void SetTrigger(AnimationName name) { SetFloat(name, 1); }
  void ResetTrigger(AnimationName name) { SetFloat(name, 0); }

  /// At once, from a share of the state's clip on.
  void Play(AnimationName state, int layer = 0, float share = 0) { CrossFade(state, 0, layer, share); }
  /// Plays a state and takes no transition out of it, so that one can look at it. False where there is none.
  bool Hold(AnimationName state);
  /// The present state shows ever less for so many seconds.
  void CrossFade(AnimationName state, float seconds, int layer = 0, float share = 0);

  /// During a transition, the state that it leaves.
  StateInfo GetState(int layer = 0) const;
  /// The state to which a transition leads.
  StateInfo GetNextState(int layer = 0) const;
  bool IsInTransition(int layer = 0) const;
  /// What this figure plays in a state; null for nothing.
  std::shared_ptr<const Clip> FindClip(AnimationName state, int layer = 0) const;
  /// Those that show now.
  std::vector<std::shared_ptr<const Clip>> GetClips(int layer = 0) const;

  void OnEnable() override;

 private:
  struct Stand {
    const StateMachine::State* In = nullptr;
    std::shared_ptr<const Clip> Plays;
    float Time = 0;

    float GetLength() const { return Plays ? Plays->GetLength() : 0; }
  };
  struct Layer {
    Stand Now;
    Stand Next;
    float Faded = 0;
    float Fade = 0;
    bool IsHeld = false;
  };
  struct Value {
    int Id;
    ParameterKind Kind;
    float Now;
  };

  void Advance(float seconds) override;
  void Begin();
  Stand Enter(const StateMachine::State& state) const;
  void Move(Stand& stand, float seconds);
  void Decide(std::size_t layer);
  bool Allows(const StateMachine::Transition& transition, const Stand& stand) const;
  const Value* Find(AnimationName name) const;
  const Layer* FindLayer(int layer) const;
  static StateInfo Describe(const Stand& stand);

  std::shared_ptr<StateMachine> _machine;
  /// What this figure plays in place of a machine's clips, by their names: "attack". It holds for every
  /// machine that the figure is given.
  ByName<std::shared_ptr<Clip>> _clips;
  float _speed = 1;
  bool _movesRoot = true;
  bool _restsUnseen = false;
  std::vector<Value> _values;
  std::vector<Layer> _layers;

  BOOST_DESCRIBE_CLASS(Animator, (Animated), (), (), (_machine, _clips, _speed, _movesRoot, _restsUnseen))
};

}  // namespace Engine
