#pragma once

#include <string_view>

#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Game {
class GameData;
}

/// Reads the whole configuration from one document, in one pass and without a tree: an object of sheets, each
/// of which fills one part. No sheet has to be there, and unknown ones are skipped.
///
/// Some sheets complete what others began, so their order counts: "combat" stands before "dragons_v2",
/// "chests_v2" before "season", "leagues" before "tutorials". A second sheet of a kind replaces what the
/// first one filled.
namespace KT::Model::Persistence::Parsers::GameDataParsers::GameDataParser {

using Quarrow::Attributes::AttrDic;

/// The reader stands on the document's opening brace and ends on the closing one. Throws where it can't get
/// there. Rows are taken by the version, up to its first "-".
void Parse(Game::GameData& gameData, IStreamReader& reader, std::string_view version);

// The same choice of rows for documents that were read into a tree: in every table of a sheet, or of a
// dictionary of sheets, rows for other versions of the client are taken out.
void FilterGameDataAttrSubKeyByVersion(const AttrDic& sheet, std::string_view version);
void FilterGameDataAttrByVersion(std::string_view version, const AttrDic& sheets);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GameDataParser
