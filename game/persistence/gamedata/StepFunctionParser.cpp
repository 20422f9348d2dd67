/*
 * Turns the tables of a sheet into step functions, one for each listed table. Parse checks each
 * member's name against TabsList and hands a listed table to ParseFunctionSteps, which turns its
 * rows into points. The finished points move into a StepFunction stored under the table's name.
 * The volume discounts reuse this with their own table and column names, and empty their
 * collection first.
 */
#include "game/persistence/gamedata/StepFunctionParser.h"

#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {

using Game::ConversionFunctions::StepFunction;
using Game::ConversionFunctions::StepFunctionInterval;

void StepFunctionParser::Parse(GameData::StepFunctionsByName& functions, IStreamReader& reader,
                               std::string_view version) const {
  RequireObject(reader, "Failure pasring Step Function ");
  ReadMembers(reader, [&](std::string_view name) {
    if (std::ranges::find(TabsList, name) == TabsList.end()) return false;
    std::vector<StepFunctionInterval> steps = ParseFunctionSteps(reader, version);
    // A table without points adds no function, so its name stays absent from the collection.
    if (!steps.empty()) functions.Add(std::string(name), StepFunction(std::move(steps)));
    return true;
  });
}

std::vector<StepFunctionInterval> StepFunctionParser::ParseFunctionSteps(IStreamReader& reader,
                                                                         std::string_view version) const {
  std::vector<StepFunctionInterval> steps;
  ReadElements(reader, [&] {
    std::int64_t x = 0, y = 0;
    const auto select = [&](std::string_view column) {
      // Yields the variable that a column fills, or null for a column of another name, whose value
      // then changes neither x nor y.
      return column == XAxisGapColumnName ? &x : column == YAxisValueColumnName ? &y : nullptr;
    };
    const auto read = [&](std::int64_t* value) {
      if (value) *value = GetLongValue(reader);
      return true;
    };
    // A row that lacks one of the two columns keeps 0 for it.
    if (ReadRow(reader, version, select, read)) steps.emplace_back(x, y);
  });
  return steps;
}

void VolumeDiscountFunctionsParser::Parse(GameData& gameData, IStreamReader& reader,
                                          std::string_view version) {
  const StepFunctionParser parser{
      {"time_2_gems", "hatching_time_2_gems", "gold_2_gems", "chest_open_2_gems"}, "Unit", "Gems"};
  // Add throws on a name that is already there, so a second load needs the collection empty.
  gameData.GetVolumeDiscountFunctions().Clear();
  parser.Parse(gameData.GetVolumeDiscountFunctions(), reader, version);
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
