#include "game/model/GameData.h"
#include "game/model/chests/ChestModelList.h"
#include "game/model/season/SeasonModel.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::ChestModelParser {

using Chests::AllianceChestLevelModel;
using Chests::ChestModel;
using Chests::ChestModelList;
using Chests::ChestProgressionInfo;

namespace {

const RowFormat<ChestModel> kChestFormat = {
    {"id", Columns::Int<&ChestModel::Id>},
    {"type_progression", Columns::Enum<&ChestModel::TypeProgression>},
    {"name_id", Columns::Text<&ChestModel::NameId>},
    {"name_key", Columns::Text<&ChestModel::NameKey>},
    {"type", Columns::Enum<&ChestModel::ChestType>},
    {"reward_types",
     [](ChestModel& chest, IStreamReader& reader) {
       chest.RewardTypes.clear();
       for (const std::string& name : ParseElement(reader)->AsList()->ToList<std::string>()) {
         chest.RewardTypes.push_back(Utils::EnumUtils::ToEnum<ChestModel::ChestRewardType>(name));
       }
     }},
    {"thumb_name", Columns::Text<&ChestModel::ThumbName>},
    {"prefab_name", Columns::Text<&ChestModel::PrefabName>},
    {"open_sound", Columns::Text<&ChestModel::OpenSound>},
    {"cooldown", Columns::Int<&ChestModel::CoolDown>},
    {"open_time", Columns::Int<&ChestModel::OpenTime>},
    {"spawn_sound", Columns::Text<&ChestModel::SpawnSound>},
};

const RowFormat<ChestProgressionInfo> kContentsFormat = {
    {"tier_id", Columns::Text<&ChestProgressionInfo::Id>},
    {"league_id", Columns::Text<&ChestProgressionInfo::Id>},
    {"gems_cost", Columns::Int<&ChestProgressionInfo::gemsCost>},
    {"min_gems", Columns::Int<&ChestProgressionInfo::minGems>},
    {"max_gems", Columns::Int<&ChestProgressionInfo::maxGems>},
    {"min_gold", Columns::Int<&ChestProgressionInfo::minGold>},
    {"max_gold", Columns::Int<&ChestProgressionInfo::maxGold>},
    {"amount_cards", Columns::Int<&ChestProgressionInfo::amountCommon>},
    {"amount_rare_cards", Columns::Int<&ChestProgressionInfo::amountRare>},
    {"amount_epic_cards", Columns::Int<&ChestProgressionInfo::amountEpic>},
    {"amount_legendary_cards", Columns::Int<&ChestProgressionInfo::amountLegendary>},
};

const RowFormat<AllianceChestLevelModel> kAllianceFormat = {
    {"alliance_tier", Columns::Int<&AllianceChestLevelModel::Tier>},
    {"chest_level", Columns::Int<&AllianceChestLevelModel::Level>},
    {"amount_cards", Columns::Int<&AllianceChestLevelModel::Cards>},
};

void ParseChests(GameData& gameData, IStreamReader& reader, std::string_view version) {
  ChestModelList& chests = gameData.GetChests();
  // Milestones may point to the chests that go now.
  if (!chests.IsEmpty()) gameData.GetSeasons().Milestones.clear();
  chests.Clear();
  ReadElements(reader, [&] {
    auto chest = std::make_shared<ChestModel>();
    if (!kChestFormat.Read(*chest, reader, version) || chest->NameId.empty()) return;
    if (!chests.FindById(chest->Id)) chests.Add(std::move(chest));
  });
}

/// Two rows for one league or tier throw.
Base::OrderedMap<std::string, ChestProgressionInfo> ParseContents(IStreamReader& reader,
                                                                  std::string_view version) {
  Base::OrderedMap<std::string, ChestProgressionInfo> contents;
  ReadElements(reader, [&] {
    ChestProgressionInfo info;
    if (kContentsFormat.Read(info, reader, version) && !info.Id.empty()) contents.Add(info.Id, info);
  });
  return contents;
}

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[ChestModelParser] couldn't be parsed");
  ChestModelList& chests = gameData.GetChests();
  Base::OrderedMap<std::string, Base::OrderedMap<std::string, ChestProgressionInfo>> contentsByChest;
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "league_chest_reward") return false;
    if (table == "chests") {
      ParseChests(gameData, reader, version);
    } else if (table == "chest_config") {
      GlobalsParser::ParseSingleSheet(chests.ChestGlobals, reader, version);
    } else if (table == "resource_card_rarity") {
      chests.RaritiesConfig.Parse(*ParseElement(reader)->AsList());
    } else if (table == "alliance_chest") {
      // These rows are meant for all versions of the client.
      ReplaceRows(chests.AllianceChestLevels, reader, kAllianceFormat, {});
    } else {
      contentsByChest.Add(std::string(table), ParseContents(reader, version));
    }
    return true;
  });
  for (ChestModel& chest : chests) {
    if (auto* contents = contentsByChest.Find(chest.NameId)) chest.ProgressionInfo = *contents;
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::ChestModelParser
