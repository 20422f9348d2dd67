#include "game/persistence/gamedata/DragonsBattleDataParser.h"

#include "framework/core/Log.h"
#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsBattleDataParser {
namespace {

using Dragon = Game::Dragons::DragonModel;
using Game::Dragons::DragonTypes::Role;

/// Unlike other lists, these keep their empty parts.
std::vector<std::string> ReadTexts(const IStreamReader& reader) {
  const std::string text = GetStringValue(reader);
  return text.empty() ? std::vector<std::string>() : ParseTrimmedStrings(text);
}

template <auto Member>
constexpr auto TrimmedTexts =
    [](Dragon& dragon, IStreamReader& reader) { dragon.*Member = ReadTexts(reader); };

template <auto Member>
constexpr auto Offsets = [](Dragon& dragon, IStreamReader& reader) {
  const std::string text = GetStringValue(reader);
  dragon.*Member = text.empty() ? std::vector{0} : ParseInts(text);
};

const RowFormat<Dragon> kDragonFormat = {
    {"Id", Columns::Id<&Dragon::Id>},
    {"DragonID", Columns::Text<&Dragon::Type>},
    {"League", Columns::Text<&Dragon::LeagueID>},
    {"AllianceTier", Columns::Int<&Dragon::AllianceTier>},
    {"ShowUnit", Columns::Bool<&Dragon::ShowUnit>},
    {"ComingSoon", Columns::Bool<&Dragon::IsComingSoon>},
    {"Rarity", Columns::Enum<&Dragon::Rarity>},
    {"Number", Columns::Int<&Dragon::Number>},
    {"IsRanged", Columns::Bool<&Dragon::IsRanged>},
    {"Radius", Columns::Int<&Dragon::Radius>},
    {"Weight", Columns::Int<&Dragon::Weight>},
    {"ManaCost", Columns::Int<&Dragon::ManaCost>},
    {"FirstAttackSpeed", Columns::Int<&Dragon::FirstAttackSpeed>},
    {"Behavior", Columns::Text<&Dragon::BehaviorSet>},
    {"Role",
     [](Dragon& dragon, IStreamReader& reader) {
       dragon.RoleList.clear();
       for (const std::string& role : ReadTexts(reader)) {
         dragon.RoleList.push_back(Utils::EnumUtils::ToEnum<Role>(role));
       }
     }},
    {"Properties", TrimmedTexts<&Dragon::PropertiesList>},
    {"GreatAgainst", TrimmedTexts<&Dragon::GreatAgainstList>},
    {"GoodAgainst", TrimmedTexts<&Dragon::GoodAgainstList>},
    {"OKAgainst", TrimmedTexts<&Dragon::OKAgainstList>},
    {"PoorAgainst", TrimmedTexts<&Dragon::PoorAgainstList>},
    {"ThreatSolo", Columns::Int<&Dragon::ThreatSolo>},
    {"ThreatGroup", Columns::Int<&Dragon::ThreatGroup>},
    {"MultiLaneThreat", Columns::Int<&Dragon::ThreatMultiLane>},
    {"Combos", TrimmedTexts<&Dragon::Combos>},
    {"HealthbarOffsetX", Columns::Float<&Dragon::HealthbarOffsetX>},
    {"HealthbarOffsetY", Columns::Float<&Dragon::HealthbarOffsetY>},
    {"HealthSize", Columns::Float<&Dragon::HealthbarSize>},
    {"BattleFlyingHeight", Columns::Float<&Dragon::BattleFlyingHeight>},
    {"ShadowSize",
     [](Dragon& dragon, IStreamReader& reader) { dragon.ShadowSize = ParseFloats(GetStringValue(reader)); }},
    {"BattleSize", Columns::Float<&Dragon::BattleScale>},
    {"HabitatSize", Columns::Float<&Dragon::HabitatScale>},
    {"BattleOffsetX", Offsets<&Dragon::BattleOffsetX>},
    {"BattleOffsetY", Offsets<&Dragon::BattleOffsetY>},
};

}  // namespace

void ParseDragonsArray(Game::Dragons::DragonModelDictionary& dragons, IStreamReader& reader,
                       std::string_view version) {
  dragons.SetInternalData(ReadRowsById(reader, kDragonFormat, version));
  for (const Dragon& dragon : dragons) {
    if (dragon.BattleOffsetX.size() == dragon.BattleOffsetY.size()) continue;
    LOG_E("GameData",
          "Offset list number [BattleOffsetX] doesn't match with [BattleOffsetY] number: the dragon '" +
              dragon.Type + "'");
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsBattleDataParser
