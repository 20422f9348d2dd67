#pragma once

#include <array>
#include <string>

#include "engine/core/Callback.h"
#include "game/battle/sim/Forward.h"
#include "game/model/battle/DeterministicBattleUtils.h"
#include "game/model/battle/PlayerInfo.h"

/// What needs a battle that runs; the board's measures and the cards' costs are in the model's
/// `DeterministicBattleUtils.h`.
namespace Game::DeterministicBattle::DeterministicBattleUtils {

/// The column and lane of a point, also beyond the board.
int PosToColumn(const Fix64Vector& position);
int PosToLane(const Fix64Vector& position);
/// The centre of the tile.
Fix64Vector SnapToTile(const Fix64Vector& position);
/// Where a spell on that castle lands; zero for anything but a castle's index.
Fix64Vector GetSpellCastlePosition(int fakeColumn);
Fix64Vector GetTowerPos(const GameData& gameData, int slot, int teamIdx);

/// The castle's health at that level of the player.
void SetPlayerHealth(Controller::MapController& map, int teamID, int level);

/// A battle whose hands are dealt, ready to run. The first player stands on the left.
std::unique_ptr<Controller::MapController> CreateBattle(const BattleContext& context,
                                                        std::string_view matchId,
                                                        const std::array<Info::PlayerInfo, 2>& players,
                                                        int flags, Engine::Callback<void()> onBattleEnded);

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
