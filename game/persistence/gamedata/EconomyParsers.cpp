#include "game/persistence/gamedata/EconomyParsers.h"

#include "game/persistence/common/CommonParsers.h"
#include "game/persistence/gamedata/RowFormat.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers {

using Game::PlayerLevel;
using Game::Resource;
using Game::Dragons::DragonGoldCostRarity;
using Game::EconomyResources::UpgradeCostModel;

namespace {

struct Global {
  std::string Key;
  std::shared_ptr<Quarrow::Attributes::Attr> Value;
};

const RowFormat<Global> kGlobalFormat = {
    {"key", Columns::Text<&Global::Key>},
    {"value", Columns::Element<&Global::Value>},
};

/// Materials come in pairs: "Mat1Type", "Mat1Cost", "Mat2Type" and so on. Only the present pair is known, and
/// its cost ends it.
class UpgradeCostReader {
 public:
  bool Read(UpgradeCostModel& cost, IStreamReader& reader, std::string_view version) {
    const bool isTaken = ReadRow(
        reader, version, [](std::string_view name) { return std::string(name); },
        [&](const std::string& name) {
          const std::string material = "Mat" + std::to_string(_material);
          if (name == "Upgradeable") {
            cost.Name = GetStringValue(reader);
          } else if (name == "Level") {
            cost.Level = GetIntValue(reader);
          } else if (name == material + "Type") {
            const auto resource = CommonParsers::ResourceParser::ParseResources(GetStringValue(reader), 0);
            if (resource) cost.ResourcesNeeded.push_back(*resource);
          } else if (name == material + "Cost") {
            if (_costs < cost.ResourcesNeeded.size())
              cost.ResourcesNeeded[_costs++].Amount = GetIntValue(reader);
            _material++;
          }
          return true;
        });
    std::erase_if(cost.ResourcesNeeded, [](const Resource& resource) { return resource.Amount == 0; });
    return isTaken;
  }

 private:
  int _material = 1;
  /// Materials that have their cost.
  std::size_t _costs = 0;
};

const RowFormat<DragonGoldCostRarity> kFormulaFormat = {
    {"Rarity", Columns::Enum<&DragonGoldCostRarity::Rarity>},
    {"A", Columns::Int<&DragonGoldCostRarity::A>},
    {"K", Columns::Int<&DragonGoldCostRarity::K>},
    {"X", Columns::Float<&DragonGoldCostRarity::x>},
};

const RowFormat<PlayerLevel> kLevelFormat = {
    {"TitleKey", Columns::RequiredText<&PlayerLevel::Title>},
    {"CashReward", Columns::Int<&PlayerLevel::CashReward>},
    {"ExtraReward", Columns::Int<&PlayerLevel::ExtraReward>},
    {"FoodReward", Columns::Int<&PlayerLevel::FoodReward>},
    {"GoldReward", Columns::Int<&PlayerLevel::GoldReward>},
    {"Xp", Columns::Int<&PlayerLevel::Xp>},
    {"TotalXp", Columns::Int<&PlayerLevel::TotalXp>},
};

}  // namespace

void EconomyResourcesParser::Parse(Game::EconomyResources::EconomyResourcesModelList& list,
                                   IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[EconomyResources] couldn't be parsed");
  Common::Services::GlobalsModel::Table globals;
  std::vector<std::shared_ptr<UpgradeCostModel>> costs;
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "globals") {
      ReadRows(reader, kGlobalFormat, version, [&](Global global) {
        if (global.Key.empty() || !global.Value || globals.ContainsKey(global.Key)) return;
        globals.Add(std::move(global.Key), std::move(global.Value));
      });
    } else if (table == "habitat_upgrade_cost") {
      ReadElements(reader, [&] {
        auto cost = std::make_shared<UpgradeCostModel>();
        if (UpgradeCostReader().Read(*cost, reader, version)) costs.push_back(std::move(cost));
      });
    } else {
      return false;
    }
    return true;
  });
  list.Globals.SetGlobalsData(std::move(globals));
  list.UpgradeCosts.SetInternalData(std::move(costs));
}

void BalanceFormulasParser::Parse(Game::Dragons::DragonGoldProduction& production, IStreamReader& reader,
                                  std::string_view version) {
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "dragon_production") return false;
    ReadElements(reader, [&] {
      DragonGoldCostRarity formula;
      formula.A = formula.K = 0;
      formula.x = 0;
      if (kFormulaFormat.Read(formula, reader, version)) production.Add(formula.Rarity, formula);
    });
    return true;
  });
}

void PlayerLevelsParser::Parse(Game::PlayerLevelCollection& playerLevels, IStreamReader& reader,
                               std::string_view version) {
  RequireObject(reader, "[PlayerLevelsParser] couldn't be parsed");
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "levels") return false;
    ReadRows(reader, kLevelFormat, version, [&](PlayerLevel level) { playerLevels.Add(std::move(level)); });
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers
