#pragma once

#include "engine/scene/SceneObject.h"
#include "framework/map/LegacyStateMachine.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::Services {

/// Leads the map from building its city, through the intro where there is one, to rest.
class BuildMapStatesController final : public Component {
 public:
  enum class State : int { LOAD, INTRO, IDLE };
  /// The last two lead nowhere: there is no intro that zooms to an island.
  enum class Transition : int {
    ON_INTRO_START,
    ON_INTRO_SKIP,
    ON_INTRO_END,
    ON_INTRO_MAP_ZOOM,
    ON_MAP_ZOOM_START
  };
  using StateMachine = KT::Utils::LegacyStateMachine<State, Transition>;

  void StartStateMachine() { _stateMachine.ChangeToState(State::LOAD); }
  StateMachine& GetStateMachine() { return _stateMachine; }
  bool IsIdle() const { return _stateMachine.GetCurrentStateId() == State::IDLE; }
  bool IsIntro() const { return _stateMachine.GetCurrentStateId() == State::INTRO; }

  void OnWake() override;
  void OnFrame() override { _stateMachine.Update(); }
  void OnDestroy() override { _stateMachine.Dispose(); }

 private:
  StateMachine _stateMachine;
};

}  // namespace KT::BuildMap::Services
