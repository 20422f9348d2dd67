#pragma once

#include "framework/core/math/Fix64Vector.h"
#include "game/model/base/BaseModel.h"

namespace KT::Model::Game::ZIZCombat {

/// Where spells start and towers stand on the board, and how spells run.
struct ZIZConstantsModel : Base::BaseModel {
  Fix64Vector FireballPlayerPosition;
  Fix64Vector FireballEnemyPosition;
  Fix64Vector FreeSpawnPlayerPosition;
  Fix64Vector FreeSpawnEnemyPosition;
  Fix64Vector ArrowsPlayerPosition;
  Fix64Vector ArrowsEnemyPosition;
  Fix64Vector EarthSpikesPlayerPosition;
  Fix64Vector EarthSpikesEnemyPosition;
  // Degrees.
  int FireballFiringAngle = 0;
  int FreeSpawnFiringAngle = 0;
  int ArrowsFiringAngle = 0;
  int EarthSpikesFiringAngle = 0;
  /// Lanes that a volley covers when it meets a castle.
  int ArrowsAndSpikesNumber = 0;
  int ArrowsAndSpikesPerTile = 0;
  // Milliseconds.
  int EarthSpikesTimeUp = 0;
  int EarthSpikesTimeDown = 0;
  int SpellOffset = 0;
  int TornadoOffset = 0;
  int SpellStoneOffset = 0;
  /// Milliseconds.
  int ZapDelayTime = 0;
  Fix64 TornadoInitialSpeed;
  Fix64 TornadoAccelerationSpeed;
  int CatapulProjectileOffset = 0;
  Fix64Vector Tower1PlayerPosition;
  Fix64Vector Tower2PlayerPosition;
  Fix64Vector Tower3PlayerPosition;
  Fix64Vector Tower1EnemyPosition;
  Fix64Vector Tower2EnemyPosition;
  Fix64Vector Tower3EnemyPosition;
};

}  // namespace KT::Model::Game::ZIZCombat
