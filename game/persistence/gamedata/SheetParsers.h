#pragma once

#include <string_view>

#include "framework/attributes/IStreamReader.h"

namespace KT::Model::Game {
class GameData;
}

/// The readers of single sheets. Each gets the stream on the sheet's first token and leaves it on the last
/// one, takes the rows that are meant for this version of the client, and throws where the sheet is no
/// object. A table that a sheet has twice replaces the first one, except that those of the levels and the
/// tutorials' battles, drops and alliances are appended, and that of a chest throws.
namespace KT::Model::Persistence::Parsers::GameDataParsers {

using Game::GameData;
using Quarrow::Attributes::IStreamReader;

namespace AchievementsParser {
/// "achievements": the tiers of all achievements.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace AchievementsParser

namespace AllianceGameParser {
/// "alliances": countries, ranks, gifts and the chest that members fill together.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace AllianceGameParser

namespace AssetVersioningParser {
/// "asset_versioning_v3": the present version of each asset bundle. Two rows for one bundle throw; a sheet
/// that is no object leaves no bundles.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace AssetVersioningParser

namespace BuildingsParser {
/// "buildings_v2": every level of every building. Of rows with one id the first counts.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace BuildingsParser

namespace CardsParser {
/// "cards": what level-ups cost. Each row adds a level to the rarities that it names, so that a row gives all
/// of them, and its version bounds first.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace CardsParser

namespace ChatGameParser {
/// "chat": what members of an alliance may ask of each other and give. The last row for a league or rarity
/// counts.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace ChatGameParser

namespace ChestModelParser {
/// "chests_v2": the kinds of chests. Every table that isn't one of the sheet's own holds the contents of the
/// chest with that name; two tables for one chest, or two rows for one league, throw.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace ChestModelParser

namespace DragonsParser {
/// "dragons_v2": how dragons look and sound, and where they live. A row begins with the "Id" of a dragon that
/// the combat sheet made; rows for unknown dragons are skipped.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace DragonsParser

namespace LeaguesParser {
/// "leagues": the ladder, with a new training league that the tutorials' sheet fills.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
/// "matchmaking": how the time runs that is shown during the search for an opponent.
void ParseMatchMakingLeague(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace LeaguesParser

namespace LoadingHintsParser {
/// "hints": what loading screens tell.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace LoadingHintsParser

namespace SeasonParser {
/// "season": the milestones. Their rewards name chests, which stand before this sheet in the document.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace SeasonParser

namespace ShopItemsParser {
/// "shop": what is sold, and for how much.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace ShopItemsParser

namespace TutorialsParser {
/// "tutorials": the first battles and missions of a new player, and the tutorials' settings. Throws where the
/// training league isn't there yet, has fewer than three battles, or a battle names a deck that is missing.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace TutorialsParser

namespace VolumeDiscountFunctionsParser {
/// "volume_discount": what time and gold cost in gems. A function that the sheet has twice throws, as does a
/// negative number.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace VolumeDiscountFunctionsParser

namespace XPParser {
/// "xp_v2": the levels of the player, and the experience that level-ups of cards and habitats give.
void Parse(GameData& gameData, IStreamReader& reader, std::string_view version);
}  // namespace XPParser

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
