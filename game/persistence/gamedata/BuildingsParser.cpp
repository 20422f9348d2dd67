#include "framework/core/text/ColorExtension.h"
#include "game/model/GameData.h"
#include "game/model/buildings/BuildingModel.h"
#include "game/persistence/common/CommonParsers.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::BuildingsParser {

using Game::Resource;
using Game::Buildings::BuildingModel;
using Game::Buildings::BuildingType;

namespace {

constexpr std::string_view kTabs[] = {"buildings", "habitats", "obstacles"};

struct Row : BuildingModel {
  std::string RemoveCostType;
  int RemoveCostValue = 0;
};

template <auto Member, Resource::Type Type>
constexpr auto Cost =
    [](Row& row, IStreamReader& reader) { row.*Member = Resource(Type, GetIntValue(reader)); };

template <auto Member>
constexpr auto Colour = [](Row& row, IStreamReader& reader) {
  row.*Member = Quarrow::Render::ColorExtension::HexToColor(GetStringValue(reader));
};

const RowFormat<Row> kBuildingFormat = {
    {"Id", Columns::Id<&Row::Id>},
    {"Name", Columns::Text<&Row::Name>},
    {"Level", Columns::Int<&Row::Level>},
    {"Width", Columns::Int<&Row::Width>},
    {"Height", Columns::Int<&Row::Height>},
    {"BuildTime", Columns::Int<&Row::BuildTime>},
    {"Experience", Columns::Int<&Row::Experience>},
    {"GoldCapacity", Columns::Int<&Row::GoldCapacity>},
    {"AssetName", Columns::Text<&Row::AssetName>},
    {"AssetNameLocked", Columns::Text<&Row::AssetNameLocked>},
    {"Type",
     [](Row& row, IStreamReader& reader) {
       row.Type = Utils::EnumUtils::ToEnum<BuildingType>(GetStringValue(reader));
       return row.Type != BuildingType::Unknown;
     }},
    {"ShopNameKey", Columns::Text<&Row::ShopNameKey>},
    {"RemoveTime", Columns::Int<&Row::RemoveTime>},
    {"DragonAmount", Columns::Int<&Row::DragonAmount>},
    {"GoldPerHour", Columns::Int<&Row::GoldPerHour>},
    {"GemsProductionRate", Columns::Float<&Row::GemsProductionRate>},
    {"GoldProductionRate", Columns::Float<&Row::GoldProductionRate>},
    {"ColorBackground", Colour<&Row::ColorBackground>},
    {"ColorMain", Colour<&Row::ColorMain>},
    {"IslandId", Columns::Int<&Row::IslandId>},
    {"HQLevel", Columns::Int<&Row::HQLevel>},
    {"DragonsReq",
     [](Row& row, IStreamReader& reader) {
       row.DragonsRequiredToUpgrade = std::max(GetIntValue(reader), 0);
     }},
    {"RemoveCostType", Columns::Text<&Row::RemoveCostType>},
    {"RemoveCostValue", Columns::Int<&Row::RemoveCostValue>},
    {"DescriptionKey", Columns::Text<&Row::DescriptionKey>},
    {"Thumb", Columns::Text<&Row::Thumb>},
    {"PositionX", Columns::Float<&Row::PositionX>},
    {"PositionY", Columns::Float<&Row::PositionY>},
    {"PositionZ", Columns::Float<&Row::PositionZ>},
    {"GoldCost", Cost<&Row::GoldCost, Resource::Type::GOLD>},
    {"HammersCost", Cost<&Row::HammerCost, Resource::Type::HAMMER>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[BuildingsParser] couldn't be parsed");
  Base::EntityDictionary<BuildingModel> buildings;
  ReadMembers(reader, [&](std::string_view tab) {
    if (std::find(std::begin(kTabs), std::end(kTabs), tab) == std::end(kTabs)) return false;
    ReadRows(reader, kBuildingFormat, version, [&](Row row) {
      if (!row.RemoveCostType.empty()) {
        row.RemoveCost = CommonParsers::ResourceParser::Parse(row.RemoveCostType, row.RemoveCostValue);
      }
      row.Tab = tab;
      const int id = row.Id;
      if (!buildings.ContainsKey(id)) buildings.Add(id, std::make_shared<BuildingModel>(std::move(row)));
    });
    return true;
  });
  gameData.GetBuildings().SetInternalData(std::move(buildings));
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::BuildingsParser
