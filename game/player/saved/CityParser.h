#pragma once

#include "game/player/Forward.h"
#include "game/player/saved/SavedRecord.h"

namespace KT::Model::Persistence::Parsers::UserDataParsers::CityParser {

/// Reads the purse, the workers, the statistics, the buildings and the inbox. A currency that the record
/// lacks becomes 0; the other parts stay as they are without their keys.
void Parse(User::City& city, const SavedRecord& saved);

}  // namespace KT::Model::Persistence::Parsers::UserDataParsers::CityParser
