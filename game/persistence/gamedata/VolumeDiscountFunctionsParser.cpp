/*
 * Fills the volume discounts of the game data with step functions read from a sheet. Each known
 * table becomes one function, whose points are the Unit and Gems of its rows in the order they are
 * read. The old functions are dropped before the first table is read, so a table that is missing
 * now leaves no function behind.
 */
#include "game/model/GameData.h"
#include "game/model/economy/StepFunction.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::VolumeDiscountFunctionsParser {

using Game::ConversionFunctions::StepFunction;
using Game::ConversionFunctions::StepFunctionInterval;

namespace {

constexpr std::string_view kFunctions[] = {"time_2_gems", "hatching_time_2_gems", "gold_2_gems",
                                           "chest_open_2_gems"};

// A column that a row leaves out counts as 0.
struct Point {
  std::int64_t Unit = 0;
  std::int64_t Gems = 0;
};

const RowFormat<Point> kPointFormat = {
    {"Unit", Columns::Long<&Point::Unit>},
    {"Gems", Columns::Long<&Point::Gems>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "Failure pasring Step Function ");
  GameData::StepFunctionsByName& functions = gameData.GetVolumeDiscountFunctions();
  // Comes after the check for an object, so a sheet of the wrong shape leaves the earlier
  // functions in place.
  functions.Clear();
  ReadMembers(reader, [&](std::string_view name) {
    if (std::find(std::begin(kFunctions), std::end(kFunctions), name) == std::end(kFunctions)) return false;
    std::vector<StepFunctionInterval> points;
    ReadRows(reader, kPointFormat, version,
             [&](const Point& point) { points.emplace_back(point.Unit, point.Gems); });
    // A known table without rows adds nothing, so a lookup by that name finds no function.
    if (!points.empty()) functions.Add(std::string(name), StepFunction(std::move(points)));
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::VolumeDiscountFunctionsParser
