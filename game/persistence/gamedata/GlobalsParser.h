#pragma once

#include <string_view>

#include "game/model/GlobalsModel.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

/// Reads named settings. A row has a "Key" and a "Value" of any kind; of several rows with one key the first
/// one counts.
namespace KT::Model::Persistence::Parsers::GameDataParsers::GlobalsParser {

using Common::Services::GlobalsModel;

/// A sheet whose tables all hold settings, in place of what the model had.
void Parse(GlobalsModel& globals, IStreamReader& reader, std::string_view version);
/// One table of settings, in place of what the model had.
void ParseSingleSheet(GlobalsModel& globals, IStreamReader& reader, std::string_view version);
/// One row, added to the settings.
void ParseGlobal(GlobalsModel::Table& globals, IStreamReader& reader, std::string_view version);

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GlobalsParser
