#include "tests/battles/Configuration.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "tests/battles/ScriptedBattle.h"

namespace Game::DeterministicBattle::Scripted {

namespace {

constexpr const char* kTables[] = {"CombatGlobals",         "progression_stats", "DragonsCombat",
                                   "DragonBehaviourMatrix", "SpellCombat",       "SpellBehaviourMatrix",
                                   "SpellsLevel",           "DefensesCombat",    "DefensesBehaviourMatrix",
                                   "DefensesLevel"};

/// Columns with texts that the battle reads. The others name effects and texts, or advise the computer
/// opponent.
constexpr std::string_view kTexts[] = {"Key",           "Value",         "Rarity",        "DragonID",
                                       "SpellID",       "TowerID",       "Behavior",      "Movement",
                                       "Targeting",     "Damaging",      "PartyBehavior", "PartyGroup",
                                       "BattleOffsetX", "BattleOffsetY", "DragonSpawned", "TargetingCastle",
                                       "ExplodeType",   "TargetType",    "FxLoadDragon"};
/// Columns with numbers that only the screens and the computer opponent read.
constexpr std::string_view kUnusedNumbers[] = {"AI_Number_Condition",
                                               "AI_Value_Condition_Min",
                                               "AI_Value_Condition_Max",
                                               "AllianceTier",
                                               "BattleFlyingHeight",
                                               "BattleSize",
                                               "BuildingID",
                                               "BuildingModelID",
                                               "HabitatSize",
                                               "HealthSize",
                                               "HealthbarOffsetX",
                                               "HealthbarOffsetY",
                                               "MaxTiles",
                                               "MinTiles",
                                               "MultiLaneThreat",
                                               "Number",
                                               "ScaleUnitBuildmap",
                                               "ShowUnit",
                                               "ThreatGroup",
                                               "ThreatSolo"};

bool IsNeeded(const rapidjson::Value::Member& column) {
  const auto isIn = [&column](const auto& names) {
    return std::find(std::begin(names), std::end(names), column.name.GetString()) != std::end(names);
  };
  if (column.value.IsString()) return column.value.GetStringLength() > 0 && isIn(kTexts);
  return !isIn(kUnusedNumbers);
}

std::string WriteRow(const rapidjson::Value& row) {
  rapidjson::StringBuffer text;
  rapidjson::Writer writer(text);
  writer.StartObject();
  for (const auto& column : row.GetObject()) {
    if (!IsNeeded(column)) continue;
    writer.Key(column.name.GetString());
    column.value.Accept(writer);
  }
  writer.EndObject();
  return text.GetString();
}

}  // namespace

std::string FreezeConfiguration(const std::string& document) {
  rapidjson::Document all;
  all.Parse(document.c_str());
  std::string text;
  for (const char* table : kTables) {
    text += (text.empty() ? "\"" : "],\n\"") + std::string(table) + "\": [";
    const char* separator = "\n";
    for (const auto& row : all["combat"][table].GetArray()) {
      const bool hasLevels = std::string_view(table).ends_with("sLevel");
      if (hasLevels && row["Level"].GetInt() != kLevel) continue;
      text += separator + WriteRow(row);
      separator = ",\n";
    }
  }
  return "{\"leagues\": {},\n\"combat\": {\n" + text + "]\n}}\n";
}

}  // namespace Game::DeterministicBattle::Scripted
