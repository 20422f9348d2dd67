#pragma once

#include "engine/core/math/Vector.h"
#include "engine/tween/Curve.h"

/// How the prizes of a battle travel from a point of the interface's world into the chest bar.
namespace KT::BuildMap::UI::Leagues {

struct ChestArrival {
  Engine::Vector3 Origin;
  float TimeAppear = 0;
  float TimeMovement = 0;
  Engine::Easing CurveMovement;
};

struct FlagFlight {
  Engine::Vector3 Origin;
  /// Around the origin.
  float Radius = 0;
  /// Between two flags.
  float TimeSpawnWait = 0;
  float TimeMovement = 0;
  Engine::Easing CurveMovement;
  Engine::Easing CurveScale;
  float FinalScale = 1;
};

}  // namespace KT::BuildMap::UI::Leagues
