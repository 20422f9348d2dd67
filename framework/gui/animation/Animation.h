#pragma once

#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "framework/gui/animation/Effect.h"
#include "framework/gui/animation/Group.h"

namespace Quarrow::GUIAnimation {

/// A tool's own clock, in seconds.
struct ITimeGetter {
  virtual ~ITimeGetter() = default;
  virtual float Get() const = 0;
};

/// Plays the timeline whose root group stands on its object. Its effects act in the order of their ends, and
/// are reset the other way round: of several on one value, the last to end has the last word in a frame, and
/// the first has it at the start. assets/README.md shows how a template writes one.
class Animation final : public Engine::Component {
 public:
  enum class State : int { Idle = 0, Playing = 1 };
  enum class PlayMode : int { Once = 0, Loop = 1, PingPong = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(PlayMode, Once, Loop, PingPong)

  /// At the end of each pass, when the next one has begun already.
  Engine::Callback<void()> OnEndCallback;

  /// From the start, in the present direction. It activates its object.
  void Play() { Begin(false); }
  /// The same after turning round.
  void PlayBackwards() { Begin(true); }
  /// Begins a pass, and nothing else.
  void DoPlay();
  /// Every value stays where it is, and so does the direction.
  void Stop() { _state = State::Idle; }
  /// Stops. With `invert` it also turns forwards, and writes the start values.
  void RevertToOriginal(bool invert);
  /// Shows the moment so many seconds in, without playing.
  void PlayAt(float time);
  void ChangeState(State state) { state == State::Playing ? DoPlay() : Stop(); }
  /// Turns the whole tree round.
  void Invert();
  void TriggerOnEndCallback() const { OnEndCallback(); }

  bool IsPlaying() const { return _state == State::Playing; }
  bool IsInverted() const { return _isInverted; }
  /// Never while it loops.
  bool HasFinished() const;
  /// Of the last effect, with the end delay where it plays once.
  float GetEndingTime() const;
  // Seconds into the pass, in this frame and in the one before.
  float GetCurrentTime() const { return _currentTime; }
  float GetPrevTime() const { return _prevTime; }
  float GetDeltaTime() const { return _currentTime - _prevTime; }
  /// The clock that it goes by.
  double GetTime() const;

  PlayMode GetMode() const { return _playMode; }
  void SetMode(PlayMode mode) { _playMode = mode; }
  bool PlaysOnStart() const { return _playOnStart; }
  void SetPlayOnStart(bool value) { _playOnStart = value; }
  bool IgnoresTimeScale() const { return _ignoreTimeScale; }
  void SetIgnoreTimeScale(bool value) { _ignoreTimeScale = value; }
  float GetEndDelayTime() const { return std::max(_endDelayTime, 0.f); }
  void SetEndDelayTime(float seconds) { _endDelayTime = seconds; }
  const std::string& GetAnimationName() const { return GetObject()->GetName(); }
  void SetAnimationName(const std::string& name);

  // ---- the tree

  /// Null for an animation without one, which can't play.
  Group* GetRoot() const { return _root ? _root.Get() : Get<Group>(); }
  template <std::derived_from<Group> T>
  T* SetRootAnimationItem() {
    T* root = GetObject()->Add<T>();
    _root = root;
    RefreshAndInit();
    return root;
  }
  void Refresh();
  /// Lists the effects anew.
  void Init();
  void RefreshAndInit();
  /// With `actions`, every effect goes back to its start too.
  void ResetEffects(bool actions);
  /// Called by each effect during `Init`.
  void AddAction(Effect& action) { _actions.push_back(&action); }

  // In the order of their ends. The single ones are null where there is none.
  std::vector<Effect*> FindEffectsByName(std::string_view name);
  Effect* FindEffectByName(std::string_view name) { return GetFirst(FindEffectsByName(name)); }
  template <class T>
  std::vector<T*> FindEffectsByType() {
    RefreshAndInit();
    std::vector<T*> found;
    for (const Engine::Ref<Effect>& action : _actions) {
      if (auto* one = dynamic_cast<T*>(action.Get())) found.push_back(one);
    }
    return found;
  }
  template <class T>
  T* FindEffectByType() {
    return GetFirst(FindEffectsByType<T>());
  }

  // ---- for a tool that writes timelines; the game reads none of its settings

  void Copy(const Animation& other);
  bool HidesSerializedObjects() const { return _hideSerializedObjects; }
  bool HasWarningsEnabled() const { return _enableWarnings; }
  const std::shared_ptr<ITimeGetter>& GetEditorTimeGetter() const { return _editorTimeGetter; }
  void SetEditorTimeGetter(std::shared_ptr<ITimeGetter> timeGetter) {
    _editorTimeGetter = std::move(timeGetter);
  }

 private:
  template <class T>
  static T* GetFirst(const std::vector<T*>& found) {
    return found.empty() ? nullptr : found.front();
  }

  void OnStart() override;
  void OnFrame() override;
  void Begin(bool inverts);
  /// False where an effect has stopped the pass, begun another one or destroyed the animation.
  bool UpdateEffects();

  Engine::OptionalRef<Group> _root;
  bool _playOnStart = false;
  PlayMode _playMode = PlayMode::Once;
  bool _ignoreTimeScale = true;
  float _endDelayTime = 0;
  bool _hideSerializedObjects = true;
  bool _enableWarnings = false;
  std::shared_ptr<ITimeGetter> _editorTimeGetter;

  /// In the order of their ends.
  std::vector<Engine::Ref<Effect>> _actions;
  /// Counts how often that list was made.
  int _listings = 0;
  State _state = State::Idle;
  bool _hasStartPlaying = false;
  bool _isInverted = false;
  /// When the pass began.
  double _playTime = 0;
  float _currentTime = 0;
  float _prevTime = 0;

  BOOST_DESCRIBE_CLASS(Animation, (), (Play, PlayBackwards, Stop), (),
                       (_root, _playOnStart, _playMode, _ignoreTimeScale, _endDelayTime,
                        _hideSerializedObjects, _enableWarnings))
};

}  // namespace Quarrow::GUIAnimation
