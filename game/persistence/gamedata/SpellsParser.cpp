#include "game/persistence/gamedata/SpellsParser.h"

#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::SpellsParser {
namespace {

using Spell = Game::Spells::SpellModel;
using Behavior = Game::Spells::SpellBehaviorSetModel;
using Level = Game::Spells::SpellLevelsModel;

const RowFormat<Spell> kSpellFormat = {
    {"Id", Columns::Id<&Spell::Id>},
    {"SpellID", Columns::RequiredText<&Spell::Type>},
    {"Rarity", Columns::Enum<&Spell::Rarity>},
    {"ShowUnit", Columns::Bool<&Spell::ShowUnit>},
    {"League", Columns::Text<&Spell::LeagueID>},
    {"AllianceTier", Columns::Int<&Spell::AllianceTier>},
    {"ComingSoon", Columns::Bool<&Spell::IsComingSoon>},
    {"Level", Columns::Int<&Spell::Level>},
    {"SpellNameKey", Columns::Text<&Spell::FriendlyName>},
    {"SpellDescriptionKey", Columns::Text<&Spell::Description>},
    {"ScaleUnitBuildmap", Columns::Float<&Spell::ScaleBuildmapAsset>},
    {"AssetSpellBuildmapName", Columns::Text<&Spell::AssetBuildmapName>},
    {"Number", Columns::Int<&Spell::Number>},
    {"Behavior", Columns::Text<&Spell::BehaviorSet>},
    {"ManaCost", Columns::Int<&Spell::ManaCost>},
    {"BuildingID", Columns::Int<&Spell::BuildingId>},
    {"BuildingModelID", Columns::Int<&Spell::BuildingModelId>},
    {"AI_Number_Condition", Columns::Int<&Spell::AINumberCondition>},
    {"AI_Value_Condition_Min", Columns::Int<&Spell::AIValueConditionMin>},
    {"AI_Value_Condition_Max", Columns::Int<&Spell::AIValueConditionMax>},
    {"Attack_sound", Columns::Text<&Spell::AttackSound>},
    {"Attack_impact_sound", Columns::Text<&Spell::AttackImpactSound>},
    {"Spawn_sound", Columns::Text<&Spell::SpawnSound>},
    {"SpellName", Columns::Text<&Spell::TrackingName>},
};

const RowFormat<Behavior> kBehaviorFormat = {
    {"Behavior", Columns::Text<&Behavior::BehaviorSet>},
    {"Time1", Columns::Int<&Behavior::Time1>},
    {"ExitTime", Columns::Int<&Behavior::ExitTime>},
    {"LinearBehaviour", Columns::Bool<&Behavior::LinearBehaviour>},
    {"ProjectileSpeed", Columns::Whole<&Behavior::ProjectileSpeed>},
    {"Targeting", Columns::Enum<&Behavior::TargetingType>},
    {"TargetingCastle", Columns::Enum<&Behavior::CastleTargetingType>},
    {"BoostFactor", Columns::Int<&Behavior::BoostFactor>},
    {"Group", Columns::Int<&Behavior::Group>},
    {"Distance", Columns::Int<&Behavior::Distance>},
    {"HitSegment", Columns::Int<&Behavior::HitSegment>},
    {"HitSegmentY", Columns::Int<&Behavior::HitSegmentY>},
    {"DeployTime", Columns::Int<&Behavior::DeployTime>},
    {"DragonSpawned", Columns::Text<&Behavior::DragonSpawned>},
    {"IsObstacle", Columns::Bool<&Behavior::IsObstacle>},
    {"CastleEffectLoc", Columns::Text<&Behavior::CastleEffectLoc>},
    {"TargetingLoc", Columns::Text<&Behavior::TargetingLoc>},
    {"AreaSizeLoc", Columns::Text<&Behavior::AreaSizeLoc>},
    {"TypeLoc", Columns::Text<&Behavior::TypeLoc>},
    {"AttackFX", Columns::Texts<&Behavior::FXAttack>},
    {"ImpactFX", Columns::Text<&Behavior::FXImpact>},
    {"SpecialFX", Columns::Texts<&Behavior::FXSpecials>},
    {"SpellAreaFX", Columns::Texts<&Behavior::FXSpellArea>},
    {"GroundFX", Columns::Text<&Behavior::FXGround>},
    {"GroundCastleFX", Columns::Text<&Behavior::FXGroundCastle>},
    {"DeployAreaFX", Columns::Texts<&Behavior::FXDeployArea>},
    {"TintDragonColor", Columns::Text<&Behavior::TintDragonColor>},
};

const RowFormat<Level> kLevelFormat = {
    {"Behavior", Columns::Text<&Level::Behavior>},
    {"Level", Columns::Int<&Level::Level>},
    {"SpellAttack", Columns::Whole<&Level::SpellAttack>},
    {"SpellAttackCastle", Columns::Whole<&Level::SpellAttackCastle>},
    {"SpellDuration", Columns::Int<&Level::SpellDuration>},
    {"SpellDurationCastle", Columns::Int<&Level::SpellDurationCastle>},
    {"HP", Columns::Int<&Level::HP>},
    {"StartLevel", Columns::Int<&Level::StartLevel>},
    {"DPS", Columns::Ints<&Level::DPS>},
};

}  // namespace

void ParseSpellsSheet(Game::Spells::SpellModelDictionary& spells, IStreamReader& reader, std::string_view key,
                      std::string_view version) {
  if (key == "SpellCombat") {
    spells.SetInternalData(ReadRowsById(reader, kSpellFormat, version));
  } else if (key == "SpellBehaviourMatrix") {
    spells.SpellBehaviorSet.SetInternalData(ReadNumberedRows(reader, kBehaviorFormat, version));
  } else if (key == "SpellsLevel") {
    spells.SpellLevels.SetInternalData(ReadNumberedRows(reader, kLevelFormat, version));
  } else {
    SkipElement(reader);
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::SpellsParser
