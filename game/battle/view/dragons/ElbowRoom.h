#pragma once

#include "engine/core/math/Vector.h"

namespace Game::DeterministicBattle::View {

/// How far a dragon's figure stands from its unit. Units may stand on one heap; their figures push each other
/// away, so that all of them can be seen. Friends part along the way between them. Enemies who stop each
/// other part along the lane, so that their faces meet; those who pass by make way to the sides.
class ElbowRoom {
 public:
  struct Figure {
    Engine::Vector3 Place;
    float Scale = 1;
    bool IsPlayer = false;
    /// Of two on one point, the higher one goes to the far side.
    int Id = 0;
  };

  /// For each other figure, before each step. `stops` is for enemies who can attack each other.
  void Avoid(const Figure& own, const Figure& other, bool stops);
  /// The unit has moved. A figure doesn't go along with what is beyond `reach`, but follows at its own pace.
  void Resist(const Engine::Vector3& move, float reach);
  /// `unit` is where the figure would stand, and `laneZ` the middle of its lane. It keeps before `farthestZ`
  /// as far as its lane allows.
  void Step(const Engine::Vector3& unit, float laneZ, float farthestZ, float seconds);

  const Engine::Vector3& GetOffset() const { return _offset; }

 private:
  Engine::Vector3 _push;
  Engine::Vector3 _speed;
  Engine::Vector3 _offset;
};

}  // namespace Game::DeterministicBattle::View
