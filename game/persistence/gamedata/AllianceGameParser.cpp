/*
 * Fills the alliance part of the game data from one document with a table for each subject.
 * `Parse` picks the row format by the table's name and writes straight into the `AllianceGameData`
 * that the game data owns. A table that the document lacks therefore keeps its former rows, and a
 * fault halfway leaves the tables read before it changed. Where a row needs a check or conversion,
 * it is first read into a small row type.
 */
#include "framework/core/text/ColorExtension.h"
#include "game/model/GameData.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/persistence/gamedata/GlobalsParser.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::AllianceGameParser {

using namespace Game::AllianceData;
using Game::AllianceGifts::AllianceChestLeaderBoardModel;
using Game::AllianceGifts::AllianceChestLevelModel;
using Game::AllianceGifts::AllianceGiftModel;
using Game::AllianceGifts::EInboxAllianceGiftElementType;

namespace {

const RowFormat<CountryData> kCountryFormat = {
    {"id", Columns::Text<&CountryData::IdCountryName>},
    {"CountryCode", Columns::Text<&CountryData::CountryCode>},
    {"FlagPrefab", Columns::Text<&CountryData::FlagThumb>},
};

// Holds the type's name as text beside the gift's own fields, because `Parse` treats a blank name
// and an unknown one differently. Only the `AllianceGiftModel` part ends up in the list.
struct GiftRow : AllianceGiftModel {
  std::string TypeName;
};
const RowFormat<GiftRow> kGiftFormat = {
    {"Id", Columns::Int<&GiftRow::Id>},
    {"GiftType", Columns::Text<&GiftRow::TypeName>},
    {"TitleKey", Columns::Text<&GiftRow::TitleKey>},
    {"SubjectKey", Columns::Text<&GiftRow::SubjectKey>},
    {"ChatSubjectKey", Columns::Text<&GiftRow::ChatSubjectKey>},
    {"Icon", Columns::Text<&GiftRow::IconName>},
};

const RowFormat<AllianceChestLevelModel> kChestLevelFormat = {
    {"Level", Columns::Int<&AllianceChestLevelModel::RealLevel>},
    {"Contribution", Columns::Int<&AllianceChestLevelModel::Contributions>},
};

const RowFormat<AllianceChestLeaderBoardModel> kLeaderBoardFormat = {
    {"top_rank", Columns::Int<&AllianceChestLeaderBoardModel::Position>},
    {"qty_increase", Columns::Float<&AllianceChestLeaderBoardModel::QuantityExtra>},
    {"sprite", Columns::Text<&AllianceChestLeaderBoardModel::SpriteColor>},
    {"text_gradient",
     [](AllianceChestLeaderBoardModel& place, IStreamReader& reader) {
       // Converted while the row is read, so the model holds a colour and not the text.
       place.GradientColor = Quarrow::Render::ColorExtension::HexToColor(GetStringValue(reader));
     }},
};

// An id of -1 means that there is none, which leaves 0 free as a real id.
struct TypeRow {
  int Id = -1;
  std::string Name;
};
// -1 is also the fallback passed to `GetIntValue`, so that an id without a usable value is treated
// like a missing column.
const RowFormat<TypeRow> kTypeFormat = {
    {"id", [](TypeRow& type, IStreamReader& reader) { type.Id = GetIntValue(reader, -1); }},
    {"name", Columns::Text<&TypeRow::Name>},
};

// Read as a pair first, since the level becomes the key and the score the value of
// `LevelAlliances`.
struct LevelRow {
  int Level = 0;
  int Score = 0;
};
const RowFormat<LevelRow> kLevelFormat = {
    {"AllianceLevel", Columns::Int<&LevelRow::Level>},
    {"AllianceScore", Columns::Int<&LevelRow::Score>},
};

// Makes a column reader for one permission flag. The sheet holds numbers: 1 grants the permission,
// while 0 and negative numbers deny it.
template <auto Permission>
constexpr auto Allowed =
    [](AllianceRole& role, IStreamReader& reader) { role.*Permission = GetIntValue(reader) > 0; };
// The names on the left are the sheet's and differ from the fields in places: "requests" sets
// `AcceptRequests`.
const RowFormat<AllianceRole> kRoleFormat = {
    {"role", Columns::Text<&AllianceRole::Name>},
    {"edit_alliance", Allowed<&AllianceRole::EditAlliance>},
    {"send_message", Allowed<&AllianceRole::SendMessage>},
    {"promote_demote", Allowed<&AllianceRole::PromoteDemote>},
    {"kick_out", Allowed<&AllianceRole::KickOut>},
    {"requests", Allowed<&AllianceRole::AcceptRequests>},
    {"can_invite", Allowed<&AllianceRole::Invite>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[ContryParser] couldn't be parsed");
  AllianceGameData& alliances = gameData.GetAllianceGameData();
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "countries") {
      // Emptied only once the table turns up, so that reading the document again replaces the
      // countries and doesn't add to them.
      alliances.Countries.clear();
      ReadRows(reader, kCountryFormat, version, [&](CountryData country) {
        if (!country.IdCountryName.empty()) alliances.Countries.push_back(std::move(country));
      });
    } else if (table == "globals") {
      // The globals have a parser of their own, which gets the alliance's set to fill.
      GlobalsParser::ParseSingleSheet(alliances.Globals, reader, version);
    } else if (table == "gift_tab") {
      alliances.AllianceGifts.clear();
      ReadRows(reader, kGiftFormat, version, [&](GiftRow gift) {
        // A blank type drops the gift, while a name that the enum doesn't have keeps it, as
        // `habitat_upgrade`.
        if (gift.TypeName.empty()) return;
        const auto type = Engine::FindEnum<EInboxAllianceGiftElementType>(gift.TypeName, true);
        gift.GifType = type.value_or(EInboxAllianceGiftElementType::habitat_upgrade);
        alliances.AllianceGifts.push_back(std::move(gift));
      });
    } else if (table == "chest_levels") {
      ReplaceRows(alliances.AllianceChestLevel, reader, kChestLevelFormat, version);
    } else if (table == "leaderboard_full") {
      ReplaceRows(alliances.AllianceChestLeaderBoard, reader, kLeaderBoardFormat, version);
    } else if (table == "alliance_type") {
      alliances.TypeAlliancesKeys.Clear();
      ReadRows(reader, kTypeFormat, version, [&](TypeRow type) {
        // Assigned by key, so a later row with the same id replaces the name of an earlier one.
        if (type.Id != -1) alliances.TypeAlliancesKeys[type.Id] = std::move(type.Name);
      });
    } else if (table == "alliance_level") {
      alliances.LevelAlliances.Clear();
      // A row without "AllianceLevel" keeps the default and is stored under level 0.
      ReadRows(reader, kLevelFormat, version,
               [&](const LevelRow& row) { alliances.LevelAlliances[row.Level] = row.Score; });
    } else if (table == "roles_permissions_new") {
      ReplaceRows(alliances.Roles, reader, kRoleFormat, version);
    } else {
      // Tells `ReadMembers` that none of the branches has read this table.
      return false;
    }
    return true;
  });
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::AllianceGameParser
