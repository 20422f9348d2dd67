#include "game/persistence/gamedata/GameDataParser.h"

#include "framework/attributes/JsonStreamReader.h"
#include "game/model/GameData.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/InboxDataParser.h"
#include "game/persistence/gamedata/SheetParsers.h"
#include "game/persistence/gamedata/ZIZCombatParser.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::GameDataParser {
namespace {

using Game::GameData;
using Quarrow::Attributes::Attr;
using Quarrow::Attributes::AttrList;

struct Sheet {
  std::string_view Name;
  void (*Read)(GameData& gameData, IStreamReader& reader, std::string_view version);
};

const Sheet kSheets[] = {
    {"globals",
     [](GameData& gameData, IStreamReader& reader, std::string_view version) {
       GlobalsParser::Parse(gameData.GetGlobals(), reader, version);
     }},
    {"achievements", AchievementsParser::Parse},
    {"alliances", AllianceGameParser::Parse},
    {"asset_versioning_v3", AssetVersioningParser::Parse},
    {"buildings_v2", BuildingsParser::Parse},
    {"cards", CardsParser::Parse},
    {"chat", ChatGameParser::Parse},
    {"chests_v2", ChestModelParser::Parse},
    {"combat", ZIZCombatParser::Parse},
    {"combat_v2", ZIZCombatParser::Parse},
    {"dragons_v2", DragonsParser::Parse},
    {"hints", LoadingHintsParser::Parse},
    {"inbox_v2", InboxDataParsers::InboxDataParser::ParseCategories},
    {"leagues", LeaguesParser::Parse},
    {"matchmaking", LeaguesParser::ParseMatchMakingLeague},
    {"season", SeasonParser::Parse},
    {"shop", ShopItemsParser::Parse},
    {"tutorials", TutorialsParser::Parse},
    {"volume_discount", VolumeDiscountFunctionsParser::Parse},
    {"xp_v2", XPParser::Parse},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader,
                "Error parsing gameData\n The first JSON token in the gameData JSON string is not a "
                "JsonToken.ObjectStart");
  version = version.substr(0, version.find('-'));
  ReadMembers(reader, [&](std::string_view name) {
    const auto sheet = std::find_if(std::begin(kSheets), std::end(kSheets),
                                    [name](const Sheet& candidate) { return candidate.Name == name; });
    if (sheet == std::end(kSheets)) return false;
    sheet->Read(gameData, reader, version);
    return true;
  });
}

void FilterGameDataAttrSubKeyByVersion(const AttrDic& sheet, std::string_view version) {
  using namespace Utils::Extensions::VersioningParserExtensions;
  if (version.empty()) return;
  const AppVersion client = version.substr(0, version.find('-'));
  const auto isFor = [&client](const AttrDic& row) {
    const auto lowest = row.Get(kMinVersionKey);
    const auto highest = row.Get(kMaxVersionKey);
    return (Attr::IsNullOrEmpty(lowest) || client >= lowest->ToString()) &&
           (Attr::IsNullOrEmpty(highest) || client <= highest->ToString());
  };
  for (const auto& [name, table] : sheet.GetEntries()) {
    if (!table || !table->IsList()) continue;
    auto& rows = static_cast<AttrList&>(*table);
    for (int row = rows.GetCount() - 1; row >= 0; row--) {
      if (!isFor(*rows.Get(row)->AsDic())) rows.RemoveAt(row);
    }
  }
}

void FilterGameDataAttrByVersion(std::string_view version, const AttrDic& sheets) {
  for (const auto& [name, sheet] : sheets.GetEntries()) {
    if (sheet && sheet->IsDic())
      FilterGameDataAttrSubKeyByVersion(static_cast<const AttrDic&>(*sheet), version);
  }
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::GameDataParser

namespace KT::Model::Game {

GameData& GameData::Load(std::string json, const std::string& version) {
  Quarrow::Attributes::JsonStreamReader reader(std::move(json));
  reader.Read();
  return Load(reader, version);
}

GameData& GameData::Load(Quarrow::Attributes::IStreamReader& reader, const std::string& version) {
  Persistence::Parsers::GameDataParsers::GameDataParser::Parse(*this, reader, version);
  Init();
  return *this;
}

}  // namespace KT::Model::Game
