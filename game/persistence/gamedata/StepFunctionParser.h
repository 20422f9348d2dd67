#pragma once

#include "game/model/GameData.h"
#include "game/model/economy/StepFunction.h"
#include "game/persistence/gamedata/BaseGameDataParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {

/// Reads a sheet whose tables are step functions, each row a point.
struct StepFunctionParser {
  /// The tables to read; others are skipped.
  std::vector<std::string_view> TabsList;
  std::string_view XAxisGapColumnName;
  std::string_view YAxisValueColumnName;

  /// Adds a function for each table that has points. One that is there already throws.
  void Parse(Game::GameData::StepFunctionsByName& functions, IStreamReader& reader,
             std::string_view version) const;
  std::vector<Game::ConversionFunctions::StepFunctionInterval> ParseFunctionSteps(
      IStreamReader& reader, std::string_view version) const;
};

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
