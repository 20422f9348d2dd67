#include "game/model/GameData.h"
#include "game/model/leagues/LeagueModelList.h"
#include "game/persistence/gamedata/RowFormat.h"
#include "game/persistence/gamedata/SheetParsers.h"

namespace KT::Model::Persistence::Parsers::GameDataParsers::LeaguesParser {

using namespace Game::Leagues;

namespace {

const RowFormat<LeagueModel> kLeagueFormat = {
    {"id", Columns::Int<&LeagueModel::Id>},
    {"league_id", Columns::Text<&LeagueModel::LeagueID>},
    {"name_key", Columns::Text<&LeagueModel::NameLeagueKey>},
    {"league_theme_key", Columns::Text<&LeagueModel::ThemeNameLeagueKey>},
    {"league_locked_description_key", Columns::Text<&LeagueModel::DescriptionLeagueKey>},
    {"league_unlocked_description_key", Columns::Text<&LeagueModel::DescriptionLeagueReachedKey>},
    {"arena_image", Columns::Text<&LeagueModel::NameArenaImage>},
    {"promotion", Columns::Int<&LeagueModel::PromotionTrophies>},
    {"demotion", Columns::Int<&LeagueModel::DemotionTrophies>},
    {"battle_scene_asset_bundle", Columns::Text<&LeagueModel::BattleSceneBundle>},
    {"card_background_image", Columns::Text<&LeagueModel::CardBackGroundImageBundle>},
    {"league_icon", Columns::Text<&LeagueModel::LeagueLogoBundle>},
    {"music_playlist", Columns::Text<&LeagueModel::MusicPlaylist>},
    {"hammers_per_win", Columns::Int<&LeagueModel::HammersPerWin>},
    {"max_wins_hammers_day", Columns::Int<&LeagueModel::MaxWinsHammersPerDay>},
};

const RowFormat<TrainingLeagueModel> kTrainingFormat = {
    {"id",
     [](TrainingLeagueModel& league, IStreamReader& reader) {
       league.Id = GetIntValue(reader);
       league.LeagueIndex = league.Id;
     }},
    {"league_id", Columns::Text<&TrainingLeagueModel::LeagueID>},
    {"name_key",
     [](TrainingLeagueModel& league, IStreamReader& reader) {
       league.NameLeagueKey = league.ThemeNameLeagueKey = GetStringValue(reader);
     }},
    {"hammers_per_win", Columns::Int<&TrainingLeagueModel::HammersPerWin>},
    {"max_wins_hammers_day", Columns::Int<&TrainingLeagueModel::MaxWinsHammersPerDay>},
    {"league_icon", Columns::Text<&TrainingLeagueModel::LeagueLogoBundle>},
    {"card_background_image", Columns::Text<&TrainingLeagueModel::CardBackGroundImageBundle>},
};

const RowFormat<LeagueRankingModel> kStepFormat = {
    {"id", Columns::Int<&LeagueRankingModel::Id>},
    {"LeagueLink", Columns::Text<&LeagueRankingModel::LeagueID>},
    {"PromotionsTrophies", Columns::Int<&LeagueRankingModel::Trophies>},
    {"Reward",
     [](LeagueRankingModel& step, IStreamReader& reader) {
       step.RewardName = GetStringValue(reader);
       step.TypeReward =
           step.RewardName.find("_chest") == std::string::npos ? RewardType::None : RewardType::Chest;
     }},
};

template <auto Vector, auto Coordinate>
constexpr auto Whole = [](LeagueCloudModel& cloud, IStreamReader& reader) {
  cloud.*Vector.*Coordinate = Fix64(GetIntValue(reader));
};

const RowFormat<LeagueCloudModel> kCloudFormat = {
    {"id", Columns::Int<&LeagueCloudModel::LeagueId>},
    {"league_id", Columns::Text<&LeagueCloudModel::LeagueNameId>},
    {"name_key", Columns::Text<&LeagueCloudModel::NameCloud>},
    {"x_position", Whole<&LeagueCloudModel::PositionCloud, &Fix64Vector::x>},
    {"y_position", Whole<&LeagueCloudModel::PositionCloud, &Fix64Vector::y>},
    {"z_position", Whole<&LeagueCloudModel::PositionCloud, &Fix64Vector::z>},
    {"width_collider", Whole<&LeagueCloudModel::SizeCollider, &Fix64Vector::x>},
    {"height_collider", Whole<&LeagueCloudModel::SizeCollider, &Fix64Vector::y>},
    {"asset_name", Columns::Text<&LeagueCloudModel::AssetName>},
};

using Countdown = MatchMakingCountdownLeagueModel;
const RowFormat<Countdown> kCountdownFormat = {
    {"id", Columns::Int<&Countdown::LeagueId>},
    {"league_id", Columns::Text<&Countdown::LeagueNameId>},
    {"min_real_countdown", Columns::Float<&Countdown::MinRealCountdown>},
    {"max_seconds", Columns::Float<&Countdown::MaxSecondsCountdown>},
    {"cycles", Columns::Int<&Countdown::Cycles>},
    {"min_decrease", Columns::Float<&Countdown::MinSecondsDecrease>},
    {"max_decrease", Columns::Float<&Countdown::MaxSecondsDecrease>},
    {"add_seconds_min", Columns::Float<&Countdown::TimeToAddSecondsMin>},
    {"add_seconds_max", Columns::Float<&Countdown::TimeToAddSecondsMax>},
    {"added_seconds_min", Columns::Float<&Countdown::TimeAddedMin>},
    {"added_seconds_max", Columns::Float<&Countdown::TimeAddedMax>},
    {"stop_timer_seconds_min", Columns::Float<&Countdown::StopTimerSecondsMin>},
    {"stop_timer_seconds_max", Columns::Float<&Countdown::StopTimerSecondsMax>},
    {"seconds_stopped_min", Columns::Float<&Countdown::TimeStoppedSecondsMin>},
    {"seconds_stopped_max", Columns::Float<&Countdown::TimeStoppedSecondsMax>},
};

}  // namespace

void Parse(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[LeaguesParser] couldn't be parsed");
  auto training = std::make_unique<TrainingLeagueModel>();
  std::vector<LeagueModel> leagues;
  std::vector<LeagueRankingModel> steps;
  std::vector<LeagueCloudModel> clouds;
  ReadMembers(reader, [&](std::string_view table) {
    if (table == "leagues") {
      ReplaceRows(leagues, reader, kLeagueFormat, version);
    } else if (table == "training_league") {
      ReadElements(reader, [&] {
        auto league = std::make_unique<TrainingLeagueModel>();
        if (kTrainingFormat.Read(*league, reader, version)) training = std::move(league);
      });
    } else if (table == "leagues_steps") {
      ReplaceRows(steps, reader, kStepFormat, version);
    } else if (table == "clouds") {
      ReplaceRows(clouds, reader, kCloudFormat, version);
    } else {
      return false;
    }
    return true;
  });
  LeagueModelList& ladder = gameData.GetLeagues();
  ladder.SetTrainingLeagueModel(std::move(training));
  ladder.SetLeaguesDataList(std::move(leagues));
  ladder.SetLeaguesRankingDataList(std::move(steps));
  ladder.LeagueCloudsDataList = std::move(clouds);
}

void ParseMatchMakingLeague(GameData& gameData, IStreamReader& reader, std::string_view version) {
  RequireObject(reader, "[MatchMaking countdown parser] couldn't be parsed");
  std::vector<Countdown> countdowns;
  ReadMembers(reader, [&](std::string_view table) {
    if (table != "matchmaking_countdown") return false;
    ReplaceRows(countdowns, reader, kCountdownFormat, version);
    return true;
  });
  gameData.GetLeagues().MatchMakingCountDownLeague = std::move(countdowns);
}

}  // namespace KT::Model::Persistence::Parsers::GameDataParsers::LeaguesParser
