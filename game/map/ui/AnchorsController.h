#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/utils/EngineNames.h"

namespace Engine {
class ScreenAnchor;
}

namespace KT {

/// Slides the screen anchors on and below its object by a fixed way. Each slide starts where the last ended.
class AnchorsController final : public Component {
 public:
  enum class MoveDirection : int { UP, DOWN, LEFT, RIGHT };

  float TransitTime = 0.7f;
  // The ways, in shares of the screen.
  float XoffsetValue = 0;
  float YoffsetValue = 0;
  /// At the end of a slide.
  Event<> MovePanelEvent;

  void StartInitState(MoveDirection mDirection);
  /// Once more in the same direction.
  void StartTransitState();
  // Both stop it where it is, and the first tells the listeners.
  void StartEndState();
  void StartNoneState() { _isSliding = false; }
  /// Moves them all at once.
  void SetAllAnchor(Vector2 newAnchor);
  /// In place of those that it has.
  void AddAnchorsInChildren(const SceneObject& t);

  void OnWake() override { AddAnchorsInChildren(*GetObject()); }
  void OnFixedStep() override;

 private:
  struct Anchor {
    Ref<Engine::ScreenAnchor> Of;
    /// Its offset when the slide began.
    Vector2 Base;
  };

  std::vector<Anchor> _anchors;
  MoveDirection _moveDirection = MoveDirection::UP;
  bool _hasDirection = false;
  bool _isSliding = false;
  float _elapsed = 0;

  BOOST_DESCRIBE_CLASS(AnchorsController, (), (TransitTime, XoffsetValue, YoffsetValue, StartTransitState),
                       (), ())
};

}  // namespace KT
