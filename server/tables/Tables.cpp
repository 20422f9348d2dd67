#include "server/tables/Tables.h"

#include "engine/core/Files.h"
#include "game/model/alliances/AllianceGameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "server/base/Described.h"

namespace Server {

BOOST_DESCRIBE_STRUCT(Numbers, (),
                      (FirstGold, FirstGems, Country, DragonChestPoints, SearchTime, SearchTimeAlone,
                       SeasonLength, SeasonTrophiesLimit, CardShopTime, BoardLength, ReplaysPerLeague,
                       MadeUpReplaysPerLeague, AllianceScorePercent, AllianceChestGoldPerCard,
                       AllianceChestRarePercent, AllianceChestEpicPercent, MadeUpAnswerTime, MadeUpDailyFlags,
                       ReportsForBan, BanTime))
BOOST_DESCRIBE_STRUCT(LeagueRow, (), (League, Win, Lose, CastleLevel, CardLevel, ManaRate))
BOOST_DESCRIBE_STRUCT(WonChestRow, (), (Chest))
BOOST_DESCRIBE_STRUCT(OfferRow, (),
                      (Offer, ShopItem, Type, FromLeague, Lasts, Priority, Gold, Gems, Chest, CardRarity,
                       Cards, Title, Subtitle, Icon))
BOOST_DESCRIBE_STRUCT(GiftRow, (), (GiftType, Resource, Amount))
BOOST_DESCRIBE_STRUCT(PrizeRow, (), (Place, Gems))
BOOST_DESCRIBE_STRUCT(PlayerRow, (), (Name, Trophies, Country, Alliance, Role))
BOOST_DESCRIBE_STRUCT(AllianceRow, (),
                      (Name, Type, Avatar, MinimumScore, Country, Description, Welcome, FirstWords))

namespace {

std::string ReadTable(const std::filesystem::path& file) {
  auto text = Engine::ReadFile(file);
  if (!text) throw std::runtime_error("The backend can't read " + file.string());
  return std::move(*text);
}

/// A table with the columns "Key" and "Value".
Dic ReadSettings(const AttrList& rows) {
  Dic settings = MakeDic();
  for (const Node& row : rows.GetElements())
    settings->Set(row->AsDic()->Get<std::string>("Key"), row->AsDic()->Get("Value"));
  return settings;
}

}  // namespace

Tables::Tables(const std::filesystem::path& folder) : GameJson(ReadTable(folder / "gamedata.json")) {
  Game.Load(GameJson, "");

  const Dic tables = GetDic(*ParseJson(ReadTable(folder / "backend.json"))->AsDic(), "backend");
  Described::Read(ReadSettings(*GetList(*tables, "globals")), Numbers);
  PerformanceSettings = ReadSettings(*GetList(*tables, "performance"));
  Described::Read(tables->Get("leagues"), Leagues);
  Described::Read(tables->Get("won_chests"), WonChests);
  Described::Read(tables->Get("offers"), Offers);
  Described::Read(tables->Get("gifts"), Gifts);
  Described::Read(tables->Get("season_prizes"), SeasonPrizes);
  Described::Read(tables->Get("players"), Players);
  Described::Read(tables->Get("alliances"), Alliances);

  if (Numbers.SeasonLength <= 0 || Numbers.CardShopTime <= 0 ||
      GetAllianceSetting("alliance_chest_time") <= 0)
    throw Engine::FormatError("Seasons, the card shop and the alliance chest have to last for some time");
  if (WonChests.empty()) throw Engine::FormatError("Victories have no chests to give");
  for (const LeagueModel& league : Game.GetLeagues().GetLeaguesDataList()) GetLeagueRow(league.LeagueID);
}

const LeagueModel& Tables::GetLeague(std::string_view id) const {
  const auto& leagues = Game.GetLeagues().GetLeaguesDataList();
  const LeagueModel* league = FindBy(leagues, &LeagueModel::LeagueID, id);
  return league ? *league : Engine::At(leagues, 0);
}

const LeagueRow& Tables::GetLeagueRow(std::string_view id) const {
  const std::string& league = GetLeague(id).LeagueID;
  const LeagueRow* row = FindBy(Leagues, &LeagueRow::League, league);
  if (!row) throw Engine::FormatError("The backend's table of leagues lacks " + league);
  return *row;
}

int Tables::GetAllianceSetting(std::string_view key) const {
  return Game.GetAllianceGameData().Globals.GetInt(key, 0);
}

}  // namespace Server
