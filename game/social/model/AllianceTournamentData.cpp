/*
 * Turns the backend's tournament reply into plain records: the season, the trophies for the
 * milestones and one entry for each player on the leaderboard. Season and players both carry their
 * gems in a nested "rewards" dictionary, so GetGems serves both.
 */
#include "game/social/model/AllianceTournamentData.h"

#include "framework/attributes/AttrDic.h"
#include "framework/attributes/AttrList.h"

namespace KT::Model::Game::AllianceTournamentData {
namespace {

int GetGems(const AttrDic& dic) {
  return dic.Get("rewards")->AsDic()->Get<int>("gems");
}

}  // namespace

AllianceSeasonData::AllianceSeasonData(const AttrDic& season)
    : SeasonID(season.Get<std::string>("id")),
      SeasonName(season.Get<std::string>("name")),
      SeasonEnd(season.Get<std::int64_t>("end")),
      SeasonPosition(season.Get<int>("position")),
      SeasonScore(season.Get<int>("score")),
      GemsReward(GetGems(season)) {}

AllianceTournamentData::AllianceTournamentData(const AttrDic& reply)
    : AllianceSeason(*reply.Get("season")->AsDic()),
      AllianceMilestones{reply.Get("milestones")->AsDic()->Get<int>("max_trophies_won")} {
  for (const auto& element : reply.Get("leaderboard")->AsList()->GetElements()) {
    const auto player = element->AsDic();
    // The braces fill PlayerData in the order of its fields: id, gems, then the trophies, which
    // the reply calls "contributions".
    AlliancePlayerTournament.AlliancePlayersList.push_back(
        {player->Get<std::string>("id"), GetGems(*player), player->Get<int>("contributions")});
  }
}

}  // namespace KT::Model::Game::AllianceTournamentData
