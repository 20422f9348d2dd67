#include "game/model/GameData.h"
#include "game/model/dragons/DragonModel.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsParser {

using Game::Dragons::DragonModel;
using Game::Dragons::DragonModelDictionary;

namespace {

struct Row {
  DragonModelDictionary& Dragons;
  DragonModel* Named = nullptr;

  /// What stands before the id, or without one, is meant for the dragon 0, which usually doesn't exist.
  DragonModel& GetDragon() { return Named ? *Named : Dragons[0]; }
};

bool SelectDragon(Row& row, IStreamReader& reader) {
  const int id = GetIntValue(reader);
  row.Named = id == 0 ? nullptr : row.Dragons.FindById(id);
  return row.Named != nullptr;
}

/// Reads a column into the row's dragon.
template <const auto& Column>
constexpr auto Its = [](Row& row, IStreamReader& reader) { return Column(row.GetDragon(), reader); };

const RowFormat<Row> kDragonFormat = {
    {"Id", SelectDragon},
    {"FriendlyNameKey", Its<Columns::Text<&DragonModel::FriendlyName>>},
    {"TrackingName", Its<Columns::Text<&DragonModel::TrackingName>>},
    {"Pathfile", Its<Columns::Text<&DragonModel::PathFile>>},
    {"DragonDescription", Its<Columns::Text<&DragonModel::Description>>},
    {"Attack_sound", Its<Columns::Text<&DragonModel::AttackSound>>},
    {"Attack_impact_sound", Its<Columns::Text<&DragonModel::AttackImpactSound>>},
    {"Spawn_sound", Its<Columns::Text<&DragonModel::SpawnSound>>},
    {"Charge_sound", Its<Columns::Text<&DragonModel::ChargeSound>>},
    {"HabitatID", Its<Columns::Int<&DragonModel::BuildingId>>},
    {"BuildingModelID", Its<Columns::Int<&DragonModel::BuildingModelId>>},
    {"PositionX", Its<Columns::Float<&DragonModel::PositionX>>},
    {"PositionY", Its<Columns::Float<&DragonModel::PositionY>>},
    {"PositionZ", Its<Columns::Float<&DragonModel::PositionZ>>},
    {"AssetName", Its<Columns::Text<&DragonModel::AssetName>>},
    {"AssetNameLock", Its<Columns::Text<&DragonModel::AssetNameHabitatLocked>>},
    {"BuildingType", Its<Columns::Enum<&DragonModel::BuildingType>>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[DragonsParser] couldn't be parsed");
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "dragons") return false;
    ReadElements(reader, [&] {
      Row row{gameData.GetDragons()};
      if (kDragonFormat.Read(row, reader, version)) row.GetDragon();
    });
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::DragonsParser
