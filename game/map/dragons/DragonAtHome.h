#pragma once

#include "engine/scene/SceneObject.h"
#include "game/map/Forward.h"

namespace KT::BuildMap::TileMap {

class HabitatUnit;

/// Lets the walking dragon on the same object rest wherever its route turns back, and shows it from the front
/// of its home: from -Z of the route, where the viewer is.
class DragonAtHome final : public Component {
 public:
  void OnStart() override;
  void OnLateFrame() override;

 private:
  bool HasTurnedBack();
  void Rest();
  /// Turns the figure to where the unit heads, as far as its face can still be seen. Gives the degrees that
  /// were missing.
  float TurnFigure(SceneObject& figure, const Engine::Transform& route, float seconds);

  Ref<CreatureController> _creature;
  Ref<HabitatUnit> _unit;
  int _nextPatrolPoint = 0;
  /// From 0 to 1: another one for each dragon, and for each of its rests.
  float _luck = 0;
  /// In seconds. It walks when none are left.
  float _rest = 0;
  /// In degrees from the front.
  float _angle = 0;
};

}  // namespace KT::BuildMap::TileMap
