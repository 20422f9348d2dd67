/*
 * Rebuilds the experience model from a sheet: the player's levels, and the rewards by level for
 * cards and for habitats. Both kinds of rewards pass through the same row type and the same
 * helper, and differ in the format that maps their columns and in the collection that they end up
 * in.
 */
#include "game/model/GameData.h"
#include "game/model/levels/XPModel.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::XPParser {

using Game::XPData;
using Game::XPModel;
using Game::XPRewardData;

namespace {

struct RewardRow {
  int Level = 0;
  /// Habitats have this value only.
  int Common = 0;
  int Rare = 0;
  int Epic = 0;
  int Legendary = 0;
};

const RowFormat<XPData> kLevelFormat = {
    {"Level", Columns::Int<&XPData::Level>},
    {"Xp", Columns::Int<&XPData::Xp>},
    {"TotalXp", Columns::Int<&XPData::TotalXp>},
    {"CastleHealth", Columns::Int<&XPData::CastleHealth>},
};

const RowFormat<RewardRow> kCardFormat = {
    {XPRewardData::kLevelKey, Columns::Int<&RewardRow::Level>},
    {XPRewardData::kCommonKey, Columns::Int<&RewardRow::Common>},
    {XPRewardData::kRareKey, Columns::Int<&RewardRow::Rare>},
    {XPRewardData::kEpicKey, Columns::Int<&RewardRow::Epic>},
    {XPRewardData::kLegendaryKey, Columns::Int<&RewardRow::Legendary>},
};

// Stores the one habitat value in Common, so a habitat row with level 5 and value 40 becomes the
// reward 5, 40, 0, 0, 0.
const RowFormat<RewardRow> kHabitatFormat = {
    {XPRewardData::kLevelKey, Columns::Int<&RewardRow::Level>},
    {XPRewardData::kHabitatKey, Columns::Int<&RewardRow::Common>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[XPLevelsParser] couldn't be parsed");
  XPModel& xp = gameData.GetXPModel();
  // Resets the whole model, so a table that this sheet lacks ends up empty instead of keeping
  // earlier rows.
  xp = {};
  const auto readRewards = [&](const RowFormat<RewardRow>& format, Game::XPRewardDataCollection& rewards) {
    ReadRows(reader, format, version, [&](const RewardRow& row) {
      // The order must match the members of the reward data: level, common, rare, epic, legendary.
      rewards.Add({row.Level, row.Common, row.Rare, row.Epic, row.Legendary});
    });
  };
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "xp") {
      ReadRows(reader, kLevelFormat, version, [&](const XPData& level) { xp.XPLevels.Add(level); });
    } else if (table == "xp_cards") {
      readRewards(kCardFormat, xp.XPCards);
    } else if (table == "xp_habitats") {
      readRewards(kHabitatFormat, xp.XPRewardHabitats);
    } else {
      return false;
    }
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::XPParser
