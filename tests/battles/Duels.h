#pragma once

#include <string>

namespace Game::DeterministicBattle::Scripted {

/// Lets every dragon card fight every other for the same mana, from both sides, and returns who won as a
/// table.
std::string CompareDragons(const std::string& document);

}  // namespace Game::DeterministicBattle::Scripted
