#pragma once

#include <optional>

#include "engine/core/math/Vector.h"
#include "game/battle/driver/BattleCards.h"

/// Where the computer's spells would do some good. The computer's castle is the right one.
namespace KT::AISpellAim {

using ::Game::DeterministicBattle::Controller::BattleLaneController;

enum class StateSpells : int {
  /// At the computer's own dragons.
  Attacking,
  /// At the player's.
  Defending
};

/// The point of the scene at which the spell covers the most dragons, the first of equally good ones; nothing
/// where they are too few for it. Unless `behavior` is empty, each of them must be about as tough as the
/// spell asks for, measured in hits of that behaviour.
std::optional<Engine::Vector3> GetBestPositionForSpawnSpell(const MapController& map, const SpellModel& spell,
                                                            StateSpells stateSpell,
                                                            std::string_view behavior);

/// How many dragons a spell reaches at a point of the scene.
struct Aim {
  Engine::Vector3 Point;
  std::ptrdiff_t Dragons = 0;
};
/// Where a spell that has waited long enough reaches the most, be it one dragon or none: the computer's own
/// for one that helps, the player's for all others.
Aim GetBestPositionForAnySpell(const MapController& map, const SpellModel& spell);

/// The first lane in which enough of the computer's cards fight, and are worn down; or null.
BattleLaneController* FindLaneToHeal(const MapController& map, const SpellModel& spell);
/// On an empty board, and while the computer attacks the castle.
bool CanSpawnSproutEgg(const MapController& map);

/// The place of an effect at a point of the board, which the configuration may put in the middle of its tile.
Engine::Vector3 GetParticlePosition(const Fix64Vector& point, int laneId);

}  // namespace KT::AISpellAim
