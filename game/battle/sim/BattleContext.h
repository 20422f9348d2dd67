#pragma once

#include "engine/core/Callback.h"
#include "game/battle/sim/Forward.h"

namespace Game::DeterministicBattle {

/// What a battle takes from outside. Battles that run side by side share nothing but the game data, which
/// none of them changes.
struct BattleContext {
  /// Has to outlive the battle.
  const KT::Model::Game::GameData* GameData = nullptr;
  /// Told of everything that a player should see. Without one the battle runs unseen, with the same result.
  View::IDeterministicBattleViewCreator* ViewCreator = nullptr;
  /// The id that the next unit gets. Without one the battle counts its own from 0.
  int* LastInstanceID = nullptr;
  /// Asks for the spawn sound of a dragon's sound group.
  Engine::Callback<void(const std::string&)> DragonSpawnSound;
};

}  // namespace Game::DeterministicBattle
