#include "game/persistence/gamedata/BattleTowersParser.h"

#include "game/persistence/gamedata/BehaviorSetFormats.h"
#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::BattleTowersParser {
namespace {

using Tower = Game::BattleTowers::BattleTowerModel;
using Level = Game::BattleTowers::BattleTowerSpecialDefensesModel;

const RowFormat<Tower> kTowerFormat = {
    {"Id", Columns::Id<&Tower::Id>},
    {"TowerID",
     [](Tower& tower, IStreamReader& reader) {
       tower.Type = GetStringValue(reader);
       tower.DefenseType = Utils::EnumUtils::ToEnum<Game::BattleTowers::DefenseType>(tower.Type);
       return !tower.Type.empty();
     }},
    {"Rarity", Columns::Enum<&Tower::Rarity>},
    {"ShowUnit", Columns::Bool<&Tower::ShowUnit>},
    {"League", Columns::Text<&Tower::LeagueID>},
    {"AllianceTier", Columns::Int<&Tower::AllianceTier>},
    {"ComingSoon", Columns::Bool<&Tower::IsComingSoon>},
    {"Level", Columns::Int<&Tower::Level>},
    {"TowerNameKey", Columns::Text<&Tower::FriendlyName>},
    {"TowerDescriptionKey", Columns::Text<&Tower::Description>},
    {"FirstAttackSpeed", Columns::Int<&Tower::FirstAttackSpeed>},
    {"ProjectileSpeed", Columns::Int<&Tower::ProjectileSpeed>},
    {"FiringAngle", Columns::Int<&Tower::FiringAngle>},
    {"Number", Columns::Int<&Tower::Number>},
    {"Behavior", Columns::Text<&Tower::BehaviorSet>},
    {"AssetTowerName", Columns::Text<&Tower::AssetTowerName>},
    {"AssetTowerBuildmapName", Columns::Text<&Tower::AssetBuildmapName>},
    {"AssetProjectileName", Columns::Text<&Tower::AssetProjectileName>},
    {"ScaleUnitBuildmap", Columns::Float<&Tower::ScaleBuildmapAsset>},
    {"ManaCost", Columns::Int<&Tower::ManaCost>},
    {"BuildingID", Columns::Int<&Tower::BuildingId>},
    {"BuildingModelID", Columns::Int<&Tower::BuildingModelId>},
    {"Attack_sound", Columns::Text<&Tower::AttackSound>},
    {"Attack_impact_sound", Columns::Text<&Tower::AttackImpactSound>},
    {"Spawn_sound", Columns::Text<&Tower::SpawnSound>},
    {"DefenseName", Columns::Text<&Tower::TrackingName>},
};

const RowFormat<Level> kLevelFormat = {
    {"Behavior", Columns::Text<&Level::Behavior>},
    {"Level", Columns::Int<&Level::Level>},
    {"HealTime", Columns::Int<&Level::HealTime>},
    {"HealAmount", Columns::Whole<&Level::HealAmount>},
    {"Amount", Columns::Whole<&Level::Amount>},
    {"ProductionAmount", Columns::Whole<&Level::ProductionAmount>},
    {"ProductionTime", Columns::Int<&Level::ProductionTime>},
    {"RechargeTime", Columns::Int<&Level::RechargeTime>},
    {"RechargeAmount", Columns::Whole<&Level::RechargeAmount>},
    {"ShieldHP", Columns::Whole<&Level::ShieldHP>},
    {"Attack", Columns::Whole<&Level::Attack>},
    {"DPS", Columns::Ints<&Level::DPS>},
    {"UnitLevel", Columns::Int<&Level::UnitLevel>},
};

}  // namespace

void ParseTowersSheet(Game::BattleTowers::BattleTowerModelDictionary& towers, IStreamReader& reader,
                      std::string_view key, std::string_view version) {
  if (key == "DefensesCombat") {
    towers.SetInternalData(ReadRowsById(reader, kTowerFormat, version));
  } else if (key == "DefensesBehaviourMatrix") {
    towers.ZIZBehaviorSet.SetInternalData(ReadNumberedRows(reader, kTowerBehaviorFormat, version));
  } else if (key == "DefensesLevel") {
    towers.BattleTowerSpecialDefenses.SetInternalData(ReadNumberedRows(reader, kLevelFormat, version));
  } else {
    SkipElement(reader);
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::BattleTowersParser
