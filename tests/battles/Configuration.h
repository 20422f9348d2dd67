#pragma once

#include <string>

namespace Game::DeterministicBattle::Scripted {

/// What a battle needs of the game's configuration: the rules, and the numbers of dragons, spells and towers
/// at the level of scripted battles. One row a line.
std::string FreezeConfiguration(const std::string& document);

}  // namespace Game::DeterministicBattle::Scripted
