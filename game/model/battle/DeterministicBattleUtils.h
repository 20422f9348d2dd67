#pragma once

#include <array>

#include "framework/core/math/Fix64Vector.h"
#include "game/model/cards/DragonTypes.h"

namespace KT::Model::Game {
class GameData;
}

/// The board, as the configuration, the battle and the screens know it: 4 lanes of 10 columns. In game
/// coordinates a tile has 100 units, x runs along the lanes, y across them and z upwards. The scene has 4
/// units along and 5 across a tile, its second coordinate points upwards and its origin is the middle of the
/// board.
namespace Game::DeterministicBattle::DeterministicBattleUtils {

using KT::Fix64;
using KT::Fix64Vector;
using KT::Model::Game::GameData;
using KT::Model::Game::Dragons::DragonTypes::Rarity;

inline constexpr int kNumColumns = 10;
inline constexpr int kModelColumns = 10;
inline constexpr int kNumRows = 4;
/// Before its castle, where a side's dragons may land at first. Each banner that it earns opens one more.
inline constexpr int kOwnColumns = 5;
inline constexpr int kModelTileSize = 100;
/// Formations are laid out in fifths of a tile.
inline constexpr int kTileRegions = 5;

inline constexpr Fix64 kEngineTileWidth = 4;
inline constexpr Fix64 kEngineTileHalfWidth = kEngineTileWidth / 2;
inline constexpr Fix64 kEngineTileHeight = 5;
inline constexpr Fix64 kEngineTileHalfHeight = kEngineTileHeight / 2;
inline constexpr Fix64 kEngineToGameWidth = kModelTileSize / kEngineTileWidth;
inline constexpr Fix64 kEngineToGameHeight = kModelTileSize / kEngineTileHeight;
inline constexpr Fix64 kGameToEngineWidth = kEngineTileWidth / kModelTileSize;
inline constexpr Fix64 kGameToEngineHeight = kEngineTileHeight / kModelTileSize;
inline constexpr Fix64Vector kEngineOriginPointValues{kNumColumns * kEngineTileHalfWidth, 0,
                                                      kNumRows* kEngineTileHalfHeight};

// A spell that is cast on a castle names it in place of a column.
inline constexpr int kLeftCastleIdx = -1;
inline constexpr int kRightCastleIdx = -999;

/// A direction or size of the scene in game units.
Fix64Vector EngineVectorToGame(const std::array<int, 3>& engineVector);
Fix64Vector EngineVectorToGame(const std::array<float, 3>& engineVector);
/// A place of the scene on the board.
Fix64Vector EnginePointToGame(const std::array<int, 3>& enginePoint);
Fix64Vector EnginePointToGame(const std::array<float, 3>& enginePoint);

/// The mana that a spell or dragon costs, one more through a mirror card; -1 means none.
int GetManaCost(const GameData& gameData, int cardId, int mirrorCardId);
int GetCardMaxLevel(const GameData& gameData, Rarity rarity);
/// The level at which a mirror card plays a card. Throws where the mirror table has no row for it.
int GetMirrorCardLevel(const GameData& gameData, int mirrorLevel, Rarity rarity);

}  // namespace Game::DeterministicBattle::DeterministicBattleUtils
