#pragma once

#include "engine/render/Renderer.h"

namespace Game::ZIZ::AI {

/// A lane or a column of the board, which a finger's ray meets and which lights up under a card.
class LaneController final : public Engine::Component {
 public:
  /// From 1 for the lanes; 0 for a column.
  int GetId() const { return _id; }
  bool IsColumn() const { return _id == 0; }
  float GetZ() const { return GetTransform().GetPosition().Z; }

  /// What a touch on this one is taken as.
  LaneController* GetSelectedLane() { return _selectedLane ? _selectedLane.Get() : this; }
  void SetSelectedLane(LaneController* lane) { _selectedLane = lane; }
  // The neighbours, or null.
  LaneController* GetUpLaneController() const { return _upLane.Get(); }
  LaneController* GetDownLaneController() const { return _downLane.Get(); }

  void Select() { Get<Engine::Renderer>()->SetIsEnabled(true); }
  void Unselect() { Get<Engine::Renderer>()->SetIsEnabled(false); }

 private:
  void OnWake() override { Unselect(); }

  int _id = 0;
  Engine::Ref<LaneController> _selectedLane;
  Engine::OptionalRef<LaneController> _upLane;
  Engine::OptionalRef<LaneController> _downLane;

  BOOST_DESCRIBE_CLASS(LaneController, (), (), (), (_id, _upLane, _downLane))
};

}  // namespace Game::ZIZ::AI
