#pragma once

namespace KT::Model::Game {
class GameData;
}

namespace KT::Model::Persistence::Parsers::GameDataParsers::CombatChecks {

/// Logs a line for each row with a number that the battle can't compute with: a flight without an angle, a
/// push that takes no time. The battle leaves such an ability out.
void ReportUnusableRows(const Game::GameData& gameData);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::CombatChecks
